/*
 * These tests load levels, each made of a scene and proxies, from an installed pack and check what
 * is visible, what is logged and what is released afterwards. Loading goes through
 * GameAssetManager as a coroutine that the helpers drive frame by frame. The manager keeps its
 * current level between calls, so the order of loads within a test matters. One test reads the
 * level list itself, through LevelData and a package folder.
 */
#include "content/GameAssetManager.h"
#include "content/ProgressData.h"
#include "content/game/LevelData.h"
#include "core/Helper.h"
#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "tests/content/game/InstalledPack.h"

namespace
{

class LevelTest : public testing::Test
{
protected:
    LevelTest()
    {
        for (const char* name : {"Yard", "Roof"})
            pack.WriteObject(fmt::format("scenes/{}.json", name), name);
        // Only these two get a SceneProxyRoot, the component by which a proxy can be hidden. Cart
        // below goes without.
        for (const char* name : {"Birds", "Rain"})
            pack.WriteObject(fmt::format("models/{}.json", name), name, "SceneProxyRoot");
        pack.WriteObject("models/Cart.json", "Cart");
        pack.Bind();
    }

    static void Run(Task<> task)
    {
        const TaskHandle running = World::StartTask(std::move(task));
        // Bounded, so that a load that hangs fails the expectation below. An error of the task
        // isn't looked at here.
        for (int i = 0; i < 100 && running.IsRunning(); ++i)
            World::Frame(0.01f);
        EXPECT_FALSE(running.IsRunning());
    }
    static void Load(const std::string& key, const std::vector<std::string>& paths, const std::shared_ptr<IProgress>& progress = nullptr)
    {
        Run(Manager().LoadLevelDataAsync(key, paths, progress, "LVL"));
    }
    static GameAssetManager& Manager() { return *GameAssetManager::Instance(); }
    // An inactive object isn't found by its path, so being found means being active.
    static bool IsActive(const char* path) { return World::FindSceneObject(path); }

    const InstalledPack pack{R"("models", "scenes")"};
    const LogCapture log;
};

TEST_F(LevelTest, HasASceneAndProxies)
{
    const auto progress = std::make_shared<ProgressData>();
    progress->AddProgressGroup("Level", "LVL");
    // The scene isn't first in the list, and the last proxy doesn't exist. That one is logged and
    // skipped, and the progress still gets to its end.
    Load("yard", {"models/Birds.json", "scenes/Yard.json", "models/Rain.json", "models/None.json"}, progress);
    EXPECT_TRUE(log.Has("The scene proxy models/None.json can't be loaded.", LogLevel::Error));
    progress->Update();
    EXPECT_TRUE(progress->ProgressTargetComplete());
    ASSERT_TRUE(Manager().LevelScene());
    EXPECT_EQ(Manager().LevelScene()->GetName(), "Yard");

    Manager().ActivateLevelRoots(false);
    // The root of the scene is hidden itself, while a proxy keeps its root active and only its
    // children go.
    EXPECT_FALSE(IsActive("Yard") || IsActive("LVL::Birds/Child") || IsActive("LVL::Rain/Child"));
    EXPECT_TRUE(IsActive("LVL::Birds"));
    Manager().ActivateLevelRoots(true);
    EXPECT_TRUE(IsActive("Yard") && IsActive("LVL::Birds/Child") && IsActive("LVL::Rain/Child"));

    // Unlike Run, this keeps the handle, since the error is what counts. The path is also the key,
    // so each call asks for another level.
    const auto fails = [](const char* path) {
        const TaskHandle loading = World::StartTask(Manager().LoadLevelDataAsync(path, {path}, nullptr, ""));
        for (int i = 0; i < 100 && loading.IsRunning(); ++i)
            World::Frame(0.01f);
        return loading.GetError() != nullptr;
    };
    EXPECT_TRUE(fails("models/None.json")) << "A level of which nothing is there isn't loaded";
    EXPECT_FALSE(fails("models/Cart.json")) << "It only can't be hidden";
}

TEST_F(LevelTest, ReadsTheListOfLevels)
{
    const TemporaryPackageFolder package;
    // Each call writes the list anew and reads it through a provider of its own. Finalize gives
    // the request to wait for, and the coroutine takes it as a parameter, so its frame holds its
    // own copy.
    const auto load = [&](std::string_view levels) {
        Files::ReplaceInCache(package.path / "data/SceneAssets.JSON", levels);
        const auto provider = PackageFileProvider::Create("");
        LevelData::Instance()->LoadData(*provider);
        Run([](std::shared_ptr<IDataFileRequest> request) -> Task<> { co_await request; }(provider->Finalize()));
    };
    load(R"([{"groupID": "yard", "assetPaths": ["scenes/Yard.json", "models/Rain.json"]}, {"groupID": "roof"}])");
    ASSERT_TRUE(LevelData::Instance()->LevelDefinition("yard"));
    EXPECT_EQ(LevelData::Instance()->LevelDefinition("yard")->assetPaths.size(), 2);
    // A repeated groupID makes the whole list invalid: not even the first "new" is taken.
    load(R"([{"groupID": "new"}, {"groupID": "new"}])");
    EXPECT_FALSE(LevelData::Instance()->LevelDefinition("new"));
    EXPECT_TRUE(LevelData::Instance()->LevelDefinition("roof")) << "What was there stays";
}

TEST_F(LevelTest, GivesBackWhatItsSceneTook)
{
    // Both levels share the Birds proxy, so its reference count tells whether a change of level
    // takes it twice.
    const std::vector<std::string> yard{"scenes/Yard.json", "models/Birds.json"}, roof{"scenes/Roof.json", "models/Birds.json"};
    Load("yard", yard);
    // The reference becomes empty once the scene is destroyed, so it can tell a kept scene from a
    // reloaded one.
    const Ref<Scene> scene = Manager().LevelScene();
    Load("yard", yard);
    EXPECT_EQ(Manager().LevelScene(), scene) << "It is there already";
    Load("roof", roof);
    EXPECT_FALSE(scene);
    EXPECT_EQ(InstalledPack::References("scenes/Yard.json"), 0);
    EXPECT_EQ(InstalledPack::References("models/Birds.json"), 1) << "Proxies stay";

    // A scene registered under its bare name is found for a path with folder and extension.
    Scene::Provide("Attic", Bind([] { return std::vector{&SceneObject::CreateTemplate("Attic")}; }));
    Load("attic", {"levels/Attic.vantor"});
    EXPECT_TRUE(IsActive("Attic")) << "No pack has it, but the game does";

    const auto count = [] { return World::FindAllLoaded<Object>().size(); };
    // This first load brings the world to the state in which every round below ends. Only then can
    // the object counts be compared, and anything left behind by a round would add up ten times.
    Load("roof", roof);
    const std::size_t objects = count();
    for (int i = 0; i < 10; ++i) {
        Load("yard", yard);
        Load("roof", roof);
    }
    EXPECT_EQ(count(), objects);

    // The old scene goes although the new one can't be loaded, so no scene is left. Hiding the
    // roots must then still work.
    Run(Manager().LoadLevelDataAsync("none", {"scenes/None.json"}, nullptr, ""));
    EXPECT_TRUE(log.Has("The scene scenes/None.json can't be loaded.", LogLevel::Error));
    EXPECT_FALSE(Manager().LevelScene());
    Manager().ActivateLevelRoots(false);
}

} // namespace
