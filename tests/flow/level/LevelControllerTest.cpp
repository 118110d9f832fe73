/*
 * Runs a level from its creation to its end in a world of made-up scenes. The fixture provides a
 * scene named Trees and notes the level's events in one string, so a test can check their order as
 * well as their presence. Load must have brought the level to its end of loading before modes or
 * objects are tried. The tests cover a complete level, one that lacks a scene, and the change of
 * modes with its cameras.
 */
#include "flow/level/LevelController.h"

#include "engine/Log.h"
#include "flow/FlowServices.h"
#include "sceneio/SceneMarkers.h"
#include "sceneio/scenes/SceneCollection.h"

namespace
{

class LevelControllerTest : public testing::Test
{
protected:
    LevelControllerTest()
    {
        // The world is shared by all tests of the program, so objects of an earlier one must go
        // first.
        World::Reset();
        Scene::Provide("Trees", Bind([] {
                           SceneObject& root = SceneObject::CreateTemplate("Trees");
                           root.AddComponent<SceneRoot>().sceneRootName = "Trees";
                           return std::vector{&root};
                       }));
        // The loop variable is captured by value, since the listeners outlive the loop.
        for (const char* event : {"OnSceneReady", "OnLevelReady", "OnLevelAwake"})
            EventManager::AddListener(event, Bind([this, event](Component*, EventArguments*) { events += event + std::string(" "); }));
    }

    // An object that exists but is inactive counts as not shown: House is already there when the
    // first check expects false.
    static bool IsShown(const char* path) { return World::FindSceneObject(path); }
    static void Load()
    {
        // A hundred frames are the limit, so a level that never finishes fails the check below
        // instead of hanging the test.
        for (int frame = 0; frame < 100 && LevelController::IsLevelLoading(); ++frame) {
            World::Frame(0.1f);
            EXPECT_FALSE(LevelController::IsLevelPlaying());
        }
        EXPECT_FALSE(LevelController::IsLevelLoading());
    }

    std::string events;
};

TEST_F(LevelControllerTest, ShowsItsContentWhenAllIsThere)
{
    SceneObject& level = SceneObject::Create("Level");
    SceneObject& house = SceneObject::Create("House", &level.GetTransform());
    SceneObject& section = SceneObject::Create("Section", &level.GetTransform());
    section.AddComponent<DisabledOnLoad>();
    // The wall is inactive in its own right, besides being under a section that has
    // DisabledOnLoad. Both must be visible once the level is loaded.
    SceneObject::Create("Wall", &section.GetTransform()).SetActive(false);
    auto& scenes = level.AddComponent<SceneCollection>();
    scenes.scenePaths = {"scenes/Trees.json"};
    auto& controller = level.AddComponent<LevelController>();
    controller.sceneCollection = &scenes;
    // Two objects share a key. The later one, house, is what EnableObject("door") reaches, and the
    // section stays visible.
    controller.objectRefs = {{"door", &section}, {"door", &house}};

    World::Frame(0.1f);
    EXPECT_FALSE(IsShown("Level/House"));
    Load();
    EXPECT_EQ(events, "OnSceneReady OnLevelReady OnLevelAwake ");
    EXPECT_TRUE(IsShown("Level/House") && IsShown("Level/Section/Wall") && IsShown("Trees"));
    controller.EnableObject("door", false);
    // A key without an object must do no harm.
    controller.EnableObject("gate", false);
    EXPECT_TRUE(!IsShown("Level/House") && IsShown("Level/Section"));

    level.SetActive(false);
    EXPECT_FALSE(IsShown("Trees")) << "Its scenes come and go with it.";
    level.SetActive(true);
    EXPECT_TRUE(IsShown("Trees"));
    World::Destroy(&level);
    // The scene isn't expected to be gone at once; its unloading gets five frames.
    for (int frame = 0; frame < 5; ++frame)
        World::Frame(0.1f);
    EXPECT_FALSE(Scene::Find("Trees"));
}

TEST_F(LevelControllerTest, StaysDarkWithoutOneOfItsScenes)
{
    const LogCapture log;
    SceneObject& level = SceneObject::Create("Level");
    SceneObject::Create("House", &level.GetTransform());
    auto& scenes = level.AddComponent<SceneCollection>();
    // Trees can be loaded and Spawns can't. One lacking scene is enough to keep the house and the
    // loaded trees hidden and all three events from being sent.
    scenes.scenePaths = {"scenes/Spawns.json", "scenes/Trees.json"};
    level.AddComponent<LevelController>().sceneCollection = &scenes;
    Load();
    EXPECT_TRUE(LevelController::IsLevelIncomplete());
    EXPECT_TRUE(log.Has("The level Level lacks scenes/Spawns.json", LogLevel::Error));
    EXPECT_EQ(events, "");
    EXPECT_FALSE(IsShown("Level/House") || IsShown("Trees"));
}

TEST_F(LevelControllerTest, IsPlayedWithCamerasOfItsOwn)
{
    EXPECT_FALSE(LevelController::SetMode(LevelController::Mode::playing)) << "There is no level.";
    std::string calls;
    FlowServices::showCamera->Add(
        Bind([&](std::string_view camera, bool additive) { calls += fmt::format("{}{} ", additive ? "+" : "", camera); }));
    FlowServices::enableScenarioEssentials->Add(Bind([&](bool enable) { calls += enable ? "on " : "off "; }));
    SceneObject::Create("Level").AddComponent<LevelController>();
    Load();
    EXPECT_TRUE(LevelController::SetMode(LevelController::Mode::playing) && LevelController::IsLevelPlaying());
    // The level is playing already, so a second request is refused and must add nothing to the
    // calls.
    EXPECT_FALSE(LevelController::SetMode(LevelController::Mode::playing));
    EXPECT_FALSE(LevelController::SetMode(LevelController::Mode::gameOver)) << "Nothing happens there yet.";
    EXPECT_TRUE(LevelController::SetMode(LevelController::Mode::ui));
    // The first three entries come from playing, the last from ui. The refused requests leave no
    // trace.
    EXPECT_EQ(calls, "MainGame +MainGameWeapon on off ");
}

} // namespace
