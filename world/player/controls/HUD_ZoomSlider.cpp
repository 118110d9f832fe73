/*
 * Turns a finger's place on the slider, or a value set from outside, into a zoom, and keeps puck,
 * factor text and scope in step with it. Both ways end in ShowZoom, which opens the scope when the
 * zoom reaches zoomMinActive and closes it when it falls below. A scope with an overlay also
 * switches effects on the game's cameras, so it has to be closed before hasScopeOverlay is
 * cleared, or they would stay on. The crosshairs fade apart from the zoom, with the same kind of
 * tween.
 */
#include "world/player/controls/HUD_ZoomSlider.h"

#include "core/Helper.h"
#include "engine/sound/Sound.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

constexpr Color colourDefault = Color::white;
constexpr Color colourDragActive{0.5f, 0.5f, 0.5f, 1};
constexpr Color colourZoomDistOutOfRange{1, 0, 0, 1};
constexpr Color colourZoomDistInRange = Color::white;

using enum PostProcess::PostProcessType;
using enum UIElement::VisibilityType;

/// From 0 to 1, and 1 if both limits are the same.
float FindShare(float value, float min, float max)
{
    return max == min ? 1 : std::clamp((value - min) / (max - min), 0.f, 1.f);
}

Tween StartFade(SceneObject& owner, float from, float to, Callback<void(float)> step, Callback<void()> done)
{
    return Tween::Start<float>(
        owner, {.from = from, .to = to, .duration = 0.2f, .ease = Ease::InOutCubic, .step = std::move(step), .done = std::move(done)});
}

} // namespace

void HUD_ZoomSlider::Initialise()
{
    SafeUI::SetRGBGeneric(uiImageBackground, colourDefault);
    if (!touchDetectZoom)
        touchDetectZoom.emplace(uiElementRegion);
    if (hasScopeOverlay) // The last figure's heat picture goes with it.
        HideScope(true);
    thermalVisible = scopeActive = hasScopeOverlay = thermalActive = false;
    scopeVisible = crosshairsVisibleExt = crosshairsVisibleInt = true;
    crosshairsVisible = !uiDefaultOverlayRoot || uiDefaultOverlayRoot->GetVisibility() == Visible;
    crosshairsFade.Cancel();
    ignoreInput = 0;
    // Makes the next UpdateCrosshairsVisibility act even if it asks for the state that is already
    // noted.
    crosshairsReset = true;
    ShowZoom(0, true, true, false);
}

void HUD_ZoomSlider::WhenDisabled()
{
    ShowZoom(0, true, true, false);
}

// ---- The zoom

void HUD_ZoomSlider::ShowZoom(float value, bool forceUIUpdate, bool instant, bool sfx)
{
    // Rounding to hundredths makes tiny moves of a finger count as no change. With a minimum of
    // 1.504, a value of 1.504 rounds to 1.5, and the next line lifts it back to 1.504.
    const float rounded = std::nearbyint(value * 100) / 100;
    value = value >= zoomMinActive ? std::max(rounded, zoomMinActive) : rounded; // Or the least zoom would never show the scope.
    if (!forceUIUpdate && value == zoomCurrentValue)
        return;
    zoomCurrentValue = value;
    // The part of the track that belongs to values below the minimum. If it is 0.25 and the limits
    // are 2 and 10, a value of 1 puts the puck at 0.125, and a value of 6 at 0.25 + 0.75 * 0.5 =
    // 0.625.
    const float zeroShare = regionRatioZero / (regionRatioZero + regionRatioHit);
    // zoomCurrentValue keeps the value as asked for, while zoomCurrent is 0 below zoomMinActive.
    // Its old value tells whether the threshold was crossed, so that the scope doesn't start its
    // fade again at each step.
    const bool wasZoomed = std::exchange(zoomCurrent, value < zoomMinActive ? 0 : value) != 0;
    if (value < zoomMinActive) {
        if (forceUIUpdate || wasZoomed)
            HideScope(instant);
        MovePuck(value / zoomMinActive * zeroShare);
    } else {
        if ((forceUIUpdate || !wasZoomed) && scopeVisible)
            ShowScope(instant);
        MovePuck(Lerp(zeroShare, 1, FindShare(value, zoomMinActive, zoomMax)));
        if (value > (zoomMinActive + zoomMax) / 3)
            GameHUDManager::Instance()->ProcessEvent("OnZoom");
    }
    ShowFactor(sfx);
}

void HUD_ZoomSlider::MovePuck(float fraction)
{
    if (!uiGridPuck || uiGridPuck->GetRowDefinitions().size() < 3)
        return;
    std::vector<UIGridRow> rows = uiGridPuck->GetRowDefinitions();
    rows[0].height = {.value = 1 - fraction};
    rows[2].height = {.value = fraction};
    uiGridPuck->SetRowDefinitions(rows);
}

void HUD_ZoomSlider::ShowFactor(bool sfx)
{
    if (!uiTextBlockFactor || !TextManager::HasLocalMessages())
        return;
    const float factor = std::max(zoomCurrent, 1.f); // From the hip he sees everything as large as it is.
    const std::string text = TextManager::Msg("TX_INGAME_Zoom_SliderValue", {{"<VALUE>", FormatFPNumber1DP(factor, false)}});
    // Small changes that leave the text the same end here, so the click is heard only when the
    // number shown changes.
    if (text == uiTextBlockFactor->GetText())
        return;
    uiTextBlockFactor->SetText(text);
    if (sfx)
        Sound::Play("Wpn/Foley/Gen_Scope_Click");
}

void HUD_ZoomSlider::Reset(float value, float minActive, float max)
{
    zoomMinActive = minActive;
    zoomMax = max;
    ShowZoom(value, true, true, false);
}

void HUD_ZoomSlider::SetLimits(float minActive, float max)
{
    if (!(minActive <= max))
        return;
    // Taken before the limits change, to keep the same share between them: 6 between 2 and 10 is
    // 0.5, which becomes 8 between 4 and 12. Above the minimum the puck's place follows from this
    // share, so it needn't move.
    const float share = GetValueNormalised();
    const bool wasZoomed = IsZoomed();
    zoomMinActive = minActive;
    zoomMax = max;
    if (!wasZoomed)
        return;
    zoomCurrent = zoomCurrentValue = Lerp(minActive, max, share);
    ShowFactor(false);
}

void HUD_ZoomSlider::SetValue(float value)
{
    SafeUI::SetRGBGeneric(uiImageBackground, colourDefault);
    ShowZoom(std::clamp(value, 0.f, zoomMax), true, false, true);
}

void HUD_ZoomSlider::SetCurrentZoomValue(float value)
{
    // Only the numbers change. Puck, text and scope stay as they are until ShowZoom runs with
    // another value or is forced.
    zoomCurrent = zoomCurrentValue = std::clamp(value, 0.f, zoomMax);
}

float HUD_ZoomSlider::GetValueNormalised() const
{
    return FindShare(zoomCurrent, zoomMinActive, zoomMax);
}

// ---- Fingers

void HUD_ZoomSlider::EachFrame()
{
    if (IsDisabled()) {
        SafeUI::SetRGBGeneric(uiImageBackground, colourDefault);
        return;
    }
    // The detector is updated before it is passed on, so that the answer rests on this frame's
    // fingers. Initialise makes it, so that has to have run.
    touchDetectZoom->Update();
    const ControlState finger = PlatformInputManager::Instance()->GetWeaponZoomSlider(&*touchDetectZoom);
    if (finger.pressed)
        SafeUI::SetRGBGeneric(uiImageBackground, colourDragActive);
    if (finger.held)
        FollowFinger();
    else
        SafeUI::SetRGBGeneric(uiImageBackground, colourDefault);
}

void HUD_ZoomSlider::FollowFinger()
{
    const Rect region = touchDetectZoom->RegionRect();
    if (region.height <= 0)
        return;
    const float y = touchDetectZoom->TouchPosition().y;
    // The top of the region is the largest zoom. If it goes from 0 to 100 and the ratios are 3 to
    // 1, hitHeight and split are 75: a finger at 0 gives zoomMax, at 75 zoomMinActive, and at 87.5
    // half of zoomMinActive, which closes the scope.
    const float hitHeight = region.height * regionRatioHit / (regionRatioHit + regionRatioZero);
    const float split = region.y + hitHeight;
    // A finger just below the split still means the smallest zoom.
    const float value = y <= split + hitHeight / 100 ? Lerp(zoomMinActive, zoomMax, std::clamp(1 - (y - region.y) / hitHeight, 0.f, 1.f))
                                                     : std::clamp(1 - (y - split) / (region.height - hitHeight), 0.f, 1.f) * zoomMinActive;
    ShowZoom(value, false, false, true);
}

void HUD_ZoomSlider::SetIgnoreInput(IgnoreSource source, bool active)
{
    // Each source has a bit of its own, so that one letting go doesn't free what another still
    // blocks, and asking twice counts once.
    const int bit = 1 << static_cast<int>(source);
    ignoreInput = active ? ignoreInput | bit : ignoreInput & ~bit;
}

void HUD_ZoomSlider::EnableInput()
{
    if (touchDetectZoom)
        touchDetectZoom->Enable();
}

void HUD_ZoomSlider::DisableInput()
{
    if (touchDetectZoom)
        touchDetectZoom->Disable();
}

bool HUD_ZoomSlider::GetDragActive() const
{
    return touchDetectZoom && PlatformInputManager::Instance()->GetWeaponZoomSlider(&*touchDetectZoom).held;
}

bool HUD_ZoomSlider::IsShowing() const
{
    const UIElement* element = GetSceneObject().GetComponent<UIElement>();
    return GetSceneObject().IsActive() && element && element->GetVisibility() == Visible;
}

UIElement* HUD_ZoomSlider::GetPuck() const
{
    return Helper::FindInChildren<UIElement>(uiGridPuckSlider.Get(), "Border: Puck");
}

// ---- Scope

bool HUD_ZoomSlider::SetScopeVisible(bool visible, bool newHasScopeOverlay)
{
    if (!visible && scopeActive && hasScopeOverlay && !newHasScopeOverlay) // The old one's heat picture goes with it.
        HideScope(true);
    hasScopeOverlay = newHasScopeOverlay;
    if (std::exchange(scopeVisible, visible) == visible)
        return false;
    // The result is true only if this call opened the scope. The zoom goes on counting while the
    // scope is hidden, so showing it again opens it at once if the player is still zoomed in.
    if (visible && !scopeActive && zoomCurrent > 0) {
        ShowScope(true);
        return true;
    }
    if (!visible && scopeActive)
        HideScope(true);
    return false;
}

void HUD_ZoomSlider::ShowScope(bool instant)
{
    scopeActive = true;
    SafeUI::SetVisibility(uiZoomOverlayRoot, Visible);
    SafeUI::SetVisibility(uiZoomOverlayPicture, hasScopeOverlay ? Hidden : Visible);
    // A fade-out still running would end in HideScopeRoot and collapse the root that has just been
    // shown.
    scopeFade.Cancel();
    if (instant)
        SetScopeAlpha(1);
    else
        scopeFade = StartFade(GetSceneObject(), scopeAlpha, 1, Bind<&HUD_ZoomSlider::SetScopeAlpha>(this), {});
    if (!hasScopeOverlay)
        return;
    // The capture comes first, because it sets the effect of the main camera to None and would
    // wipe out the heat picture.
    EnableBackBufferCapture();
    if (thermalActive)
        EnableThermalPostProcess();
}

void HUD_ZoomSlider::HideScope(bool instant)
{
    // Cleared at once, though the root stays until the fade ends, so from here on ShowZoomDistance
    // keeps its text hidden.
    scopeActive = false;
    scopeFade.Cancel();
    if (instant) {
        SetScopeAlpha(0);
        HideScopeRoot();
    } else {
        scopeFade = StartFade(GetSceneObject(), scopeAlpha, 0, Bind<&HUD_ZoomSlider::SetScopeAlpha>(this),
                              Bind<&HUD_ZoomSlider::HideScopeRoot>(this));
    }
    if (hasScopeOverlay) {
        // DisableThermalPostProcess leaves the main camera's flags at true, and
        // DisableBackBufferCapture then sets them to false. The other way round they would stay
        // on.
        DisableThermalPostProcess();
        DisableBackBufferCapture();
    }
}

void HUD_ZoomSlider::HideScopeRoot()
{
    SafeUI::SetVisibility(uiZoomOverlayRoot, Collapsed);
}

void HUD_ZoomSlider::SetScopeAlpha(float alpha)
{
    scopeAlpha = alpha;
    // Only the distance text fades. The rest of the scope comes at once and goes when the root
    // collapses.
    SafeUI::SetAlphaGeneric(uiZoomOverlayTextBlock, alpha);
}

void HUD_ZoomSlider::ShowZoomDistance(float value, bool isOutOfRange)
{
    if (!uiZoomOverlayTextBlock)
        return;
    if (GameHUDManager::Instance()->IsChatterShowing()) {
        HideZoomDistance();
        return;
    }
    uiZoomOverlayTextBlock->SetText(TextManager::Msg("TX_INGAME_Zoom_DistanceValue", {{"<VALUE>", FormatFPNumber1DP(value, false)}}));
    SafeUI::SetRGBGeneric(uiZoomOverlayTextBlock, isOutOfRange ? colourZoomDistOutOfRange : colourZoomDistInRange);
    uiZoomOverlayTextBlock->SetVisibility(scopeActive ? Visible : Hidden);
}

void HUD_ZoomSlider::HideZoomDistance()
{
    SafeUI::SetVisibility(uiZoomOverlayTextBlock, Hidden);
}

// ---- Crosshairs

void HUD_ZoomSlider::UpdateCrosshairsVisibility(bool visible, bool instant)
{
    // The exchange stands first in the test, so that this call uses up the flag whatever the
    // outcome.
    if (!std::exchange(crosshairsReset, false) && visible == crosshairsVisible)
        return;
    crosshairsVisible = visible;
    // The root must be visible before a fade-in can be seen, while on the way out it collapses
    // only at the end.
    if (visible)
        SafeUI::SetVisibility(uiDefaultOverlayRoot, Visible);
    crosshairsFade.Cancel();
    if (!instant) {
        crosshairsFade = StartFade(GetSceneObject(), crosshairsAlpha, visible ? 1 : 0, Bind<&HUD_ZoomSlider::SetCrosshairsAlpha>(this),
                                   visible ? Callback<void()>() : Bind<&HUD_ZoomSlider::HideCrosshairs>(this));
        return;
    }
    SetCrosshairsAlpha(visible ? 1 : 0);
    if (!visible)
        HideCrosshairs();
}

void HUD_ZoomSlider::HideCrosshairs()
{
    SafeUI::SetVisibility(uiDefaultOverlayRoot, Collapsed);
}

void HUD_ZoomSlider::SetCrosshairsAlpha(float alpha)
{
    crosshairsAlpha = alpha;
    for (UIElement* border :
         {uiDefaultOverlayBorder1.Get(), uiDefaultOverlayBorder2.Get(), uiDefaultOverlayBorder3.Get(), uiDefaultOverlayBorder4.Get()})
        SafeUI::SetAlphaGeneric(border, alpha);
}

// ---- What becomes of the pictures of the game's cameras. None of it matters any more once there is no CameraManager.

void HUD_ZoomSlider::EnableThermalPostProcess()
{
    thermalActive = true;
    if (!std::exchange(thermalVisible, true))
        Sound::Play("Hud/ThermalScope_On");
    CameraManager& cameras = *CameraManager::Instance();
    cameras.PrePostProcessCamera(CameraManager::cameraMainGame, Thermal, true, true);
    cameras.PostProcessCamera(CameraManager::cameraMainGame, Thermal, true);
    cameras.PrePostProcessCamera(CameraManager::cameraMainGameWeapon, Thermal, true, false);
}

void HUD_ZoomSlider::DisableThermalPostProcess()
{
    CameraManager* cameras = CameraManager::NullableInstance();
    if (!cameras)
        return;
    thermalActive = false;
    if (std::exchange(thermalVisible, false))
        Sound::Play("Hud/ThermalScope_Off");
    cameras->PrePostProcessCamera(CameraManager::cameraMainGame, None, true, true);
    cameras->PostProcessCamera(CameraManager::cameraMainGame, None, true);
    cameras->PrePostProcessCamera(CameraManager::cameraMainGameWeapon, None, true, false);
}

void HUD_ZoomSlider::EnableBackBufferCapture()
{
    CameraManager& cameras = *CameraManager::Instance();
    // The effect is None whether the capture is on or off. The flags make the difference, true
    // here and false in DisableBackBufferCapture, and neither touches the weapon's camera.
    cameras.PrePostProcessCamera(CameraManager::cameraMainGame, None, true, true);
    cameras.PostProcessCamera(CameraManager::cameraMainGame, None, true);
}

void HUD_ZoomSlider::DisableBackBufferCapture()
{
    CameraManager* cameras = CameraManager::NullableInstance();
    if (!cameras)
        return;
    cameras->PrePostProcessCamera(CameraManager::cameraMainGame, None, false, false);
    cameras->PostProcessCamera(CameraManager::cameraMainGame, None, false);
}

#include "world/player/controls/HUD_ZoomSlider.described.h"
