/*
 * Makes a figure aim at its target, fire in bursts and reload, alongside its other actions.
 * EvaluateWeight decides in which state it may attack; BrainUpdate looks after the target and
 * stuck reloads, and BrainAwakeUpdate runs the reload and then DoAttack, which aims, turns and,
 * with enough aim weight, goes on to DoWeaponAttackUpdate. There the timers must run out before
 * Fire starts a burst or an empty clip leads to a reload. The reloading flag ties these together:
 * BeginReload sets it, it holds fire while aiming goes on, and DoReload clears it once the weapon
 * can fire. Shots reported by the weapon can trigger a new choice of target.
 */
#include "ai/combat/AIAction_AimAndFire.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/character/BrainOverrides.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Callback.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_AimAndFire> aimAndFire("aimandfire");

Global<int> spreadRCCurrent = 0; ///< so many have got a turn to look for a free line of fire

/// How a figure turns to what has woken it: by 90, 180 or 270 degrees to its right, or not at all, for 0.
float GetAwakeTurn(const Transform& place, Vector3 target)
{
    // Height is left out, so a target on a stair or roof turns the figure no differently.
    const Vector3 way = Zub::Math::XZ(target - place.GetPosition());
    const Vector3 forward = Zub::Math::XZ(place.GetForward());
    // Straight above or below there is no direction to turn to, and the angle would mean nothing.
    if (way == Vector3::zero || forward == Vector3::zero)
        return 0;
    const float angle = SignedAngleBetween(forward, way, Vector3::up);
    // Negative angles are first brought into the full circle: -80 becomes 280, which rounds to
    // three quarter turns, 270. An angle of -10 becomes 350 and rounds to 360, which the next line
    // turns into 0. Exact halves go to the even count: 45 gives 0, but 135 and 225 both give 180.
    const auto turn = static_cast<float>(RoundHalfToEven((angle < 0 ? angle + 360 : angle) / 90) * 90);
    return turn < 360 ? turn : 0;
}

/// Cards and texts may name the larger one first, which then counts.
int Draw(int first, int end)
{
    // The end is left out: 3 and 6 give 3, 4 or 5. Two equal numbers give that number, so the
    // defaults of -1 and -1 stay -1.
    return end > first ? Rand::RandomInt(first, end) : first;
}

} // namespace

// ---- Its life

void AIAction_AimAndFire::InitialiseAction()
{
    aimTimer = aimTime;
    // Hands out the indices in turn and wraps around, so that neighbours use different ones. If
    // the maximum were 4, the fifth action would get 0 again.
    spreadRCIndex = (*spreadRCCurrent)++ % ScenarioManager::rcSpreadIndexMax;
    AddAccessorAction("setMissOverride", Bind<&AIAction_AimAndFire::SetMissOverride>(this));
}

void AIAction_AimAndFire::LateInit()
{
    actionPatrolPause = OwnerBrain().FindAction<AIAction_PatrolPause>();
}

void AIAction_AimAndFire::PostWeaponAdd()
{
    AIAction_Attack::PostWeaponAdd();
    // The old weapon must be let go first, or its shots would still count towards the next change
    // of target.
    StopListening();
    if (WeaponController* weapon = OwnerBrain().GetWeapon()) {
        SetMissShots(*weapon);
        // Works on a copy of the stats, so that other holders of the same stats keep theirs. It
        // comes after SetMissShots on purpose: with weaponEX, a missOverride is replaced by 0.
        // Weapons owned by a player are left out.
        if (OwnerBrain().overrides->weaponEX && weapon->ownerType != WeaponOwner::Player && weapon->GetWeaponStats()) {
            const auto stats = std::make_shared<WeaponStats>(*weapon->GetWeaponStats());
            stats->shotDamage = 999;
            stats->numMissShots = 0;
            weapon->SetWeaponStats(stats);
            weapon->weaponMissShots = 0;
        }
        DrawRetargetCount();
        // A count below 0 means it never retargets by shots, so there is nothing to listen for.
        if (retargetShotCount >= 0) {
            weapon->onPostFireEvent.Add(Bind<&AIAction_AimAndFire::AutoWeaponRetarget>(this));
            watchedWeapon = weapon;
        }
    }
}

void AIAction_AimAndFire::PostCharacterSetup()
{
    // With nothing in the clip, DoWeaponAttackUpdate ends up in its reload branch and not in a
    // burst.
    if (WeaponController* weapon = OwnerBrain().GetWeapon())
        weapon->EmptyClipAmmo();
}

void AIAction_AimAndFire::PostAnimSetup()
{
    OwnerBrain().OwnerAnim()->SetFlag(Names::animVAR_RunAndGun, false);
}

void AIAction_AimAndFire::OnRemove()
{
    StopListening();
}

void AIAction_AimAndFire::OnPoolObjectDestroy()
{
    StopListening();
}

void AIAction_AimAndFire::StopListening()
{
    // Clears the reference as it unsubscribes, so it can be called repeatedly, from removal,
    // pooling or a change of weapon.
    if (WeaponController* weapon = std::exchange(watchedWeapon, nullptr))
        weapon->onPostFireEvent.Remove(Bind<&AIAction_AimAndFire::AutoWeaponRetarget>(this));
}

void AIAction_AimAndFire::SetMissShots(WeaponController& weapon) const
{
    if (missOverride >= 0)
        weapon.weaponMissShots = missOverride;
}

std::string AIAction_AimAndFire::SetMissOverride(std::string_view shots)
{
    // Text that isn't a number keeps the old value. A negative one ends the override for later
    // weapons, but the current weapon keeps the count it was given, since SetMissShots then does
    // nothing.
    missOverride = FromText<int>(shots).value_or(missOverride);
    if (WeaponController* weapon = OwnerBrain().GetWeapon())
        SetMissShots(*weapon);
    return fmt::format("Set Mmss override to {}", missOverride);
}

// ---- Whether it can attack

float AIAction_AimAndFire::GetAnimAimWeight() const
{
    if (overrideAimWeight >= 0)
        return overrideAimWeight;
    const Animator* animator = OwnerBrain().OwnerAnim();
    return animator ? animator->GetNumber(Names::animVAR_AimWeight) : 1;
}

bool AIAction_AimAndFire::CheckAnimOkForAttack()
{
    const Animator* animator = OwnerBrain().OwnerAnim();
    return !animator || animator->GetFlag(Names::animVAR_OKToFire);
}

bool AIAction_AimAndFire::TargetInRange(Vector3 point)
{
    // A range of 0 or less means there is no limit.
    return range <= 0 || Distance(OwnerBrain().GetTransform().GetPosition(), point) < range;
}

void AIAction_AimAndFire::Retargetted()
{
    if (targetChar)
        vTargetPosition = targetChar->GetTransform().GetPosition();
}

int AIAction_AimAndFire::EvaluateWeight()
{
    constexpr float least = 0.1f;
    AIBrain& brain = OwnerBrain();
    // Reset at each evaluation, so a target from an earlier frame can't let it fire. Only DoAttack
    // sets it again.
    aimResult = false;
    if (aimBeforeAlert) {
        // Forces the alert blend to full, in place of waiting for UpdateAlertBlend.
        if (Animator* animator = brain.OwnerAnim())
            animator->SetNumber(Names::animVAR_Alerted, 1);
    } else if (!UpdateAlertBlend())
        return Evaluation(ActionWeights::INACTIVE, "CALM");
    const AIBrainStatus* status = brain.BrainStatus();
    const AIStatus state = status ? status->currentState : AIStatus::Unset;
    if (brain.IsDead() || state == AIStatus::ImpendingDeath)
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    if (!CheckAnimOkForAttack())
        return Evaluation(ActionWeights::INACTIVE, "ITS CLIP HOLDS FIRE");
    aimWeight = GetAnimAimWeight();
    if (aimWeight < least)
        return Evaluation(ActionWeights::INACTIVE, "DOESN'T AIM");
    // A figure that already aims has no need of the turn on waking, so BrainAwakeUpdate will skip
    // it.
    hasAimed |= aimWeight > least;
    if (state == AIStatus::Passive || state == AIStatus::Asleep)
        return Evaluation(ActionWeights::INACTIVE, "CALM");
    // Rated as background, so that it can go on while another action leads.
    return Evaluation(ActionWeights::BACKGROUND, "ATTACKS");
}

// ---- Its frame

void AIAction_AimAndFire::BrainUpdate()
{
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead())
        return;
    // A target outside the arc or distance is dropped first, so that the search below runs in the
    // same frame.
    if (doArcAndDistanceChecks && !CheckArcAndDistanceOK())
        targetTransform = nullptr;
    if (!targetTransform)
        UpdateTarget();
    if (!reloading)
        return;
    // No weight here and none for the patrol pause means the figure is walking on.
    if (ActionWeight() == 0 && reloadInterrupt && actionPatrolPause && actionPatrolPause->ActionWeight() == 0) {
        InterruptReload();
        // InterruptReload leaves the flag set. Clearing it here skips DoReload's ending: no new
        // target, no "RELOADED" message and no move to other cover.
        reloading = false;
        return;
    }
    constexpr float patience = 10; // In seconds. A hit, or another controller, may have cut into the clip that was to fill the weapon.
    reloadTimer += Time::delta;
    // BeginReload resets the timer, so the clip is started again about every ten seconds for as
    // long as the weapon stays empty.
    if (reloadTimer > patience && brain.GetShotsLeft() == 0)
        BeginReload();
}

void AIAction_AimAndFire::BrainAwakeUpdate()
{
    Animator* animator = OwnerBrain().OwnerAnim();
    // The exchange comes first in the condition, so the turn gets a single chance: if the figure
    // crouches, is breaching or finds no target now, it isn't tried again later.
    if (!std::exchange(hasAimed, true) && !forceCrouch && animator && animator->GetNumber(Names::animVAR_BreachType) < 0) {
        if (!targetTransform)
            UpdateTarget();
        if (!targetTransform)
            return;
        if (const float turn = GetAwakeTurn(OwnerBrain().GetTransform(), vTargetPosition); turn > 0) {
            animator->SetNumber(Names::animVAR_AwakeTurn, turn);
            animator->SetFlag(Names::animTR_AwakeReact);
            // Lowers the weapon for the turn; with no aim weight DoAttack won't fire.
            animator->SetNumber(Names::animVAR_AimWeight, 0);
        }
    }
    if (reloading)
        DoReload();
    else if (forceCrouch && animator)
        animator->SetNumber(Names::animVAR_Standing, 0);
    // The end of a reload sends a message to the level's script, which may cost the action its
    // brain. DoAttack also runs during a reload, to keep aiming and turning.
    if (HasBrain())
        DoAttack();
}

void AIAction_AimAndFire::DoAttack()
{
    AIBrain& brain = OwnerBrain();
    vTargetPosition = UpdateTarget();
    aimWeight = GetAnimAimWeight();
    const Animator* animator = brain.OwnerAnim();
    const bool isAlert = !animator || animator->GetNumber(Names::animVAR_Alerted) > 0.95f;
    // Aiming starts only when the alert blend is nearly complete. If doAimingAdjust is off,
    // aimResult stays false and DoWeaponAttackUpdate stops the weapon. A target name alone is
    // enough to aim, but firing needs a character or a transform.
    if (isAlert && doAimingAdjust && (targetChar || targetTransform || !targetName.empty()))
        aimResult = brain.AdjustAimToTargetPoint(vTargetPosition, aimWeight, 1, applyAimClamp, false);
    TurnToTarget();
    if (aimWeight >= 0.95f && !reloading)
        DoWeaponAttackUpdate();
}

void AIAction_AimAndFire::TurnToTarget()
{
    if (forceFaceSpeed > 0)
        OwnerBrain().AdjustFacingToTargetPoint(vTargetPosition, forceFaceSpeed * GetAnimAimWeight());
}

void AIAction_AimAndFire::DoAwakeAiming()
{
    AIBrain& brain = OwnerBrain();
    // Noticing the player this way replaces the turn on waking, so that turn is marked as done and
    // its trigger is withdrawn.
    hasAimed = true;
    if (Animator* animator = brain.OwnerAnim()) {
        animator->SetFlag(Names::animTR_AwakeReact, false);
        const float weight = GetAnimAimWeight();
        const bool isStill = animator->GetNumber(Names::animVAR_MoveBlend) <= 0.01f;
        if (isStill && weight > 0 && animator->GetNumber(Names::animVAR_Alerted) > 0.95f && targetTransform && CheckAnimOkForAttack())
            brain.AdjustAimToTargetPoint(targetTransform->GetPosition(), weight, 1, true, false);
    }
    // Turns even when the conditions for aiming fail. A negative speed, which TurnToTarget takes
    // as no turning, becomes 0 here.
    brain.AdjustFacingToTargetPoint(vTargetPosition, std::max(forceFaceSpeed, 0.f));
}

// ---- It fires

void AIAction_AimAndFire::DoWeaponAttackUpdate()
{
    WeaponController* weapon = OwnerBrain().GetWeapon();
    if (!weapon)
        return;
    if ((!targetChar && !targetTransform) || !aimResult) {
        // Returns before the timers, so they stand still while the target is out of its sights.
        weapon->StopFiring(true);
        return;
    }
    // Only one timer runs in each frame, the aim timer first, so the two delays add up: 0.5 and 1
    // make 1.5 seconds. The frame in which a timer runs out still doesn't fire.
    for (float* timer : {&aimTimer, &burstDelay})
        if (*timer > 0) {
            *timer -= Time::delta;
            return;
        }
    weapon->SetBoltActionRequired(false); // It had time for that since its last burst.
    if (weapon->CanFire() && allowFiring)
        Fire(*weapon);
    else if (weapon->currentClipAmmo == 0 && instantReload)
        OwnerBrain().ReloadWeapon();
    else if (weapon->currentClipAmmo == 0 && handleReload)
        BeginReload();
}

int AIAction_AimAndFire::DrawBurstSize(const WeaponController& weapon)
{
    const auto* card = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weapon.GetBaseID());
    // Without a card, or without numbers on it, a burst has 4 shots. A single number is exact,
    // because Draw ignores an end of 0; 3 and 6 give 3 to 5.
    if (!card || card->burstShots.empty())
        return 4;
    return Draw(card->burstShots.front(), card->burstShots.size() > 1 ? card->burstShots[1] : 0);
}

void AIAction_AimAndFire::Fire(WeaponController& weapon)
{
    // A blocked line returns before the delay is set, so it looks again in the next frame it could
    // fire. Once a burst has got through, the check isn't made again.
    if (doInitialRayCheck && enemyPreFireRaycheck && !OwnerBrain().DoRaycastFireCheck(vTargetPosition, spreadRCIndex))
        return;
    doInitialRayCheck = false;
    const int shots = DrawBurstSize(weapon);
    const auto* card = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weapon.GetBaseID());
    if (card && !card->burstDelay.empty()) {
        const std::vector<float>& delay = card->burstDelay;
        burstDelay = delay.size() > 1 ? Rand::RandomFloat(delay[0], delay[1]) : delay[0];
    }
    // At least a second lies between bursts, even if the card says less: a draw of 0.4 becomes 1.
    // It is also the delay when the card names none.
    burstDelay = std::max(burstDelay, 1.f);
    if (fireFromAnim)
        AnimFire();
    else
        weapon.FireBurst(shots, vTargetPosition);
    weapon.SetTargetChar(targetChar, targetCharOnly);
    weapon.SetTargetTransform(targetTransform);
}

void AIAction_AimAndFire::DrawRetargetCount()
{
    retargetShotCount = Draw(retargetShotMin, retargetShotMax);
}

void AIAction_AimAndFire::AutoWeaponRetarget(int shotsFired, WeaponController& /*weapon*/)
{
    // With 5 left and bursts of 3, the count goes to 2 and then to -1, which chooses a new target.
    // The shot too many isn't carried over; a fresh count is drawn.
    retargetShotCount -= shotsFired;
    if (retargetShotCount > 0)
        return;
    ForceRetarget();
    DrawRetargetCount();
    if (moveCoverOnRetarget)
        ForceNewRandomCover();
}

// ---- It reloads

void AIAction_AimAndFire::BeginReload()
{
    // Only starts the clip and the clock. The state ends in DoReload, when the weapon reports that
    // it can fire.
    reloading = true;
    reloadTimer = 0;
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetFlag(Names::animTR_Reload);
}

void AIAction_AimAndFire::InterruptReload()
{
    if (!reloading)
        return;
    // Fills the weapon at once and lets the clip break off. The flag stays set, so that DoReload
    // can finish as after a normal reload.
    OwnerBrain().ReloadWeapon();
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetFlag(Names::animTR_InterruptReload);
}

void AIAction_AimAndFire::DoReload()
{
    const WeaponController* weapon = OwnerBrain().GetWeapon();
    if (weapon && weapon->CanFire()) {
        // Dropping the old target makes UpdateTarget choose afresh after the pause.
        targetTransform = nullptr;
        reloading = false;
        UpdateTarget();
        // DoAttack still runs in this frame with the flag already cleared, so this delay is what
        // keeps the first burst half a second away.
        burstDelay = 0.5f;
        OwnerBrain().SendToMarkUp("RELOADED");
        // The message just sent may have led to the loss of its brain, which HandleReloaded needs
        // to find cover.
        if (HasBrain())
            HandleReloaded();
    }
    aimWeight = 0;
}

void AIAction_AimAndFire::HandleReloaded()
{
    if (moveCoverOnReload)
        ForceNewRandomCover();
}

void AIAction_AimAndFire::ForceNewRandomCover()
{
    // Without an action that seeks cover the figure stays where it is.
    if (auto* cover = OwnerBrain().FindActionOfKind<AIAction_SeekCover>())
        cover->ForceNewRandomCover();
}

std::string AIAction_AimAndFire::ActionStatus()
{
    return fmt::format("{}\nReloads: {}\nIn its sights: {}, weight {:.2f}\nMisses {}\nNext burst in {:.1f} s",
                       AIAction_Attack::ActionStatus(), reloading, aimResult, aimWeight, missOverride, burstDelay);
}

#include "ai/combat/AIAction_AimAndFire.described.h"
