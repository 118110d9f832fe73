/*
 * Checks how a run picks one of the addresses in the settings, a text in which spaces separate
 * them, and how the index of the next one survives in a file. A run is a reset world, freshly
 * loaded settings and one selection. The folder outlives it, so each run of a test goes on from
 * the index that the last one left.
 */
#include "server/GameServer.h"

#include "data/Settings.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class GameServerTest : public testing::Test
{
protected:
    GameServerTest() { SetAddresses("https://a/ https://b/"); }

    void SetAddresses(const std::string& addresses)
    {
        Files::Replace(folder.path / "settings.json", fmt::format(R"({{"serverAddresses": "{}"}})", addresses));
    }

    /// The address of a new run.
    std::string Run()
    {
        World::Reset();
        Settings::Load(folder.path / "settings.json");
        GameServer::SelectServer();
        return GameServer::ServerUrl();
    }

    const TemporaryPersistentFolder folder;
    // Declared after the folder because its initialiser reads folder.path.
    const std::filesystem::path choice = folder.path / "SuInd.JSON";
};

} // namespace

TEST_F(GameServerTest, RunsTakeTheAddressesInTurn)
{
    EXPECT_EQ(Run(), "https://a/");
    EXPECT_EQ(Files::Read(choice), "1");
    GameServer::SelectServer();
    EXPECT_EQ(GameServer::ServerUrl(), "https://a/") << "It was chosen already.";
    EXPECT_EQ(Run(), "https://b/");
    EXPECT_EQ(Run(), "https://a/");
}

TEST_F(GameServerTest, TheServerCanChooseTheNextAddress)
{
    Run();
    GameServer::SetSvrUrlInd(2);
    GameServer::SetSvrUrlInd(-1);
    EXPECT_EQ(Run(), "https://a/");
}

TEST_F(GameServerTest, MakesTheBestOfADamagedChoice)
{
    // With two addresses 5 wraps round to index 1, as 5 % 2 is 1; a negative number or a word
    // counts as 0.
    for (const auto& [text, address] : {std::pair("5", "https://b/"), {"-3", "https://a/"}, {"x", "https://a/"}}) {
        Files::Replace(choice, text);
        EXPECT_EQ(Run(), address) << text;
    }
    SetAddresses("");
    EXPECT_THROW(Run(), std::runtime_error);
}

TEST_F(GameServerTest, SendsNothingInTheClearThatOthersCouldRead)
{
    for (const char* address : {"http://a/", "ftp://a/", "http://localhost.a/", "http://127.0.0.1:80@a/", "a"}) {
        // The bad address stands second, where the first run wouldn't pick it, so the whole list
        // has to be checked. What precedes an @ is user information: the host of the fourth
        // address is a.
        SetAddresses(std::string("https://b/ ") + address);
        EXPECT_THROW(Run(), std::runtime_error) << address;
    }
    SetAddresses("http://127.0.0.1:8080/");
    EXPECT_NO_THROW(Run());
}
