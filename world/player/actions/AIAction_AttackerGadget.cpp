/*
 * Lets the player take a gadget into his hand, use it and go back to another weapon.
 * EvaluateWeight claims the turn for a requested gadget, ActivateAction sets the first stage, and
 * BrainActiveUpdate moves on whenever FinishStage reports that the current one is done. The stages
 * wait for the Animator, swap the weapon and play ranges of its timeline, after which
 * ActivatePowerup begins the effect. DeactivateAction can cut this short at any stage, and
 * gadgetSelected tells it whether the gadget must be put away.
 */
#include "world/player/actions/AIAction_AttackerGadget.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "levelscript/BeaconManager.h"
#include "timeline/TimelineController.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "world/player/PlayerController.h"
#include "world/player/SetTimelineTimeScale.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/WeaponController.h"

using namespace AttackerAnimation;

namespace
{

const AIActionRegistration<AIAction_AttackerGadget> gadget("attackergadget");

/// He draws whatever he has taken up meanwhile.
void Draw(Animator& animator)
{
    animator.SetFlag(animVAR_ArmsDown, false);
    animator.SetFlag(animVAR_Draw);
}

// ArmsDown isn't touched here, because some stages raise that flag right after this call.
// DeactivateAction clears it separately.
void EndSwitch(Animator& animator)
{
    animator.SetFlag(animVAR_Holster, false);
    animator.SetFlag(animVAR_Draw, false);
}

} // namespace

bool AIAction_AttackerGadget::IsMemzapper() const
{
    // The id is set by EvaluateWeight and cleared by DeactivateAction, so this is false between
    // two uses. GetGadgetPowerupType doesn't know this gadget and gives None for it.
    return gadgetWeaponID == "weaponGadgetMemzapgear";
}

// ---- Whether he does

int AIAction_AttackerGadget::EvaluateWeight()
{
    PlayerController* player = GetPlayerController();
    if (!player)
        return Evaluation(ActionWeights::INACTIVE, "No Player Controller");
    // Once begun, the action keeps its turn without a look at new requests. Only a breach takes it
    // away.
    if (stage != Stage::Done)
        return IsFullbodyBreach(GetFullbodyState()) ? Evaluation(ActionWeights::INACTIVE, "Breach")
                                                    : Evaluation(ActionWeights::USE_GADGET, "In Progress");
    const WeaponController* requested = GetRequestedWeaponGadget();
    if (!requested)
        return Evaluation(ActionWeights::INACTIVE, "No Request");
    if (!player->IsControlEnabled(animID_Upperbody_Holster, player->requestedWeaponForced ? PlayerController::None : PlayerController::All))
        return Evaluation(ActionWeights::INACTIVE, "No Player Control");
    if (!player->CanFullbodyAnimUseWeapon(animID_Upperbody_Holster))
        return Evaluation(ActionWeights::INACTIVE, "CanFullbodyAnimUseWeapon animID_Upperbody_Holster");
    // The evaluation leaves these two for the stages to read. It gets here only when stage is
    // Done, so they don't change in the middle of a use.
    gadgetWeaponID = requested->GetBaseID();
    powerupType = GetGadgetPowerupType(gadgetWeaponID);
    return Evaluation(ActionWeights::USE_GADGET, "Gadget Request");
}

ControlTrigger AIAction_AttackerGadget::CanTrigger(bool /*pressed*/, bool /*held*/)
{
    const PlayerController* player = GetPlayerController();
    // He can't start while a change of weapons is pending, when the requested index leads to
    // another weapon than the one in his hand.
    return {.canStart = !actionActive && player && player->GetWeaponByIndex(player->requestedWeapon) == player->GetWeapon()};
}

// ---- His turn

void AIAction_AttackerGadget::ActivateAction()
{
    stage = Stage::ScopeDown;
    gadgetSelected = false;
    timeline = nullptr;
    if (PlayerController* player = GetPlayerController())
        player->SetWeaponSightsAvailable(false, false);
    Animator* animator = GetAnimator();
    // If he is firing, or takes the memzapper, his arms are put straight into the aiming state.
    // The triggers are cleared first, so that none of them fires later.
    if (animator && (IsMemzapper() || GetUpperbodyState() == animID_Upperbody_Fire)) {
        for (const std::int32_t trigger : {animTR_Aim, animTR_Fire, animTR_AltFire})
            animator->SetFlag(trigger, false);
        // The Animator may lack one of these layers, so each index is checked against the count:
        // with two layers, index 2 is skipped.
        for (const int layer : {layerID_upperbody, layerID_leftArm})
            if (layer < animator->GetLayerCount())
                animator->Play(animID_Upperbody_Aim, layer, 0, 0.1f);
    }
    actionActive = true;
}

void AIAction_AttackerGadget::DeactivateAction()
{
    // In use without a timer means that Consume hasn't run: no card is taken yet, and the button
    // must be released. Slow motion has its timer from OnUse and goes on.
    if (XUIInGamePowerUpButton* button = GetPowerupButton(); button && button->InUse() && !button->HasTimer())
        button->Abort(); // It has never begun.
    if (Animator* animator = GetAnimator()) {
        EndSwitch(*animator);
        animator->SetFlag(animVAR_ArmsDown, false);
    }
    if (PlayerController* player = GetPlayerController()) {
        // Before the swap there is only a request to cancel. After it the gadget is in his hand
        // and has to be exchanged.
        if (gadgetSelected)
            SwitchBack(*player);
        else
            player->CancelWeaponRequest();
        player->SetWeaponSightsAvailable(true, false);
    }
    // It belongs to this gadget, so the next use must look for its own.
    timeline = nullptr;
    gadgetWeaponID.clear();
    actionActive = false;
    stage = Stage::Done;
}

void AIAction_AttackerGadget::OnBreachBegin()
{
    PlayerController* player = GetPlayerController();
    // SwitchBack clears gadgetSelected, so DeactivateAction doesn't change the weapon a second
    // time afterwards.
    if (player && stage != Stage::Done && gadgetSelected)
        SwitchBack(*player);
}

void AIAction_AttackerGadget::SwitchBack(PlayerController& player)
{
    gadgetSelected = false;
    const WeaponController* weapon = player.GetWeapon();
    if (!weapon || !weapon->IsGadget())
        return player.CancelWeaponRequest(); // The level has given him another one meanwhile.
    const WeaponController* previous = player.GetWeaponPrevious();
    // He gets his previous weapon back only if that was a gun. Otherwise the cycle picks the next
    // one, so that he doesn't end up with another gadget from before.
    player.requestedWeapon = previous && previous->IsGun() ? player.GetWeaponBaseIDToIndex(previous->GetBaseID())
                                                           : player.WeaponCycle(player.requestedWeapon, 1, true);
    player.SwitchToRequestedWeapon(); // Even if the level doesn't let him change his weapon.
}

void AIAction_AttackerGadget::BrainActiveUpdate()
{
    PlayerController* player = GetPlayerController();
    Animator* animator = GetAnimator();
    // Stages advance by adding one, so the order of the enumerators is the order of the steps. At
    // most one is finished in each frame.
    if (player && animator && stage != Stage::Done && FinishStage(*player, *animator))
        stage = static_cast<Stage>(static_cast<int>(stage) + 1);
}

bool AIAction_AttackerGadget::FinishStage(PlayerController& player, Animator& animator)
{
    // Called in each frame until it returns true, so what should happen once stands after the last
    // test of its stage.
    const std::int32_t state = GetUpperbodyState();
    // What he waits for is asked for again in each frame: a film, or a weapon that the level gives him, would make him wait for ever.
    const auto await = [&](std::int32_t awaited, std::int32_t flag) {
        if (state != awaited)
            animator.SetFlag(flag);
        return state == awaited;
    };
    switch (stage) {
    case Stage::ScopeDown:
        // His arms stay up until the zoom is fully gone.
        player.SetWeaponSightsAvailable(false, false);
        if (player.sightsZoomBlend > 0)
            return false;
        EndSwitch(animator);
        animator.SetFlag(animVAR_ArmsDown);
        return true;
    // The same step serves twice: first he lowers his old weapon, later the gadget.
    case Stage::ArmsDown:
    case Stage::ArmsDownAgain:
        if (!await(animID_Upperbody_ArmsDown, animVAR_ArmsDown))
            return false;
        Draw(animator);
        return true;
    case Stage::Draw:
        if (!await(animID_Upperbody_Draw, animVAR_Draw))
            return false;
        // The swap comes before GetTimeline, which searches the weapon in his hand and keeps what
        // it finds. The other way round it would keep the old weapon's timeline.
        player.SwitchToRequestedWeapon();
        gadgetSelected = true;
        if (TimelineController* shown = GetTimeline())
            shown->PlayRange("DrawRange");
        EndSwitch(animator);
        return true;
    case Stage::InHand:
        if (state == animID_Upperbody_Draw)
            return false;
        if (TimelineController* shown = GetTimeline())
            shown->PlayRange("UseRange");
        return true;
    case Stage::Used:
        // Set in each frame, so that the gadget's film keeps pace with the player if his speed
        // changes.
        if (TimelineController* shown = GetTimeline())
            shown->GetTimeModifierComponent().SetTimeScale(player.timeScalar);
        if (!IsTimelineRangeFinished())
            return false;
        animator.SetFlag(animVAR_ArmsDown);
        ActivatePowerup();
        CreateActivationVFX();
        SendMessageOnTrigger();
        return true;
    case Stage::PowerUpBegun:
        // Goes on at once if there is nothing to wait for, as with a gadget that has no button.
        return IsPowerupActive();
    case Stage::DrawWeapon:
        if (!await(animID_Upperbody_Draw, animVAR_Draw))
            return false;
        SwitchBack(player);
        EndSwitch(animator);
        return true;
    case Stage::WeaponInHand:
        return state != animID_Upperbody_Draw;
    case Stage::Done:
        break;
    }
    return false;
}

// ---- What it does

TimelineController* AIAction_AttackerGadget::GetTimeline()
{
    const WeaponController* weapon = GetWeapon();
    // Searched only until it's found. ActivateAction and DeactivateAction forget it, since it
    // hangs on one weapon.
    if (!timeline && weapon)
        timeline = weapon->GetSceneObject().GetComponentInChildren<TimelineController>(true);
    return timeline;
}

bool AIAction_AttackerGadget::IsTimelineRangeFinished()
{
    TimelineController* shown = GetTimeline();
    const TimelineRangeEntry* range = shown ? shown->GetActiveRange() : nullptr;
    // A gadget without a timeline or an active range counts as finished, or the stage would never
    // end.
    return !range || shown->IsEndPaused() || shown->GetTime() >= range->endTime;
}

XUIInGamePowerUpButton* AIAction_AttackerGadget::GetPowerupButton() const
{
    return GameHUDManager::Instance()->GetPowerupButton(powerupType);
}

bool AIAction_AttackerGadget::IsPowerupActive() const
{
    const XUIInGamePowerUpButton* button = GetPowerupButton();
    // Also true without a button, or if its use has ended meanwhile. It's false only while a use
    // still waits for its timer.
    return !button || !button->InUse() || button->HasTimer();
}

void AIAction_AttackerGadget::ActivatePowerup() const
{
    XUIInGamePowerUpButton* button = GetPowerupButton();
    // Slow motion already has its timer from OnUse, so only a use that still waits, like the
    // scanner's, takes its card here.
    if (button && button->GetPowerup() && button->InUse() && !button->HasTimer())
        button->GetPowerup()->Consume(*button, true);
}

void AIAction_AttackerGadget::CreateActivationVFX() const
{
    const WeaponController* weapon = GetWeapon();
    const std::shared_ptr<const ProjectileInfo> projectile = weapon ? weapon->GetProjectileInfo() : nullptr;
    Transform* camera = CameraManager::Instance()->GetCameraTransform(CameraManager::cameraMainGame);
    // The effect is the muzzle flash of the gadget's projectile. It needs the main camera, to
    // which it is handed below.
    if (!projectile || projectile->muzzleFlash.empty() || !camera)
        return;
    SceneObject* effect = ProjectileManager::CreateVFX(projectile->muzzleFlash, {}, Quaternion::identity, false, camera);
    if (!effect)
        return;
    auto& speed = Helper::GetOrAddComponent<SetTimelineTimeScale>(*effect);
    // The effect then runs at the player's speed, and timeScale counts only if there is no player.
    speed.fromPlayer = true;
    speed.timeScale = 1;
    speed.player = GetPlayerController();
}

void AIAction_AttackerGadget::SendMessageOnTrigger() const
{
    // Other gadgets work through their button, and only this one tells the level and the brain's
    // markup that it was used.
    if (!IsMemzapper())
        return;
    BeaconManager::Instance()->CreateBeacon_Message("MEMZAPZ");
    if (HasBrain())
        OwnerBrain().SendToMarkUp("MEMZAPPER");
}

#include "world/player/actions/AIAction_AttackerGadget.described.h"
