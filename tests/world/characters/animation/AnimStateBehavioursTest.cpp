/*
 * Runs state behaviours inside a small animator and reads what they leave in its parameters. The
 * fixture builds a controller with an empty state "Rest" and a state "Work" that carries the
 * behaviour under test. Going from one to the other enters it and going back leaves it. One test
 * goes through a table of behaviours and parameters, the other measures how long idle behaviours
 * wait before they ask for a change.
 */
#include "world/characters/animation/AnimStateBehaviours.h"

#include "content/game/PrefabFactory.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "tests/support/BrainTest.h"

namespace
{

constexpr float second = 1;

/// The parameters and triggers are those that the behaviours use.
class AnimStateBehavioursTest : public BrainTest
{
protected:
    /// A brain's figure with the states "Rest" and "Work", which has the behaviour. A run of each takes a second.
    Animator& MakeAnimator(std::shared_ptr<StateBehaviour> behaviour)
    {
        // One looping clip serves both states, so a run in the second test takes just one second.
        AnimationClipData clip;
        clip.length = second;
        clip.isLooping = true;
        auto& played = World::CreateAsset<AnimationClip>();
        played.Set(clip);
        AnimatorStates states;
        for (const char* name : {"animActionType", "inHitAnim", "okToFire", "isCrouchAnim", "canMove", "allowAimMovement", "animShowLegs",
                                 "animMainCamera", "preventUpperBody", "animUI_IK", "animControlledIKWeight", "extendedIdleType"})
            states.parameters[name] = 0;
        states.triggers = {"trHit", "trReload", "trExtendedIdle"};
        AnimatorLayer& layer = states.layers.emplace_back();
        for (const char* name : {"Rest", "Work"}) {
            AnimatorState& state = layer.states.emplace_back();
            state.name = name;
            state.clip = &played;
        }
        // The last state added is "Work", so "Rest" stays without behaviours and can serve as the
        // neutral side.
        layer.states.back().behaviours.all = {std::move(behaviour)};
        auto& controller = World::CreateAsset<AnimatorController>();
        controller.Set(std::move(states));

        SceneObject& figure = SceneObject::Create("figure");
        figure.AddComponent<PrefabInstance>();
        auto& animator = SceneObject::Create("skeleton", &figure.GetTransform()).AddComponent<Animator>();
        animator.SetController(&controller);
        // The brain is made on the figure, while the animator sits on its child, so a behaviour
        // starts one level below the brain.
        MakeBrain("sethealth", figure);
        return animator;
    }
    static void Play(Animator& animator, const char* state)
    {
        animator.Play(Animator::HashOf(state));
        // The frame after Play lets the change of state take effect, so callers can read the
        // parameters right away.
        World::Frame(0.01f);
    }
};

// The change is a function that fills in the fields, so a behaviour can be made ready within a
// single expression of the table.
template<class T, class Change>
std::shared_ptr<T> Make(Change change)
{
    auto made = std::make_shared<T>();
    change(*made);
    return made;
}

} // namespace

TEST_F(AnimStateBehavioursTest, TellTheOtherLayersWhatGoesOn)
{
    using Weapon = AnimWeaponActionsSMB::AnimWeaponActionType;
    // The first number is set in "Rest", the second is expected in "Work" and the third after the
    // return to "Rest".
    struct Case {
        std::shared_ptr<StateBehaviour> behaviour;
        const char* parameter;
        float before, during, after;
    };
    const auto action = Make<AnimActionSMB>([](auto& of) { of.actionTypeOnEnter = AnimActionSMB::AnimActionType::ACTION; });
    const auto fires = Make<AnimWeaponActionsSMB>([](auto& of) {
        // The same type works both ways: it sets okToFire to 1 on entering and back to 0 on
        // leaving. ALLOWFIRE, used on leaving by the next behaviour, sets it to 1 instead.
        of.actionTypeOnEnter = of.actionTypeOnExit = Weapon::OKTOFIRE;
        of.isCrouchAnim = true;
    });
    const auto holdsFire = Make<AnimWeaponActionsSMB>([](auto& of) {
        of.actionTypeOnUpdate = Weapon::HOLDFIRE;
        of.actionTypeOnExit = Weapon::ALLOWFIRE;
    });
    const auto blind = Make<AnimPlayerActionSMB>([](auto& of) {
        of.aimTypeOnEnter = AnimPlayerActionSMB::AimType::NOAIMING;
        of.allowUpperBodyAnim = false;
        of.showLegs = true;
    });
    // Some parameters fall back on leaving, and others, such as canMove and isCrouchAnim, keep
    // what the state gave them. The starting value differs from the expected one wherever a write
    // has to be proven.
    for (const Case& each : {
             // The 7 is neither of the values expected later, so both writes show.
             Case{action, "animActionType", 7, 0, -1},
             Case{std::make_shared<AnimHitSMB>(), "inHitAnim", 0, 1, 0},
             Case{std::make_shared<AnimHitSMB>(), "trHit", 1, 1, 0},
             Case{fires, "okToFire", 0, 1, 0},
             Case{fires, "isCrouchAnim", 0, 1, 1},
             Case{holdsFire, "okToFire", 1, 0, 1},
             Case{Make<CanMoveSMB>([](auto& of) { of.canMove = true; }), "canMove", 0, 1, 1},
             Case{blind, "allowAimMovement", 1, 0, 1},
             Case{blind, "preventUpperBody", 0, 1, 1},
             Case{blind, "animShowLegs", 0, 1, 0},
             Case{std::make_shared<AnimEnemyUI_IK_SMB>(), "animControlledIKWeight", 0, 1, 1},
         }) {
        // Some cases share a behaviour object, but each gets a new world and a new animator.
        World::Reset();
        Animator& animator = MakeAnimator(each.behaviour);
        const std::int32_t parameter = Animator::HashOf(each.parameter);
        Play(animator, "Rest");
        animator.SetNumber(parameter, each.before);
        Play(animator, "Work");
        // One more frame in "Work" makes sure that behaviours which act on update have had their
        // turn.
        World::Frame(0.01f);
        EXPECT_EQ(animator.GetNumber(parameter), each.during) << each.parameter;
        Play(animator, "Rest");
        EXPECT_EQ(animator.GetNumber(parameter), each.after) << each.parameter;
    }
}

TEST_F(AnimStateBehavioursTest, WhoWaitsDoesSomethingElseNowAndThen)
{
    struct Visit {
        int runs;
        float idle;
        bool operator==(const Visit&) const = default;
    };
    const auto visit = [](Animator& animator) {
        const std::int32_t trigger = Animator::HashOf("trExtendedIdle");
        Play(animator, "Rest");
        // The trigger of the previous visit may still be set and would end the count at once.
        animator.SetFlag(trigger, false);
        Play(animator, "Work");
        int tenths = 0;
        // It gives up after 50 steps of 0.1, five runs of the clip.
        for (; tenths < 50 && !animator.GetFlag(trigger); ++tenths)
            World::Frame(0.1f);
        // The steps are rounded to whole runs, because the trigger may come a frame early or late:
        // 19 gives 24 / 10 = 2, and so does 21.
        return Visit{(tenths + 5) / 10, animator.GetNumber(Animator::HashOf("extendedIdleType"))};
    };
    Animator& inMenu = MakeAnimator(std::make_shared<ExtendedIdleSMB>());
    std::vector<int> runs;
    for (const float idle : {1.f, 0.f, 1.f}) {
        const Visit last = visit(inMenu);
        EXPECT_EQ(last.idle, idle);
        runs.push_back(last.runs);
    }
    // The three waits may come in any order, but each length from 1 to 3 must occur once. The kind
    // of idle alternates in a fixed order instead.
    std::ranges::sort(runs);
    EXPECT_EQ(runs, (std::vector{1, 2, 3}));
    Animator& inLevel = MakeAnimator(std::make_shared<ExtendedIdleInGameSMB>());
    // In a level the wait is two runs each time, and only the kind of idle changes from 1 to 0.
    EXPECT_EQ(visit(inLevel), (Visit{2, 1}));
    EXPECT_EQ(visit(inLevel), (Visit{2, 0}));
}
