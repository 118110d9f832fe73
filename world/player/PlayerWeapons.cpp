// How the player takes up his weapons.
#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "engine/animation/Animator.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/ik/IKController.h"
#include "world/player/PlayerController.h"
#include "world/player/PowerUpType.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

// A request from the player only notes an index in requestedWeapon; nothing changes in his hands
// until SwitchToRequestedWeapon compares it with the weapon he holds and calls WeaponSwitch.
// ForceSetWeapon can skip that wait. ActivateCurrentWeapon then fits zoom, HUD, animator and hands
// to whatever GetWeapon returns, and DeactivateCurrentWeapon takes back what must not stay on a
// weapon that is put away. Most steps do nothing without a weapon.
int PlayerController::GetSelectedWeapon() const
{
    const auto found = std::ranges::find(Weapons(), GetWeapon(), [](const auto& weapon) { return weapon.Get(); });
    // 0 also answers for a weapon that isn't in the list, so it doesn't prove that he holds the
    // first one.
    return found == Weapons().end() ? 0 : static_cast<int>(found - Weapons().begin());
}

// ---- Asked for by the player

void PlayerController::RequestWeaponCycleUI(bool forced, int direction, bool gunsOnly)
{
    // Noted before the checks, so a refused request counts as input too.
    requests.any = true;
    // Counts on from the requested weapon, not from the one in hand, so a second request before
    // the switch goes one further.
    const int next = weaponSwitchEnabled ? WeaponCycle(requestedWeapon, direction, gunsOnly) : -1;
    if (next < 0)
        return;
    requestedWeapon = next;
    requestedWeaponForced = forced;
}

bool PlayerController::RequestWeaponUI(std::string_view baseID, bool forced)
{
    requests.any = true;
    if (!weaponSwitchEnabled)
        return false;
    if (baseID.empty()) {
        RequestWeaponCycleUI(forced, 1, false);
        return true;
    }
    const int index = GetWeaponBaseIDToIndex(baseID);
    if (index < 0)
        return false;
    requestedWeapon = index;
    requestedWeaponForced = forced;
    return true;
}

void PlayerController::ForceSetWeapon(std::string_view baseID, bool immediate)
{
    const int index = GetWeaponBaseIDToIndex(baseID);
    if (index < 0)
        return;
    if (immediate)
        WeaponSwitch(index, true, false, AttackerAnimation::animID_Upperbody_Aim);
    requestedWeapon = index;
    // Must follow WeaponSwitch, which clears this flag.
    requestedWeaponForced = true;
}

void PlayerController::SwitchToRequestedWeapon()
{
    if (requestedWeapon == GetSelectedWeapon())
        return;
    WeaponSwitch(requestedWeapon, true, false, 0);
    // Reads back what he really holds. If the switch didn't happen, the request is dropped instead
    // of being tried again.
    requestedWeapon = GetSelectedWeapon();
}

void PlayerController::RefillWeapons()
{
    for (WeaponController* weapon : Weapons())
        if (weapon)
            weapon->Reload(-1);
    UpdateHUDClipInfo();
    ResetZoom();
}

void PlayerController::SetWeaponSwitchEnabled(bool enabled)
{
    // Here only the player's requests heed this flag. ForceSetWeapon and a request that was
    // already noted still go through.
    weaponSwitchEnabled = enabled;
    GameHUDManager::Instance()->ShowWeapons(enabled);
}

// ---- Done

void PlayerController::WeaponSwitch(int index, bool canShow, bool forced, int newWeaponAnim)
{
    CharController::WeaponSwitch(index, canShow, forced, newWeaponAnim);
    requestedWeaponForced = false;
}

void PlayerController::ActivateCurrentWeapon(bool canChangeAnim, int newWeaponAnim, bool forceZoomReset)
{
    WeaponController* weapon = GetWeapon();
    if (!weapon)
        return;
    const WeaponController* previous = GetWeaponPrevious();
    // Going from gun to gun drops the zoom, as each has its own limits; ResetZoom already reads
    // those of the new one. To or from something that is no gun, the zoom stays unless the caller
    // forces it.
    if (forceZoomReset || (previous && previous != weapon && previous->IsGun() && weapon->IsGun()))
        ResetZoom();
    ReparentWeapon(GetAnimBone(weapon->GetParentBoneID()), weapon->rightHandLocator);
    UpdateHUDClipInfo();
    if (GameHUDManager& hud = *GameHUDManager::Instance(); hud.IsHUDVisible()) {
        hud.ShowThermalTimer(weapon->GetWeaponStats() && weapon->GetWeaponStats()->maxThermalTime > 0);
        hud.ShowWeapons(weaponSwitchEnabled);
        hud.ShowPowerUps(true);
    }
    SetWeaponAnimator(canChangeAnim, newWeaponAnim);
    // A supercharge belongs to the player, not to one gun: the gun he takes up joins in here, with
    // its pair, and DeactivateCurrentWeapon ends it on the old one.
    if (weapon->IsGun() && GameHUDManager::Instance()->IsPowerupActive(PowerUpType::Supercharge, false)) {
        weapon->StartWeaponSupercharge();
        if (WeaponController* other = weapon->GetAltWeapon())
            other->StartWeaponSupercharge();
    }
}

void PlayerController::DeactivateCurrentWeapon()
{
    WeaponController* weapon = GetWeapon();
    if (!weapon)
        return;
    if (weapon->IsGun()) {
        weapon->StopWeaponSupercharge();
        if (WeaponController* other = weapon->GetAltWeapon())
            other->StopWeaponSupercharge();
    }
    // UpdateCrosshairs only serves the weapon in hand, so nothing there would hide this overlay
    // later.
    weapon->ShowCrosshairsOverlay(false, false);
}

void PlayerController::SetWeaponAnimator(bool canChangeAnim, int newWeaponAnim)
{
    using namespace AttackerAnimation;
    WeaponController* weapon = GetWeapon();
    AIBrain* brain = GetAIBrain();
    const std::string controller = weapon ? weapon->GetAnimSetName(WeaponOwner::Player, "") : "";
    if (!brain || controller.empty())
        return;
    // Read before the controller is exchanged; afterwards it would tell of the new controller's
    // state, and the legs would jump.
    const AnimatorStateInfo legs = GetState(GetAnimator(), layerID_fullbody);
    brain->SetAnimController_Raw(controller);
    TakeInHands(*weapon, controller);
    if (Animator* animator = canChangeAnim ? GetAnimator() : nullptr) {
        if (legs.name != 0) // His eye stays where it was.
            animator->Play(legs.name, layerID_fullbody, legs.normalizedTime);
        WriteLayerWeights(*animator);
        // 0 stands for no wish, and then he draws the weapon.
        const int state = newWeaponAnim != 0 ? newWeaponAnim : animID_Upperbody_Draw;
        // A layer that this controller lacks is skipped.
        for (const int layer : {layerID_upperbody, layerID_leftArm})
            if (layer < animator->GetLayerCount())
                animator->Play(state, layer);
    }
    weapon->SetWeaponAnims(GetIdleAnims(weapon->ACLoadInfo().clip));
    if (WeaponController* other = weapon->GetAltWeapon())
        other->SetWeaponAnims(GetIdleAnims(weapon->ACLoadInfo().clip));
}

void PlayerController::TakeInHands(const WeaponController& weapon, std::string_view controller)
{
    Animator* animator = GetAnimator();
    if (!animator)
        return;
    // A later weapon finds the same component again, so all that depends on the weapon is set
    // anew, and the lag of the last one is dropped.
    hands = &Helper::GetOrAddComponent<IKController>(animator->GetSceneObject());
    hands->manualSolve = true;
    hands->ikMode = weapon.GetIKMode();
    hands->SetCharController(this);
    hands->SetIKRefPose(controller);
    hands->ResetLag();
}

void PlayerController::UpdateHUDClipInfo()
{
    const WeaponController* weapon = GetWeapon();
    if (!weapon)
        return;
    const WeaponController::AmmoInfo ammo = weapon->ACLoadInfo();
    GameHUDManager::Instance()->ShowReload(weapon->IsGun());
    GameHUDManager::Instance()->SetClipInfoText(ammo.clip, ammo.capacity,
                                                ammo.clip >= WeaponController::endlessClip); // Twice as much in a pair.
}
