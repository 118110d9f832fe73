/*
 * Runs a tank that kills the one brain a script has named, and that is destroyed once its crew
 * and, if eyeActive, its eye are gone. BrainAwakeUpdate drops a lost order, counts down to
 * "FIRECOMPLETE", aims, and then looks for deaths in the crew. Those and EyeDestroyed lead to
 * CheckParts, which may call Destroy, and ProcessDeath deals the splash damage. A message or a
 * kill may cost the action its brain, so HasBrain is asked again before going on.
 */
#include "ai/vehicles/AIAction_Tank.h"

#include "ai/brain/AIBrain.h"
#include "ai/vehicles/AIAction_PathVehicle.h"
#include "ai/vehicles/AIAction_PathVehiclePause.h"
#include "ai/vehicles/TankDestructibles.h"
#include "ai/vehicles/TankMove.h"
#include "ai/vehicles/TankTurret.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/markers/SplinePath.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"

namespace
{

const AIActionRegistration<AIAction_Tank> tank("tank");

/// So many metres from where the follower is, on its curve.
Vector3 GetPlace(const SplineFollower& follower, float metres)
{
    const Curve& curve = follower.GetSplinePath()->spline;
    // A curve without length would mean a division by zero below.
    if (curve.GetLength() <= 0)
        return follower.GetTransform().GetPosition();
    const float part = (follower.DistanceTravelled() + metres) / curve.GetLength();
    // A closed curve wraps round: at 99 of 100 metres, 2 more give 1.01, which becomes 0.01, and
    // 0.1 metres behind the start become 0.999.
    return curve.GetPosition(curve.FindPlace(curve.IsClosed() ? part - std::floor(part) : part));
}

/// What is to count the kills that follow from the hit: its shot or, once that is over, one that goes on in its name.
std::shared_ptr<ProjectileCore> GetShot(const HitInfo& hit)
{
    const auto shell = hit.attackingProjCore ? hit.attackingProjCore->shell.lock() : nullptr;
    if (shell && shell->IsActive())
        return hit.attackingProjCore;
    auto shot = std::make_shared<ProjectileCore>();
    shot->ownerWeapon = hit.attackingWeapon;
    if (hit.attackingWeapon)
        shot->ownerType = hit.attackingWeapon->ownerType;
    return shot;
}

} // namespace

// ---- Its life

void AIAction_Tank::InitialiseAction()
{
    AIAction_Turret::InitialiseAction();
    for (TankDestructibles* part : OwnerBrain().GetSceneObject().GetComponentsInChildren<TankDestructibles>(true))
        part->RegisterTankAction(*this);
}

/// Without that of the base: it has no weapon, and attacks nobody by itself.
void AIAction_Tank::PostWeaponAdd()
{
    AIBrain& brain = OwnerBrain();
    tankMove = brain.GetSceneObject().GetComponentInChildren<TankMove>(true);
    // The empty list hides the optional parts until a script names some. tankMove must be found
    // first, as the call does nothing without it.
    SetActiveComponents({});
    UpdateTurret();
    pathVehicle = brain.FindAction<AIAction_PathVehicle>();
    pathVehiclePause = brain.FindAction<AIAction_PathVehiclePause>();
}

int AIAction_Tank::EvaluateWeight()
{
    if (OwnerBrain().IsDead()) {
        LetPartsMove(false);
        ProcessDeath();
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    }
    if (tankMove && tankMove->IsTurning())
        return Evaluation(ActionWeights::PATROLPAUSE, "TURNS");
    if (!driver.isDead)
        return Evaluation(ActionWeights::BACKGROUND, "AIMS");
    // The pause action looks at this before its waypoints, so none of them can set the tank going
    // again.
    if (pathVehiclePause)
        pathVehiclePause->ForcePause(true);
    return Evaluation(ActionWeights::PATROLPAUSE, "NOBODY DRIVES");
}

void AIAction_Tank::OnRemove()
{
    AIAction_Turret::OnRemove();
    LetPartsMove(true); // In its next life.
    // EyeDestroyed has switched the cannon off in this case. With the eye intact the setting is
    // left as it was.
    if (tankTurret && !eyeAlive)
        tankTurret->canonActive = true;
}

void AIAction_Tank::LetPartsMove(bool move)
{
    if (tankTurret)
        tankTurret->SetEnabled(move);
    if (tankMove)
        tankMove->SetEnabled(move);
}

void AIAction_Tank::BrainAwakeUpdate()
{
    if (hasOrder && !(targetBrain && targetBrain->GetSceneObject().IsActive())) {
        hasOrder = false;
        targetBrain = nullptr;
        // The countdown below takes this under 0 as soon as time passes, so "FIRECOMPLETE" goes
        // out in this same frame. If the script answers with a new target, the tank aims at it at
        // once.
        fireCompleteTimer = 0; // The script goes on as after a shot.
    }
    CountDownToComplete();
    if (HasBrain() && targetBrain)
        DoAimAndFire();
    if (HasBrain())
        CheckDriver();
    if (HasBrain())
        CheckGunner();
}

// ---- It fires

void AIAction_Tank::SetPreppingFireMessage()
{
    OwnerBrain().SendToMarkUp("PREPPINGFIRE");
}

void AIAction_Tank::Fire()
{
    // The death of this one may let the script name the next one.
    AIBrain* victim = std::exchange(targetBrain, nullptr);
    hasOrder = false;
    fireTimer = 0;
    // A postFireDelay below 0 starts no countdown, and then no "FIRECOMPLETE" follows the shot.
    fireCompleteTimer = postFireDelay;
    if (tankTurret)
        tankTurret->FireBlast();
    // The named brain is killed directly, in the name of the tank. Whether it dies doesn't depend
    // on what FireBlast hits.
    if (victim)
        victim->HitBrainWithKillDamage(DamageType::ForceKill, &OwnerBrain());
}

void AIAction_Tank::SkipTarget()
{
    // An open order brings its own "FIRECOMPLETE", and a countdown under way isn't started again,
    // so the script doesn't hear the message twice.
    if (!hasOrder && fireCompleteTimer < 0)
        fireCompleteTimer = postFireDelay;
}

void AIAction_Tank::CountDownToComplete()
{
    if (fireCompleteTimer < 0)
        return;
    fireCompleteTimer -= Time::delta;
    // From 0.5 with frames of 0.2 seconds it goes to 0.3, 0.1 and -0.1, and sends in the third.
    // After that the check above ends the call, so it is sent once.
    if (fireCompleteTimer < 0)
        OwnerBrain().SendToMarkUp("FIRECOMPLETE");
}

// ---- It drives

void AIAction_Tank::HandleArriveAtNode(bool isTankTurnNode)
{
    constexpr float ahead = 2, behind = -0.1f; // In metres.
    const SplineFollower* follower = pathVehicle ? pathVehicle->GetFollower() : nullptr;
    if (!isTankTurnNode || !tankMove || !follower || !follower->GetSplinePath())
        return;
    // Its last step may have taken it round the corner already.
    Transform& hull = tankMove->GetTransform();
    // The way from just behind the corner to the corner itself is the direction in which the tank
    // arrived. The hull is set back to it, so that the turn starts from there.
    const Vector3 corner = GetPlace(*follower, 0), way = corner - GetPlace(*follower, behind);
    if (Normalize(way) != Vector3::zero)
        hull.SetRotation(Quaternion::LookRotation(way));
    // The hull may stand beside the curve, so the way out of the corner is added to its own
    // position. With the corner at (0, 0, 0), the place ahead at (2, 0, 0) and the hull at (0, 1,
    // 0), it turns towards (2, 1, 0).
    tankMove->TurnOnSpot(hull.GetPosition() + GetPlace(*follower, ahead) - corner);
}

void AIAction_Tank::SetActiveComponents(const std::vector<std::string>& names)
{
    if (tankMove)
        tankMove->SetActiveComponents(names);
}

// ---- Its parts

bool AIAction_Tank::Crewman::HasJustDied()
{
    // The last part is an assignment: it is reached when the others hold, and marks him dead while
    // returning true. As isDead stays, he still counts as having existed once his body is gone.
    return !isDead && brain && brain->IsDead() && (isDead = true);
}

void AIAction_Tank::CheckDriver()
{
    // The vehicle gives null for a dead driver, so his brain is kept here to notice his death. A
    // dead one still exists, and isn't replaced.
    if (!driver.Exists() && pathVehicle)
        driver.brain = pathVehicle->GetDriver();
    if (!driver.HasJustDied())
        return;
    OwnerBrain().SendToMarkUp("TANKDISABLED");
    if (HasBrain())
        CheckParts();
}

void AIAction_Tank::CheckGunner()
{
    if (!gunner.Exists() && pathVehicle && !pathVehicle->GetPassengers().empty())
        gunner.brain = pathVehicle->GetPassengers().front();
    if (startGunnerActive && gunner.brain && tankTurret) {
        startGunnerActive = false;
        LetGunnerOut(AnimationConstants::animTR_StartActive, true);
    } else if (gunner.HasJustDied())
        CheckParts();
}

void AIAction_Tank::ActivateGunner()
{
    if (!gunnerActive && gunner.brain && !gunner.isDead && tankTurret)
        LetGunnerOut(AnimationConstants::animTR_Spawn, false);
}

// Both callers must have checked that the gunner's brain and the turret are there, as neither is
// tested here.
void AIAction_Tank::LetGunnerOut(std::int32_t trigger, bool atOnce)
{
    if (Animator* animator = gunner.brain->OwnerAnim())
        animator->SetFlag(trigger);
    tankTurret->OpenHatch(atOnce);
    gunnerActive = true;
}

void AIAction_Tank::SetGunnerProperties(bool autoActivate, float /*appearDelay*/)
{
    autoActivateOnTurretDisable = autoActivate;
}

void AIAction_Tank::EyeDestroyed(HitInfo& hit)
{
    // The eye is marked as gone even if the tank is already dead, so that OnRemove knows to
    // restore the cannon.
    if (!std::exchange(eyeAlive, false) || OwnerBrain().IsDead())
        return;
    // Kept as the cause of death, should this be the last part. The hit must be owned by a
    // shared_ptr.
    vehicleDeathHitInfo = hit.shared_from_this();
    if (tankTurret) {
        tankTurret->canonActive = false;
        OwnerBrain().SendToMarkUp("CANNONDISABLED");
    }
    if (HasBrain())
        CheckParts();
    if (HasBrain() && autoActivateOnTurretDisable)
        ActivateGunner();
}

void AIAction_Tank::CheckParts()
{
    // A crewman who never came isn't left either: without a gunner, and with eyeActive false, the
    // tank goes as soon as its driver dies.
    const bool isDriverLeft = driver.Exists() && !driver.isDead;
    const bool isGunnerLeft = gunner.Exists() && !gunner.isDead;
    if (!isDriverLeft && !isGunnerLeft && !(eyeActive && eyeAlive) && !OwnerBrain().IsDead())
        Destroy();
}

// ---- Its death

void AIAction_Tank::Destroy()
{
    const Ref<AIBrain> brain = &OwnerBrain();
    const auto kill = vehicleDeathHitInfo ? vehicleDeathHitInfo->CopyForAnother() : std::make_shared<HitInfo>();
    kill->ClearDRCInfo();
    vehicleDeathHitInfo = kill;
    const auto shot = kill->attackingProjCore = GetShot(*kill);
    shot->DoManualKill(*kill, *brain);
    if (!HasBrain())
        return;
    brain->SetHealth(0); // Also if none of its actions takes hits.
    if (pathVehicle)
        pathVehicle->DeathByPilotKilled(*kill);
    brain->TellDeath();
    // The kill above may already have led to ProcessDeath through ActionProcessHit. Its flag then
    // makes this call do nothing.
    if (HasBrain())
        ProcessDeath();
}

bool AIAction_Tank::ActionProcessHit(HitInfo& hit)
{
    if (!hit.IsHitTestTypeNormal())
        return false;
    vehicleDeathHitInfo = hit.shared_from_this();
    // An action before this one must have taken the health, or the deadly hit would not be seen as
    // such here.
    if (OwnerBrain().IsDead())
        ProcessDeath();
    return false;
}

void AIAction_Tank::ProcessDeath()
{
    if (std::exchange(processedDeath, true) || !vehicleDeathHitInfo)
        return;
    AIBrain& brain = OwnerBrain();
    const auto death = vehicleDeathHitInfo->CopyForAnother();
    const auto shot = death->attackingProjCore = GetShot(*death);
    // The depth counts how far a chain of deaths has come: a hit of depth 1 makes a splash of
    // depth 2.
    if (splashDamageRadius > 0)
        shot->DoSplashDamage(brain.GetTransform().GetPosition(), splashDamageRadius, std::numeric_limits<float>::max(), {},
                             death->splashOwnerBrain, death->splashHitDepth + 1);
    brain.DieOf(*death);
}

#include "ai/vehicles/AIAction_Tank.described.h"
