/*
 * Puts one or two figures at a time through damage, death, alarms, their behaviour text, friend or
 * enemy rules, and being removed or pooled. The tests get their brains from the fixture's
 * MakeBrain, whose text names the actions to add, with options after colons, and then call the
 * brain and its parts directly. Time is moved on by hand with World::Frame, so whatever waits for
 * a delay needs enough frames before it is checked. An action registered here as testvictim turns
 * hits into damage and counts status changes.
 */
#include "ai/brain/AIBrainStatus.h"
#include "ai/brain/ChildBrain.h"
#include "ai/character/AIAction_Messaging.h"
#include "ai/character/BrainEventHandlers.h"
#include "ai/character/BrainHealth.h"
#include "ai/character/BrainOverrides.h"
#include "ai/movement/AIPathBrain.h"
#include "engine/Callback.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/play/criteria/MissionObjectives.h"
#include "tests/support/BrainTest.h"
#include "timeline/TimelineController.h"
#include "world/weapons/HitInfo.h"

namespace
{

/// Takes hits as they come, and counts what it hears of.
class VictimAction final : public AIAction
{
    REFLECTED_OBJECT(VictimAction)

public:
    // Takes the damage as it stands, whatever the type of the hit, so the outcome rests on
    // SetDamage.
    bool ActionProcessHit(HitInfo& hit) override
    {
        OwnerBrain().SetDamage(hit.damage);
        return true;
    }
    // Counts calls and not distinct states, so a repeated status that got through to the actions
    // would show.
    void ChangeOfBrainStatus(AIStatus /*status*/, bool /*initialisation*/) override { ++changes; }

    int changes = 0;
};
DESCRIBE(VictimAction, AIAction){.fields = {TRANSIENT_FIELD(changes)}};

const AIActionRegistration<VictimAction> victim("testvictim");

using BrainLifeTest = BrainTest;

} // namespace

TEST_F(BrainLifeTest, DefenceGoesBeforeHealth)
{
    AIBrain& brain = MakeBrain("sethealth:healthMultiplier=2");
    EXPECT_EQ(brain.GetHealth(), 200) << "Without a mission it has 100.";
    EXPECT_TRUE(MakeBrain("testvictim").IsDead()) << "Its text gives it no health.";
    struct Case {
        float defence, damage, defenceLeft, healthLeft;
    };
    const LogCapture log;
    // Defence is used up first and the rest goes to health: 50 against 30 leaves 20, so health
    // falls from 100 to 80. 20 against 30 leaves 10 defence and full health. 1000 stops at zero
    // instead of going to -900. NAN changes neither value and is logged as an error.
    for (const Case& each : {Case{30, 50, 0, 80}, Case{30, 20, 10, 100}, Case{0, 1000, 0, 0}, Case{5, NAN, 5, 100}}) {
        // Starts each case afresh. It also brings the figure back after the case with 1000 damage,
        // or the NAN case would find it dead.
        brain.SetFullHealth(100, 100);
        brain.SetDefence(each.defence);
        brain.SetDamage(each.damage);
        EXPECT_EQ(brain.Defence(), each.defenceLeft) << each.damage;
        EXPECT_EQ(brain.GetHealth(), each.healthLeft) << each.damage;
        EXPECT_EQ(brain.IsDead(), each.healthLeft == 0);
    }
    EXPECT_TRUE(log.Has("no number", LogLevel::Error));

    brain.SetFullHealth(95, 100);
    // Just 5 points are missing, so this high rate has to fill them and then stop: a normalised
    // health of exactly 1 is neither short of the maximum nor past it.
    brain.health->regeneration = 100;
    World::Frame(0.1f);
    brain.UpdateHealthRegeneration();
    EXPECT_EQ(brain.NormalisedHealth(), 1);
}

TEST_F(BrainLifeTest, HitsKillNowOrLater)
{
    AIBrain& first = MakeBrain("sethealth testvictim");
    AIBrain& second = MakeBrain("sethealth testvictim");
    World::Frame(0.1f);
    first.HitBrainWithKillDamage(DamageType::ForceKill, &second);
    EXPECT_TRUE(first.IsDead());
    // The first frame reaches 0.1 of the 0.25 seconds, the second 0.3. One more frame leaves room
    // for a kill that acts in the frame after its time is up.
    second.DelayedKill(0.25f);
    World::Frame(0.1f);
    EXPECT_FALSE(second.IsDead());
    World::Frame(0.2f);
    World::Frame(0.1f);
    EXPECT_TRUE(second.IsDead());
}

TEST_F(BrainLifeTest, AlarmReachesWhoIsNearAndAwake)
{
    // Without sethealth this figure counts as dead by its health, yet its status still changes.
    AIBrain& brain = MakeBrain("testvictim");
    AIBrainStatus& status = *brain.BrainStatus();
    const auto& action = *brain.FindAction<VictimAction>();
    EXPECT_EQ(status.currentState, AIStatus::Passive);
    // A hundredth beyond the radius of 10 is enough to be left out.
    status.NotifyStatusChange("ALERT", {10.01f, 0, 0}, 10);
    EXPECT_EQ(status.currentState, AIStatus::Passive);
    status.NotifyStatusChange("Asleep");
    status.NotifyStatusChange("alert", {10, 0, 0}, 10);
    EXPECT_EQ(status.currentState, AIStatus::Asleep);
    // The second argument gets the alarm through to a sleeper, who ignored the same one from the
    // same place just before.
    status.NotifyStatusChange(AIStatus::Alert, true, {10, 0, 0}, 10);
    EXPECT_TRUE(status.IsAlert());
    // Falling asleep and this alarm make two. The alarms that were too far away or met a sleeper
    // didn't reach the actions.
    EXPECT_EQ(action.changes, 2);
    status.NotifyStatusChange("Alert");
    EXPECT_EQ(action.changes, 2) << "It was alert already.";
    const LogCapture log;
    status.NotifyStatusChange("Drunk");
    EXPECT_TRUE(status.IsAlert());
    EXPECT_TRUE(log.Has("Drunk", LogLevel::Error));
}

TEST_F(BrainLifeTest, TheTextShapesTheFigure)
{
    // Colons part the options of one action, a space begins the next action. The audio option ends
    // up in remapBrainAudio, where robot replaces the earlier x.
    AIBrain& brain =
        MakeBrain("brain:weaponID=gun:isEnemy=false:layer=5:status=Asleep:scale=2:remapBrainAudio=x:audio=robot:canTag=false sethealth");
    EXPECT_EQ(brain.overrides->weaponID, "gun");
    EXPECT_FALSE(brain.IsEnemy(false, false));
    EXPECT_EQ(brain.LayerHint(), 5);
    brain.SetLayerHint(7);
    EXPECT_EQ(brain.LayerHint(), 5) << "The first one stays.";
    EXPECT_EQ(brain.remapBrainAudio, "robot");
    // Status and scale are checked after this step, while the values above hold as soon as the
    // text is read.
    brain.PostCharacterSetup();
    EXPECT_EQ(brain.BrainStatus()->currentState, AIStatus::Asleep);
    EXPECT_EQ(brain.GetTransform().GetLocalScale(), Vector3(2, 2, 2));
    // Rules out a missing hit action as the reason for the refusal, which leaves canTag=false.
    brain.hasHitAction = true;
    EXPECT_FALSE(brain.CanTag());
}

TEST_F(BrainLifeTest, FriendsAreToldByTheirMarker)
{
    const auto spawn = std::make_shared<SMk_Spawn>();
    spawn->classID = "friendly";
    spawn->markupID = "S1";
    AIBrain& brain = MakeBrain("sethealth", SceneObject::Create("figure"), spawn);
    EXPECT_EQ(brain.GetMarkUpID(), "S1");
    // The marker has the class friendly but not yet its isFriendly flag. With the second argument
    // set, the figure stays an enemy until that flag is set too; with the first, it isn't one even
    // now.
    EXPECT_TRUE(brain.IsEnemy(false, true));
    EXPECT_FALSE(brain.IsEnemy(true, false));
    spawn->isFriendly = true;
    EXPECT_FALSE(brain.IsEnemy(false, true));

    HitInfo hit;
    hit.damageType = DamageType::Splash;
    std::vector<MissionCriteria::Entry> entries;
    // The figure is still alive: the entries are worked out as if this hit were the kill. Splash
    // adds its own entry beside each plain one.
    MissionObjectives::ResolveItemHitCriteria(brain, hit, entries);
    std::string states;
    for (const MissionCriteria::Entry& entry : entries)
        states += fmt::format("{}:{} ", entry.state, entry.classID);
    EXPECT_EQ(states, "kills:friendly splash:friendly enemyKills:friendly enemySplashKills:friendly ");
    brain.hiddenTargetID = "secret";
    entries.clear();
    MissionObjectives::ResolveItemHitCriteria(brain, hit, entries);
    EXPECT_TRUE(entries.empty());
}

TEST_F(BrainLifeTest, ATimelineEndsAFigure)
{
    AIBrain& brain = MakeBrain("sethealth message");
    auto& timeline = SceneObject::Create("timeline").AddComponent<TimelineController>();
    auto& killer = timeline.GetSceneObject().AddComponent<TimelineEventHandlerKillBrain>();
    killer.FireEvent({{timeline}, TimelineEvent::EventTypes::OnStartTime});
    EXPECT_FALSE(brain.IsDead()) << "It isn't meant.";
    // Both events are alike, so the source is what makes the difference.
    killer.brainSource = &brain.GetSceneObject();
    killer.FireEvent({{timeline}, TimelineEvent::EventTypes::OnStartTime});
    EXPECT_TRUE(brain.IsDead());
    EXPECT_FALSE(brain.FindAction<AIAction_Messaging>()->onDeath) << "The level has heard of it.";
}

TEST_F(BrainLifeTest, WhoWasDroppedIsCarriedAgainAsAtFirst)
{
    SceneObject& figure = SceneObject::Create("parrot");
    auto& child = figure.AddComponent<ChildBrain>();
    child.collider = &figure.AddComponent<SphereCollider>();
    child.collider->SetEnabled(false);
    child.tlc = &SceneObject::Create("feathers", &figure.GetTransform()).AddComponent<TimelineController>();
    child.tlc->AddRange("Appear", 2, 3, TimelineController::EndAction::Pause);
    child.useTimelineAppear = true;
    const Ref<AIBrain> brain = &MakeBrain("addcomponent_charcontroller sethealth", figure);
    child.Drop(brain, 5);
    EXPECT_TRUE(child.collider->IsEnabled());
    EXPECT_EQ(child.tlc->GetTime(), 2);
    // Undoes what Drop did: the collider goes off again and the timeline returns from 2, the start
    // of its range, to 0.
    figure.SetActive(false);
    EXPECT_FALSE(child.collider->IsEnabled()) << "Nobody is hit in place of his parrot.";
    EXPECT_EQ(child.tlc->GetTime(), 0);

    figure.SetActive(true);
    // Five frames make 0.5 seconds, past this delay but far short of the 5 given to the first
    // drop. The Ref turns empty once the brain is destroyed.
    child.Drop(brain, 0.2f);
    for (int frame = 0; frame < 5; ++frame)
        World::Frame(0.1f);
    EXPECT_FALSE(brain) << "It also vanishes without a range for that.";
}

TEST_F(BrainLifeTest, TheLevelHearsOfWhoIsRemovedAsHeDies)
{
    AIBrain& brain = MakeBrain("sethealth message");
    // Removing a living figure keeps its death message unsent, and the brain can still be used for
    // the second round.
    brain.RemoveBrainAndRagdoll();
    EXPECT_TRUE(brain.FindAction<AIAction_Messaging>()->onDeath) << "It lives.";
    brain.SetHealth(0);
    brain.RemoveBrainAndRagdoll();
    EXPECT_FALSE(brain.FindAction<AIAction_Messaging>()->onDeath);
}

TEST_F(BrainLifeTest, WhatHasLeftAFigureIsThereAgainInItsNextLife)
{
    SceneObject& figure = SceneObject::Create("driver");
    SceneObject& seat = SceneObject::Create("seat", &figure.GetTransform());
    // An offset of its own shows whether the seat returns to its old place and not merely to its
    // old parent.
    seat.GetTransform().SetLocalPosition({0, 1, 0});
    AIBrain& brain = MakeBrain("sethealth", figure);
    brain.linkedAnimator = &seat.AddComponent<Animator>();
    brain.UnparentBrain(true, 2, false);
    EXPECT_NE(seat.GetTransform().GetParent(), &figure.GetTransform());
    EXPECT_FALSE(brain.linkedAnimator);
    brain.PoolObject_OnDestroy();
    EXPECT_EQ(seat.GetTransform().GetParent(), &figure.GetTransform());
    EXPECT_EQ(seat.GetTransform().GetLocalPosition(), Vector3(0, 1, 0));
    EXPECT_TRUE(brain.linkedAnimator);
}
