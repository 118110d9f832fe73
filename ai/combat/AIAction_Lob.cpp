/*
 * Throws grenades in step with an animation clip. Each awake frame renews the target and runs the
 * attack update; AnimFire only starts the clip, whose "draw" event puts the grenade in the hand
 * and whose "throw" event fires the weapon and sends the new projectile on an arc. The flags
 * isThrowing and inLob span that time and hold back the next attack until EmptyHand clears them.
 * Waypoints bring the aiming time and the number of reloads after which the scripts are told.
 */
#include "ai/combat/AIAction_Lob.h"

#include "ai/bosses/AIAction_SuicideBomber.h"
#include "ai/brain/AIBrain.h"
#include "ai/hits/AIAction_Hit.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Callback.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileCoreLobbed.h"
#include "world/weapons/ProjectileGravity.h"
#include "world/weapons/ProjectileHelper.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponEffects.h"
#include "world/weapons/WeaponStats.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_Lob> lob("attacklob");

void MeetCondition(const MarkUp* marker)
{
    if (auto* script = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr)
        script->SetConditionMet("Handle Reload on Fire Then Move");
}

} // namespace

// ---- Its life

void AIAction_Lob::InitialiseAction()
{
    AIAction_AimAndFire::InitialiseAction();
    instantReload = fireFromAnim = true;
    AddAccessorAction("SetHitAndReload",
                      Bind(this, [](AIAction_Lob& self, std::string_view counts) { return self.SetHitAndReload(counts); }));
}

void AIAction_Lob::PostWeaponAdd()
{
    AIAction_AimAndFire::PostWeaponAdd();
    AIBrain& brain = OwnerBrain();
    actionPatrolPause = brain.FindAction<AIAction_PatrolPause>();
    actionSeekCover = brain.FindActionOfKind<AIAction_SeekCover>();
    if (auto* bomber = brain.FindActionOfKind<AIAction_SuicideBomber>())
        bomber->explodeAtLocation = false; // There it throws.
    WeaponController* weapon = brain.GetWeapon();
    if (!weapon)
        return;
    // Without a weapon the bone isn't looked up, and without the bone hand is null; EvaluateWeight
    // keeps the action inactive while it is null.
    hand = brain.OwnerChar()->GetAnimBone(weaponBone);
    if (!hand) {
        Log::Error(fmt::format("{} can't throw anything: it has no bone {}.", brain.GetName(), weaponBone));
        return;
    }
    weapon->SetRemoteTransform(hand);
    weapon->GetTransform().SetParent(hand);
    // Local values count from the parent, so they are cleared after SetParent, which puts the
    // weapon exactly on the bone.
    weapon->GetTransform().SetLocalPosition({});
    weapon->GetTransform().SetLocalRotation(Quaternion::identity);
}

void AIAction_Lob::PostCharacterSetup()
{
    OwnerBrain().ReloadWeapon();
}

void AIAction_Lob::OnSpawned()
{
    EmptyHand();
}

// Ends a throw, carried out or given up: with both flags down, DoWeaponAttackUpdate goes on again.
// The weapon is hidden only if it is itself what is thrown.
void AIAction_Lob::EmptyHand()
{
    isThrowing = inLob = false;
    if (WeaponController* weapon = isHeld ? OwnerBrain().GetWeapon() : nullptr)
        weapon->SetRender(false);
}

void AIAction_Lob::SetHitAndReload(int hitCount, int newReloadCount)
{
    hitAtCount = hitCount;
    reloadCount = newReloadCount;
    lobCount = 0;
}

std::string AIAction_Lob::SetHitAndReload(std::string_view counts)
{
    // For "3_2" the separator is at 1, which gives 3 hits and 2 reloads. Without "_" find returns
    // npos, and adding 1 would wrap to 0, so "7" would be read as both numbers; cut down to the
    // size, it leaves the second text empty. Unless both parse, nothing changes.
    const std::size_t separator = std::min(counts.find('_'), counts.size());
    const auto hits = FromText<int>(counts.substr(0, separator));
    const auto reloads = FromText<int>(counts.substr(std::min(separator + 1, counts.size())));
    if (hits && reloads)
        SetHitAndReload(*hits, *reloads);
    return {};
}

// ---- On its way

void AIAction_Lob::HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* /*next*/)
{
    if (waypoint.FireThenMove() || waypoint.IsAction()) {
        // value1 is the time to aim, and value2 the reloads to be made here, where 0 or less
        // counts as 1. Nothing here lowers OkToLob again.
        aimTime = std::max(waypoint.value1, 0.f);
        OkToLob = true;
        pathNodeReloadsBeforeGo = waypoint.value2 > 0 ? ToInteger(waypoint.value2) : 1;
    }
    lastWaypoint = std::static_pointer_cast<SMk_Waypoint>(waypoint.shared_from_this());
}

void AIAction_Lob::ReceiveCrossActionMessage(std::string_view message, AIAction& /*source*/)
{
    if (message != "Action")
        return;
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetFlag(Names::animTR_Action, false);
    pathNodeReloadsBeforeGo = 1;
    aimTime = 0;
    if (!actionPatrolPause)
        return;
    // EvaluateWeight may want a pause, so one is made active. Only a figure that wasn't pausing
    // gets a new timer.
    if (!actionPatrolPause->IsPatrolPaused())
        actionPatrolPause->SetPauseTimer(2);
    actionPatrolPause->SetPauseActive();
}

void AIAction_Lob::HandleReloaded()
{
    // With pathNodeReloadsBeforeGo at 2, the first reload brings it to 1 and the second to 0,
    // which tells both scripts. Elsewhere than at a waypoint to fire and then move, && stops
    // before the decrement.
    const std::shared_ptr<SMk_Waypoint> waypoint = lastWaypoint.lock();
    if (waypoint && waypoint->FireThenMove() && --pathNodeReloadsBeforeGo <= 0) {
        MeetCondition(OwnerBrain().GetMarkUp());
        MeetCondition(waypoint->MarkUpVal());
    }
    if (HasBrain())
        AIAction_AimAndFire::HandleReloaded();
}

// ---- Its frame

int AIAction_Lob::EvaluateWeight()
{
    if (OwnerBrain().IsDead() || !hand)
        return Evaluation(ActionWeights::INACTIVE, "DEAD OR UNARMED");
    if (!OkToLob)
        return Evaluation(ActionWeights::INACTIVE, "NOT YET");
    if (!UpdateAlertBlend())
        return Evaluation(ActionWeights::INACTIVE, "CALM");
    vLobTarget = UpdateTarget();
    if (!targetTransform && !targetChar)
        return Evaluation(ActionWeights::INACTIVE, "NO TARGET");
    const bool isPaused = actionPatrolPause && actionPatrolPause->IsPatrolPaused();
    // Without allowStaticFiring, a figure that has neither a pause nor a cover action never gets
    // past here.
    if (!allowStaticFiring && !isPaused && !(actionSeekCover && actionSeekCover->AtCover()))
        return Evaluation(ActionWeights::INACTIVE, "ON ITS WAY");
    return AIAction_AimAndFire::EvaluateWeight();
}

void AIAction_Lob::BrainUpdate()
{
    AIAction_AimAndFire::BrainUpdate();
    constexpr float patience = 10; // In seconds. A hit may have cut into the clip that was to throw it.
    // AnimFire and "draw" both restart this timer, so a clip that draws after 3 seconds is given
    // up 13 seconds after its start. Otherwise isThrowing could stay set and block every later
    // attack.
    throwTimer += Time::delta;
    if ((isThrowing || inLob) && throwTimer > patience)
        EmptyHand();
}

void AIAction_Lob::BrainAwakeUpdate()
{
    burstDelay = 0; // Its clip and its weapon take their time.
    vLobTarget = UpdateTarget();
    aimResult = true;
    DoWeaponAttackUpdate();
    if (!HasBrain())
        return;
    if (forceFaceSpeed > 0)
        OwnerBrain().AdjustFacingToTargetPoint(vLobTarget, forceFaceSpeed);
    // Renewed each awake frame while the grenade is in the hand, so that the figure doesn't walk
    // on before it has thrown.
    if (inLob && allowFiring && actionPatrolPause)
        actionPatrolPause->SetPauseTimer(0.1f);
}

void AIAction_Lob::DoWeaponAttackUpdate()
{
    if (isThrowing || inLob)
        return;
    // A reload within the base's update shows as shots rising from 0: going from 0 to 1 calls
    // HandleReloaded, going from 2 to 1 doesn't.
    const bool wasEmpty = OwnerBrain().GetShotsLeft() == 0;
    AIAction_AimAndFire::DoWeaponAttackUpdate();
    if (wasEmpty && OwnerBrain().GetShotsLeft() > 0)
        HandleReloaded();
}

// ---- It throws

void AIAction_Lob::AnimFire()
{
    isThrowing = true;
    throwTimer = 0;
    if (Animator* animator = OwnerBrain().OwnerAnim())
        for (const std::int32_t trigger : {Names::animTR_Throw, Names::animTR_AttackRanged})
            animator->SetFlag(trigger);
}

void AIAction_Lob::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    WeaponController* weapon = OwnerBrain().GetWeapon();
    if (!weapon || !hand || OwnerBrain().IsDead())
        return;
    if (event == "draw") {
        inLob = true;
        hasTriggeredGrenadeShot = false;
        throwTimer = 0;
        if (isHeld)
            weapon->SetRender(true);
    } else if (event == "throw") {
        // Goes first, since Throw can return early and the flags must be down even then.
        EmptyHand();
        Throw(*weapon);
    }
}

void AIAction_Lob::Throw(WeaponController& weapon)
{
    if (!weapon.GetWeaponStats())
        return;
    vLobTarget = UpdateTarget();
    if (targetChar && targetToRoot)
        vLobTarget = targetChar->GetTransform().GetPosition();
    weapon.forceNoMuzzleFlash = !allowMuzzle;
    weapon.SetTargetPosition(vLobTarget);
    WeaponController& firing = weapon.GetAltFire() && weapon.GetAltWeapon() ? *weapon.GetAltWeapon() : weapon; // Of a pair, in turn.
    // Cleared so that a shell found after FireNow is surely from this shot. Otherwise a shot that
    // fails would send the previous grenade off again.
    firing.lastFiredShell = nullptr;
    weapon.FireNow(*weapon.GetWeaponStats(), nullptr, HitTestType::Normal);
    weapon.forceNoMuzzleFlash = false; // Others may have it one day.
    if (firing.lastFiredShell && !LobThrow(firing, vLobTarget))
        Log::Warning(fmt::format("{} can't throw that.", OwnerBrain().GetName()));
    // Counted after LobThrow, which needs the number of earlier throws. With reloadCount 2 the
    // values are 0, 1 and 2, so the third throw reports, and none after it until the count starts
    // anew.
    const bool isReload = lobCount++ == reloadCount;
    if (isReload)
        OwnerBrain().SendToMarkUp("RELOADED");
}

// Takes the projectile that the weapon has just fired and gives it a new start, fall and velocity.
// All checks come before the first change, so on false it stays as the weapon fired it.
bool AIAction_Lob::LobThrow(WeaponController& weapon, Vector3 target)
{
    const std::shared_ptr<Shell> shell = weapon.lastFiredShell;
    Projectile* grenade = shell ? shell->GetProjectile(0) : nullptr;
    auto* body = grenade ? grenade->GetSceneObject().GetComponent<Rigidbody>() : nullptr;
    auto* fall = grenade ? grenade->GetSceneObject().GetComponent<ProjectileGravity>() : nullptr;
    const auto core = std::dynamic_pointer_cast<ProjectileCoreLobbed>(shell ? shell->GetProjectileCore(0) : nullptr);
    const Vector3 from = weapon.GetTransform().GetPosition() + (isHeld ? Vector3::up : Vector3());
    const Vector3 way = target - from;
    if (!body || !fall || !core || way == Vector3::zero)
        return false;
    const Vector3 start = from + Normalize(way);
    // With hitAtCount 3 the throws at lobCount 0 and 1 are harmless and the next can hurt; with 0
    // or 1 none is harmless. If undershootPcnt is 0.25, a harmless one over 20 metres lands 5
    // metres short.
    const bool isHarmless = lobCount < hitAtCount - 1;
    if (isHarmless && undershootPcnt > 0)
        target = target - way * undershootPcnt;
    else if (isHarmless && undershootDist > 0)
        target = target - Normalize(way) * undershootDist;
    const bool hasSpeed = throwType == ThrowType::fixedSpeed;
    // At a fixed speed the straight distance sets the time: 12 metres at 8 metres per second take
    // 1.5 seconds. A speed of 0 gives 0, which is refused below.
    const float time = !hasSpeed         ? Rand::RandomFloat(throwTimeMin, throwTimeMax)
                       : core->speed > 0 ? Distance(start, target) / core->speed
                                         : 0;
    if (time <= 0)
        return false;

    // A grav of 9 becomes -9, 0 means no fall, and below 0 the physics decide. The fall and the
    // velocity below must use the same number, or the grenade misses its point.
    const float gravity = grav >= 0 ? -grav : Physics::gravity->y;
    core->targetCharOnly = targetCharOnly;
    core->targetPos = target;
    core->InitLobbedProjectile(
        body,
        {.splashDamage = isHarmless ? 0 : GetSplashDamage(), .splashRadius = isHarmless ? 0 : splashRadius, .explodeVFX = vfxExplosion});
    core->explodeRadius = isHarmless ? -1 : explodeRadius;
    fall->Initialise(gravity, *grenade);
    constexpr float spin = 1500; // In degrees a second.
    grenade->GetTransform().SetPosition(start);
    body->SetPosition(start);
    // With gravity -10, a time of 2 seconds and a level target 20 metres away, that is 10 metres
    // per second forwards and 10 upwards.
    body->SetVelocity(ProjectileHelper::ComputeVelocityToHitTargetAtTime(start, target, gravity, time));
    body->SetAngularVelocity({Zub::Math::DegToRad(spin), 0, 0});
    return true;
}

float AIAction_Lob::GetSplashDamage() const
{
    // Only the sign of splashDamage counts. From 0 up the weapon gives the amount, and without a
    // weapon it is 0.
    const WeaponController* weapon = OwnerBrain().GetWeapon();
    return splashDamage < 0 ? std::numeric_limits<float>::max() : weapon ? weapon->GetDamagePerBlast() : 0;
}

// ---- It is hit

bool AIAction_Lob::ActionProcessHit(HitInfo& hit)
{
    // Lets a shot set off the grenade in the hand: the hit is rewritten into a deadly splash for
    // the figure itself, then the same projectile deals splash damage around it.
    const std::shared_ptr<ProjectileCore> shot = hit.attackingProjCore;
    const float damage = GetSplashDamage();
    if (!inLob || !explodeIfInLob || !shot || splashRadius <= 0 || damage <= 0)
        return false;
    if (hit.IsHitTestTypeNormal()) {
        if (std::exchange(hasTriggeredGrenadeShot, true))
            return false;
    } else {
        // Tests go by shell, so that several projectiles of one shell set the grenade off once.
        const std::shared_ptr<Shell> test = shot->shell.lock();
        const int id = test ? test->id : -1;
        if (std::exchange(testedShell, id) == id)
            return false;
    }
    hit.damageType = DamageType::Splash;
    hit.damage = std::numeric_limits<float>::max();
    AIBrain& brain = OwnerBrain();
    const Vector3 place = brain.GetTransform().GetPosition();
    hit.hitOwnerPos = place - Vector3::up;
    hit.splashRadius = splashRadius;
    shot->AddBrainHit(brain); // The splash is for the others.
    auto* body = brain.FindActionOfKind<AIAction_Hit>();
    if (body)
        body->BlowUp(hit);
    if (hit.IsHitTestTypeNormal())
        WeaponEffects::CreateVFX("SuicideBomb", place, Vector3::up, nullptr);
    shot->DoSplashDamage(hit.hitOwnerPos, splashRadius, damage, {.collider = hit.receivingCollider, .point = place}, hit.splashOwnerBrain,
                         hit.splashHitDepth + 1);
    return body != nullptr; // Otherwise it is for another action to let it die.
}

std::string AIAction_Lob::ActionStatus()
{
    return fmt::format("{}\nThrows: {}, reloads at {}, hits from {} on\nIn its hand: {}", AIAction_AimAndFire::ActionStatus(), lobCount,
                       reloadCount, hitAtCount, inLob);
}

#include "ai/combat/AIAction_Lob.described.h"
