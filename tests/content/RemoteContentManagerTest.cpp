/*
 * Loads pictures by id from a folder that plays the server, and checks how they are shared, kept,
 * released and refused. An id is registered with an address, a list of hashes says which version
 * of the picture is current, and the outcome comes through a callback that the fixture writes into
 * one string. Released textures stay for ten seconds, which the tests pass frame by frame.
 */
#include "content/RemoteContentManager.h"

#include "core/Hashes.h"
#include "data/LocalStorageManager.h"
#include "engine/Log.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIManager.h"

namespace
{

/// The server is a folder.
class RemoteContentManagerTest : public testing::Test
{
protected:
    RemoteContentManagerTest()
    {
        World::Reset();
        LocalStorageManager::cacheFolder = "cache";
        MetaConstsManager::metaConsts->contentContexts = {"/pictures:/pictures/"};
        MetaConstsManager::metaConsts->dynamicOfferRemoteContentCacheTimeout = 10;
        Serve("Boat.png", Image{2, 1, std::vector<std::uint8_t>(8, 255)}.EncodePng());
        Serve("Text.png", "no picture");
        // The list alternates between a key in hexadecimal and a hash. Small and capital digits
        // and a leading space are mixed to show that they are all read. "Unlisted" is left out for
        // the failure test.
        Serve("Hashes.JSON", fmt::format(R"(["{:x}", "{}", " {:X}", "{}"])", KeyOf("boat"), hash, KeyOf("text"), hash));
        for (const char* name : {"Boat", "Text", "Unlisted"})
            Remote().RegisterRemoteAsset(name, AddressOf(name));
    }

    static RemoteContentManager& Remote() { return *RemoteContentManager::Instance(); }
    // The key is made from the path in small letters, while the address has "Pictures" and the
    // name as given.
    static std::uint32_t KeyOf(std::string_view name) { return StringHelper::GetHashCode(fmt::format("pictures/{}.png", name)); }
    std::string AddressOf(std::string_view name) const { return fmt::format("file://{}/Pictures/{}.png", server.path.string(), name); }
    void Serve(const char* name, std::string_view content) const
    {
        // Both spellings are written because a file system may tell capital letters from small
        // ones.
        for (const char* spelling : {"pictures", "Pictures"})
            Files::ReplaceInCache(server.path / spelling / name, content);
    }

    void Load(const std::string& id)
    {
        Remote().LoadRemoteTexture(id, Bind([this, id](bool errorOccurred) { outcomes += id + (errorOccurred ? " failed, " : ", "); }));
    }
    std::string Wait()
    {
        // Waits for the first outcome, then runs one more frame so that others which are due join
        // it. The exchange empties the string for the next step.
        AwaitThat([&] { return !outcomes.empty(); }, 0.001f);
        World::Frame(0.001f);
        return std::exchange(outcomes, "");
    }

    static void Pass(float seconds)
    {
        // Adding 0.1f is inexact and may cost a step more or less, so the tests stay a second
        // clear of the limit of ten.
        for (float time = 0; time < seconds; time += 0.1f)
            World::Frame(0.1f);
    }

    const std::string hash = std::string(32, 'a');
    const TemporaryPersistentFolder folder;
    const TemporaryFolder server;
    const LogCapture log;
    std::string outcomes;
};

TEST_F(RemoteContentManagerTest, SharesPicturesAndKeepsThemForAWhile)
{
    Remote().RegisterRemoteAsset("Ship", AddressOf("Boat"));
    Remote().RegisterRemoteAsset("Boat", AddressOf("Text")); // It has one already.
    Load("Boat");
    Load("Ship");
    EXPECT_EQ(Wait(), "Boat, Ship, ");
    const Ref<Texture2D> texture = Remote().GetRemoteTexture("Boat");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->GetWidth(), 2);
    EXPECT_EQ(Remote().GetRemoteTexture("Ship"), texture);
    // Two ids with one address share a single texture.
    EXPECT_EQ(World::FindAllLoaded<Texture2D>().size(), 1);

    Remote().ReleaseRemoteTexture("Boat", true);
    // Twice the time passes, but "Ship" still holds the texture, so its time has not begun.
    Pass(20);
    EXPECT_TRUE(texture);
    UIManager::remoteTextureReleased->Broadcast("released", "Ship");
    Pass(9);
    EXPECT_TRUE(texture);
    // The texture is still there, so the callback runs before Load returns. Loading also stops the
    // countdown: 18 seconds after the first release it is alive, and 18 after the second it is
    // gone.
    Load("Ship");
    EXPECT_EQ(outcomes, "Ship, ") << "Within the call";
    Remote().ReleaseRemoteTexture("Ship", false);
    Pass(9);
    EXPECT_TRUE(texture) << "Its time began anew";
    Pass(9);
    EXPECT_FALSE(texture);

    // The device has a copy, which counts as long as its hash is the same.
    outcomes.clear();
    std::filesystem::remove(server.path / "Pictures/Boat.png");
    Load("Boat");
    EXPECT_EQ(Wait(), "Boat, ");
    Remote().ReleaseRemoteTexture("Boat", false);
    // Flush drops what nobody holds without waiting for the ten seconds.
    Remote().Flush();
    World::Frame(0.1f);
    EXPECT_FALSE(Remote().GetRemoteTexture("Boat"));
}

TEST_F(RemoteContentManagerTest, TellsWhatGoesWrong)
{
    Load("Nobody");
    // An id that was never registered fails within the call, so there is nothing to wait for.
    EXPECT_EQ(outcomes, "Nobody failed, ");
    const struct {
        const char* id;
        const char* message;
    } cases[] = {{"Text", "Text.png"}, {"Unlisted", "[RC] Failed to find hash for pictures/unlisted.png"}};
    for (const auto& [id, message] : cases) {
        outcomes.clear();
        Load(id);
        EXPECT_EQ(Wait(), std::string(id) + " failed, ");
        EXPECT_TRUE(log.Has(message, LogLevel::Error));
        EXPECT_FALSE(Remote().GetRemoteTexture(id));
    }
    EXPECT_FALSE(LocalStorageManager::Instance()->FileExists(AddressOf("Text"), "cache")) << "What is no picture isn't kept";

    Load("Boat");
    Remote().CancelDownload("Boat");
    // A cancelled download still calls back, as a failure, and the id can be loaded again
    // afterwards.
    EXPECT_EQ(Wait(), "Boat failed, ");
    Load("Boat");
    EXPECT_EQ(Wait(), "Boat, ");
}

TEST_F(RemoteContentManagerTest, ReadsListsOfHashes)
{
    // 17862 in hexadecimal is 96354, and FFFFFFFF becomes -1 because the keys are signed 32-bit
    // numbers. Spaces around a key are dropped.
    EXPECT_EQ(RemoteContentManager::BuildContentHashMap(R"([" 17862 ", "x", "FFFFFFFF", "y"])"),
              (RemoteContentManager::ContentHashes{{96354, "x"}, {-1, "y"}}));
    // A key without a hash, a stray letter, an empty key and broken JSON all throw, so a damaged
    // list is not used in part.
    for (const char* wrong : {R"(["17862"])", R"(["17862x", "x"])", R"(["", "x"])", "{"})
        EXPECT_THROW(RemoteContentManager::BuildContentHashMap(wrong), std::runtime_error) << wrong;

    Files::ReplaceInCache(server.path / "pictures/boats/Boat.png", "");
    // The hash is put in front of the given name. A picture without an entry gives an empty
    // result.
    EXPECT_EQ(RemoteContentManager::ConditionContentFile("file", server.path / "pictures/Boat.png"), hash + "file");
    EXPECT_FALSE(RemoteContentManager::ConditionContentFile("file", server.path / "pictures/boats/Boat.png"));

    // A damaged list is asked for again with the next picture.
    const std::string good = Files::Read(server.path / "Pictures/Hashes.JSON").value();
    Serve("Hashes.JSON", "[");
    Load("Boat");
    EXPECT_EQ(Wait(), "Boat failed, ");
    Serve("Hashes.JSON", good);
    Load("Boat");
    EXPECT_EQ(Wait(), "Boat, ");
}

} // namespace
