// HUD_ZoomSlider.h: the slider by which the player chooses the zoom of his scope, with the scope and the crosshairs that it shows.
#pragma once

#include "engine/Tween.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/input/UIHelperTouchDetectRegion.h"
#include "ui/framework/lookup/Widget.h"

class UIGrid;
class UIImage;
class UITextBlock;

/// A zoom below zoomMinActive is none. The player's figure sets the limits, and takes the zoom for its camera. See also HUD_ZoomSliderUI.
class HUD_ZoomSlider final : public Widget
{
    REFLECTED_OBJECT(HUD_ZoomSlider)

public:
    Ref<UIElement> uiElementRegion; ///< that fingers slide along
    Ref<UIImage> uiImageBackground;
    Ref<UIGrid> uiGridPuck; ///< of three rows, with the puck in the middle one
    Ref<UIGrid> uiGridPuckSlider;
    Ref<UITextBlock> uiTextBlockFactor;
    MARKED(SafeUIAttribute) Ref<UIElement> uiDefaultOverlayRoot; ///< the crosshairs without a scope
    MARKED(SafeUIAttribute) Ref<UIElement> uiDefaultOverlayBorder1;
    MARKED(SafeUIAttribute) Ref<UIElement> uiDefaultOverlayBorder2;
    MARKED(SafeUIAttribute) Ref<UIElement> uiDefaultOverlayBorder3;
    MARKED(SafeUIAttribute) Ref<UIElement> uiDefaultOverlayBorder4;
    MARKED(SafeUIAttribute) Ref<UIElement> uiZoomOverlayRoot;    ///< the scope
    MARKED(SafeUIAttribute) Ref<UIElement> uiZoomOverlayPicture; ///< of a scope, for weapons that have none of their own
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiZoomOverlayTextBlock;

    float zoomMinActive = 2;
    float zoomMax = 38;
    float regionRatioHit = 7; ///< how much of the slider is for the scope, against regionRatioZero for what is below it
    float regionRatioZero = 1;

    /// As at the beginning of a mission.
    void Initialise();

    // ---- The zoom

    /// Also moves the puck. Unless it's forced, nothing happens if the value is the same, to a hundredth.
    void ShowZoom(float value, bool forceUIUpdate, bool instant, bool sfx);
    void Reset(float value, float minActive, float max);
    /// A zoom keeps its place between them. Nothing if they are the wrong way round.
    void SetLimits(float minActive, float max);
    void SetValue(float value);
    /// Without showing it.
    void SetCurrentZoomValue(float value);
    float GetValue() const { return zoomCurrent; }
    /// As it was asked for, also if it's too little for the scope.
    float GetValueRaw() const { return zoomCurrentValue; }
    /// From 0 to 1 between the limits.
    float GetValueNormalised() const;
    bool IsZoomed() const { return zoomMinActive <= zoomCurrent; }
    bool OnZoomLimitReached() const { return zoomCurrent >= (zoomMinActive + zoomMax) / 3; }

    // ---- Fingers

    enum class IgnoreSource { PinchZoom = 0, AimOverride = 1 };
    void SetIgnoreInput(IgnoreSource source, bool active);
    bool IsIgnoreInput() const { return ignoreInput != 0; }
    void EnableInput();
    void DisableInput();
    bool IsInputActive() const { return touchDetectZoom && touchDetectZoom->IsActive(); }
    bool IsDisabled() const { return IsIgnoreInput() || !IsInputActive(); }
    bool GetDragActive() const;
    bool IsShowing() const;
    /// Null if it has none.
    UIElement* GetPuck() const;

    // ---- Scope and crosshairs

    /// Whether the scope may show. One with an overlay of its own also shows the heat. Returns whether it appears by that.
    bool SetScopeVisible(bool visible, bool hasScopeOverlay);
    bool GetScopeActive() const { return scopeActive; }
    /// In metres, to what is in its middle.
    void ShowZoomDistance(float value, bool isOutOfRange);
    void HideZoomDistance();

    // They show if both wish it.
    void SetCrosshairsVisibleExt(bool visible) { crosshairsVisibleExt = visible; }
    void SetCrosshairsVisibleInt(bool visible) { crosshairsVisibleInt = visible; }
    bool GetCrosshairsVisible() const { return crosshairsVisibleExt && crosshairsVisibleInt; }
    void UpdateCrosshairsVisibility(bool visible, bool instant);

    // ---- The heat in the scope

    /// Whether the scope shows it as soon as it shows.
    void SetIsThermalActive(bool active) { thermalActive = active; }
    bool GetIsThermalActive() const { return thermalActive; }
    bool GetIsThermalVisible() const { return thermalVisible; }
    void EnableThermalPostProcess();
    void DisableThermalPostProcess();
    /// The picture goes through a texture, for scopes that distort it.
    static void EnableBackBufferCapture();
    static void DisableBackBufferCapture();

    void WhenStarted() override { Initialise(); }
    void EachFrame() override;
    void WhenDisabled() override;

private:
    void FollowFinger();
    void MovePuck(float fraction);
    void ShowFactor(bool sfx);
    void ShowScope(bool instant);
    void HideScope(bool instant);
    void HideScopeRoot();
    void SetScopeAlpha(float alpha);
    void HideCrosshairs();
    void SetCrosshairsAlpha(float alpha);

    float zoomCurrent = 0;
    float zoomCurrentValue = 0;
    std::optional<UIHelperTouchDetectRegion> touchDetectZoom;
    int ignoreInput = 0; ///< a bit for each IgnoreSource

    bool scopeActive = true;
    bool scopeVisible = true;
    bool hasScopeOverlay = false;
    float scopeAlpha = 1;
    Tween scopeFade;

    bool crosshairsVisibleExt = true;
    bool crosshairsVisibleInt = true;
    bool crosshairsVisible = true;
    bool crosshairsReset = false; ///< what shows isn't known
    float crosshairsAlpha = 1;
    Tween crosshairsFade;

    bool thermalActive = false;
    bool thermalVisible = false;
};
