/*
 * Records in which order a brain calls its actions and where the player and the weapon of the same
 * figure come in. The watched classes append "who:call" to one shared string, and TakeTurns hands
 * that over and empties it, so an expectation covers just what has run since the last call. Tests
 * that don't care for some of the turns take them and drop the result. Two action classes, known
 * as "watched" and "other", get their weight, group and next behaviour through fields, set either
 * directly or by the text of a behaviour.
 */
#include "ai/brain/AIBrain.h"

#include "engine/Callback.h"
#include "tests/support/BrainTest.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// "who:call" of all that had a turn since the last time.
Global<std::string> turns;

// A space goes between two entries but not before the first, so the expected strings neither begin
// nor end with one.
void Note(std::string_view who, std::string_view call)
{
    *turns += fmt::format("{}{}:{}", turns->empty() ? "" : " ", who, call);
}

std::string TakeTurns()
{
    // Reads and empties in one step; without that the next expectation would see these turns
    // again.
    return std::exchange(*turns, {});
}

class WatchedAction : public AIAction
{
    REFLECTED_OBJECT(WatchedAction)

public:
    // BASE is 1000, as the answer "1000 kg" of an untouched action shows further down.
    int weight = ActionWeights::BASE;
    int group = 0;
    std::string next; ///< the behaviour that it gives its brain when it is active

    int EvaluateWeight() override
    {
        // Leaving is asked for by an evaluation of its own, not by a very low weight, so this one
        // value is turned into that.
        return weight == ActionWeights::FORCE_REMOVE ? EvaluationForceRemove() : Evaluation(weight, "WATCHED");
    }
    // Actions of one group compete, while different groups can be active together: two actions of
    // weight 1000 in group 0 give one activation, and with "other" in group 1 both are activated.
    int GetActionGroup() override { return group; }
    void ActivateAction() override { Note(ActionTokenName(), "activate"); }
    void DeactivateAction() override { Note(ActionTokenName(), "deactivate"); }
    void BrainUpdate() override { Note(ActionTokenName(), "update"); }
    void BrainAwakeUpdate() override { Note(ActionTokenName(), "awake"); }
    void BrainActiveUpdate() override
    {
        // Noted before the replacement, since SetAIActions deactivates and removes this very
        // action while its method still runs. The brain has to keep it alive until then.
        Note(ActionTokenName(), "active");
        if (!next.empty())
            OwnerBrain().SetAIActions(next);
    }
    void BrainLateUpdate() override { Note(ActionTokenName(), "late"); }
    void OnRemove() override { Note(ActionTokenName(), "remove"); }
    bool ActionProcessHit(HitInfo& hit) override
    {
        Note(ActionTokenName(), "hit");
        // True means that the hit is dealt with: damage 5 stops here, damage 50 goes on to the
        // next action.
        return hit.damage < 10;
    }
};
// What is listed here can be set by a behaviour's text, as in "watched:next=other other:group=1".
DESCRIBE(WatchedAction, AIAction){.fields = {FIELD(weight), FIELD(group), FIELD(next)}};

// Adds nothing but a class of its own, so that a search for exactly WatchedAction can be told from
// one that takes derived classes too.
class OtherAction final : public WatchedAction
{
    REFLECTED_OBJECT(OtherAction)
};
DESCRIBE(OtherAction, WatchedAction){};

// Tokens are tied to classes while the program starts, so AIAction::Create knows both before a
// test runs.
const AIActionRegistration<WatchedAction> watched("watched");
const AIActionRegistration<OtherAction> other("other");

// Both methods replace those of the base without calling them, so a turn of the player leaves a
// note and does nothing else.
class WatchedPlayer final : public PlayerController
{
    REFLECTED_OBJECT(WatchedPlayer)

public:
    void EachFrame() override { Note("player", "frame"); }
    void EachFrameLate() override { Note("player", "late"); }
};
DESCRIBE(WatchedPlayer, PlayerController){};

class WatchedWeapon final : public WeaponController
{
    REFLECTED_OBJECT(WatchedWeapon)

public:
    void EachFrame() override { Note("weapon", "frame"); }
    void EachFrameLate() override { Note("weapon", "late"); }
};
DESCRIBE(WatchedWeapon, WeaponController){};

class AIBrainTest : public BrainTest
{
protected:
    AIBrainTest() : figure(&SceneObject::Create("figure")) {}

    // Registers a new action and returns the one that the brain then finds. The cast isn't
    // checked, so the token has to belong to WatchedAction or a class derived from it.
    static WatchedAction& Give(AIBrain& brain, std::string_view token)
    {
        EXPECT_TRUE(brain.RegisterAIAction(AIAction::Create(token)));
        return static_cast<WatchedAction&>(*brain.FindAIAction(token));
    }

    SceneObject* figure;
};

} // namespace

TEST_F(AIBrainTest, ThePlayerComesBeforeHisBrainAndThatBeforeHisWeapon)
{
    // Added in the reverse of the expected order, so that the order of the turns can't come from
    // the order of adding.
    figure->AddComponent<WatchedWeapon>();
    auto& brain = figure->AddComponent<AIBrain>();
    figure->AddComponent<WatchedPlayer>();
    EXPECT_EQ(&Give(brain, "watched").OwnerBrain(), &brain);

    World::Frame(0.1f);
    // Everybody's frame comes before anybody's late turn, and in both passes the order is player,
    // brain, weapon.
    EXPECT_EQ(TakeTurns(), "player:frame watched:activate watched:update watched:awake watched:active weapon:frame "
                           "player:late watched:late weapon:late");
}

TEST_F(AIBrainTest, FindsActionsByTokenAndClass)
{
    auto& brain = figure->AddComponent<AIBrain>();
    EXPECT_EQ(AIAction::Create("dance"), nullptr);
    EXPECT_EQ(brain.FindAIAction("other"), nullptr);
    Give(brain, "other");
    EXPECT_EQ(brain.FindAction<OtherAction>(), brain.FindAIAction("other"));
    // OtherAction derives from WatchedAction, yet FindAction wants the exact class.
    EXPECT_EQ(brain.FindAction<WatchedAction>(), nullptr);
    EXPECT_FALSE(brain.RegisterAIAction(AIAction::Create("other"))) << "It has one already.";
}

TEST_F(AIBrainTest, WeightsDecideWhoHasATurn)
{
    struct Case {
        int weight;      ///< of "watched", which came first
        int otherWeight; ///< of "other"
        int otherGroup;
        std::string_view turns;
    };
    // Of equal weights the first action wins, and 1001 beats 1000. Weight 0 and NEVER still bring
    // an update, though not in competition here as the groups differ; DEBUG_OFF brings nothing. A
    // BACKGROUND action is activated after the winner unless that has INTRO or wants no others.
    // FORCE_ACTIVE takes the update from "watched" but not its activation.
    const Case cases[] = {
        {1000, 1000, 0, "watched:activate watched:update watched:awake watched:active other:update other:awake"},
        {1000, 1001, 0, "other:activate watched:update watched:awake other:update other:awake other:active"},
        {0, ActionWeights::NEVER, 1, "watched:update other:update"},
        {0, ActionWeights::DEBUG_OFF, 1, "watched:update"},
        {ActionWeights::BACKGROUND, 1000, 0,
         "other:activate watched:update watched:awake other:update other:awake other:active watched:activate"},
        {ActionWeights::BACKGROUND, ActionWeights::INTRO, 0, "other:activate other:update other:awake other:active"},
        {1000, ActionWeights::FORCE_ACTIVE, 1, "watched:activate other:activate other:update other:awake other:active"},
        {ActionWeights::BACKGROUND, ActionWeights::FORCE_ACTIVE_NO_OTHERS, 0, "other:activate other:update other:awake other:active"},
    };
    for (const Case& each : cases) {
        // A new brain for each case, since what is active is carried from one frame to the next.
        auto& brain = SceneObject::Create("figure").AddComponent<AIBrain>();
        Give(brain, "watched").weight = each.weight;
        auto& second = Give(brain, "other");
        second.weight = each.otherWeight;
        second.group = each.otherGroup;
        // Called directly and not through World::Frame, so no late turns appear and the brains of
        // earlier cases stay silent.
        brain.EachFrame();
        EXPECT_EQ(TakeTurns(), each.turns) << each.weight << " against " << each.otherWeight;
    }
}

TEST_F(AIBrainTest, TheBackgroundStaysUntilAnActionWantsNoOthers)
{
    auto& brain = figure->AddComponent<AIBrain>();
    auto& first = Give(brain, "watched");
    auto& second = Give(brain, "other");
    first.weight = ActionWeights::BACKGROUND;
    brain.EachFrame();
    first.weight = 0;
    TakeTurns();
    brain.EachFrame();
    // The background is activated again although its weight has fallen to 0. "other" was activated
    // in the frame before and stays active, so it has no new activation.
    EXPECT_EQ(TakeTurns(), "watched:update other:update other:awake other:active watched:activate");

    second.weight = ActionWeights::FORCE_ACTIVE_NO_OTHERS;
    brain.EachFrame();
    second.weight = 0;
    TakeTurns();
    brain.EachFrame();
    // The frame with FORCE_ACTIVE_NO_OTHERS has ended the background for good: "watched" gets its
    // update but no activation any more.
    EXPECT_EQ(TakeTurns(), "other:deactivate watched:update other:update");
}

TEST_F(AIBrainTest, AnActionMayReplaceAllThatItsBrainHas)
{
    AIBrain& brain = MakeBrain("watched:next=other other:group=1");
    // A weak pointer, so that the test itself doesn't keep the action alive.
    const std::weak_ptr<AIAction> old = brain.FindAIAction("watched")->weak_from_this();
    World::Frame(0.1f);
    // The replacement happens in the active turn of "watched", so the old "other" loses its own.
    // The "other:late" at the end is that of the new action, which is activated in the next frame.
    EXPECT_EQ(TakeTurns(), "watched:activate other:activate watched:update watched:awake watched:active "
                           "watched:deactivate other:deactivate watched:remove other:remove other:late");
    EXPECT_TRUE(old.expired()) << "It only had to live until the frame's end.";
    EXPECT_EQ(brain.FindAIAction("watched"), nullptr);
    EXPECT_EQ(brain.ActionString(), "other");
    World::Frame(0.1f);
    EXPECT_EQ(TakeTurns(), "other:activate other:update other:awake other:active other:late");
}

TEST_F(AIBrainTest, WhoseWorkIsDoneLeavesAndIsStillKnownByItsToken)
{
    AIBrain& brain = MakeBrain("watched:weight=-99999 other");
    World::Frame(0.1f);
    // The frame in which it asks to leave doesn't hide it yet; the second one does.
    EXPECT_TRUE(brain.FindAction<WatchedAction>());
    World::Frame(0.1f);
    EXPECT_EQ(brain.FindAction<WatchedAction>(), nullptr);
    EXPECT_EQ(brain.FindActionOfKind<WatchedAction>(), brain.FindAIAction("other")) << "It is of a class derived from that.";
    // The token still leads to it and its owner is still set, so code that comes back to it can
    // reach the brain.
    ASSERT_TRUE(brain.FindAIAction("watched"));
    EXPECT_EQ(&brain.FindAIAction("watched")->OwnerBrain(), &brain);
}

TEST_F(AIBrainTest, AnAuthorsBehavioursReplaceEachOther)
{
    AIBrain& brain = MakeBrain("watched");
    brain.multiActions = {{"calm", "other"}, {"wild", "watched other:group=1"}};
    // With false the change waits for the next frame, so the name is still "NONE" right after the
    // call.
    brain.SetMultiActionIndex(2, false);
    EXPECT_EQ(brain.ActiveMultiAction(), "NONE");
    World::Frame(0.1f);
    EXPECT_EQ(brain.ActiveMultiAction(), "calm") << "There is no third one, so it's the first.";
    EXPECT_EQ(brain.FindAction<WatchedAction>(), nullptr);
    // With true the new behaviour is there at once, without a frame.
    brain.SetMultiActionIndex(1, true);
    EXPECT_EQ(brain.ActiveMultiAction(), "wild");
    EXPECT_TRUE(brain.FindAction<WatchedAction>());
}

TEST_F(AIBrainTest, StandsStillWhileItIsSuspendedOrSwitchedOff)
{
    AIBrain& brain = MakeBrain("watched");
    // Suspension stops even the late turn, whereas a brain that is merely inactive still gives
    // that to its actions.
    AIBrainManager::Instance()->globalBrainUpdateSuspended = true;
    World::Frame(0.1f);
    EXPECT_EQ(TakeTurns(), "");
    AIBrainManager::Instance()->globalBrainUpdateSuspended = false;
    brain.brainActive = false;
    World::Frame(0.1f);
    EXPECT_EQ(TakeTurns(), "watched:late");
    brain.brainActive = true;
    // The brain is active again, so the silence is due to this flag alone. The action was never
    // activated, hence there is no deactivation either.
    brain.FindAIAction("watched")->dbgForceOff = true;
    World::Frame(0.1f);
    EXPECT_EQ(TakeTurns(), "");
}

TEST_F(AIBrainTest, SpeedCountsFromWhereItBegins)
{
    // Were the speed counted from the origin, the first frame would show about 1414 instead of 0.
    figure->GetTransform().SetPosition({100, 0, 100});
    const AIBrain& brain = MakeBrain("watched", *figure);
    World::Frame(0.1f);
    EXPECT_EQ(brain.CurrentMoveSpeed(), 0);
    // 0.3 and 0.4 along the ground make 0.5 in 0.1 seconds, which is 5; the 7 upwards don't count.
    figure->GetTransform().SetPosition({100.3f, 7, 100.4f});
    World::Frame(0.1f);
    EXPECT_NEAR(brain.CurrentMoveSpeed(), 5, 1e-3f);
}

TEST_F(AIBrainTest, TheFirstActionThatDealsWithAHitKeepsItFromTheOthers)
{
    AIBrain& brain = MakeBrain("watched other");
    HitInfo hit;
    hit.damage = 5;
    brain.HitBrain(hit);
    EXPECT_EQ(TakeTurns(), "") << "It has just appeared.";
    // Gets through in the first frame, and from then on HitBrain does too, though no frame has run
    // in between.
    brain.HitBrainAllowFirstFrameKill(hit);
    EXPECT_EQ(TakeTurns(), "watched:hit");
    hit.damage = 50;
    brain.HitBrain(hit);
    EXPECT_EQ(TakeTurns(), "watched:hit other:hit");
    EXPECT_TRUE(brain.CanHitBrain(hit));
    figure->SetActive(false);
    brain.GetSceneObject().SetActive(false);
    // A brain whose object is switched off can't be hit, and HitBrain then asks no action.
    EXPECT_FALSE(brain.CanHitBrain(hit));
    brain.HitBrain(hit);
    EXPECT_EQ(TakeTurns(), "");
}

TEST_F(AIBrainTest, AccessorsAndMessagesOfAnActionDontKeepIt)
{
    AIBrain& brain = MakeBrain("watched");
    auto& action = static_cast<WatchedAction&>(*brain.FindAIAction("watched"));
    const auto answer = [](WatchedAction& self, std::string_view argument) { return fmt::format("{}{}", self.weight, argument); };
    action.AddAccessorAction("weigh", Bind(&action, answer));
    // The first accessor of a name stays; a second one neither replaces it nor is an error.
    action.AddAccessorAction("weigh", Bind(&action, [](WatchedAction&, std::string_view) { return std::string("second"); }));
    EXPECT_EQ(action.RunAction("weigh", " kg"), "1000 kg");
    EXPECT_EQ(action.RunAction("dance", ""), "");

    std::string heard;
    // Nobody listens yet, and the message isn't kept for later: it takes the second call to be
    // heard.
    action.SendNodeScriptCompleteMessage();
    action.RegisterNodeScriptCallback(Bind([&heard](std::string_view message) { heard = message; }), "there");
    action.SendNodeScriptCompleteMessage();
    EXPECT_EQ(heard, "there");

    // The accessors are bound to the action that holds them. If they owned it, it would keep
    // itself alive and this pointer would not expire.
    const std::weak_ptr<AIAction> held = action.weak_from_this();
    World::Destroy(&brain.GetSceneObject());
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_TRUE(held.expired());
    EXPECT_TRUE(AIBrainManager::Instance()->BrainList().empty());
}
