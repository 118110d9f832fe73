/*
 * Enters and leaves the range level ten times through the asset manager and checks that the later
 * visits leave nothing more in memory than the first. The fixture prepares the folders, the packs
 * and the server's picture, and loads the level data that Enter() looks up. Enter() and Leave()
 * each wait for their task and then let three seconds pass, so that Count() meets a settled state.
 */
#include "content/AssetBundleRef.h"
#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "data/LocalStorageManager.h"
#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/graphics/Renderer.h"
#include "exhibits/range/PictureBoard.h"
#include "tests/content/game/InstalledPack.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// The range as a player has it: a level in content packs, and a picture that the server sends.
class RangeLevelTest : public StandInTest
{
protected:
    RangeLevelTest()
    {
        Files::packageFolder = "sample";
        LocalStorageManager::cacheFolder = "cache";
        std::filesystem::copy("sample/pictures", serverFolder.path / "content/pictures");
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        consts.contentContexts = {"/pictures:/pictures/"};
        consts.dynamicOfferRemoteContentCacheTimeout = 1;
        InstallPacks("sample", {"common", "range"});
        const auto provider = PackageFileProvider::Create("");
        LevelData::Instance()->LoadData(*provider);
        Await(*provider->Finalize());
    }
    ~RangeLevelTest() override { Files::packageFolder.clear(); }

    static void Enter()
    {
        auto& manager = *GameAssetManager::Instance();
        Run(manager.LoadLevelDataAsync("Range", LevelData::Instance()->LevelDefinition("Range")->assetPaths, nullptr, ""));
        const auto& board = World::FindObject<PictureBoard>()->GetSceneObject().RequireComponent<Renderer>();
        // The end of the level's task doesn't tell whether the server's picture has arrived, so
        // the texture is awaited as well.
        AwaitThat([&] { return board.ownValues.GetTexture("_MainTex") != nullptr; });
        Pass(3);
    }
    static void Leave()
    {
        Run(GameAssetManager::Instance()->UnloadLevelDataAsync());
        Pass(3);
    }

    /// Objects, open bundles, and references to assets.
    static std::string Count()
    {
        // One string holds all three numbers, so a single comparison covers them and a failure
        // shows which one changed.
        const auto bundles = AssetManager::Instance()->BundleRefArray();
        int references = 0;
        for (const auto& asset : AssetManager::Instance()->AssetRefArray())
            references += asset->AssetRefCount();
        return fmt::format("{} {} {}", World::FindAllLoaded<Object>().size(), std::ranges::count_if(bundles, &AssetBundleRef::Bundle),
                           references);
    }

    const LogCapture log;

private:
    static void Run(Task<> task) { Await(World::StartTask(std::move(task))); }
    static void Pass(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.1f)
            World::Frame(0.1f);
    }
};

TEST_F(RangeLevelTest, LeavesNothingBehind)
{
    Enter();
    for (const char* stand : {"Targets", "Far targets"})
        EXPECT_TRUE(World::FindSceneObject(stand)->GetComponentInChildren<IGameAssetInstance>()) << stand;
    Leave();
    // The first visit sets the measure, since it may fill caches that stay. The nine after it must
    // not change the count.
    const std::string left = Count();
    for (int i = 0; i < 9; ++i) {
        Enter();
        Leave();
    }
    EXPECT_EQ(Count(), left);
    // The text after << is evaluated only when the check fails, so lines[0] is never read from an
    // empty list.
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

} // namespace
