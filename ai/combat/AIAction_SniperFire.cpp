/*
 * Aims at a target through a fixed series of delays and then kills it by a direct call on its
 * brain, with no projectile. BrainAwakeUpdate drives it: a timer passes through four consecutive
 * phases, the laser comes on after the first, and an offset that shrinks to zero brings the aim
 * onto the target. When the sum of the phases is reached, HitsPlayer decides between a kill and a
 * miss that starts the timing again. EvaluateWeight says whether it may aim at all. The accuracy
 * has to be computed before the offset, which is scaled by it.
 */
#include "ai/combat/AIAction_SniperFire.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_Patrol.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "core/Helper.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/Sound.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/HitTypes.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_SniperFire> sniperFire("sniperfire");

// Only the sound of a shot, tied to the sniper's own scene object. A miss and a shot at the player
// both use it.
void PlayShot(AIBrain& brain)
{
    Sound::Play("Wpn/NME/Shot_SniperRifle", &brain.GetSceneObject());
}

} // namespace

// ---- Its life

void AIAction_SniperFire::InitialiseAction()
{
    AIAction_AimAndFire::InitialiseAction();
    // Same order as in times, and the shorter of the two lists ends the copying: times of {1, 2}
    // sets startupTime to 1 and homingStart to 2 and leaves the other two as they are.
    float* const parts[] = {&startupTime, &homingStart, &homingTime, &fireTime};
    for (std::size_t i = 0; i < std::min(times.size(), std::size(parts)); ++i)
        *parts[i] = times[i];
    aimAndFireTimer = 0;
    shotTaken = false;
    // Random starting angles keep several snipers from circling in step.
    spiralTimer = Rand::RandomFastFloat(1000);
    spiralTimer2 = Rand::RandomFastFloat(1000);
}

void AIAction_SniperFire::LateInit()
{
    TakePose();
    AIAction_AimAndFire::LateInit();
}

void AIAction_SniperFire::PostWeaponAdd()
{
    AIAction_AimAndFire::PostWeaponAdd();
    targetEnd = Helper::FindInChildren(&OwnerBrain(), "Target");
    laserSight = Helper::FindInChildren(&OwnerBrain(), "EnemyLaserSight");
    // Switched off directly, because SetLaserSightStatus returns early when its flag is already
    // false and would leave a newly found laser showing.
    if (laserSight)
        laserSight->SetActive(false);
    laserSightActive = false;
}

void AIAction_SniperFire::PostCharacterSetup()
{
    AIAction_AimAndFire::PostCharacterSetup();
    aiPatrol = OwnerBrain().FindAction<AIAction_Patrol>();
}

void AIAction_SniperFire::PostAnimSetup()
{
    AIAction_AimAndFire::PostAnimSetup();
    // TakePose does nothing without an animator, so the call in LateInit would not be enough if
    // the animator came later.
    TakePose();
}

void AIAction_SniperFire::TakePose()
{
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetNumber(Names::animVAR_MotionType, pose);
}

int AIAction_SniperFire::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    Animator* animator = brain.OwnerAnim();
    if (forceCrouch && animator)
        animator->SetNumber(Names::animVAR_Standing, 0);
    if (brain.IsDead()) {
        SetLaserSightStatus(false);
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    }
    constexpr float inPlace = 1;
    // UpdateAlertBlend stands first so that it is called at each evaluation that gets here. A
    // motion type of 1 that isn't its own pose means something else leads the figure. If its own
    // pose is 1, that test is skipped, or it could never aim.
    if (!UpdateAlertBlend() || (animator && pose != inPlace && animator->GetNumber(Names::animVAR_MotionType) == inPlace))
        return Evaluation(ActionWeights::INACTIVE, "CALM OR LED BY A CLIP");
    const AIBrainStatus* status = brain.BrainStatus();
    if (status && (status->currentState == AIStatus::Passive || status->currentState == AIStatus::Asleep))
        return Evaluation(ActionWeights::INACTIVE, "CALM");
    if (!CheckAnimOkForAttack() || GetAnimAimWeight() < 0.1f)
        return Evaluation(ActionWeights::INACTIVE, "DOESN'T AIM");
    // After a patrol the whole sequence starts over: with the default times another 3 + 5 + 4 + 2
    // = 14 seconds pass before the shot.
    if (aiPatrol && aiPatrol->ActionWeight() > 0) {
        aimAndFireTimer = 0;
        return Evaluation(ActionWeights::INACTIVE, "PATROLS");
    }
    return Evaluation(ActionWeights::STATICFIRE, "AIMS");
}

// ---- Its frame

void AIAction_SniperFire::BrainAwakeUpdate()
{
    const Vector3 target = UpdateTarget();
    // The timer stands still during the final kill shot, but the aim below is still updated.
    if (!*PlayerController::finalKillShotActive)
        aimAndFireTimer += Time::delta;
    if (aimAndFireTimer > startupTime && !inBulletCam && !shotTaken)
        SetLaserSightStatus(true);
    // With the default times the accuracy stays 1 until second 8, is 0.5 at second 10 (homing 2 of
    // 4) and 0 from second 12 on. A homingTime of 0 would divide by zero, so it gives 0, which
    // means no circles at all.
    const float homing = std::max(aimAndFireTimer - startupTime - homingStart, 0.f);
    currentAccuracy = homingTime > 0 ? std::clamp(1 - homing / homingTime, 0.f, 1.f) : 0;

    if (!shotTaken && aimAndFireTimer >= startupTime + homingStart + homingTime + fireTime) {
        // A miss leaves shotTaken false and only resets the timer, so the next attempt goes
        // through all four phases again.
        if (HitsPlayer())
            TakeTheBloodyShot();
        else {
            PlayShot(OwnerBrain());
            aimAndFireTimer = 0;
        }
        // The shot may cost this action its brain, and everything below needs OwnerBrain.
        if (!HasBrain())
            return;
    }
    const Vector3 aim = target + GetSpiralOffset();
    AIBrain& brain = OwnerBrain();
    const Animator* animator = brain.OwnerAnim();
    // Without an animator the aim has full weight. With one, it follows the alert value, or drops
    // to 0 while the animation doesn't allow an attack.
    const float weight = !animator ? 1 : CheckAnimOkForAttack() ? animator->GetNumber(Names::animVAR_Alerted) : 0;
    if (forceFaceSpeed > 0)
        brain.AdjustFacingToTargetPoint(aim, forceFaceSpeed);
    brain.AdjustAimToTargetPoint(aim, weight, 1, true, false);
    PlaceLaserEnd(aim);
}

Vector3 AIAction_SniperFire::GetSpiralOffset()
{
    spiralTimer += Zub::Math::DegToRad(spiralRate) * Time::delta;
    spiralTimer2 += Zub::Math::DegToRad(spiralRate2) * Time::delta;
    // The sum of two unit circles is at most 2 long, so the default maxOffset of 0.5 keeps the aim
    // within 1 metre of the target at accuracy 1. With both angles at 0 the offset is (0.5, 0.5,
    // 0).
    return Vector3{std::cos(spiralTimer) + std::sin(spiralTimer2), std::sin(spiralTimer) + std::cos(spiralTimer2), 0} *
           (maxOffset * currentAccuracy);
}

// ---- Its laser

void AIAction_SniperFire::SetLaserSightStatus(bool active)
{
    if (!laserSight || laserSightActive == active)
        return;
    laserSightActive = active;
    laserSight->SetActive(active);
}

void AIAction_SniperFire::PlaceLaserEnd(Vector3 aim)
{
    // The end may not have been there when the weapon was added. It is searched again each frame
    // until found, and first placed in the frame after that.
    if (!targetEnd) {
        targetEnd = Helper::FindInChildren(&OwnerBrain(), "Target");
        return;
    }
    const bool aimsAtPlayer = targetChar && targetChar.Get() == PlayerController::GetActivePlayer();
    const Camera* camera = aimsAtPlayer ? CameraManager::Instance()->GetCamera(CameraManager::cameraMainGame) : nullptr;
    Vector3 direction;
    // For the active player the end is pushed from the aim point along the view of the main
    // camera. Otherwise it is pulled from the aim point towards the laser itself.
    if (camera)
        direction = camera->GetTransform().GetForward();
    else if (laserSight)
        direction = Normalize(laserSight->GetTransform().GetPosition() - aim);
    targetEnd->GetTransform().SetPosition(aim + direction * offsetFromCamera);
}

void AIAction_SniperFire::ReceiveBeaconMessage(std::string_view message)
{
    if (message != "KILLSHOTMADE")
        return;
    SetLaserSightStatus(false);
    inBulletCam = true;
}

// ---- Its shot

bool AIAction_SniperFire::HitsPlayer()
{
    BuffManager& buffs = *BuffManager::Instance();
    // Hits only if both stats leave something of the 100. If either brings it down to 0 the shot
    // misses, and the HUD is asked to show the two buffs below.
    if (buffs.ModifyStat(100, BuffManager::PlyDamageHash) > 0 && buffs.ModifyStat(100, BuffManager::PlySniperDamageHash) > 0)
        return true;
    for (const char* buff : {"buffSniperMissChance", "buffStoryPerk2"})
        GameHUDManager::Instance()->AddBuffPanelIfEquipped(buff, DisplayType::Percent_1DP_Trim);
    return false;
}

void AIAction_SniperFire::TakeTheBloodyShot()
{
    // Set before any kill, so that the early return below also counts as the one shot.
    shotTaken = true;
    AIBrain& brain = OwnerBrain();
    AIBrain* victim = targetChar ? targetChar->GetAIBrain() : nullptr;
    // A target with a brain that isn't a player's takes the shot itself. With no target, or one
    // without a brain, it goes to the active player.
    if (victim && !victim->IsPlayer()) {
        if (!victim->IsDead())
            victim->HitBrainWithKillDamage(DamageType::Sniped, &brain);
        return;
    }
    PlayerController* player = PlayerController::GetActivePlayer();
    victim = player ? player->GetAIBrain() : nullptr;
    if (victim && !victim->IsDead())
        victim->HitBrainWithKillDamage(DamageType::Sniped, &brain);
    SetLaserSightStatus(false);
    PlayShot(brain);
}

std::string AIAction_SniperFire::ActionStatus()
{
    return fmt::format("{}\nAims for {:.1f} s of {}, {}, {} and {} s, accuracy {:.2f}\nShot taken: {}\nLaser: {}",
                       AIAction_AimAndFire::ActionStatus(), aimAndFireTimer, startupTime, homingStart, homingTime, fireTime,
                       currentAccuracy, shotTaken, laserSightActive);
}

#include "ai/combat/AIAction_SniperFire.described.h"
