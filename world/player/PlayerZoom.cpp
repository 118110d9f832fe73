// How the player raises his weapon to the eye, and zooms its scope. The HUD's slider has the zoom that he wants.
#include "engine/sound/Sound.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "platform/SettingsManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/PlatformInputManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

// The HUD's slider holds the zoom that the player wants: dragging, buttons and pinching all change
// it, and FollowSlider copies it to zoom.wanted and zoom.target. UpdateSightsZoom then moves the
// real state towards these, with sightsZoomBlend for the way to the eye and zoom.current for the
// way through the scope's range. Field of view, scope, crosshairs and his own arms follow from
// these two. A level's aim override writes the wish itself, after the controls were read. The
// slider can be null, so the zoom's own state must hold without it.
HUD_ZoomSlider* GetSlider()
{
    return GameHUDManager::Instance()->HUDZoomSlider();
}

/// Without the HUD's screen nothing is hidden from the player.
bool IsShowing(bool (GameHUDManager::*part)())
{
    GameHUDManager& hud = *GameHUDManager::Instance();
    return !hud.HasScreen() || (hud.*part)();
}

bool HasLost()
{
    const MissionInstance* mission = MissionManager::Current();
    // missionSuccess counts only once the mission is ending; before that, nothing is lost.
    return mission && mission->missionEnding && !mission->missionSuccess;
}

} // namespace

// ---- The weapon's zoom

const WeaponStats* PlayerController::FindWeaponStats() const
{
    const WeaponController* weapon = GetWeapon();
    return weapon ? weapon->GetWeaponStats().get() : nullptr;
}

float PlayerController::GetWeaponOpticalZoom() const
{
    const WeaponStats* stats = FindWeaponStats();
    // zoom.current is a share of the scope's range: with limits 2 and 8, 0.5 gives 5.
    return stats ? Lerp(stats->opticalZoomMin, stats->opticalZoomMax, zoom.current) : 0;
}

float PlayerController::GetWeaponZoomFOV()
{
    const float usual = playerSettings->baseFOV;
    const float optical = GetWeaponOpticalZoom();
    // Halfway to the eye he has half of the change: from 60 degrees to a scope's 20, a blend of
    // 0.5 gives 40. An optical zoom of 0 is never converted.
    return optical > 0 ? Lerp(usual, WeaponStats::ConvertOpticalZoomToFOV(usual, optical), sightsZoomBlend) : usual;
}

float PlayerController::GetWeaponZoomFOVNormalised() const
{
    const float usual = playerSettings->baseFOV;
    const float optical = GetWeaponOpticalZoom();
    // Leaves out sightsZoomBlend, so it holds for the scope even while the weapon is down: 15 of
    // 60 degrees gives 0.25.
    return optical > 0 ? WeaponStats::ConvertOpticalZoomToFOV(usual, optical) / usual : 0;
}

// ---- Its slider

void PlayerController::FollowSlider(const HUD_ZoomSlider& slider)
{
    zoom.wanted = slider.IsZoomed();
    zoom.target = slider.GetValueNormalised();
}

void PlayerController::SetZoom(HUD_ZoomSlider& slider, float value)
{
    slider.SetValue(value);
    // Takes the wish back from the slider rather than from the value passed in, so both agree
    // whatever the slider makes of it.
    FollowSlider(slider);
}

void PlayerController::ResetZoom()
{
    const WeaponStats* stats = FindWeaponStats();
    if (HUD_ZoomSlider* slider = stats ? GetSlider() : nullptr)
        slider->Reset(0, stats->opticalZoomMin, stats->opticalZoomMax);
    zoom.wanted = false;
    // sightsZoomBlend is left alone. With the current zoom at 0, UpdateSightsZoom can lower the
    // weapon smoothly from where it is.
    zoom.target = zoom.current = 0;
}

void PlayerController::ReadZoomControls(HUD_ZoomSlider& slider, const WeaponStats& stats)
{
    // A finger on the slider goes before the buttons, which aren't even read then.
    if (slider.GetDragActive())
        return FollowSlider(slider);
    const auto [zoomsIn, zoomsOut] = PlatformInputManager::Instance()->GetWeaponZoomInOut(true);
    constexpr float tiny = 0.00001f;
    const float least = stats.opticalZoomMin;
    const float step = (stats.opticalZoomMax - least) / 10;
    const float value = slider.GetValueRaw();
    // Below the least zoom the weapon is down, so the first step only raises it. With limits 2 and
    // 8 a step is 0.6: zooming in goes 0, 2, 2.6; zooming out from 2.3 stops at 2, and the next
    // step lowers it to 0. The tiny margin keeps rounding from costing an extra step.
    if (zoomsIn)
        SetZoom(slider, value < least - tiny ? least : value + step);
    else if (zoomsOut)
        SetZoom(slider, value < least + tiny ? 0 : std::max(value - step, least));
}

void PlayerController::UpdatePinchZoom(std::optional<float> scale)
{
    HUD_ZoomSlider* slider = GetSlider();
    if (!slider)
        return;
    const WeaponStats* stats = FindWeaponStats();
    // A pinch that is no longer allowed counts as ended, so the change below still gives the
    // slider its input back.
    if (!CanUpdateAiming() || !slider->IsInputActive() || !stats)
        scale.reset();

    // The way of the fingers is measured on a scale up to 10. Between lowered and raised they skip a part of it.
    const float least = stats ? stats->opticalZoomMin : 1;
    const float most = stats ? stats->opticalZoomMax : 1;
    const float strength = playerSettings->PinchZoomSensitivity(screenInfo.sizePad).At(SettingsManager::Instance()->GetTouchSensitivity());
    // Raised comes out as the least zoom and lowered as half of it. Below a least zoom of 2 the
    // points are worked out for 2 and then shrunk, so the thresholds shrink too: for 1, with
    // strength times threshold at 0.5, lowered is 0.5, raised 1, and both switching points 0.75.
    const float whole = std::max(least, 2.f);
    const float shrink = least / whole;
    const float raised = whole * shrink;
    const float lowered = whole / 2 * shrink;
    const float lowers = (whole - strength * playerSettings->pinchZoomOnOffThreshold) * shrink;
    const float raises = (whole / 2 + strength * playerSettings->pinchZoomOnOffThreshold) * shrink;
    const auto getShare = [](float value, float from, float to) {
        // A scope with a single zoom has no range to divide by and counts as fully zoomed.
        return to > from ? std::clamp((value - from) / (to - from), 0.f, 1.f) : 1;
    };
    constexpr float end = 10;

    if (scale.has_value() != zoom.isPinching) {
        zoom.isPinching = scale.has_value();
        slider->SetIgnoreInput(HUD_ZoomSlider::IgnoreSource::PinchZoom, zoom.isPinching);
        const float value = slider->GetValueRaw();
        // Starts from what the slider shows, as other controls may have moved it. With limits 2
        // and 8, a value of 5 is half the range and puts the fingers at 6, halfway from 2 to 10.
        zoom.pinch = value < raised ? std::max(value, lowered) : Lerp(raised, end, getShare(value, least, most));
    }
    // Fingers that only tremble change nothing.
    if (!scale || std::abs(*scale - 1) <= playerSettings->pinchZoomMinScaleThreshold)
        return;
    const float before = zoom.pinch;
    // Each frame's scale multiplies what was there before. The floor of 0 keeps a strong closing
    // movement from turning the scale negative.
    zoom.pinch *= std::max(1 + strength * (*scale - 1), 0.f);
    // With a least zoom of 4 and strength times threshold at 0.5, spreading from 2 past 2.5 jumps
    // to 4, and closing from 4 to 3.5 jumps back to 2. A spread that already passes 4 keeps its
    // value.
    if (before < raises && zoom.pinch >= raises && zoom.pinch < raised)
        zoom.pinch = raised;
    else if (before > lowers && zoom.pinch <= lowers)
        zoom.pinch = lowered;
    zoom.pinch = std::min(zoom.pinch, end);
    // Under the lowering point the weapon goes down, from there to raised it has the least zoom,
    // and beyond that it takes its share: with limits 4 and 8, fingers at 7 give 6.
    SetZoom(*slider, zoom.pinch < lowers ? 0 : Lerp(least, most, zoom.pinch < raised ? 0 : getShare(zoom.pinch, raised, end)));
}

// ---- Down the sights, and back

void PlayerController::SetWeaponSightsAvailable(bool available, bool immediate)
{
    zoom.sightsAvailable = available;
    if (immediate)
        sightsZoomBlend = available ? 1.f : 0.f;
}

bool PlayerController::IsADSAvailable()
{
    const std::int32_t state = AttackerAnimation::GetStateID(GetAnimator(), AttackerAnimation::layerID_upperbody);
    // Every check but the mission's, 255 without 1, so a control that the mission withholds
    // doesn't bar the sights.
    return !IsDead() && zoom.sightsAvailable && IsControlEnabled(0, All & ~Mission) && CanFullbodyAnimUseWeapon(0) &&
           AttackerAnimation::IsUpperbodySightsValid(state) && IsMoveFireAvailable();
}

void PlayerController::UpdateSightsZoom()
{
    WeaponController* weapon = GetWeapon();
    const WeaponStats* stats = FindWeaponStats();
    if (!stats)
        return;
    HUD_ZoomSlider* slider = GetSlider();
    if (slider && (slider->zoomMinActive != stats->opticalZoomMin || slider->zoomMax != stats->opticalZoomMax))
        slider->SetLimits(stats->opticalZoomMin, stats->opticalZoomMax);
    if (slider && IsShowing(&GameHUDManager::GetHUDZoomVisible))
        ReadZoomControls(*slider, *stats);
    const bool isAvailable = IsADSAvailable() && !HasLost(); // The result needs the picture.
    bool wantsSights = zoom.wanted && isAvailable;
    // Comes after the controls so that the level has the last word on the wish. It can raise the
    // weapon even where he may not do so himself, but not during the kill camera.
    if (!finalKillShotActive && aimOverride.IsActiveThisFrame())
        wantsSights |= FollowOverrideZoom(slider, *stats);

    if (wantsSights) {
        // First the weapon comes to the eye, then the scope zooms in; on the way back the zoom
        // goes first. The tests for exactly 1 and 0 rely on BlendLinear landing on its end.
        sightsZoomBlend = BlendLinear(sightsZoomBlend, 1, playerSettings->sightsZoomBlendTime);
        if (sightsZoomBlend == 1)
            zoom.current = BlendLinear(zoom.current, zoom.target, playerSettings->sightsZoomTargetBlendTime);
    } else {
        zoom.current = BlendLinear(zoom.current, 0, playerSettings->sightsZoomTargetBlendTime);
        if (zoom.current == 0)
            sightsZoomBlend = BlendLinear(sightsZoomBlend, 0, playerSettings->sightsZoomBlendTime);
    }
    const bool showsScope = wantsSights && sightsZoomBlend == 1;
    if (slider && showsScope == wantsSights) // It appears once the weapon is at his eye, and goes at once.
        slider->SetScopeVisible(showsScope, weapon->HasScopeOverlay());
    weapon->ShowScopeOverlay(showsScope, false);
    // The old wish tells whether this is the frame of the change, so the sound plays once, as the
    // movement begins.
    if (std::exchange(zoom.raisesWeapon, wantsSights) != wantsSights)
        Sound::Play(wantsSights ? "Wpn/Foley/Gen_Rifle_Raise" : "Wpn/Foley/Gen_Rifle_Lower");

    // Needs the blend of this frame, so it stays behind the steps above.
    UpdateOwnVisibility(*weapon, slider);
    if (slider)
        UpdateCrosshairs(*weapon, *slider, isAvailable);
}

bool PlayerController::FollowOverrideZoom(HUD_ZoomSlider* slider, const WeaponStats& stats)
{
    const float optical = aimOverride.GetOpticalZoom();
    const float range = stats.opticalZoomMax - stats.opticalZoomMin;
    // A zoom below the scope's least means lowered. With limits 2 and 8, 5 gives a target of 0.5.
    zoom.wanted = optical > 0 && optical >= stats.opticalZoomMin;
    zoom.target = range > 0 ? std::clamp((optical - stats.opticalZoomMin) / range, 0.f, 1.f) : 1;
    // Without blending the level cuts straight to the result, past both stages of
    // UpdateSightsZoom.
    if (!aimOverride.IsOpticalZoomBlending()) {
        zoom.current = zoom.target;
        sightsZoomBlend = zoom.wanted ? 1.f : 0.f;
    }
    if (slider)
        slider->ShowZoom(optical, false, true, false);
    return zoom.wanted;
}

// ---- What he sees of himself, and of his aim

void PlayerController::SetGlobalRenderState(bool shows)
{
    // Only notes the change for UpdateOwnVisibility. An earlier one that is still waiting isn't
    // lost.
    look.isRefreshed |= std::exchange(look.isAllowed, shows) != shows;
}

void PlayerController::UpdateOwnVisibility(const WeaponController& weapon, const HUD_ZoomSlider* slider)
{
    // Once its overlay fills the picture, arms and weapon would stand in the way. Until the blend
    // reaches 1 they stay, so he sees the weapon rise.
    const bool fillsPicture =
        weapon.HasScopeOverlay() && slider && slider->GetSceneObject().IsActive() && sightsZoomBlend >= 1 && !finalKillShotActive;
    const bool isSeen = !CutsceneManager::IsPlaying() || CutsceneManager::Instance()->showPlayerInCutscene;
    look.isRefreshed |= std::exchange(look.shows, !fillsPicture && isSeen) != look.shows;
    if (!look.isRefreshed || finalKillShotActive || IsThirdPersonVisible())
        return;
    // Cleared only after the return above, so a change during the kill camera or a view from
    // outside waits until he sees through his own eyes again.
    look.isRefreshed = false;
    ShowSkinParts({"BodyFP"}, look.shows && look.isAllowed, false);
    SetWeaponRenderState(look.shows && look.isAllowed);
}

void PlayerController::UpdateCrosshairs(WeaponController& weapon, HUD_ZoomSlider& slider, bool canAim)
{
    const bool hasOwn = weapon.HasCrosshairsOverlay();
    // A weapon with crosshairs of its own keeps them at the eye; the HUD's are for the hip alone
    // and go as soon as the weapon rises.
    slider.SetCrosshairsVisibleInt(canAim && IsShowing(&GameHUDManager::IsHUDVisible) && (hasOwn || sightsZoomBlend == 0));
    const bool shows = slider.GetCrosshairsVisible();
    if (hasOwn) {
        weapon.ShowCrosshairsOverlay(shows, false);
        weapon.SetCrosshairsOverlayADSBlend(sightsZoomBlend);
    }
    // Never both kinds at once.
    slider.UpdateCrosshairsVisibility(shows && !hasOwn, false);
}

// ---- Heat

void PlayerController::SetThermalRequested(bool pressed, bool held)
{
    HUD_ZoomSlider* slider = GetSlider();
    const WeaponController* weapon = GetWeapon();
    if (!slider || !weapon || !weapon->HasScopeOverlay())
        return;
    // Holding counts as input, but only the press itself switches.
    requests.any |= pressed || held;
    if (!pressed)
        return;
    GameHUDManager::Instance()->ProcessEvent("OnThermal");
    const bool isOn = !slider->GetIsThermalActive();
    slider->SetIsThermalActive(isOn);
    // Heat is seen through the scope, so switching it on also raises the weapon, to its least
    // zoom. Switching it off doesn't lower it.
    if (isOn && !zoom.wanted)
        SetZoom(*slider, FindWeaponStats()->opticalZoomMin); // This shows it, too.
    if (slider->GetScopeActive()) {
        if (isOn)
            slider->EnableThermalPostProcess();
        else
            slider->DisableThermalPostProcess();
    }

    MissionInstance* mission = MissionManager::Current();
    if (!mission)
        return;
    // Switching on notes the start, and switching off writes start and length: on at 12.5 and off
    // at 20 adds (12.50,7.50), with a comma before it if others stand there.
    if (isOn) {
        zoom.thermalStart = mission->missionTimer;
        return;
    }
    if (!mission->thermalDataStr.empty())
        mission->thermalDataStr += ',';
    mission->thermalDataStr += fmt::format("({:.2f},{:.2f})", zoom.thermalStart, mission->missionTimer - zoom.thermalStart);
}
