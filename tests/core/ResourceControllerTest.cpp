#include "core/ResourceController.h"

namespace
{

class LevelController final : public ResourceController<LevelController>
{
    REFLECTED_OBJECT(LevelController)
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
    SceneObject::Create("Level").AddComponent<LevelController>();
    TestBusy(*LevelController::Instance());
    TestBusy(*MatchController::Instance());
    EXPECT_EQ(SingletonGlobals::FilterSingletons<ICoroutineManager>().size(), 2);
}

DESCRIBE(LevelController, MonoSingletonBase){};
DESCRIBE(MatchController, MonoSingletonBase){};

} // namespace
