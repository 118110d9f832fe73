/*
 * Checks that a player's ID and secret survive on disk as a record with a backup, and that damage
 * is told apart from a player who was never saved. Each test gets its own temporary folder and a
 * captured log, and mostly looks through Load, which turns the outcome into one text. Load lets
 * exceptions through, so "new player" means that LoadUID returned nothing without throwing.
 */
#include "player/PlayerIdentity.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class PlayerIdentityTest : public testing::Test
{
protected:
    PlayerIdentityTest() { World::Reset(); }

    static std::string Load()
    {
        const std::optional<PlayerIdentity> identity = PlayerIdentity::LoadUID();
        return identity ? identity->profileID.Text() + "," + identity->profileSecret.Text() : "new player";
    }

    const PlayerIdentity identity{MetaID("me"), MetaID("my secret")};
    const TemporaryPersistentFolder folder;
    // Made from folder, so it has to be declared after it.
    const std::filesystem::path record = folder.path / "Tav_ExternalProduction1_UID.json";
    const std::filesystem::path backup = folder.path / "Tav_ExternalProduction1_UID.json.bak";
    const LogCapture log;
};

TEST_F(PlayerIdentityTest, OutlivesDamageToOneFile)
{
    EXPECT_EQ(Load(), "new player");
    identity.SaveUID();
    const std::string good = Files::Read(record).value();
    EXPECT_EQ(good.find("secret"), good.npos);

    std::string changed = good;
    changed[20] ^= 1;
    for (const std::string& damaged : {std::string(), std::string("{"), good.substr(0, 40), changed}) {
        for (const std::filesystem::path& path : {record, backup}) {
            Files::Replace(path, damaged);
            // The first round damages the record, so the backup must answer. The second damages
            // the backup without another save, so it passes only if the load before it has
            // repaired the record. SaveUID then makes both whole for the next kind of damage.
            EXPECT_EQ(Load(), "me,my secret");
            if (path == backup)
                identity.SaveUID();
        }
    }
    std::filesystem::remove(record);
    EXPECT_EQ(Load(), "me,my secret");
    std::filesystem::remove(backup);
    EXPECT_EQ(Load(), "me,my secret") << "The backup has replaced the record.";
    EXPECT_FALSE(log.Has("secret"));
}

TEST_F(PlayerIdentityTest, IsNeverTakenForANewPlayer)
{
    identity.SaveUID();
    const std::filesystem::path keys = folder.path / "KeyChain";
    std::filesystem::rename(keys, folder.path / "Lost");
    EXPECT_THROW(Load(), std::runtime_error) << "without its key";
    std::filesystem::rename(folder.path / "Lost", keys);
    EXPECT_EQ(Load(), "me,my secret") << "A later try goes well.";

    Files::Replace(record, "");
    Files::Replace(backup, "");
    EXPECT_THROW(Load(), std::runtime_error);
    // Deleting is the way out when neither file can be read: afterwards the player counts as new
    // instead of getting an exception.
    EXPECT_TRUE(PlayerIdentity::DeleteUIDFile());
    EXPECT_EQ(Load(), "new player");
    EXPECT_FALSE(PlayerIdentity::DeleteUIDFile());
    identity.SaveUID();
    EXPECT_TRUE(PlayerIdentity::DeleteUIDFile());
    EXPECT_TRUE(std::filesystem::exists(record.string() + ".old.old")) << "Neither is lost.";
}

TEST_F(PlayerIdentityTest, TellsIfItCannotBeKept)
{
    // A directory that isn't empty now has the record's name, so no file can take its place.
    std::filesystem::create_directories(record / "in the way");
    EXPECT_THROW(identity.SaveUID(), std::runtime_error);
}

TEST_F(PlayerIdentityTest, TakesOverPlainRecords)
{
    Files::Replace(record, R"({"u":"me","s":"my secret"})");
    EXPECT_EQ(Load(), "me,my secret");
    // Loading a plain record also rewrites it, so the secret is no longer readable there; the next
    // load has to cope with the new form.
    EXPECT_EQ(Files::Read(record)->find("secret"), std::string::npos);
    EXPECT_EQ(Load(), "me,my secret");
}

} // namespace
