/*
 * Checks how scenes are loaded, kept and unloaded. A test asks for loads, which take effect only
 * as World::Frame is called, and runs frames until the load it got back is done. Loads are carried
 * out one at a time, in the order asked for. Recorder components write down the calls their
 * objects get, from which the order of destruction and creation is read.
 */
#include "engine/Scene.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/Recorder.h"

namespace
{

/// Two scenes, each with an object "lamp" and an object named like the scene.
class SceneTest : public testing::Test
{
protected:
    SceneTest()
    {
        World::Reset();
        // The function captures the name by value because it runs at the load, when this loop is
        // long over.
        for (const char* name : {"yard", "cellar"})
            Scene::Provide(name, Bind([name] {
                               std::vector objects{&SceneObject::CreateTemplate("lamp"), &SceneObject::CreateTemplate(name)};
                               for (SceneObject* object : objects)
                                   object->AddComponent<Recorder>();
                               return objects;
                           }));
    }

    static std::string GetSceneNames()
    {
        std::string names;
        for (const Scene* scene : Scene::GetAll())
            names += scene->GetName() + " ";
        return names;
    }
};

TEST_F(SceneTest, LoadsOneAfterTheOther)
{
    SceneObject::Create("old").AddComponent<Recorder>();
    std::string notified;
    Scene::whenLoaded->Add(Bind([&](Scene& scene, SceneLoadMode) { notified += scene.GetName() + " "; }));
    const auto yard = Scene::Load("yard", SceneLoadMode::Replace);
    const auto cellar = Scene::Load("cellar", SceneLoadMode::Add);
    Recorder::TakeCalls();
    EXPECT_FALSE(yard->IsDone());
    EXPECT_EQ(Scene::Find("yard"), nullptr);

    while (!yard->IsDone())
        World::Frame(0);
    // The second load was asked for before the first took effect, yet it waits until that one is
    // done.
    EXPECT_FALSE(cellar->IsDone());
    EXPECT_EQ(yard->GetProgress(), 1);
    EXPECT_EQ(notified, "yard ");
    EXPECT_EQ(&Scene::GetActive(), yard->GetScene());
    const std::string calls = Recorder::TakeCalls();
    // Replace ends the old object completely before it creates a new one. After that each step
    // covers both objects before the next begins, so everything is enabled when the first start is
    // called.
    EXPECT_TRUE(calls.ends_with("old:disable old:destroy lamp:create yard:create lamp:enable yard:enable "
                                "lamp:start yard:start lamp:late yard:late"))
        << calls;

    while (!cellar->IsDone())
        World::Frame(0);
    EXPECT_EQ(GetSceneNames(), "yard cellar ");
    EXPECT_EQ(&Scene::GetActive(), yard->GetScene());
    EXPECT_EQ(World::FindSceneObject("cellar")->GetScene(), cellar->GetScene());
}

TEST_F(SceneTest, ObjectsMaySurviveAndMove)
{
    SceneObject& keeper = SceneObject::Create("keeper");
    SceneObject& below = SceneObject::Create("below", &keeper.GetTransform());
    const Ref<SceneObject> other = &SceneObject::Create("other");
    Scene::KeepThroughLoads(keeper);
    const LogCapture log;
    // An object below another cannot be kept by itself, so this only warns; it survives anyway
    // because its parent keeper does.
    Scene::KeepThroughLoads(below);
    EXPECT_TRUE(log.Has("below", LogLevel::Warning));

    const auto yard = Scene::Load("yard", SceneLoadMode::Replace);
    while (!yard->IsDone())
        World::Frame(0);
    EXPECT_FALSE(other);
    ASSERT_EQ(World::FindSceneObject("below"), &below);
    yard->GetScene()->Adopt(below);
    EXPECT_EQ(below.GetTransform().GetParent(), nullptr);
    EXPECT_EQ(below.GetScene(), yard->GetScene());

    const Ref<SceneObject> lamp = World::FindSceneObject("lamp");
    const auto unload = yard->GetScene()->Unload();
    while (!unload->IsDone())
        World::Frame(0);
    EXPECT_FALSE(lamp);
    EXPECT_EQ(yard->GetScene(), nullptr);
    // After the unload a new object still gets a scene, and it is the first root there, so keeper
    // does not stand before it in that scene.
    EXPECT_EQ(&SceneObject::Create("new").GetScene()->GetRoots()[0]->GetSceneObject(), World::FindSceneObject("new"));
}

TEST_F(SceneTest, AListenerThatThrowsHoldsUpNoLoad)
{
    Scene::whenLoaded->Add(Bind([](Scene&, SceneLoadMode) { throw std::runtime_error("Thrown on purpose."); }));
    const LogCapture log;
    Scene::Load("yard", SceneLoadMode::Add);
    const auto cellar = Scene::Load("cellar", SceneLoadMode::Add);
    // With a fixed number of frames, a load that is held up fails the checks below instead of
    // looping for ever.
    for (int frame = 0; frame < 10; ++frame)
        World::Frame(0);
    EXPECT_TRUE(cellar->GetScene());
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
}

TEST_F(SceneTest, AFailedLoadLeavesEverythingAsItWas)
{
    SceneObject::Create("old");
    const LogCapture log;
    // No scene "attic" was provided, so this load ends without a scene. The old object survives in
    // spite of Replace, and the load behind it still gets its turn.
    const auto load = Scene::Load("attic", SceneLoadMode::Replace);
    const auto next = Scene::Load("cellar", SceneLoadMode::Add);
    while (!load->IsDone())
        World::Frame(0);
    EXPECT_TRUE(log.Has("attic", LogLevel::Error));
    EXPECT_EQ(load->GetScene(), nullptr);
    EXPECT_TRUE(World::FindSceneObject("old"));
    while (!next->IsDone())
        World::Frame(0);
    EXPECT_TRUE(next->GetScene());
}

} // namespace
