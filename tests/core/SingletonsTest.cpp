/*
 * Takes the singleton system through its whole life: creation on demand, lookup by name or type,
 * broadcasts, scene loads, destruction and quitting. Clock and Bell stand for singletons that
 * create themselves, Door for one that has to be found in a scene. The fixture resets the world
 * before each test, so numbers start at 0 again and no instance of an earlier test is found. The
 * later tests cover the core and the scene partitions, which build on the same system.
 */
#include "tests/core/SampleSingletons.h"

#include "core/Core.h"
#include "core/EventManager.h"
#include "core/SceneManager.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "flow/ZubApplication.h"
#include "tests/core/PooledProbe.h"

namespace
{

class SingletonsTest : public testing::Test
{
protected:
    SingletonsTest() { World::Reset(); }
};

} // namespace

TEST_F(SingletonsTest, AutoSingletonsAreMadeOnceAndNumbered)
{
    SingletonGlobals::Init();
    Clock::Create();
    // Has to find the first Clock: a second one would take number 1, which Bell gets below.
    Clock::Create();
    EXPECT_EQ(Clock::Instance()->GetName(), "[0] Clock");
    EXPECT_TRUE(Clock::Instance()->ExplicitCreate());
    EXPECT_TRUE(Clock::Instance()->foundItself);
    EXPECT_TRUE(Clock::Instance()->registeredBefore);
    // The star marks a singleton that came into being through Instance() and not through Create().
    EXPECT_EQ(Bell::Instance()->GetName(), "[1] Bell *");

    World::DestroyImmediate(&Clock::Instance()->GetSceneObject());
    EXPECT_FALSE(Clock::ValidInstance());
    EXPECT_EQ(SingletonGlobals::FindSingleton("Clock"), nullptr);
    // Numbers aren't used again: 0 went to the destroyed Clock and 1 to Bell, so the new Clock
    // gets 2.
    EXPECT_EQ(Clock::Instance()->GetName(), "[2] Clock *");
    EXPECT_EQ(Clock::InstanceDestroyCount(), 1);
}

TEST_F(SingletonsTest, NobodyGetsAHalfMadeService)
{
    Clock::isStuck = true;
    // The exception from OnCreate reaches the caller, and the unfinished Clock must be neither
    // valid nor registered. Otherwise the later call would return it instead of making a new one.
    EXPECT_THROW(Clock::Instance(), std::runtime_error);
    EXPECT_FALSE(Clock::ValidInstance());
    EXPECT_TRUE(SingletonGlobals::FilterSingletons<Clock>().empty());
    Clock::isStuck = false;
    EXPECT_TRUE(Clock::Instance()->registeredBefore);
}

TEST_F(SingletonsTest, BroadcastsFindListenersInOrderOfRegistrationOrWeight)
{
    Listener* const clock = Clock::Instance();
    Listener* const bell = Bell::Instance();
    EventManager::Create();
    EXPECT_EQ(SingletonGlobals::FilterSingletons<Listener>(), (std::vector{clock, bell}));
    // Bell weighs 100 for this key, so it overtakes Clock, which was registered first.
    EXPECT_EQ(SingletonGlobals::FilterSingletons<Listener>("ring"), (std::vector{bell, clock}));
    // EventManager is no Listener, so it appears only in this wider search.
    EXPECT_EQ(SingletonGlobals::FilterSingletons<MonoSingletonBase>().size(), 3u);
}

TEST_F(SingletonsTest, ABroadcastGoesOnAfterAnExceptionAndLeavesOutTheDead)
{
    Clock::Create();
    Bell::Create();
    EventManager::Create();
    const LogCapture log;
    std::vector<std::string_view> called;
    // The key puts Bell first. Its call destroys Clock, the next in line, and then throws. The
    // broadcast must log the error under Bell's name, pass over the dead Clock and still reach
    // EventManager.
    SingletonGlobals::Broadcast<MonoSingletonBase>(
        [&](MonoSingletonBase& singleton) {
            called.push_back(singleton.GetType().name);
            World::DestroyImmediate(Clock::NullableInstance());
            throw std::runtime_error("no");
        },
        "ring");
    EXPECT_EQ(called, (std::vector<std::string_view>{"Bell", "EventManager"}));
    EXPECT_TRUE(log.Has("Bell: no", LogLevel::Error));
}

TEST_F(SingletonsTest, SceneSingletonsAreLookedUp)
{
    EXPECT_EQ(Door::Instance(), nullptr);
    SceneObject& inactiveRoot = SceneObject::Create("closed");
    inactiveRoot.SetActive(false);
    inactiveRoot.AddComponent<Door>();
    // A Door on an inactive root object isn't found, but one on a child of that root is. The
    // failed search isn't remembered either, since the next call finds the child's Door.
    EXPECT_EQ(Door::Instance(), nullptr);
    SceneObject& inactiveChild = SceneObject::Create("child", &inactiveRoot.GetTransform());
    Door* const door = &inactiveChild.AddComponent<Door>();
    EXPECT_EQ(Door::Instance(), door);
    EXPECT_EQ(SingletonGlobals::FindSingleton(*reflect::TypeOf<Door>()), door);
}

TEST_F(SingletonsTest, ObjectsAddedByHandAreNumberedApart)
{
    SingletonGlobals::Init();
    SceneObject& object = SceneObject::Create("Shop(Clone)");
    LogCapture log;
    // Without a singleton on it the object is refused with a logged error, and it uses up no
    // number.
    SingletonGlobals::ManualAddSingleton(object);
    EXPECT_TRUE(log.Has("Shop(Clone) is not a singleton!", LogLevel::Error));
    object.AddComponent<SingletonCollection>();
    SingletonGlobals::ManualAddSingleton(object);
    // Objects added by hand count from 9000, apart from the automatic numbers, and lose the
    // "(Clone)" ending.
    EXPECT_EQ(object.GetName(), "[9000] Shop");
    EXPECT_EQ(object.GetTransform().GetParent(), &SingletonGlobals::GetRoot().GetTransform());
}

TEST_F(SingletonsTest, TheEndOfTheRootEndsThemAll)
{
    Clock::Create();
    SceneObject& door = SceneObject::Create("door");
    door.AddComponent<Door>();
    // The door was made outside the root, so it is looked up once to make it known before the root
    // goes.
    Door::Instance();
    World::DestroyImmediate(&SingletonGlobals::GetRoot());
    EXPECT_FALSE(Clock::ValidInstance());
    EXPECT_FALSE(Door::ValidInstance(false));
    EXPECT_TRUE(SingletonGlobals::FilterSingletons<MonoSingletonBase>().empty());
    // Losing the root isn't final: the next request makes a new Clock.
    EXPECT_NE(Clock::Instance(), nullptr);
}

TEST_F(SingletonsTest, DestructorsMakeNoneThatOutliveAReset)
{
    SceneObject::Create("door").AddComponent<Door>();
    // Door's destructor asks for a Bell in the middle of the reset. Nothing made that way may
    // remain, and afterwards a Bell must be obtainable as usual.
    World::Reset();
    EXPECT_TRUE(World::FindAllLoaded<SceneObject>().empty());
    EXPECT_NE(Bell::Instance(), nullptr);
}

TEST_F(SingletonsTest, SingletonsSurviveSceneLoads)
{
    Scene::Provide("other", Bind([] { return std::vector<SceneObject*>(); }));
    Clock* const clock = Clock::Instance();
    // A Ref turns null when its object is destroyed, so the check at the end shows that the
    // partition outlived the load.
    const Ref<SceneObject> partition = Zub::SceneManager::GetPartition(PartitionID::Spawned);
    const auto load = Scene::Load("other", SceneLoadMode::Replace);
    // The limit of ten frames makes a load that never finishes fail the test instead of hanging
    // it.
    for (int frame = 0; frame < 10 && !load->IsDone(); ++frame)
        World::Frame(0.1f);
    EXPECT_TRUE(load->IsDone());
    // The same pointer shows that the Clock was kept and not made anew.
    EXPECT_EQ(Clock::NullableInstance(), clock);
    EXPECT_NE(partition, nullptr);
}

TEST_F(SingletonsTest, QuittingSwitchesSingletonsOffInReverseAndMakesNoMore)
{
    ZubApplication::Create();
    Clock::Create();
    Bell::Create();
    SceneObject* const guest = &SceneObject::Create("Guest", &SceneObject::Create("Host").AddComponent<PooledProbe>().GetTransform());
    guest->AddComponent<PooledProbe>();
    // Destroys an object while others are being switched off, so quitting must cope with objects
    // that vanish along the way.
    PooledProbe::whenDisabled = Bind([guest] {
        PooledProbe::whenDisabled = nullptr;
        World::DestroyImmediate(guest);
    });
    ZubApplication::Quit();
    World::Frame(0.1f);
    EXPECT_TRUE(ZubApplication::IsQuitting());
    // Quitting is announced first. Then singletons are switched off in reverse order of creation,
    // Bell before Clock.
    EXPECT_EQ(*Clock::log, (std::vector<std::string>{"clock hears", "bell", "clock"}));
    // Nobody asked for an EventManager before, and once the application is quitting none is made.
    EXPECT_EQ(EventManager::Instance(), nullptr);
}

TEST_F(SingletonsTest, TheCoreStartsOnce)
{
    Core::createManagers = Bind([] { Clock::Create(); });
    Core::Init();
    ASSERT_TRUE(Clock::ValidInstance());
    // With the Clock gone, a second run of createManagers would show itself by making another.
    World::DestroyImmediate(&Clock::Instance()->GetSceneObject());
    Core::Init();
    EXPECT_TRUE(Core::IsInitialised());
    EXPECT_FALSE(Clock::ValidInstance());
}

TEST_F(SingletonsTest, UnusedAssetsAreGoneWhenUnloadingEnds)
{
    const Ref<SceneObject> unused = &SceneObject::Create("menu of a session that has ended");
    Core::unloadingUnusedAssets->Add(Bind([unused] { World::Destroy(unused); }));
    bool wasGone = false;
    // The values are parameters because a coroutine copies those into its frame, while captures
    // would stay in the lambda object.
    const auto unload = [](Ref<SceneObject> unused, bool* wasGone) -> Task<> {
        co_await Core::UnloadUnusedAssets();
        *wasGone = !unused;
    };
    const TaskHandle task = World::StartTask(unload(unused, &wasGone));
    EXPECT_TRUE(unused);
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_FALSE(task.IsRunning());
    EXPECT_TRUE(wasGone);
}

TEST_F(SingletonsTest, PartitionsKeepWhatIsMadeWhilePlaying)
{
    SceneObject& tank = SceneObject::Create("tank");
    tank.GetTransform().SetPosition({1, 2, 3});
    Zub::SceneManager::AddToPartition(tank, PartitionID::Spawned);
    Zub::SceneManager::AddToPartition(SceneObject::Create("gun"), PartitionID::CraftWeapons);
    EXPECT_EQ(tank.GetTransform().GetParent()->GetName(), "[6] Partition : Spawned");
    // Moving under the partition must keep the position in the world.
    EXPECT_EQ(tank.GetTransform().GetPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(Zub::SceneManager::FindInPartition(PartitionID::VFX, "tank"), nullptr);
    EXPECT_EQ(Zub::SceneManager::FindInPartitions("tank"), &tank);

    // Spawned is flushed and CraftWeapons is not. The tank is gone after the next frame.
    Zub::SceneManager::FlushPartitions();
    World::Frame(0.1f);
    EXPECT_EQ(Zub::SceneManager::FindInPartitions("tank"), nullptr);
    EXPECT_NE(Zub::SceneManager::FindInPartitions("gun"), nullptr);
    EXPECT_EQ(SingletonGlobals::FindSingleton("Zub.SceneManager"), Zub::SceneManager::Instance());
}

#include "tests/core/SampleSingletons.described.h"
