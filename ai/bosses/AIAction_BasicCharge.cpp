/*
 * Moves a figure along the straight line to where its target stood at the start, and ends it in an
 * explosion. PostWeaponAdd settles the damage and PostCharacterSetup the delay; after that
 * BrainAwakeUpdate runs the sequence of finding a target, waiting, SetOff, flight and ExplodeMe.
 * From then on it waits for the impact timeline and calls Die. The curved variant keeps this
 * course and changes where the figure appears along it.
 */
#include "ai/bosses/AIAction_BasicCharge.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AICurve.h"
#include "ai/character/BrainEventHandlers.h"
#include "ai/hits/AIAction_Destructible.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "timeline/TimelineController.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

const AIActionRegistration<AIAction_BasicCharge> basicCharge("basiccharge");
const AIActionRegistration<AIAction_CurvedCharge> curvedCharge("curvedcharge");

} // namespace

// ---- Its life

void AIAction_BasicCharge::PostWeaponAdd()
{
    AIAction_Attack::PostWeaponAdd();
    AIBrain& brain = OwnerBrain();
    const WeaponController* weapon = brain.GetWeapon();
    damage = weapon && weapon->GetWeaponStats() ? weapon->GetWeaponStats()->shotDamage : 0;
    destructible = brain.FindAction<AIAction_Destructible>();
    if (destructible) {
        destructible->deadRange = destroyedRange;
        destructible->hitTargetCharOnly = true;
        destructible->targetChar = targetChar;
        // With manualHitCheck HitTarget deals the damage itself. The splash is zero then, or the
        // target would be hurt twice.
        destructible->splashDamage = manualHitCheck ? 0 : damage;
        destructible->splashRadius = manualHitCheck ? 0 : hitRadius;
    }
    // Applies the field's own value: -1 leaves the weapon's damage, while 0 or more replaces it.
    // It comes after the destructible is set up, because it also writes the splash damage there.
    SetOverrideDamage(overrideDamage);
}

void AIAction_BasicCharge::PostCharacterSetup()
{
    // The largest float keeps the first frame of flight from counting as moving away from the
    // target.
    previousDistance = std::numeric_limits<float>::max();
    // Taking frame times off the largest float doesn't change it, so the timer stands still until
    // Launch replaces it. Otherwise the delay is drawn right away.
    if (simultaneousCharge)
        chargeUpTimer = std::numeric_limits<float>::max();
    else
        Launch(-1);
    const SceneObject& figure = OwnerBrain().GetSceneObject();
    tlc = figure.GetComponentInChildren<TimelineController>(true);
    if (auto* events = figure.GetComponentInChildren<TimelineEventHandlerBrain>(true))
        events->brainSource = &OwnerBrain();
}

int AIAction_BasicCharge::EvaluateWeight()
{
    return OwnerBrain().IsDead() ? Evaluation(ActionWeights::INACTIVE, "DEAD") : Evaluation(ActionWeights::BACKGROUND, "ALIVE");
}

// ---- It sets off

void AIAction_BasicCharge::SetChargeUpTimer()
{
    chargeUpTimer = Rand::RandomFloat(chargeUpTimeMin, chargeUpTimeMax);
}

void AIAction_BasicCharge::SetOverrideDamage(float newDamage)
{
    if (newDamage < 0)
        return;
    // Kept in overrideDamage as well, so that a value set before PostWeaponAdd survives the
    // reading of the weapon there.
    overrideDamage = damage = newDamage;
    if (destructible && !manualHitCheck)
        destructible->splashDamage = damage;
}

void AIAction_BasicCharge::Launch(float delay)
{
    // Makes the next charging frame call SetOff again, with a new start, end and direction.
    launched = false;
    if (delay < 0)
        SetChargeUpTimer();
    else
        chargeUpTimer = delay;
    // Needed for a delay of 0, since UpdateChargeUp changes isCharging only while the timer is
    // above 0.
    isCharging = chargeUpTimer <= 0;
}

bool AIAction_BasicCharge::UpdateChargeUp()
{
    // With 1.25 s and frames of 0.5 s the timer goes to 0.75, 0.25 and -0.25, so it charges from
    // the third frame on.
    if (chargeUpTimer > 0) {
        chargeUpTimer -= Time::delta;
        isCharging = chargeUpTimer <= 0;
    }
    return isCharging;
}

void AIAction_BasicCharge::SetOff()
{
    launched = true;
    if (!sfxLaunch.empty())
        Sound::Play(sfxLaunch, &OwnerBrain().GetSceneObject());
    const Transform& place = OwnerBrain().GetTransform();
    // vBasePosition will move along the line, while vStartPosition stays as the beginning of the
    // curve.
    vBasePosition = vStartPosition = place.GetPosition();
    vEndPosition = myTarget->GetPosition();
    // A target at the very same place gives no direction to normalise, so the figure's forward is
    // used.
    vBaseDirectionToTarget = vEndPosition == vStartPosition ? place.GetForward() : Normalize(vEndPosition - vStartPosition);
}

// ---- It flies

void AIAction_BasicCharge::BrainAwakeUpdate()
{
    // After the explosion nothing moves any more. The return also keeps ExplodeMe from running a
    // second time.
    if (hasExploded) {
        const TimelineRangeEntry* range = tlc ? tlc->GetActiveRange() : nullptr;
        if (!range || range->identifier != impactRange || tlc->IsEndPaused()) // It has ended without the event.
            Die();
        return;
    }
    if (!myTarget) {
        if (launched) {
            ExplodeMe(); // Nobody else will end it.
            return;
        }
        Transform* target = GetTargetTrans(true);
        // targetFeet takes the root of targetChar instead of the aim point, provided there is a
        // targetChar.
        myTarget = targetFeet && targetChar ? &targetChar->GetTransform() : target;
        if (destructible && targetChar)
            destructible->targetChar = targetChar;
        return;
    }
    // Stands before the timer check, so that it turns to the target while it still waits.
    UpdateFacing();
    if (Time::delta <= 0 || !UpdateChargeUp())
        return;
    if (!launched)
        SetOff();
    // With an acceleration of 2, a speed of 1.5 and frames of 0.5 s, it reaches 1 and then 1.5
    // instead of 2.
    currentSpeed = std::min(currentSpeed + Time::delta * acceleration, speed);
    // Moves the point on the line and not the figure, which UpdateTransform may place elsewhere.
    vBasePosition += vBaseDirectionToTarget * (currentSpeed * Time::delta);
    UpdateTransform();
    const float distance = Distance(OwnerBrain().GetTransform().GetPosition(), myTarget->GetPosition());
    // Being near is enough by itself. Otherwise the distance must have grown since the last frame
    // and the point on the line must have passed the target or the end.
    if (distance < explodeDistance || (distance > previousDistance && HasPassedTarget()))
        ExplodeMe();
    previousDistance = distance;
}

bool AIAction_BasicCharge::HasPassedTarget() const
{
    // The sign of the dot product decides: flying along z from 10, a point at z 9 gives -1 and
    // lies behind. It measures from the line, so a curve's sideways offset has no influence.
    const auto isBehind = [this](Vector3 point) { return Dot(point - vBasePosition, vBaseDirectionToTarget) <= 0; };
    return isBehind(myTarget->GetPosition()) || isBehind(vEndPosition); // Nobody escapes it for ever by running ahead of it.
}

void AIAction_BasicCharge::UpdateFacing()
{
    OwnerBrain().GetTransform().LookAt(myTarget->GetPosition());
}

void AIAction_BasicCharge::UpdateTransform()
{
    OwnerBrain().GetTransform().SetPosition(vBasePosition);
}

// ---- It ends

void AIAction_BasicCharge::ExplodeMe()
{
    isCharging = false;
    hasExploded = true;
    PlayEndSounds();
    if (manualHitCheck)
        HitTarget();
    // The brain is checked because the hit before may have ended it. If no impact range starts, no
    // event will follow, so it dies at once.
    if (HasBrain() && !(tlc && tlc->PlayRange(impactRange)))
        Die();
}

void AIAction_BasicCharge::HitTarget()
{
    AIBrain* victim = targetChar ? targetChar->GetAIBrain() : nullptr;
    if (!victim)
        return;
    const auto hit = std::make_shared<HitInfo>();
    hit->damage = damage;
    // The loss is measured instead of taken from damage: a fall from 20 to 16 adds 4, whatever the
    // hit was meant to do.
    const float health = victim->GetHealth();
    victim->HitBrain(*hit, &OwnerBrain());
    if (MissionInstance* mission = victim->IsPlayer() ? MissionManager::Current() : nullptr) {
        ++mission->plyHitsReceived;
        mission->plyDamageReceived += health - victim->GetHealth();
    }
}

void AIAction_BasicCharge::HandleTimelineMessage(std::string_view /*range*/, const TimelineEvent& event)
{
    if (event.GetName() != "KillBrain")
        return;
    if (destructible)
        destructible->deadRange.clear(); // It goes without another one.
    Die();
}

void AIAction_BasicCharge::Die()
{
    AIBrain& brain = OwnerBrain();
    // Both the event and the end of the impact range lead here, so a second call has to do
    // nothing.
    if (brain.IsDead())
        return;
    // KillMe may take the brain away, hence the check after it. If the brain is still there and
    // alive, InstantDestroy ends it.
    brain.KillMe();
    if (!HasBrain())
        return;
    if (!brain.IsDead())
        brain.InstantDestroy();
    else if (!tlc && !brain.GetRagdollDeath())
        brain.RemoveBrainAndRagdoll(); // Nothing shows its death.
}

void AIAction_BasicCharge::PlayEndSounds()
{
    // ExplodeMe and OnDeath both come here; the first one plays the sounds and the other finds the
    // flag set.
    if (std::exchange(handledDeath, true))
        return;
    SceneObject& figure = OwnerBrain().GetSceneObject();
    if (!sfxDestroyed.empty())
        Sound::Play(sfxDestroyed, &figure);
    if (!sfxLaunch.empty())
        Sound::Stop(sfxLaunch, &figure);
}

std::string AIAction_BasicCharge::ActionStatus()
{
    return fmt::format("{}\n{}, {:.1f} m/s", AIAction_Attack::ActionStatus(),
                       hasExploded  ? "Has exploded"
                       : isCharging ? "Charges"
                                    : "Waits",
                       currentSpeed);
}

// ---- Along a curve

void AIAction_CurvedCharge::PostCharacterSetup()
{
    // The base comes first, since it sets up the flight; the curve is just looked up.
    AIAction_BasicCharge::PostCharacterSetup();
    aiCurve = OwnerBrain().GetSceneObject().GetComponentInChildren<AICurve>(true);
}

void AIAction_CurvedCharge::SetUpVector(Vector3 up)
{
    if (aiCurve)
        aiCurve->vUp = up;
}

void AIAction_CurvedCharge::UpdateTransform()
{
    if (!aiCurve) {
        AIAction_BasicCharge::UpdateTransform();
        return;
    }
    constexpr float slowest = 1.9f; // In metres per second.
    Transform& place = OwnerBrain().GetTransform();
    // The ends are fixed and vBasePosition tells how far it has come. The result goes to the
    // figure alone, so the base class goes on measuring along the straight line.
    const Vector3 next = aiCurve->GetWorldPosition(vStartPosition, vEndPosition, vBasePosition, curveOffset);
    // Shorter steps don't turn it: in a frame of 0.02 s the next place must be more than 0.038 m
    // away. Below that it keeps facing the target, as UpdateFacing left it. LookAt needs the old
    // position, so it comes before SetPosition.
    if (faceMoveDirection && Distance(next, place.GetPosition()) > slowest * Time::delta)
        place.LookAt(next);
    place.SetPosition(next);
}

std::string AIAction_CurvedCharge::ActionStatus()
{
    return fmt::format("{}\nCURVE INFO:\n{}", AIAction_BasicCharge::ActionStatus(), aiCurve ? aiCurve->debugInfo : "");
}

#include "ai/bosses/AIAction_BasicCharge.described.h"
