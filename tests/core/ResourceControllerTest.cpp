/*
 * Checks that a resource controller is busy for as long as coroutines started on it run, and that
 * they can be counted by name or all together. One controller is placed in a scene by hand, the
 * other comes into being when its instance is asked for, and both pass through the same template.
 */
#include "core/ResourceController.h"

namespace
{

class DoorController final : public ResourceController<DoorController>
{
    REFLECTED_OBJECT(DoorController)
};

class MatchController final : public ResourceControllerAuto<MatchController>
{
    REFLECTED_OBJECT(MatchController)
};

template<class Controller>
void TestBusy(Controller& controller)
{
    const auto wait = [](int frames) -> Task<> {
        for (int i = 0; i < frames; ++i)
            co_await NextFrame{};
    };
    EXPECT_FALSE(controller.ResourceBusy());
    controller.StartCoroutine("exit", wait(1));
    controller.StartCoroutine(wait(2));
    // The counts below must not drop: tasks go on although their object is inactive.
    controller.GetSceneObject().SetActive(false);
    EXPECT_EQ(controller.RunningCoroutines("exit"), 1);
    EXPECT_EQ(controller.RunningCoroutines("enter"), 0);
    EXPECT_EQ(controller.RunningCoroutines(), 2);
    World::Frame(0);
    EXPECT_EQ(controller.RunningCoroutines(), 1);
    World::Frame(0);
    EXPECT_FALSE(controller.ResourceBusy());
}

TEST(ResourceController, IsBusyWhileItsTasksRun)
{
    World::Reset();
    SceneObject::Create("Level").AddComponent<DoorController>();
    TestBusy(*DoorController::Instance());
    TestBusy(*MatchController::Instance());
    EXPECT_EQ(SingletonGlobals::FilterSingletons<ICoroutineManager>().size(), 2);
}

DESCRIBE(DoorController, MonoSingletonBase){};
DESCRIBE(MatchController, MonoSingletonBase){};

} // namespace
