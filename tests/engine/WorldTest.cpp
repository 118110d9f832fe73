/*
 * Checks which calls the components of a world get, in which order, and what becomes of objects,
 * routines and callbacks when something is destroyed. Most tests build a few objects with
 * recorders, run frames by hand and compare the text of Recorder::TakeCalls, which hands over the
 * calls since it was last asked and forgets them. So a test that cares only about later calls
 * takes the earlier ones first and drops them. The world is shared by the whole program, and the
 * fixture resets it before each test. Frames of zero seconds are used where no physics step should
 * come in between.
 */
#include "engine/World.h"

#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "tests/support/Recorder.h"

namespace
{

class WorldTest : public testing::Test
{
protected:
    // Runs before the body of each test, so that nothing made by the test before is still found or
    // called.
    WorldTest() { World::Reset(); }

    static Recorder& Record(std::string name, Transform* parent = nullptr)
    {
        return SceneObject::Create(std::move(name), parent).AddComponent<Recorder>();
    }
    /// An inactive object with a recorder.
    static SceneObject& Prepare(std::string name, Transform* parent = nullptr)
    {
        // The object is switched off before the recorder is added, so the recorder gets no create
        // call until the object becomes active.
        SceneObject& object = SceneObject::Create(std::move(name), parent);
        object.SetActive(false);
        object.AddComponent<Recorder>();
        return object;
    }
};

TEST_F(WorldTest, CallsOfOneLife)
{
    Recorder& recorder = Record("a");
    // Both calls come at once while the component is added. The start waits for the next frame.
    EXPECT_EQ(Recorder::TakeCalls(), "a:create a:enable");
    World::Frame(0.05f);
    EXPECT_EQ(Recorder::TakeCalls(), "a:start a:frame a:late");
    World::Frame(0.03f); // 0.08 s make 4 physics steps, of which the first 2 came before the start.
    // The first frame spent 0.04 s on two steps and kept 0.01 s, which together with 0.03 s makes
    // the two steps here.
    EXPECT_EQ(Recorder::TakeCalls(), "a:physics a:physics a:frame a:late");
    recorder.SetEnabled(false);
    World::Frame(0.02f);
    recorder.SetEnabled(true);
    // Nothing came from the frame in between. The next check also shows that being enabled again
    // brings no second start.
    EXPECT_EQ(Recorder::TakeCalls(), "a:disable a:enable");
    World::Destroy(&recorder.GetSceneObject());
    World::Frame(0);
    // Destroy takes effect at the end of the frame, so the object still gets its frame and late
    // calls, and is disabled before it is destroyed.
    EXPECT_EQ(Recorder::TakeCalls(), "a:frame a:late a:disable a:destroy");
    World::Frame(0);
    EXPECT_EQ(Recorder::TakeCalls(), "");
}

TEST_F(WorldTest, ObjectsThatBecomeActiveTogether)
{
    SceneObject& top = Prepare("top");
    SceneObject& child = SceneObject::Create("child", &top.GetTransform());
    // The label stands in the calls in place of the object's name, which tells apart two recorders
    // on one object.
    child.AddComponent<Recorder>().label = "first";
    child.AddComponent<Recorder>().label = "second";
    Prepare("sleeper", &top.GetTransform());
    Record("last", &top.GetTransform()).SetEnabled(false);
    EXPECT_EQ(Recorder::TakeCalls(), "");

    top.SetActive(true);
    // Everybody is created before anybody is enabled, parents before children. "last" is created
    // although it is disabled, and "sleeper" stays silent because its own switch is still off.
    EXPECT_EQ(Recorder::TakeCalls(), "top:create first:create second:create last:create top:enable first:enable second:enable");
    World::Frame(0);
    EXPECT_EQ(Recorder::TakeCalls(), "top:start first:start second:start top:frame first:frame second:frame "
                                     "top:late first:late second:late");
    World::DestroyImmediate(&top);
    // Here too one round is finished before the next begins. "last" was never enabled and so isn't
    // disabled, and "sleeper" was never created and so isn't destroyed.
    EXPECT_EQ(Recorder::TakeCalls(), "top:disable first:disable second:disable "
                                     "top:destroy first:destroy second:destroy last:destroy");
}

TEST_F(WorldTest, PhysicsStepsHaveTheirOwnTime)
{
    struct Case {
        float frame, scale, step;
    };
    // A frame of 1/60 s is shorter than a step, so some frames have none, while 0.1 s holds about
    // five. In the last case 0.2 s at half speed make 0.1 s of game time, or about 50 steps of
    // 0.002 s.
    for (const auto [frame, scale, step] : {Case{1 / 60.f, 1, 0.02f}, {0.1f, 1, 0.02f}, {0.3f, 1, 0.02f}, {0.2f, 0.5f, 0.002f}}) {
        World::Reset();
        Time::scale = scale;
        Time::fixedStep = step;
        double last = 0, passed = 0, nextShot = 0;
        int shots = 0;
        // The references are kept in the lambda and not in the coroutine, so the lambda must live
        // for as long as the task is resumed. Here both last until the end of the round.
        const auto shoot = [&]() -> Task<> {
            for (;;) {
                co_await PhysicsStep{};
                EXPECT_GT(Time::time, last);
                last = Time::time;
                passed += Time::delta;
                if (Time::time < nextShot)
                    continue;
                // One shot in 0.1 s makes about 100 in ten seconds, however many steps fall into a
                // frame. Were the time to stand still during the steps of one frame, long frames
                // would lose shots.
                nextShot = Time::time + 0.1;
                ++shots;
            }
        };
        World::StartTask(shoot());
        while (Time::time < 9.99)
            World::Frame(frame);
        // The tolerance leaves room for a step that is still owed when the last frame ends.
        EXPECT_NEAR(passed, Time::time, 0.05) << frame;
        EXPECT_NEAR(shots, 100, 4) << frame;
    }
}

TEST_F(WorldTest, FrameOrderGoesBeforeTheOrderOfEnabling)
{
    Record("a");
    // Added second, yet first in each round of calls. Those of equal order follow in the order in
    // which they were enabled.
    SceneObject::Create("b").AddComponent<EarlyRecorder>();
    Record("c");
    Recorder::TakeCalls();
    World::Frame(0);
    EXPECT_EQ(Recorder::TakeCalls(), "b:start a:start c:start b:frame a:frame c:frame b:late a:late c:late");
}

// In each case a changes something during one of its calls. The expected text holds the calls of
// that frame and, after the bar, those of the next, where the lasting effect shows.
TEST_F(WorldTest, CallsMayChangeTheWorld)
{
    struct Case {
        const char* call;
        std::function<void(Recorder& self, Recorder& other)> change;
        const char* expected;
    };
    // Whoever is destroyed at once or deactivated gets no further call in that frame, while
    // Destroy lets the late call pass. An object made during a frame call gets its start and late
    // call in the same frame, but its first frame call in the next. Being switched off and on
    // moves a component to the end of the order, so b comes before a from then on. What is given
    // to During runs at every such call, so the fourth case takes itself back first, or it would
    // make another c in each frame.
    const Case cases[] = {
        {"frame", [](Recorder& self, Recorder&) { World::DestroyImmediate(&self.GetSceneObject()); },
         "a:frame a:disable a:destroy b:frame b:late | b:frame b:late"},
        {"frame", [](Recorder& self, Recorder&) { World::Destroy(&self); },
         "a:frame b:frame a:late b:late a:disable a:destroy | b:frame b:late"},
        {"frame", [](Recorder&, Recorder& other) { other.GetSceneObject().SetActive(false); }, "a:frame b:disable a:late | a:frame a:late"},
        {"frame", [](Recorder& self, Recorder&) { self.During("", {}), Record("c"); },
         "a:frame c:create c:enable b:frame c:start a:late b:late c:late | a:frame b:frame c:frame a:late b:late c:late"},
        {"late", [](Recorder& self, Recorder&) { self.GetSceneObject().SetActive(false), self.GetSceneObject().SetActive(true); },
         "a:frame b:frame a:late a:disable a:enable b:late | b:frame a:frame b:late a:late a:disable a:enable"},
    };
    for (const Case& each : cases) {
        World::Reset();
        Recorder& a = Record("a");
        Recorder& b = Record("b");
        // Uses up the start calls, so that they don't appear in the expected texts.
        World::Frame(0);
        Recorder::TakeCalls();

        a.During(each.call, [&] { each.change(a, b); });
        World::Frame(0);
        const std::string first = Recorder::TakeCalls();
        World::Frame(0);
        EXPECT_EQ(first + " | " + Recorder::TakeCalls(), each.expected);
    }
}

/// Makes copies of itself in one of its first calls.
class Hydra final : public Component
{
    REFLECTED_OBJECT(Hydra)

public:
    void WhenCreated() override { Grow(ComponentCall::Created); }
    void WhenEnabled() override { Grow(ComponentCall::Enabled); }
    void WhenStarted() override { Grow(ComponentCall::Started); }

    int heads = 0;
    // Chooses which of the three calls multiplies. It is static, so the copies see it too.
    static inline ComponentCall grows{};

private:
    void Grow(ComponentCall call)
    {
        for (int i = 0; i < heads && call == grows; ++i)
            World::Instantiate(GetSceneObject());
    }
};

// Copies must take over the number of heads. With the default of zero they would make nothing, and
// the growth would end after one generation.
DESCRIBE(Hydra, Component){.fields = {FIELD(heads)}};

TEST_F(WorldTest, ObjectsThatMakeEachOtherDontHoldUpTheFrame)
{
    // One head makes an endless chain and three make an endless tree, in each of the three calls.
    // The world has to break off both.
    for (const ComponentCall call : {ComponentCall::Created, ComponentCall::Enabled, ComponentCall::Started})
        for (const int heads : {1, 3}) {
            World::Reset();
            const LogCapture log;
            Hydra::grows = call;
            SceneObject& object = SceneObject::Create("Lerna");
            // Keeps WhenCreated from running inside AddComponent, before the number of heads is
            // set.
            object.SetActive(false);
            object.AddComponent<Hydra>().heads = heads;
            object.SetActive(true);
            World::Frame(0.1f);
            EXPECT_TRUE(log.Has("Hydra of \"Lerna\" makes objects that make each other without end", LogLevel::Error));
            // One error for the whole avalanche, not one for each copy.
            EXPECT_EQ(log.Count(LogLevel::Error), 1);
            const std::size_t count = World::FindAllLoaded<Hydra>().size();
            World::Frame(0.1f);
            // The objects left over must not go on multiplying in the next frame.
            EXPECT_EQ(World::FindAllLoaded<Hydra>().size(), count);
        }
}

TEST_F(WorldTest, AnExceptionEndsOneCallAlone)
{
    Recorder& thrower = Record("a");
    Recorder& victim = Record("b");
    Record("c");
    // Throws, as the object has no such component.
    thrower.During("frame", [&] { thrower.GetSceneObject().RequireComponent<EarlyRecorder>(); });
    victim.During("frame", [&] {
        // Destroys itself in the middle of its own call. Asking for its object afterwards throws,
        // but doesn't touch freed memory, because that stays until the frame ends.
        World::DestroyImmediate(&victim.GetSceneObject());
        victim.GetSceneObject();
    });
    Recorder::TakeCalls();
    const LogCapture log;
    World::Frame(0);
    // a still gets its late call after its exception, and c isn't affected by either of the two.
    EXPECT_EQ(Recorder::TakeCalls(), "a:start b:start c:start a:frame b:frame b:disable b:destroy c:frame a:late c:late");
    EXPECT_TRUE(log.Has("Recorder of \"a\": \"a\" has no EarlyRecorder.", LogLevel::Error));
    EXPECT_TRUE(log.Has("SceneObject", LogLevel::Error));
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
}

TEST_F(WorldTest, DestroyedObjectsReadAsNull)
{
    Recorder& recorder = Record("a");
    const Ref<Recorder> component = &recorder;
    const Ref<SceneObject> object = &recorder.GetSceneObject();
    const Ref<Transform> child = &SceneObject::Create("child", &recorder.GetTransform()).GetTransform();

    World::Destroy(object);
    // Destroy only marks the object. Until the frame ends, references to it, its component and its
    // child stay valid, and searches still find them.
    EXPECT_TRUE(object && component && child) << "The frame has not ended yet.";
    EXPECT_EQ(World::FindSceneObject("child"), &child->GetSceneObject());
    World::Frame(0);
    // The child was never destroyed by name, but goes with its parent.
    EXPECT_FALSE(object || component || child);
    EXPECT_EQ(World::FindObject<Recorder>(), nullptr);
    EXPECT_TRUE(Scene::GetActive().GetRoots().empty());
}

TEST_F(WorldTest, NothingJoinsADestroyedObject)
{
    SceneObject& object = SceneObject::Create("a");
    World::DestroyImmediate(&object); // Its memory stays until the frame ends.
    EXPECT_THROW(object.AddComponent<Recorder>(), std::logic_error);
    EXPECT_THROW(object.GetTransform(), std::logic_error);
    Recorder& recorder = Record("b");
    // Taken beforehand, since a destroyed object no longer hands out its transform.
    Transform& transform = recorder.GetTransform();
    World::DestroyImmediate(&recorder.GetSceneObject());
    EXPECT_THROW(SceneObject::Create("c", &transform), std::logic_error);
}

TEST_F(WorldTest, CallbackToADestroyedComponentIsSafe)
{
    // The callback doesn't keep its component alive. The object goes at the end of the first
    // frame, and the call below comes after yet another one.
    Callback<bool()> callback = Bind(&Record("a"), [](Recorder& self) { return self.GetSceneObject().IsActive(); });
    EXPECT_TRUE(callback());
    World::Destroy(World::FindSceneObject("a"));
    World::Frame(0);
    World::Frame(0);
    EXPECT_THROW(callback(), std::logic_error); // There is no scene object any more.
}

TEST_F(WorldTest, Searches)
{
    // The tree is top with sleeper and last, and below under sleeper. Sleeper is off, so below is
    // inactive as well, though its own switch is on.
    SceneObject& top = SceneObject::Create("top");
    SceneObject& sleeper = Prepare("sleeper", &top.GetTransform());
    SceneObject& below = SceneObject::Create("below", &sleeper.GetTransform());
    Recorder& deep = below.AddComponent<EarlyRecorder>();
    Recorder& last = Record("last", &top.GetTransform());
    // A template turns up in FindAllLoaded alone, not in FindObject.
    Recorder& model = SceneObject::CreateTemplate("template").AddComponent<Recorder>();

    EXPECT_EQ(top.GetComponentInChildren<Recorder>(), &last);
    EXPECT_EQ(top.GetComponentInChildren<Recorder>(true), sleeper.GetComponent<Recorder>());
    EXPECT_EQ(top.GetComponentsInChildren<Recorder>(), std::vector{&last});
    // The order goes down into each child before its next sibling. An EarlyRecorder is found as a
    // Recorder too.
    EXPECT_EQ(top.GetComponentsInChildren<Recorder>(true), (std::vector{sleeper.GetComponent<Recorder>(), &deep, &last}));
    // The search upwards begins at the object itself.
    EXPECT_EQ(below.GetComponentInParent<Recorder>(true), &deep);
    EXPECT_EQ(below.GetComponentInParent<Recorder>(), nullptr);
    EXPECT_EQ(World::FindObject<Recorder>(), &last);
    EXPECT_EQ(World::FindObject<EarlyRecorder>(), nullptr);
    EXPECT_EQ(World::FindAllLoaded<Recorder>(), (std::vector{sleeper.GetComponent<Recorder>(), &deep, &last, &model}));
    EXPECT_EQ(World::FindSceneObject("below"), nullptr);
    EXPECT_EQ(World::FindSceneObject("top/last"), &last.GetSceneObject());
    // Each part of a path must match a whole name, although "stop/last" ends in "top/last".
    EXPECT_EQ(World::FindSceneObject("stop/last"), nullptr);
}

TEST_F(WorldTest, ObjectsWithManyComponentsAreSearchedLikeOthers)
{
    SceneObject& object = SceneObject::Create("object");
    // The transform counts as the first component, so the object has nine at the beginning.
    std::vector<Component*> all{&object.GetTransform()};
    std::vector<EarlyRecorder*> early;
    for (int i = 0; i < 4; ++i) {
        all.push_back(&object.AddComponent<Recorder>());
        all.push_back(early.emplace_back(&object.AddComponent<EarlyRecorder>()));
    }
    while (!early.empty()) {
        // Each round removes the foremost EarlyRecorder. The others must keep their order, and the
        // search by type must no longer find the one removed.
        EXPECT_TRUE(std::ranges::equal(object.GetComponents(), all));
        EXPECT_EQ(object.GetComponentsInChildren<EarlyRecorder>(), early);
        std::erase(all, early.front());
        World::DestroyImmediate(early.front());
        early.erase(early.begin());
    }
    EXPECT_EQ(object.GetComponent<EarlyRecorder>(), nullptr);
}

// Counts once as soon as it is started and once more in each frame. The number is taken by
// reference and must outlive the routine.
const auto Count = [](int& count) -> Task<> {
    for (;;) {
        ++count;
        co_await NextFrame{};
    }
};

TEST_F(WorldTest, RoutinesEndWithTheirObject)
{
    int counts[3] = {};
    Recorder& recorder = Record("a");
    recorder.StartRoutine(Count(counts[0]));
    Record("b").StartRoutine(Count(counts[1]));
    World::StartTask(Count(counts[2]));
    World::Frame(0);
    recorder.SetEnabled(false);
    World::Frame(0);
    // One from the start and two from the frames.
    EXPECT_EQ(counts[0], 3) << "A routine goes on while its component is disabled.";

    recorder.GetSceneObject().SetActive(false);
    const LogCapture log;
    // A refused routine doesn't even run up to its first wait, so the count stays.
    EXPECT_FALSE(recorder.StartRoutine(Count(counts[0])).IsRunning());
    EXPECT_TRUE(log.Has("inactive", LogLevel::Error));
    recorder.GetSceneObject().SetActive(true);
    World::DestroyImmediate(World::FindObject<Recorder>());
    World::DestroyImmediate(World::FindSceneObject("b"));
    World::Frame(0);
    // Deactivating the object ended its routine for good, and activating it again didn't bring it
    // back.
    EXPECT_EQ(counts[0], 3);
    EXPECT_EQ(counts[1], 3);
    // A task of the world belongs to no object and has counted the third frame as well.
    EXPECT_EQ(counts[2], 4);
}

TEST_F(WorldTest, ADestroyedComponentStartsNoRoutine)
{
    int count = 0;
    const LogCapture log;
    // In the first two rounds the component starts the routine while it is being destroyed, in the
    // third right after it has destroyed itself in a frame.
    for (const char* call : {"disable", "destroy", "frame"}) {
        Recorder& recorder = Record("a");
        recorder.During(call, [&] {
            World::DestroyImmediate(&recorder);
            recorder.StartRoutine(Count(count));
        });
        World::Frame(0);
        // Brings about the disable and destroy calls of the first two rounds.
        World::DestroyImmediate(World::FindObject<Recorder>());
        World::Frame(0);
        World::Frame(0);
        EXPECT_EQ(count, 0) << call;
    }
}

TEST_F(WorldTest, QuittingAsksAndTellsEverybody)
{
    Record("a");
    Record("b").SetEnabled(false);
    World::SetPaused(true);
    World::SetPaused(false);
    World::SetFocused(false);
    // b is disabled and hears nothing of pause, resume and loss of focus.
    EXPECT_EQ(Recorder::TakeCalls(), "a:create a:enable b:create b:enable b:disable a:pause a:resume a:unfocus");

    bool mayQuit = false;
    World::GetQuitQueries().Add(Bind([] { return true; }));
    // One refusal among the three is enough, wherever it stands.
    World::GetQuitQueries().Add(Bind([&] { return mayQuit; }));
    World::GetQuitQueries().Add(Bind([] { return true; }));
    World::Quit(3);
    World::Frame(0);
    EXPECT_FALSE(World::GetExitCode());
    mayQuit = true;
    // The query would agree now, but nobody has asked to quit again.
    World::Frame(0);
    EXPECT_FALSE(World::GetExitCode()) << "The refusal stands.";
    Recorder::TakeCalls();
    World::Quit(3);
    World::Frame(0);
    EXPECT_EQ(World::GetExitCode(), 3);
    // The frame is carried through before those that are enabled are told.
    EXPECT_EQ(Recorder::TakeCalls(), "a:frame a:late a:quit");
}

TEST_F(WorldTest, AQuitQueryThatFailsCannotKeepTheProgram)
{
    World::GetQuitQueries().Add(Bind([]() -> bool { throw std::runtime_error("Thrown on purpose."); }));
    const LogCapture log;
    World::Quit();
    World::Frame(0);
    EXPECT_TRUE(log.Has("Thrown on purpose.", LogLevel::Error));
    // The failed query counts as consent, and the code is zero as none was given.
    EXPECT_EQ(World::GetExitCode(), 0);
    World::Frame(0);
}

} // namespace
