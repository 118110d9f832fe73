/*
 * Tests the animator through small figures whose clips and controllers are written as JSON in the
 * tests themselves. The fixture keeps these texts in a map and lets the asset loader read from it,
 * so clips must be added before a controller that names them is loaded. A test then runs frames of
 * a chosen length and looks at the bones, at the state of a layer, or at the words an
 * AnimationListener has gathered from events and state behaviours. The expected numbers follow
 * from the keys in the JSON, so one can't be changed without the other.
 */
#include "engine/animation/Animator.h"

#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"

/// Stands beside an animator and writes down what it hears.
class AnimationListener final : public Component
{
    REFLECTED_OBJECT(AnimationListener)

public:
    // Comes for layers marked as corrected and notes the number of the layer. Like the other notes
    // it ends in a space, so that whole sequences can be compared as one text.
    void WhenPosed(int layer) override { heard += fmt::format("posed{} ", layer); }
    void Say(const std::string& word) { heard += word + " "; }
    void Count(int number) { heard += fmt::format("{} ", number); }
    void Hear(const AnimationEvent& event) { heard += fmt::format("{}{} ", event.text, event.integer); }
    // Ends the animator's work from inside one of its own events, as Exchange replaces its
    // controller there.
    void Stop() { GetSceneObject().SetActive(false); }
    void Exchange() { GetSceneObject().RequireComponent<Animator>().SetController(next); }

    std::string heard;
    // No clip here drives it to a negative number, so reading -1 again means that the animator has
    // given the member back.
    float glow = -1;
    Ref<AnimatorController> next;
};
// Clips name these methods and the field in their text, so renaming one means changing the JSON as
// well.
DESCRIBE(AnimationListener, Component){
    .fields = {FIELD(glow)},
    .methods = {METHOD(Say), METHOD(Count), METHOD(Hear), METHOD(Stop), METHOD(Exchange)},
};

/// Takes the figure's moves, without carrying them out.
class MoveTaker final : public Component
{
    REFLECTED_OBJECT(MoveTaker)

public:
    // Taking the move here leaves the figure where it is. It merely adds up how far the animator
    // wanted to go since the last call.
    void WhenRootMoves() override { way += GetSceneObject().RequireComponent<Animator>().GetDeltaPosition(); }

    Vector3 way;
};
DESCRIBE(MoveTaker, Component){};

// Writes the calls of a state or machine into the listener beside the animator: a plus for
// entering, a dot for the first frame, a minus for leaving, and "out of" for leaving the machine.
// The figure therefore needs an AnimationListener.
class StateDiary final : public StateBehaviour
{
    REFLECTED_OBJECT(StateDiary)

public:
    void WhenEntered(Animator& animator, const AnimatorStateInfo&, int) override { Write(animator, "+" + name); }
    void EachFrame(Animator& animator, const AnimatorStateInfo&, int) override
    {
        if (frames++ == 0) // Of this animator alone.
            Write(animator, "." + name);
    }
    void WhenLeft(Animator& animator, const AnimatorStateInfo&, int) override { Write(animator, "-" + name); }
    void WhenMachineLeft(Animator& animator, int) override { Write(animator, "out of " + name); }

    static void Write(const Animator& animator, const std::string& line)
    {
        animator.GetSceneObject().RequireComponent<AnimationListener>().heard += line + " ";
    }

    std::string name;
    int frames = 0;
};
DESCRIBE(StateDiary, StateBehaviour){.fields = {FIELD(name), TRANSIENT_FIELD(frames)}};

namespace
{

constexpr std::int32_t Hash(std::string_view name)
{
    return Animator::HashOf(name);
}

struct AnimatorTest : testing::Test {
    AnimatorTest()
    {
        World::Reset();
        // The loader is bound to this fixture, and each test binds it anew. A path that isn't in
        // the map is reported as not found.
        Assets::findFile = Bind([this](const std::string& path) -> std::optional<Assets::SourceFile> {
            const auto found = files.find(path);
            return found == files.end() ? std::nullopt : std::optional(Assets::SourceFile{found->second, "test"});
        });
    }

    /// A figure with an arm, a hand on it and a leg.
    Animator& MakeFigure(const std::string& controller)
    {
        SceneObject& figure = SceneObject::Create("Figure");
        arm = &SceneObject::Create("Arm", &figure.GetTransform()).GetTransform();
        hand = &SceneObject::Create("Hand", arm).GetTransform();
        leg = &SceneObject::Create("Leg", &figure.GetTransform()).GetTransform();
        // Gives the hand a place of its own, which must come back when no clip moves it any more.
        hand->SetLocalPosition({1, 0, 0});
        // The four pointers always belong to the figure made last. A test that makes several must
        // finish with one before it makes the next, or keep its own reference.
        listener = &figure.AddComponent<AnimationListener>();
        auto& animator = figure.AddComponent<Animator>();
        animator.SetController(LoadController(controller));
        return animator;
    }
    AnimatorController* LoadController(const std::string& json)
    {
        // Each call adds a file, so the growing size of the map gives each controller a path of
        // its own.
        const std::string path = fmt::format("Controller{}.json", files.size());
        // The text passed in is the inside of a JSON object without its braces. AddClip does the
        // same for clips.
        files[path] = R"({"class": "AnimatorController", )" + json + "}";
        return Assets::Load<AnimatorController>(path);
    }
    void AddClip(const std::string& name, const std::string& json)
    {
        files[name + ".json"] = R"({"class": "AnimationClip", )" + json + "}";
    }

    static void Run(float seconds, float frame = 0.1f)
    {
        // Rounds the number of frames, since 0.3 / 0.1 needn't be exactly 3 in floating point.
        // Times that aren't a multiple of the frame are rounded too: 3.3 s in frames of 1 s are 3
        // frames.
        for (int i = 0; i < std::lround(seconds / frame); ++i)
            World::Frame(frame);
    }
    static float GetYaw(const Transform* bone)
    {
        const float yaw = bone->GetLocalRotation().GetEuler().y;
        // Brings the angle into the range from -180 to 180, so 270 reads as -90, and rounds it to
        // a tenth of a degree, so that tests can compare it exactly.
        return std::round((yaw > 180 ? yaw - 360 : yaw) * 10) / 10;
    }

    std::map<std::string, std::string> files;
    Transform* arm = nullptr;
    Transform* hand = nullptr;
    Transform* leg = nullptr;
    AnimationListener* listener = nullptr;
};

TEST_F(AnimatorTest, ClipMovesBonesBetweenItsKeysAndGivesThemBack)
{
    AddClip("Wave", R"("length": 2, "tracks": [
        {"bone": "Arm", "rotations": [[0, [0, 0, 0]], [1, [0, 40, 0]], [2, [0, 40, 0]]]},
        {"bone": "Arm/Hand", "positions": [[0, [1, 0, 0]], [1, [3, 0, 0]]], "scales": [[0, [2, 2, 2]]]}])");
    Animator& animator = MakeFigure(R"("triggers": ["stop"], "layers": [{"states": [
        {"name": "Wave", "clip": "Wave.json", "transitions": [{"to": "Rest", "conditions": [["stop"]]}]}, {"name": "Rest"}]}])");
    Run(0.5f);
    // Halfway between the keys at 1 and 3.
    EXPECT_NEAR(hand->GetLocalPosition().x, 2, 1e-3f);
    EXPECT_EQ(hand->GetLocalScale(), Vector3(2, 2, 2));
    Run(1);
    EXPECT_EQ(GetYaw(arm), 40); // It rests between equal keys.
    // 1.5 s of 2 s have passed.
    EXPECT_NEAR(animator.GetCurrentState(0).normalizedTime, 0.75f, 1e-4f);
    // No track names the leg, so the animator must leave it alone, now and when it gives the other
    // bones back.
    leg->SetLocalPosition({0, 5, 0});
    animator.SetFlag(Hash("stop"));
    Run(0.1f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Rest"));
    // The transition has used up the trigger.
    EXPECT_FALSE(animator.GetFlag(Hash("stop")));
    // Rest has no clip. The bones that Wave moved return to the pose they had before, the hand to
    // x = 1 and scale 1.
    EXPECT_EQ(GetYaw(arm), 0);
    EXPECT_EQ(hand->GetLocalPosition(), Vector3(1, 0, 0));
    EXPECT_EQ(hand->GetLocalScale(), Vector3::one);
    EXPECT_EQ(leg->GetLocalPosition(), Vector3(0, 5, 0));
    arm->SetLocalRotation(Quaternion::Euler(0, 7, 0)); // From now on nobody else moves it.
    Run(0.2f);
    EXPECT_EQ(GetYaw(arm), 7);
}

// Idle leads into the machine Walking, whose entry picks Run above speed 2 and otherwise its first
// state, Walk. The transition of Run names no target, so it leaves the machine, and the exits
// choose End above speed 2. The diary of the machine is called for the states inside it as well.
constexpr const char* story = R"("parameters": {"speed": 0}, "triggers": ["go"], "layers": [{
    "states": [
        {"name": "Idle", "clip": "Idle.json", "behaviours": {"StateDiary": {"name": "Idle"}},
         "transitions": [{"to": "Walking", "conditions": [["speed", "Above", 0.5]], "duration": 0.2}]}],
    "machines": [
        {"name": "Walking", "behaviours": {"StateDiary": {"name": "Walking"}},
         "entries": [{"to": "Run", "conditions": [["speed", "Above", 2]]}],
         "states": [
            {"name": "Walk", "clip": "Walk.json", "transitions": [{"to": "Run", "conditions": [["go"]]}]},
            {"name": "Run", "clip": "Walk.json", "speed": 2, "behaviours": {"StateDiary": [{"name": "Run"}]},
             "transitions": [{"exitTime": 3, "duration": 0.1}]}],
         "exits": [{"to": "End", "conditions": [["speed", "Above", 2]]}]},
        {"name": "End", "states": [{"name": "End"}]}]}])";

TEST_F(AnimatorTest, StatesFollowTransitionsAndTellTheirBehaviours)
{
    AddClip("Idle", R"("length": 1, "isLooping": true)");
    AddClip("Walk", R"("length": 1, "isLooping": true)");
    Animator& animator = MakeFigure(story);
    Run(0.3f);
    animator.SetNumber(Hash("speed"), 1);
    Run(0.1f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Idle"));
    // The transition lasts 0.2 s and 0.1 s have passed, so Idle is still the current state and
    // Walk the next.
    EXPECT_EQ(animator.GetNextState(0).name, Hash("Walk"));
    EXPECT_EQ(animator.GetNextState(0).fullPath, Hash(".Walking.Walk"));
    Run(0.2f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Walk"));
    // Zero stands for no next state, so the fade is over.
    EXPECT_EQ(animator.GetNextState(0).name, 0);
    // The new state is entered when the fade begins, and the old one is left when it ends.
    EXPECT_EQ(listener->heard, "+Idle .Idle +Walking .Walking -Idle ");

    listener->heard.clear();
    animator.SetFlag(Hash("go"));
    Run(1.4f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Run"));
    // A clip of one second at double speed.
    EXPECT_NEAR(animator.GetCurrentState(0).length, 0.5f, 1e-4f);
    // Set before Run reaches its exit time of three rounds, or 1.5 s, so that the exit to End is
    // open by then.
    animator.SetNumber(Hash("speed"), 3);
    Run(0.3f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("End"));
    // From Walk to Run the machine's diary is entered again before it is left, and writes no
    // second dot, as it counts its frames on. The machine itself is left only on the way to End.
    EXPECT_EQ(listener->heard, "+Run +Walking -Walking .Run -Run -Walking out of Walking ");
}

/// However a run is cut into frames, it has the same events, each as often as it comes by.
TEST_F(AnimatorTest, LongAndShortFramesSendTheSameEvents)
{
    // Walk lasts until 2.6 rounds of 0.5 s, which is 1.3 s, and sends left and right three times
    // each. Throw begins there, so its events come at 1.7 s and 2.3 s. It then ends, and Idle
    // speaks 0.1 s later, at 2.4 s. Its next word would come at 4.4 s, after the run.
    AddClip("Step", R"("length": 0.5, "isLooping": true, "events": [
        {"time": 0, "method": "Say", "text": "left"}, {"time": 0.25, "method": "Say", "text": "right"}])");
    AddClip("Throw", R"("length": 1, "events": [
        {"time": 0.4, "method": "Hear", "text": "throw", "integer": 5}, {"time": 1, "method": "Count", "integer": 7}])");
    AddClip("Idle", R"("length": 2, "isLooping": true, "events": [{"time": 0.1, "method": "Say", "text": "idle"}])");
    std::vector<std::string> heard;
    for (const float frame : {1.f, 0.3f, 0.1f, 0.011f}) {
        // Lets a frame of a whole second count in full.
        Time::maximumDelta = 1;
        MakeFigure(R"("layers": [{"states": [
            {"name": "Walk", "clip": "Step.json", "transitions": [{"to": "Throw", "exitTime": 2.6, "duration": 0.15}]},
            {"name": "Throw", "clip": "Throw.json", "transitions": [{"to": "Idle"}]},
            {"name": "Idle", "clip": "Idle.json"}]}])");
        Run(3.3f, frame);
        heard.push_back(listener->heard);
        // The figure goes before the next is made, so just one is animated at a time, and the new
        // listener begins with an empty text.
        World::DestroyImmediate(&listener->GetSceneObject());
    }
    // The fade of 0.15 s ends at 1.45 s, before Walk would say left again at 1.5 s.
    EXPECT_EQ(heard, std::vector(4, std::string("left right left right left right throw5 7 idle ")));
}

TEST_F(AnimatorTest, ABlendSendsTheEventsOfItsHeaviestClipAlone)
{
    AddClip("Walk", R"("length": 1, "isLooping": true, "tracks": [{"bone": "Arm", "rotations": [[0, [0, 10, 0]]]}],
        "events": [{"time": 0.5, "method": "Say", "text": "walk"}])");
    AddClip("Run", R"("length": 0.5, "isLooping": true, "tracks": [{"bone": "Arm", "rotations": [[0, [0, 50, 0]]]}],
        "events": [{"time": 0.25, "method": "Say", "text": "run"}])");
    AddClip("Left", R"("length": 1, "isLooping": true, "tracks": [{"bone": "Arm", "rotations": [[0, [0, -30, 0]]]}])");
    // Walk has no place given and stands at (0, 0), with Run one step forward and Left one step to
    // the side. A forward of 0.25 gives Walk three quarters and Run one quarter.
    Animator& animator = MakeFigure(R"("parameters": {"forward": 0.25, "side": 0}, "layers": [{"states": [
        {"name": "Move", "blendedBy": ["forward", "side"], "motions": [
            {"clip": "Walk.json"}, {"clip": "Run.json", "at": [1, 0]}, {"clip": "Left.json", "at": [0, -1]}]}]}])");
    Run(0.1f);
    // 0.75 * 10 + 0.25 * 50 = 20 degrees.
    EXPECT_NEAR(GetYaw(arm), 20, 0.3f);
    // The lengths are mixed as well: 0.75 * 1 + 0.25 * 0.5. The clips keep step with each other,
    // whatever their own lengths are.
    EXPECT_NEAR(animator.GetCurrentState(0).length, 0.875f, 1e-4f);
    Run(0.7f);
    // 0.8 s of 0.875 s have passed, so both clips are beyond their middle, where their events lie.
    // Walk weighs more and speaks alone.
    EXPECT_EQ(listener->heard, "walk ");
    animator.SetNumber(Hash("forward"), 5); // Beyond the last motion that one plays alone.
    Run(0.5f);
    // Run is alone now, and half a second is one whole round of it, with one event.
    EXPECT_EQ(listener->heard, "walk run ");
    EXPECT_EQ(GetYaw(arm), 50);
    animator.SetNumber(Hash("forward"), 0);
    animator.SetNumber(Hash("side"), -0.5f);
    Run(0.1f);
    // Walk and Left have half each: 5 - 15 = -10 degrees.
    EXPECT_NEAR(GetYaw(arm), -10, 0.3f);
}

TEST_F(AnimatorTest, UpperLayersCoverTheBonesOfTheirMask)
{
    AddClip("Stand", R"("tracks": [{"bone": "Arm", "rotations": [[0, [0, 10, 0]]]}, {"bone": "Leg", "rotations": [[0, [0, 10, 0]]]}])");
    AddClip("Aim", R"("tracks": [{"bone": "Hand", "rotations": [[0, [0, 30, 0]]]}, {"bone": "Arm", "rotations": [[0, [0, 50, 0]]]},
        {"bone": "Leg", "rotations": [[0, [0, 50, 0]]]}])");
    // The upper layer has half its weight and a mask with the arm, which covers the hand on it
    // too. The leg lies outside, though the clip Aim has a track for it.
    Animator& animator = MakeFigure(R"("triggers": ["fire"], "layers": [
        {"states": [{"name": "Stand", "clip": "Stand.json", "transitions": [{"to": "Kneel", "conditions": [["fire"]]}]}, {"name": "Kneel"}]},
        {"name": "Arms", "mask": ["Arm"], "weight": 0.5, "isCorrected": true, "states": [
            {"name": "Aim", "clip": "Aim.json", "transitions": [{"to": "Rest", "conditions": [["fire"]]}]}, {"name": "Rest"}]}])");
    Run(0.1f);
    // Halfway from the 10 degrees of the lower layer to the 50 of the upper.
    EXPECT_NEAR(GetYaw(arm), 30, 0.1f);
    // The lower layer has no track for the hand, so the way goes from its own pose, 0, to 30.
    EXPECT_NEAR(GetYaw(hand), 15, 0.1f);
    EXPECT_EQ(GetYaw(leg), 10);
    // Just the upper layer is marked as corrected.
    EXPECT_EQ(listener->heard, "posed1 ");
    animator.SetLayerWeight(1, 1);
    Run(0.1f);
    EXPECT_EQ(GetYaw(arm), 50);
    // A trigger is used up by the update as a whole, not by the first layer that sees it.
    animator.SetFlag(Hash("fire")); // Both layers answer.
    Run(0.1f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Kneel"));
    EXPECT_EQ(animator.GetCurrentState(1).name, Hash("Rest"));
    // Neither Kneel nor Rest has a clip, so the arm is back in its own pose, although the upper
    // layer has full weight.
    EXPECT_EQ(GetYaw(arm), 0);
}

TEST_F(AnimatorTest, ABlendMixesAllClipsWhateverBonesTheyTurn)
{
    // The clips differ in the order and number of their tracks: ten have all six bones, two have
    // them in reverse, one has three bones, and two have all again. A mixer that relied on equal
    // tracks would turn the wrong bones.
    const std::vector<std::string> all{"Arm", "Hand", "Leg", "Foot", "Head", "Hat"}, reversed(all.rbegin(), all.rend());
    const std::vector<std::string> few(all.begin(), all.begin() + 3);
    std::map<std::string, float> expected;
    std::string motions;
    int clips = 0;
    for (const auto& [bones, count] : {std::pair(all, 10), {reversed, 2}, {few, 1}, {all, 2}})
        for (int i = 0; i < count; ++i) {
            std::string tracks;
            for (std::size_t k = 0; k < bones.size(); ++k) {
                const int yaw = (clips * 3 + static_cast<int>(k)) % 10;
                // Fifteen clips stand at the same place and weigh a fifteenth each. Where a clip
                // lacks a bone nothing is added, so the bone's own pose, zero here, takes that
                // share.
                expected[bones[k]] += static_cast<float>(yaw) / 15;
                // A whole turn more is the same pose, but its quaternion lies on the other side.
                tracks +=
                    fmt::format(R"({}{{"bone": "{}", "rotations": [[0, [0, {}, 0]]]}})", k ? "," : "", bones[k], yaw + clips % 2 * 360);
            }
            AddClip(fmt::format("Clip{}", clips), fmt::format(R"("length": 1, "tracks": [{}])", tracks));
            motions += fmt::format(R"({}{{"clip": "Clip{}.json"}})", clips ? "," : "", clips);
            ++clips;
        }
    Animator& animator = MakeFigure(fmt::format(
        R"("parameters": {{"speed": 0}}, "layers": [{{"states": [{{"name": "Mix", "blendedBy": ["speed"], "motions": [{}]}}]}}])",
        motions));
    // Arm, Hand and Leg come with the figure, and the other three bones of the clips must be added
    // before the first frame.
    for (const char* name : {"Foot", "Head", "Hat"})
        SceneObject::Create(name, &animator.GetTransform());
    Run(0.1f);
    // The loop below sees the direct children alone, and the hand hangs on the arm.
    for (const Transform* bone : {arm, hand})
        EXPECT_NEAR(bone->GetLocalRotation().GetEuler().y, expected[bone->GetName()], 0.05f) << bone->GetName();
    for (const Transform* bone : animator.GetTransform().GetChildren())
        EXPECT_NEAR(bone->GetLocalRotation().GetEuler().y, expected[bone->GetName()], 0.05f) << bone->GetName();
}

TEST_F(AnimatorTest, FigureFollowsTheWayOfItsClip)
{
    // A quarter of a round with each run, two metres from the centre.
    AddClip("Round", R"("length": 1, "isLooping": true, "way": {
        "positions": [[0, [0, 0, 0]], [1, [2, 0, 2]]], "rotations": [[0, [0, 0, 0]], [1, [0, 90, 0]]]})");
    constexpr const char* controller = R"("parameters": {"time": 0}, "layers": [{"states": [
        {"name": "Walk", "clip": "Round.json"}, {"name": "Put", "clip": "Round.json", "timeParameter": "time"}]}])";
    // Three runs make three quarters of the round. Each run goes on from the heading the last one
    // ended with, so the figure passes (2, 0, 2) and (4, 0, 0) and stops at (2, 0, -2), turned by
    // 270 degrees. Frames of 0.3 s don't fit into the clip, so some of them reach across its end.
    for (const float frame : {0.05f, 0.3f}) {
        const Transform& figure = MakeFigure(controller).GetTransform();
        Run(3, frame);
        EXPECT_LT(Distance(figure.GetPosition(), {2, 0, -2}), 0.01f) << figure.GetPosition().x << " " << figure.GetPosition().z;
        EXPECT_EQ(GetYaw(&figure), -90);
    }
    Animator& animator = MakeFigure(controller);
    const auto& taker = animator.GetSceneObject().AddComponent<MoveTaker>();
    Run(1);
    // The clip covers 2.83 m in a straight line while it turns by 90 degrees. Its steps, each seen
    // from the heading of that moment, bend into an arc, and their sum is 2.83 * sin(45°) / (π /
    // 4), about 2.55 m.
    EXPECT_NEAR(Length(taker.way), 2.55f, 0.05f); // Straight on, as it isn't turned.
    EXPECT_EQ(animator.GetTransform().GetPosition(), Vector3::zero);
    animator.Play(Hash("Put"));
    animator.SetNumber(Hash("time"), 0.9f);
    Run(0.1f);
    const Vector3 before = taker.way;
    // The clip loops, so going from 0.9 to 0.1 counts as 0.2 of a round forward and not as 0.8
    // back.
    animator.SetNumber(Hash("time"), 0.1f); // It goes on into the next run.
    Run(0.1f);
    // A tenth of a run is 0.28 m. The next run begins turned by 90 degrees, so the two pieces
    // stand at a right angle: the root of 0.08 + 0.08 is 0.4.
    EXPECT_NEAR(Distance(taker.way, before), 0.4f, 0.01f); // Around a corner.
}

// Death can be reached from any state and interrupts a fade. The transition from Walk to Fire does
// not have that mark.
constexpr const char* soldier = R"("parameters": {"speed": 0}, "triggers": ["fire", "die"], "layers": [{
    "fromAny": [{"to": "Death", "conditions": [["die"]], "duration": 0.1, "interrupts": true}],
    "states": [
        {"name": "Idle", "transitions": [{"to": "Walk", "conditions": [["speed", "Above", 0.5]], "duration": 0.25}]},
        {"name": "Walk", "clip": "Walk.json", "transitions": [{"to": "Fire", "conditions": [["fire"]]}]},
        {"name": "Fire"}, {"name": "Death"}]}])";

TEST_F(AnimatorTest, AFadeMovesTheFigureAsFarInLongFramesAsInShortOnes)
{
    AddClip("Walk", R"("length": 1, "isLooping": true, "way": {"positions": [[0, [0, 0, 0]], [1, [0, 0, 2]]]})");
    for (const float frame : {0.25f, 0.125f, 0.05f, 0.01f}) {
        Animator& animator = MakeFigure(soldier);
        animator.SetNumber(Hash("speed"), 1);
        Run(0.25f, frame);
        // Walk goes 2 m/s, and its share grows evenly from 0 to 1 during the 0.25 s, so half of
        // 0.5 m is left. Taking the share at the end of a frame for the whole of it would give 0.5
        // m in the longest frame.
        EXPECT_NEAR(animator.GetTransform().GetPosition().z, 0.25f, 1e-3f) << frame;
    }
}

TEST_F(AnimatorTest, OnlyWhatInterruptsCutsAFadeShort)
{
    AddClip("Walk", R"("length": 1, "isLooping": true)");
    Animator& animator = MakeFigure(soldier);
    animator.SetNumber(Hash("speed"), 1);
    // Begins the fade to Walk, which lasts 0.25 s and so is still going on in the checks below.
    Run(0.02f, 0.01f);
    animator.SetFlag(Hash("fire"));
    Run(0.02f, 0.01f);
    // The trigger is set, but Walk is still being faded in and its transition may not cut that
    // short.
    EXPECT_EQ(animator.GetNextState(0).name, Hash("Walk"));
    animator.SetFlag(Hash("die"));
    Run(0.01f, 0.01f);
    EXPECT_EQ(animator.GetNextState(0).name, Hash("Death"));
    Run(0.1f, 0.01f);
    // The fade to Death takes 0.1 s and has ended.
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Death"));
    EXPECT_EQ(animator.GetNextState(0).name, 0);
}

TEST_F(AnimatorTest, CurvesDriveParametersAndMembersUntilTheObjectGoes)
{
    // The clip sets a parameter of the controller, one that the controller lacks, a field of the
    // listener and the switch of the leg's object.
    AddClip("Glow", R"("length": 1, "parameters": {"step": {"keys": [[0, 3]]}, "missing": {"keys": [[0, 1]]}},
        "members": {"AnimationListener.glow": {"keys": [[0, 0, 0, 1], [1, 1, 1, 0]]}, "Leg/SceneObject.active": {"keys": [[0, 0]]}},
        "tracks": [{"bone": "Arm", "rotations": [[0, [0, 20, 0]]]}])");
    Animator& animator =
        MakeFigure(R"("parameters": {"step": 1, "other": 2}, "layers": [{"states": [{"name": "Glow", "clip": "Glow.json"}]}])");
    Run(0.5f);
    // Halfway along the curve from 0 to 1.
    EXPECT_NEAR(listener->glow, 0.5f, 1e-4f);
    EXPECT_FALSE(leg->GetSceneObject().IsActiveSelf());
    EXPECT_EQ(animator.GetNumber(Hash("step")), 3);
    // A curve doesn't create the parameter it names.
    EXPECT_EQ(animator.GetNumber(Hash("missing")), 0);
    animator.SetNumber(Hash("other"), 5);
    // Disabling holds the figure: what the curves have set stays as it is, and parameters can
    // still be changed.
    animator.SetEnabled(false);
    Run(0.2f);
    EXPECT_NEAR(listener->glow, 0.5f, 1e-4f);
    EXPECT_EQ(animator.GetNumber(Hash("other")), 5);
    animator.GetSceneObject().SetActive(false);
    Run(0.1f);
    // Deactivating the object gives the driven members back, and the parameters return to the
    // numbers in the controller.
    EXPECT_EQ(listener->glow, -1);
    EXPECT_TRUE(leg->GetSceneObject().IsActiveSelf());
    EXPECT_EQ(animator.GetNumber(Hash("other")), 2);
    // Bones are an exception and keep the pose they were in.
    EXPECT_EQ(GetYaw(arm), 20);
}

/// As a pool takes back a figure that was held, and makes it ready for its next use.
TEST_F(AnimatorTest, AHeldFigureIsResetAsSoonAsItIsDeactivated)
{
    AddClip("Glow", R"("members": {"AnimationListener.glow": {"keys": [[0, 1]]}})");
    Animator& animator = MakeFigure(R"("parameters": {"aim": 0}, "layers": [{"states": [{"name": "Glow", "clip": "Glow.json"}]}])");
    // The first round lets a frame pass while the figure is inactive, the second shows it again at
    // once. Both must end alike.
    for (const bool isShownAtOnce : {false, true}) {
        Run(0.5f);
        animator.SetNumber(Hash("aim"), 1);
        animator.SetEnabled(false);
        EXPECT_EQ(listener->glow, 1);
        animator.GetSceneObject().SetActive(false);
        // No frame has run since the object was deactivated, so the reset belongs to that call and
        // can't wait for the next update.
        EXPECT_EQ(listener->glow, -1);
        EXPECT_EQ(animator.GetNumber(Hash("aim")), 0);
        // Set after the reset and before the figure is shown. The reset must not be repeated on
        // activation, or this number would be lost.
        animator.SetNumber(Hash("aim"), 3);
        if (!isShownAtOnce)
            Run(0.1f);
        animator.SetEnabled(true);
        animator.GetSceneObject().SetActive(true);
        Run(0.1f);
        EXPECT_EQ(animator.GetNumber(Hash("aim")), 3);
        // The state began anew with the activation, 0.1 s ago.
        EXPECT_NEAR(animator.GetCurrentState(0).normalizedTime, 0.1f, 1e-3f);
    }
    animator.SetEnabled(false);
    animator.SetEnabled(true);
    EXPECT_EQ(animator.GetNumber(Hash("aim")), 3) << "It was held, and goes on.";
}

TEST_F(AnimatorTest, ClipsMoveAWeaponThatTheFigureTakesLater)
{
    // No bolt exists yet when the clip begins, so its track and one of its members have no target
    // at first.
    AddClip("Draw", R"("isLooping": true, "length": 1, "tracks": [{"bone": "Bolt", "positions": [[0, [0, 0, 5]]]}],
        "members": {"Bolt/AnimationListener.glow": {"keys": [[0, 1]]}, "AnimationListener.glow": {"keys": [[0, 1]]}})");
    MakeFigure(R"("layers": [{"states": [{"name": "Draw", "clip": "Draw.json"}]}])");
    const LogCapture log;
    Run(0.2f);
    for (int i = 0; i < 2; ++i) {
        SceneObject& weapon = SceneObject::Create("Weapon", hand);
        Transform& bolt = SceneObject::Create("Bolt", &weapon.GetTransform()).GetTransform();
        auto& ofBolt = bolt.GetSceneObject().AddComponent<AnimationListener>();
        // The bolt's own place, which must come back after the clip has held it at 5.
        bolt.SetLocalPosition({0, 0, 2});
        Run(0.2f);
        EXPECT_EQ(bolt.GetLocalPosition().z, 5);
        EXPECT_EQ(ofBolt.glow, 1);
        // The weapon leaves the figure while the clip is still playing. From then on the animator
        // must let go of the bolt, which is no longer below it.
        weapon.GetTransform().SetParent(nullptr);
        weapon.GetTransform().SetPosition({7, 0, 0});
        Run(0.2f);
        EXPECT_EQ(bolt.GetLocalPosition().z, 2);
        EXPECT_EQ(ofBolt.glow, -1);
        // The weapon has no track and stays where it was put.
        EXPECT_EQ(weapon.GetTransform().GetPosition().x, 7);
        // The second round repeats everything with a new weapon of the same name, so nothing may
        // be left bound to the first.
        World::DestroyImmediate(&weapon);
    }
    // The targets that are missing before the first weapon comes are warned of once. Taking a
    // weapon away brings no further warning.
    EXPECT_EQ(log.Count(LogLevel::Warning), 1) << "Only at the beginning.";
}

TEST_F(AnimatorTest, AnotherControllerTakesOverWhileTheFigureIsShown)
{
    AddClip("Old", R"("tracks": [{"bone": "Arm", "rotations": [[0, [0, 20, 0]]]}, {"bone": "Leg", "rotations": [[0, [0, 20, 0]]]}])");
    AddClip("New", R"("tracks": [{"bone": "Leg", "rotations": [[0, [0, 60, 0]]]}])");
    Animator& animator = MakeFigure(R"("layers": [{"states": [{"name": "Old", "clip": "Old.json"}]}])");
    Run(0.1f);
    AnimatorController* next = LoadController(R"("triggers": ["go"], "layers": [
        {"states": [{"name": "Rest", "transitions": [{"to": "Up", "conditions": [["go"]]}]}, {"name": "Up"}]},
        {"weight": 0, "states": [{"name": "None"}, {"name": "New", "clip": "New.json"}]}])");
    // The new controller takes its flags, weights and states at once, while the bones keep the old
    // pose until the next frame.
    animator.SetController(next);
    animator.SetFlag(Hash("go"));
    animator.SetLayerWeight(1, 1);
    // No layer is given, and the state is found in the second one, whose weight was zero in the
    // file.
    animator.Play(Hash("New"));
    EXPECT_EQ(GetYaw(arm), 20);
    Run(0.1f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Up"));
    EXPECT_EQ(GetYaw(leg), 60);
    // No clip of the new controller turns the arm, so it goes back to its own pose instead of
    // keeping the old one.
    EXPECT_EQ(GetYaw(arm), 0);

    // Loads the same controller with one clip exchanged. The name of an asset is its file name
    // without the ending, so that is added again here.
    files["Override.json"] = fmt::format(R"({{"class": "AnimatorOverrideController", "controller": "{}.json",
        "overrides": [["New.json", "Old.json"]]}})",
                                         next->GetName());
    auto* other = Assets::Load<AnimatorOverrideController>("Override.json");
    ASSERT_EQ(other->GetOverrides().size(), 1U);
    EXPECT_EQ(other->GetOverrides()[0].replacement->GetName(), "Old");
    animator.SetController(other);
    // Exchanging the controller began everything anew, with this layer at zero, so weight and
    // state must be set again.
    animator.SetLayerWeight(1, 1);
    animator.Play(Hash("New"), 1);
    Run(0.1f);
    // The state is still called New but plays Old, which turns the arm.
    EXPECT_EQ(GetYaw(arm), 20);
}

TEST_F(AnimatorTest, WhoeverHearsAnEventMayEndOrExchangeTheAnimator)
{
    // Both clips have two events at the same moment. The first takes away the ground for the
    // second, which must then not be sent.
    AddClip("Story", R"("length": 1, "events": [{"time": 0.5, "method": "Exchange"}, {"time": 0.5, "method": "Say", "text": "late"}])");
    AddClip("End", R"("length": 1, "events": [{"time": 0.2, "method": "Stop"}, {"time": 0.2, "method": "Say", "text": "late"}])");
    Animator& animator = MakeFigure(R"("layers": [{"isCorrected": true, "states": [{"name": "Story", "clip": "Story.json"}]}])");
    listener->next = LoadController(R"("layers": [{"states": [{"name": "End", "clip": "End.json"}]}])");
    // At 0.5 s the controller is exchanged in the middle of sending, and End begins. Its own event
    // comes 0.2 s later and deactivates the object, all within this second.
    Run(1);
    EXPECT_FALSE(animator.GetSceneObject().IsActive());
    // The listener also notes corrected poses, so the test looks for the one word that must be
    // missing, not for an empty text.
    EXPECT_EQ(listener->heard.find("late"), std::string::npos);
}

TEST_F(AnimatorTest, NothingMovesWhileTimeStandsStillUnlessSomethingIsSet)
{
    AddClip("Stand", R"("tracks": [{"bone": "Arm", "rotations": [[0, [0, 10, 0]]]}])");
    Animator& animator = MakeFigure(R"("parameters": {"aim": 0}, "layers": [{"states": [{"name": "Stand", "clip": "Stand.json"}]}])");
    Run(0.1f);
    // Something else turns the arm. As long as the animator has nothing to do, it must not write
    // its own pose over this.
    arm->SetLocalRotation(Quaternion::Euler(0, 80, 0));
    Time::scale = 0;
    // Setting the number it already has is no change and doesn't wake the animator.
    animator.SetNumber(Hash("aim"), 0);
    Run(0.2f);
    EXPECT_EQ(GetYaw(arm), 80);
    animator.SetNumber(Hash("aim"), 1);
    Run(0.1f);
    // A real change makes it pose the figure again, though no time has passed.
    EXPECT_EQ(GetYaw(arm), 10);
    animator.usesRealTime = true;
    Run(0.5f);
    // 0.1 s from before the standstill and 0.5 s of real time. The frames at scale zero added
    // nothing.
    EXPECT_NEAR(animator.GetCurrentState(0).normalizedTime, 0.6f, 1e-3f);
}

TEST_F(AnimatorTest, WhatIsMissingReadsAsZeroAndIsWarnedOf)
{
    Animator& animator = MakeFigure(R"("parameters": {"speed": 1}, "layers": [{"states": [{"name": "Stand"}]}])");
    const LogCapture log;
    EXPECT_EQ(animator.GetNumber(Hash("other")), 0);
    EXPECT_EQ(animator.GetCurrentState(3).name, 0);
    EXPECT_EQ(animator.GetLayerWeight(3), 0);
    // Reading what doesn't exist is silent.
    EXPECT_EQ(log.lines.size(), 0U);
    animator.SetNumber(Hash("other"), 1);
    animator.SetNumber(Hash("speed"), std::numeric_limits<float>::quiet_NaN());
    animator.Play(Hash("Nowhere"));
    // One warning each for the unknown parameter, the number that isn't one, and the unknown
    // state.
    EXPECT_EQ(log.Count(LogLevel::Warning), 3U);
    // The refused value hasn't replaced the old one.
    EXPECT_EQ(animator.GetNumber(Hash("speed")), 1);
    animator.logsWarnings = false;
    animator.SetNumber(Hash("other"), 1);
    EXPECT_EQ(log.Count(LogLevel::Warning), 3U);
}

TEST_F(AnimatorTest, StatesThatChaseEachOtherEndWithTheFrame)
{
    // The condition holds in each of the three layers throughout. In the first, A and B send each
    // other on without end. In the second, the entries lead into a machine that has no state. In
    // the third, the transition from any state keeps pointing at the machine it is already in. The
    // test passes only if every frame comes to an end.
    const Animator& animator = MakeFigure(R"("parameters": {"on": 1}, "layers": [
        {"fromAny": [{"to": "B", "conditions": [["on"]]}],
         "states": [{"name": "A"}, {"name": "B", "transitions": [{"to": "A", "conditions": [["on"]]}]}]},
        {"entries": [{"to": "Inner", "conditions": [["on"]]}], "machines": [{"name": "Inner", "entries": [{"conditions": [["on"]]}]}]},
        {"fromAny": [{"to": "Down", "conditions": [["on"]]}], "states": [{"name": "Up"}],
         "machines": [{"name": "Down", "behaviours": {"StateDiary": {"name": "Down"}}, "states": [{"name": "Lie"}]}]}])");
    Run(1);
    EXPECT_NE(animator.GetCurrentState(0).name, 0);
    // The machine is entered once, as the transition to Down doesn't begin again while Down is the
    // current one.
    EXPECT_EQ(listener->heard, "+Down .Down ") << "It's there already.";
}

TEST_F(AnimatorTest, WaysThatNeverEndDontPileUp)
{
    AddClip("Walk", R"("length": 1, "isLooping": true)");
    Animator& animator = MakeFigure(R"("layers": [{"states": [
        {"name": "Idle"}, {"name": "Walk", "clip": "Walk.json", "behaviours": {"StateDiary": {"name": "Walk"}}}]}])");
    int left = 0;
    for (int i = 0; i < 100; ++i) {
        listener->heard.clear();
        // Begins a fade of one second in each frame of 0.01 s, so none is finished before the next
        // comes. Without a limit a hundred of them would be mixed at the end.
        animator.Play(Hash("Walk"), 0, 0, 1);
        Run(0.01f, 0.01f);
        // Counts the frames in which an earlier Walk was told that it is left.
        left += listener->heard.find("-Walk") != std::string::npos;
    }
    // Old fades are dropped while new ones come, and the states in them still hear that they are
    // left. The first few frames may pass without that.
    EXPECT_GT(left, 80);
    Run(1.1f);
    // With no new call, the last fade runs out and nothing remains behind it.
    EXPECT_EQ(animator.GetNextState(0).name, 0);
}

TEST_F(AnimatorTest, DamagedFilesAreRefused)
{
    const LogCapture log;
    // Each text breaks one rule: keys in ascending order of time, for tracks as well as curves,
    // values and lengths within their range, no event before the start, and no unknown field. The
    // second text is a part of the message that must be logged.
    const std::pair<const char*, const char*> clips[] = {
        {R"("tracks": [{"bone": "Arm", "rotations": [[1, [0, 0, 0]], [0, [0, 0, 0]]]}])", "order of their times"},
        {R"("tracks": [{"bone": "Arm", "positions": [[0, [1e30, 0, 0]]]}])", "a value is out of range"},
        {R"("length": 1e9)", "the length is out of range"},
        {R"("length": -1)", "the length is out of range"},
        {R"("events": [{"time": -1}])", "a time is out of range"},
        {R"("parameters": {"a": {"keys": [[1, 0], [0, 0]]}})", "order of their times"},
        {R"("colour": 1)", "no such field"}};
    for (const auto& [json, problem] : clips) {
        const std::string name = fmt::format("Clip{}", files.size());
        AddClip(name, json);
        Assets::LoadAny(name + ".json");
        EXPECT_TRUE(log.Has(problem, LogLevel::Error)) << json;
    }
    // Targets, parameters and behaviours must exist when the controller is read, and a behaviour
    // must be a StateBehaviour, not just any component. Numbers and triggers share one set of
    // names, so the same name can't serve for both.
    const std::pair<const char*, const char*> controllers[] = {
        {R"("layers": [{"states": [{"name": "A", "transitions": [{"to": "Nowhere"}]}]}])", "there is no state: Nowhere"},
        {R"("layers": [{"states": [{"name": "A", "speedParameter": "pace"}]}])", "there is no parameter: pace"},
        {R"("layers": [{"states": [{"name": "A", "behaviours": {"AnimationListener": {}}}]}])", "there is no state behaviour"},
        {R"("parameters": {"a": 0}, "triggers": ["a"])", "can't be told apart: a"}};
    for (const auto& [json, problem] : controllers) {
        SceneObject::Create("Figure").AddComponent<Animator>().SetController(LoadController(json));
        EXPECT_TRUE(log.Has(problem, LogLevel::Error)) << json;
    }
    // An override is refused as well if the controller beneath it is damaged, even though its own
    // text is in order.
    files["Damaged.json"] = R"({"class": "AnimatorController", "layers": [{"states": [{"name": "A", "speedParameter": "pace"}]}]})";
    files["Other.json"] = R"({"class": "AnimatorOverrideController", "controller": "Damaged.json"})";
    SceneObject::Create("Figure").AddComponent<Animator>().SetController(Assets::Load<AnimatorController>("Other.json"));
    EXPECT_TRUE(log.Has("whose clips are replaced is missing or damaged", LogLevel::Error));
    Run(0.2f); // Such a controller does nothing.
}

} // namespace
