// How the player raises his weapon to the eye, and zooms its scope.
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/controls/PlatformInputManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

void PlayerController::SetWeaponSightsAvailable(bool available, bool immediate)
{
    zoom.sightsAvailable = available;
    if (immediate)
        sightsZoomBlend = available ? 1.f : 0.f;
}

bool PlayerController::IsADSAvailable()
{
    const std::int32_t state = AttackerAnimation::GetStateID(GetAnimator(), AttackerAnimation::layerID_upperbody);
    return zoom.sightsAvailable && IsControlEnabled(0, All & ~Mission) && CanFullbodyAnimUseWeapon(0) &&
           AttackerAnimation::IsUpperbodySightsValid(state) && IsMoveFireAvailable();
}

void PlayerController::ReadZoomKeys(float least, float most)
{
    const auto [zoomsIn, zoomsOut] = PlatformInputManager::Instance()->GetWeaponZoomInOut(true);
    const float step = (most - least) / 10;
    if (zoomsIn)
        zoom.value = zoom.value < least ? least : std::min(zoom.value + step, most);
    else if (zoomsOut)
        zoom.value = zoom.value <= least ? 0 : std::max(zoom.value - step, least);
}

void PlayerController::UpdateSightsZoom()
{
    WeaponController* weapon = GetWeapon();
    const WeaponStats* stats = weapon ? weapon->GetWeaponStats().get() : nullptr;
    if (!stats)
        return;
    const float least = stats->opticalZoomMin, most = stats->opticalZoomMax;
    ReadZoomKeys(least, most);
    const bool wantsSights = zoom.value > 0 && IsADSAvailable();
    if (wantsSights) {
        const float target = most > least ? std::clamp((zoom.value - least) / (most - least), 0.f, 1.f) : 1;
        sightsZoomBlend = BlendLinear(sightsZoomBlend, 1, playerSettings->sightsZoomBlendTime);
        if (sightsZoomBlend == 1)
            zoom.current = BlendLinear(zoom.current, target, playerSettings->sightsZoomTargetBlendTime);
    } else {
        zoom.current = BlendLinear(zoom.current, 0, playerSettings->sightsZoomTargetBlendTime);
        if (zoom.current == 0)
            sightsZoomBlend = BlendLinear(sightsZoomBlend, 0, playerSettings->sightsZoomBlendTime);
    }
    if (std::exchange(zoom.raisesWeapon, wantsSights) != wantsSights)
        Sound::Play(wantsSights ? "Wpn/Foley/Gen_Rifle_Raise" : "Wpn/Foley/Gen_Rifle_Lower");

    const bool fillsPicture = weapon->HasScopeOverlay() && sightsZoomBlend == 1 && !finalKillShotActive;
    weapon->ShowScopeOverlay(fillsPicture, false);
    if (std::exchange(zoom.fillsPicture, fillsPicture) != fillsPicture && !IsThirdPersonVisible()) {
        ShowSkinParts({"BodyFP"}, !fillsPicture, false);
        SetWeaponRenderState(!fillsPicture);
    }
}

float PlayerController::GetWeaponZoomFOV()
{
    const WeaponController* weapon = GetWeapon();
    const WeaponStats* stats = weapon ? weapon->GetWeaponStats().get() : nullptr;
    const float optical = stats ? Lerp(stats->opticalZoomMin, stats->opticalZoomMax, zoom.current) : 0;
    const float usual = playerSettings->baseFOV;
    return optical > 0 ? Lerp(usual, WeaponStats::ConvertOpticalZoomToFOV(usual, optical), sightsZoomBlend) : usual;
}
