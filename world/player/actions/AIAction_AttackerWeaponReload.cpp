/*
 * Weighs whether the player should reload, and carries the reload out from lowered sights to a
 * full clip. CheckReload holds the conditions for both the brain's weight and the player's
 * control. After ActivateAction, BrainActiveUpdate waits for the zoom to end, starts the animation
 * and fills the clip when it is nearly over, while BrainActiveLateUpdate keeps the weapon's own
 * animation in step with the hands. inProgress keeps the weight up meanwhile, and DeactivateAction
 * resets flags, progress display and sights. A buff can skip all this and fill the clip during the
 * evaluation.
 */
#include "world/player/actions/AIAction_AttackerWeaponReload.h"

#include "ai/brain/AIBrain.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/PowerUpType.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/actions/WeaponPairs.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

using namespace AttackerAnimation;

namespace
{

const AIActionRegistration<AIAction_AttackerWeaponReload> reload("attackerweaponreload");

// A fire trigger that is still set counts as a shot, even if the layer's state could be
// interrupted.
bool IsFree(const Animator& animator, int layer, std::int32_t fireTrigger)
{
    return IsUpperbodyInterruptible(GetStateID(&animator, layer)) && !animator.GetFlag(fireTrigger);
}

void SetAnims(WeaponController& weapon, WeaponAnims shown)
{
    ForBoth(weapon, [=](WeaponController& each) { each.SetWeaponAnims(shown); });
}

} // namespace

// ---- Whether he does

AIAction_AttackerWeaponReload::Answer AIAction_AttackerWeaponReload::CheckReload(bool isRequested) const
{
    // Refusals through here also show the control as disabled. The two about the clip further down
    // don't.
    const auto refuse = [](std::string_view reason) { return Answer{0, reason, true}; };
    PlayerController* player = GetPlayerController();
    if (!player)
        return refuse("No Player Controller");
    if (!player->IsControlEnabled(animID_Upperbody_Reload, PlayerController::All))
        return refuse("No Player Control");
    if (!player->CanFullbodyAnimUseWeapon(animID_Upperbody_Reload))
        return refuse("CanFullbodyAnimUseWeapon animID_Upperbody_Reload");
    const WeaponController* weapon = GetWeapon();
    if (!weapon)
        return refuse("No Weapon");
    if (!weapon->IsGun())
        return refuse("No Reload");
    const Animator* animator = GetAnimator();
    if (!animator)
        return refuse("No anim");
    if (!IsFree(*animator, layerID_upperbody, animTR_Fire) ||
        (weapon->GetAltWeapon() && !IsFree(*animator, layerID_leftArm, animTR_AltFire)))
        return refuse("Unknown");
    const WeaponController::AmmoInfo ammo = weapon->ACLoadInfo();
    if (ammo.clip == ammo.capacity)
        return {0, "Clip Full"};
    // With 3 of 10 shots left he reloads only on request, with 0 on his own. A full clip was
    // turned down above, request or not.
    if (!isRequested && ammo.clip > 0)
        return {0, "clipEmpty? False"};
    return {ActionWeights::RELOAD, "Reload Request"};
}

int AIAction_AttackerWeaponReload::EvaluateWeight()
{
    // Asked first, since the reload's own animation may fail the conditions in CheckReload.
    if (inProgress)
        return Evaluation(ActionWeights::RELOAD, "In Progress");
    const PlayerController* player = GetPlayerController();
    const Answer answer = CheckReload(player && player->GetRequests().reload);
    // This does more than answer: with luck the clip is filled here, and there is nothing left to
    // activate for. The weight is tested first, which also proves that there is a weapon for
    // CheckInstantReload to use.
    if (answer.weight > 0 && CheckInstantReload())
        return Evaluation(ActionWeights::INACTIVE, "Instant Reload");
    return Evaluation(answer.weight, answer.reason);
}

ControlTrigger AIAction_AttackerWeaponReload::CanTrigger(bool pressed, bool /*held*/)
{
    if (inProgress)
        return {};
    const Answer answer = CheckReload(pressed);
    // An empty clip gives a weight without a press, but the control starts only with one.
    return {.canStart = answer.weight > 0 && pressed, .isDisabled = answer.isDisabled};
}

bool AIAction_AttackerWeaponReload::CheckInstantReload()
{
    if (BuffManager::Instance()->ModifyStat(0, BuffManager::InstantReloadHash) <= 0)
        return false;
    FillClip(*GetWeapon());
    GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffChanceInstantReload", DisplayType::Percent_1DP_Trim);
    return true;
}

void AIAction_AttackerWeaponReload::FillClip(WeaponController& weapon)
{
    weapon.Reload(-1);
    if (PlayerController* player = GetPlayerController())
        player->UpdateHUDClipInfo();
}

// ---- His turn

void AIAction_AttackerWeaponReload::ActivateAction()
{
    inProgress = true;
    // Makes BrainActiveUpdate begin the animation, which it does once the zoom is gone.
    animRequested = false;
    if (PlayerController* player = GetPlayerController())
        player->SetWeaponSightsAvailable(false, false);
}

void AIAction_AttackerWeaponReload::BrainActiveUpdate()
{
    PlayerController* player = GetPlayerController();
    Animator* animator = GetAnimator();
    WeaponController* weapon = GetWeapon();
    if (!player || !animator || !weapon)
        return;
    player->SetWeaponSightsAvailable(false, false);
    if (player->sightsZoomBlend > 0) // The scope goes down first.
        return;
    // The level may have given him another weapon meanwhile, whose animator knows of nothing.
    const bool isKnown = animator->GetFlag(animVAR_Reload) || animator->GetFlag(animVAR_ReloadTactical);
    // True in the first frame after the zoom, and again whenever neither reload flag is set, so
    // that a new animator gets its flag, weapon animations and speed.
    if (!std::exchange(animRequested, true) || !isKnown)
        BeginAnimation(*animator, *weapon);

    constexpr float done = 0.99f; // of the animation
    const AnimatorStateInfo state = animator->GetCurrentState(layerID_upperbody);
    // The animator may not have entered the reload yet. Without this test the time of another
    // clip, say 3.2 loops of aiming, would pass for a finished reload.
    if (!IsUpperbodyReloading(state.name))
        return;
    GameHUDManager::Instance()->ShowReloadProgress(std::min(state.normalizedTime, 1.f));
    if (state.normalizedTime < done)
        return;
    // Until here the clip holds what it held, so a reload that is cut short gains nothing, apart
    // from the gadget's case in DeactivateAction.
    FillClip(*weapon);
    animator->SetFlag(animVAR_Reload, false);
    animator->SetFlag(animVAR_ReloadTactical, false);
    inProgress = false;
}

void AIAction_AttackerWeaponReload::BeginAnimation(Animator& animator, WeaponController& weapon)
{
    const WeaponStats* stats = weapon.GetWeaponStats().get();
    // Decided before anything is filled, as it takes a shot left in the clip. Without stats it is
    // the full reload.
    isTactical = weapon.ACLoadInfo().clip > 0 && stats && stats->hasTacticalReload;
    animator.SetFlag(isTactical ? animVAR_ReloadTactical : animVAR_Reload);
    SetAnims(weapon, GetReloadAnims(isTactical));
    ForBoth(weapon, [](WeaponController& each) { each.StartWeaponObjectReloadAnims(); });

    const float length = GetClipLength(animator, layerID_upperbody, isTactical ? animID_Upperbody_ReloadTac : animID_Upperbody_Reload);
    float seconds = 1;
    if (stats)
        seconds = isTactical ? stats->reloadTacTime : stats->reloadTime;
    // Fits the clip to the weapon's time: 3 seconds of animation for a reloadTime of 2 give a
    // speed of 1.5. A time of 0 would divide by zero and a length of 0 would freeze the animation,
    // so both give 1 instead.
    animator.SetNumber(animVAR_ReloadSpeed, seconds > 0 && length > 0 ? length / seconds : 1);
}

void AIAction_AttackerWeaponReload::BrainActiveLateUpdate()
{
    Animator* animator = GetAnimator();
    WeaponController* weapon = GetWeapon();
    if (!animator || !weapon)
        return;
    const AnimatorStateInfo state = animator->GetCurrentState(layerID_upperbody);
    if (!IsUpperbodyReloading(state.name))
        return;
    ForBoth(*weapon, [&](WeaponController& each) { each.SynchroniseWeaponAnims(*animator, state); });
}

void AIAction_AttackerWeaponReload::DeactivateAction()
{
    inProgress = false;
    if (WeaponController* weapon = GetWeapon())
        ForBoth(*weapon, [](WeaponController& each) { each.StopWeaponObjectReloadAnims(); });
    if (Animator* animator = GetAnimator()) {
        animator->SetFlag(animVAR_Reload, false);
        animator->SetFlag(animVAR_ReloadTactical, false);
    }
    if (WeaponController* weapon = GetWeapon()) {
        const WeaponController* gadget = GetRequestedWeaponGadget();
        if (gadget && GetGadgetPowerupType(gadget->GetBaseID()) != PowerUpType::None) // It waits for no reload, but costs none either.
            FillClip(*weapon);
        // Comes after the filling above, since the idle animations depend on how many shots are in
        // the clip.
        SetAnims(*weapon, GetIdleAnims(weapon->ACLoadInfo().clip));
    }
    if (PlayerController* player = GetPlayerController())
        player->SetWeaponSightsAvailable(true, false);
    GameHUDManager::Instance()->ShowReloadProgress(0);
    MissionInstance* mission = MissionManager::Current();
    if (mission && !PlayerController::finalKillShotActive) {
        // Counted before the criteria are processed, so that they see the new number.
        ++mission->numReloads;
        mission->objectives.ProcessCriteria();
    }
}

#include "world/player/actions/AIAction_AttackerWeaponReload.described.h"
