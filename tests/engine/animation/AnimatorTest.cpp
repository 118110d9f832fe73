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
    void WhenPosed(int layer) override { heard += fmt::format("posed{} ", layer); }
    void Say(const std::string& word) { heard += word + " "; }
    void Count(int number) { heard += fmt::format("{} ", number); }
    void Hear(const AnimationEvent& event) { heard += fmt::format("{}{} ", event.text, event.integer); }
    void Stop() { GetSceneObject().SetActive(false); }
    void Exchange() { GetSceneObject().RequireComponent<Animator>().SetController(next); }

    std::string heard;
    float glow = -1;
    Ref<AnimatorController> next;
};
DESCRIBE(AnimationListener, Component){
    .fields = {FIELD(glow)},
    .methods = {METHOD(Say), METHOD(Count), METHOD(Hear), METHOD(Stop), METHOD(Exchange)},
};

/// Takes the figure's moves, without carrying them out.
class MoveTaker final : public Component
{
    REFLECTED_OBJECT(MoveTaker)

public:
    void WhenRootMoves() override { way += GetSceneObject().RequireComponent<Animator>().GetDeltaPosition(); }

    Vector3 way;
};
DESCRIBE(MoveTaker, Component){};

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
        hand->SetLocalPosition({1, 0, 0});
        listener = &figure.AddComponent<AnimationListener>();
        auto& animator = figure.AddComponent<Animator>();
        animator.SetController(LoadController(controller));
        return animator;
    }
    AnimatorController* LoadController(const std::string& json)
    {
        const std::string path = fmt::format("Controller{}.json", files.size());
        files[path] = R"({"class": "AnimatorController", )" + json + "}";
        return Assets::Load<AnimatorController>(path);
    }
    void AddClip(const std::string& name, const std::string& json)
    {
        files[name + ".json"] = R"({"class": "AnimationClip", )" + json + "}";
    }

    static void Run(float seconds, float frame = 0.1f)
    {
        for (int i = 0; i < std::lround(seconds / frame); ++i)
            World::Frame(frame);
    }
    static float GetYaw(const Transform* bone)
    {
        const float yaw = bone->GetLocalRotation().GetEuler().y;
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
    EXPECT_NEAR(hand->GetLocalPosition().x, 2, 1e-3f);
    EXPECT_EQ(hand->GetLocalScale(), Vector3(2, 2, 2));
    Run(1);
    EXPECT_EQ(GetYaw(arm), 40); // It rests between equal keys.
    EXPECT_NEAR(animator.GetCurrentState(0).normalizedTime, 0.75f, 1e-4f);
    leg->SetLocalPosition({0, 5, 0});
    animator.SetFlag(Hash("stop"));
    Run(0.1f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Rest"));
    EXPECT_FALSE(animator.GetFlag(Hash("stop")));
    EXPECT_EQ(GetYaw(arm), 0);
    EXPECT_EQ(hand->GetLocalPosition(), Vector3(1, 0, 0));
    EXPECT_EQ(hand->GetLocalScale(), Vector3::one);
    EXPECT_EQ(leg->GetLocalPosition(), Vector3(0, 5, 0));
    arm->SetLocalRotation(Quaternion::Euler(0, 7, 0)); // From now on nobody else moves it.
    Run(0.2f);
    EXPECT_EQ(GetYaw(arm), 7);
}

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
    EXPECT_EQ(animator.GetNextState(0).name, Hash("Walk"));
    EXPECT_EQ(animator.GetNextState(0).fullPath, Hash(".Walking.Walk"));
    Run(0.2f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Walk"));
    EXPECT_EQ(animator.GetNextState(0).name, 0);
    EXPECT_EQ(listener->heard, "+Idle .Idle +Walking .Walking -Idle ");

    listener->heard.clear();
    animator.SetFlag(Hash("go"));
    Run(1.4f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("Run"));
    EXPECT_NEAR(animator.GetCurrentState(0).length, 0.5f, 1e-4f);
    animator.SetNumber(Hash("speed"), 3);
    Run(0.3f);
    EXPECT_EQ(animator.GetCurrentState(0).name, Hash("End"));
    EXPECT_EQ(listener->heard, "+Run +Walking -Walking .Run -Run -Walking out of Walking ");
}

} // namespace
