/*
 * Turns a flying drone into a missile. A beacon message, or a random roll when ArriveAt is told of
 * a waypoint, leads to BeginCharge, which sets chargeActive; that flag gives the action its
 * weight, lets the bomb arm and lets splash damage through. BrainActiveUpdate then winds up,
 * steers at the aim action's target and calls ExplodeSelf once close, which hands the blast to the
 * base class.
 */
#include "ai/bosses/AIAction_DroneCharge.h"

#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/hits/AIAction_Destructible.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "timeline/TimelineController.h"

static const AIActionRegistration<AIAction_DroneCharge> registration("dronecharge");

void AIAction_DroneCharge::LateInit()
{
    AIAction_SuicideBomber::LateInit();
    actionAimAndFire = OwnerBrain().FindActionOfKind<AIAction_AimAndFire>();
    actionDestructible = OwnerBrain().FindAction<AIAction_Destructible>();
    if (actionDestructible)
        actionDestructible->allowSplashDamage = false;
    // The upper bound is exclusive, so 2 and 5 give 2, 3 or 4. std::max keeps a smaller maximum
    // from turning the range round.
    chargeSwitchCount = Rand::RandomInt(chargeSwitchMin, std::max(chargeSwitchMin, chargeSwitchMax));
    chargeActive = false;
}

void AIAction_DroneCharge::OnDeath()
{
    AIAction_SuicideBomber::OnDeath();
    // Clearing the flag while reading it makes a second call harmless. The explosion sound depends
    // on it too: without a started charge loop, neither line below runs.
    if (!std::exchange(chargeSFXPlaying, false))
        return;
    SceneObject& figure = OwnerBrain().GetSceneObject();
    Sound::Stop(sfxChargeLoop, &figure);
    if (!sfxExplosion.empty())
        Sound::Play(sfxExplosion, &figure);
}

int AIAction_DroneCharge::EvaluateWeight()
{
    const bool charges = chargeActive && !OwnerBrain().IsDead();
    return charges ? Evaluation(ActionWeights::CHARGE, "Drone charging") : Evaluation(ActionWeights::INACTIVE, "NO CHARGE");
}

// ---- What lets it charge

void AIAction_DroneCharge::ReceiveBeaconMessage(std::string_view message)
{
    if (message == "charge")
        BeginCharge();
}

void AIAction_DroneCharge::ArriveAt(float newChance)
{
    // With 2 left, the first two waypoints just count down and the third is the first to roll. A
    // newChance passed during the countdown is dropped.
    if (chargeSwitchCount > 0) {
        --chargeSwitchCount;
        return;
    }
    if (newChance >= 0)
        chargeChance = newChance;
    if (chargeChance > 0 && Rand::RandomFloat() < chargeChance)
        BeginCharge();
}

void AIAction_DroneCharge::BeginCharge()
{
    if (chargeActive || OwnerBrain().IsDead())
        return;
    chargeActive = true;
    chargeSwitchCount = 0;
    chargeBuildTimer = chargeBuild;
    chargeVelocity = {};
    if (!sfxChargeLoop.empty()) {
        Sound::Play(sfxChargeLoop, &OwnerBrain().GetSceneObject());
        chargeSFXPlaying = true;
    }
    if (actionDestructible)
        actionDestructible->allowSplashDamage = true;
    if (TimelineController* timeline = GetTimeline())
        timeline->PlayRange("ChargeAnnounce", true);
}

// ---- The charge

void AIAction_DroneCharge::BrainActiveUpdate()
{
    const Transform* target = chargeActive && actionAimAndFire ? actionAimAndFire->GetTargetTrans(false) : nullptr;
    if (!target)
        return;
    Transform& place = OwnerBrain().GetTransform();
    place.LookAt(target->GetPosition());
    if (chargeBuildTimer > 0) {
        chargeBuildTimer -= Time::delta;
        return;
    }
    constexpr float framesPerSecond = 60;
    // With the defaults and a frame of 1/60 s this adds 5 * 60 / 60 = 5 m/s, so in a straight line
    // the limit of 20 is reached after four frames.
    chargeVelocity += place.GetForward() * (chargeAcceleration * framesPerSecond * Time::delta);
    if (SquaredLength(chargeVelocity) > chargeSpeed * chargeSpeed)
        chargeVelocity = Normalize(chargeVelocity) * chargeSpeed;
    place.SetPosition(place.GetPosition() + chargeVelocity * Time::delta);
    if (Distance(place.GetPosition(), target->GetPosition()) < explodeProximity) {
        // ExplodeSelf leads to WillTriggerSuicideExplosion, which turns down a bomb whose
        // bombTriggered is set, so rearming has to come first.
        Rearm();
        ExplodeSelf(nullptr);
    }
}

void AIAction_DroneCharge::DoSplashDamage(HitInfo& hit, bool forceHit)
{
    if (chargeActive)
        AIAction_SuicideBomber::DoSplashDamage(hit, forceHit);
}

void AIAction_DroneCharge::DoSuicideExplodeEffect()
{
    if (TimelineController* timeline = GetTimeline())
        timeline->PlayRange(chargeActive ? "Dead_Boom" : "Dead", true);
    // ActionProcessHit checks for death once the splash is done, so the health has to be gone
    // before this returns.
    OwnerBrain().SetHealth(0);
}

std::string AIAction_DroneCharge::ActionStatus()
{
    return fmt::format("{}\nCharges: {}, in {:.1f} s, after {} waypoints", AIAction_SuicideBomber::ActionStatus(), chargeActive,
                       chargeBuildTimer, chargeSwitchCount);
}

#include "ai/bosses/AIAction_DroneCharge.described.h"
