/*
 * Checks how tasks end, be it by finishing, with their owner, through a predicate or by an
 * exception, and how they wait for handles. Count supplies tasks that run up to their first wait
 * when started and then advance once per World::Frame, so steps and the running counts show how
 * far they got. The fixture gives each test a reset World and a fresh owner.
 */
#include "core/CoroutineManager.h"

#include "core/WaitingMark.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"

namespace
{

class CoroutineManagerTest : public testing::Test
{
protected:
    CoroutineManagerTest()
    {
        World::Reset();
        owner = &SceneObject::Create("Menu");
    }

    // The lambda takes its state as parameters because these are kept in the coroutine, whereas
    // captures would die with the lambda at the end of the statement. steps goes in by reference,
    // so the tasks of one test add to the same count.
    Task<> Count(int frames)
    {
        return [](int& steps, int frames) -> Task<> {
            while (frames-- > 0) {
                ++steps;
                co_await NextFrame{};
            }
        }(steps, frames);
    }

    SceneObject* owner;
    int steps = 0;
};

} // namespace

TEST_F(CoroutineManagerTest, AnOwnerIsBusyWhileItsTasksRun)
{
    ICoroutineManagerImpl tasks(*owner);
    CoroutineManager& manager = tasks.GetCoroutineManager();
    EXPECT_EQ(manager.GetName(), "MenuCoroutineProxy");
    owner->SetActive(false); // The tasks go on.

    manager.StartManagedCoroutine(Count(0));
    EXPECT_EQ(tasks.RunningCoroutines(), 0);
    manager.StartManagedCoroutine(Count(1));
    manager.StartManagedCoroutine("map", Count(2));
    EXPECT_EQ(tasks.RunningCoroutines(), 2);
    EXPECT_EQ(manager.RunningCoroutines("map"), 1);
    World::Frame(0.1f);
    EXPECT_EQ(tasks.RunningCoroutines(), 1);
    World::Frame(0.1f);
    EXPECT_EQ(tasks.RunningCoroutines(), 0);
    // Two steps at the start and one in the first frame: a step comes before its wait.
    EXPECT_EQ(steps, 3);

    // The manager sits on an object of its own; once that is gone, the next request gets a new
    // one.
    World::DestroyImmediate(&manager.GetSceneObject());
    EXPECT_TRUE(tasks.GetCoroutineManager().StartManagedCoroutine(Count(1)).IsRunning());
}

TEST_F(CoroutineManagerTest, TasksEndWithTheirOwner)
{
    Scene& level = Scene::Create("Level"); // Beside the menus, whose scene stays the active one.
    level.Adopt(*owner);
    ICoroutineManagerImpl tasks(*owner);
    const Ref<CoroutineManager> manager = &tasks.GetCoroutineManager();
    EXPECT_EQ(manager->GetSceneObject().GetScene(), &level);
    owner->SetActive(false);
    const TaskHandle task = manager->StartManagedCoroutine(Count(9));
    World::Destroy(owner);
    World::Frame(0.1f);
    EXPECT_FALSE(task.IsRunning());
    EXPECT_FALSE(manager);
}

TEST_F(CoroutineManagerTest, TheLastOfSeveralOperationsEndsTheWait)
{
    const auto handle = std::make_shared<ZubYieldInstruction>("load");
    // The optionals let each mark end at a chosen moment.
    std::optional<WaitingMark> first(handle);
    std::optional<WaitingMark> second(handle);
    first.reset();
    EXPECT_TRUE(handle->KeepWaiting());
    second.reset();
    EXPECT_FALSE(handle->KeepWaiting());
}

TEST_F(CoroutineManagerTest, APredicateEndsATaskForGood)
{
    auto& manager = owner->AddComponent<CoroutineManager>();
    bool allowed = false;
    const auto mayGoOn = Callback<bool()>(Bind([&] { return allowed; }));
    // The predicate is asked before the first step, so nothing runs.
    EXPECT_FALSE(manager.StartManagedCoroutine(Count(9), mayGoOn).IsRunning());
    EXPECT_EQ(steps, 0);
    allowed = true;
    const TaskHandle task = manager.StartManagedCoroutine(Count(9), mayGoOn);
    World::Frame(0.1f);
    EXPECT_EQ(steps, 2);
    allowed = false;
    World::Frame(0.1f);
    // The task was ended in the frame before, so a predicate that turns true again can't revive
    // it.
    allowed = true;
    World::Frame(0.1f);
    EXPECT_EQ(steps, 2);
    EXPECT_EQ(manager.RunningCoroutines(), 0);
}

TEST_F(CoroutineManagerTest, ATaskThatFailsLeavesItsOwnerFree)
{
    auto& manager = owner->AddComponent<CoroutineManager>();
    const auto fail = []() -> Task<> {
        // Delays the exception until World::Frame resumes the task.
        co_await NextFrame{};
        throw std::runtime_error("no map");
    };
    LogCapture log;
    manager.StartManagedCoroutine(fail());
    World::Frame(0.1f);
    EXPECT_TRUE(log.Has("no map", LogLevel::Error));
    EXPECT_EQ(manager.RunningCoroutines(), 0);
}

TEST_F(CoroutineManagerTest, TasksWaitForHandles)
{
    EXPECT_FALSE(ZubYieldInstructionOf<int>("idle").KeepWaiting());
    const auto handle = std::make_shared<ZubYieldInstructionOf<int>>("load", true);
    EXPECT_EQ(handle->ToString(), "YI : YieldInstructionParam : load");
    int result = 0;
    const auto wait = [](std::shared_ptr<ZubYieldInstructionOf<int>> load, int* loaded) -> Task<> {
        co_await load;
        *loaded = load->returnParam;
    };
    const TaskHandle task = World::StartTask(wait(handle, &result));
    World::Frame(0.1f);
    // A value alone doesn't end the wait. It has to be there before ClearWaiting, since the task
    // reads it on resuming.
    handle->returnParam = 7;
    EXPECT_TRUE(task.IsRunning());
    handle->ClearWaiting();
    World::Frame(0.1f);
    EXPECT_EQ(result, 7);
}
