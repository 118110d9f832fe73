#include "ai/brain/AIBrain.h"

#include "world/player/PlayerController.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// "who:call" of all that had a turn since the last time.
Global<std::string> turns;

void Note(std::string_view who, std::string_view call)
{
    *turns += fmt::format("{}{}:{}", turns->empty() ? "" : " ", who, call);
}

std::string TakeTurns()
{
    return std::exchange(*turns, {});
}

class WatchedAction : public AIAction
{
    REFLECTED_OBJECT(WatchedAction)

public:
    int weight = ActionWeights::BASE;
    int group = 0;

    int EvaluateWeight() override { return weight; }
    int GetActionGroup() override { return group; }
    void ActivateAction() override { Note(ActionTokenName(), "activate"); }
    void DeactivateAction() override { Note(ActionTokenName(), "deactivate"); }
    void BrainUpdate() override { Note(ActionTokenName(), "update"); }
    void BrainAwakeUpdate() override { Note(ActionTokenName(), "awake"); }
    void BrainActiveUpdate() override { Note(ActionTokenName(), "active"); }
    void BrainLateUpdate() override { Note(ActionTokenName(), "late"); }
};
DESCRIBE(WatchedAction, AIAction){.fields = {FIELD(weight), FIELD(group)}};

class OtherAction final : public WatchedAction
{
    REFLECTED_OBJECT(OtherAction)
};
DESCRIBE(OtherAction, WatchedAction){};

const AIActionRegistration<WatchedAction> watched("watched");
const AIActionRegistration<OtherAction> other("other");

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

class AIBrainTest : public testing::Test
{
protected:
    AIBrainTest()
    {
        World::Reset();
        figure = &SceneObject::Create("figure");
    }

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
    figure->AddComponent<WatchedWeapon>();
    auto& brain = figure->AddComponent<AIBrain>();
    figure->AddComponent<WatchedPlayer>();
    EXPECT_EQ(&Give(brain, "watched").OwnerBrain(), &brain);

    World::Frame(0.1f);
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
        auto& brain = SceneObject::Create("figure").AddComponent<AIBrain>();
        Give(brain, "watched").weight = each.weight;
        auto& second = Give(brain, "other");
        second.weight = each.otherWeight;
        second.group = each.otherGroup;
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
    EXPECT_EQ(TakeTurns(), "watched:update other:update other:awake other:active watched:activate");

    second.weight = ActionWeights::FORCE_ACTIVE_NO_OTHERS;
    brain.EachFrame();
    second.weight = 0;
    TakeTurns();
    brain.EachFrame();
    EXPECT_EQ(TakeTurns(), "other:deactivate watched:update other:update");
}
