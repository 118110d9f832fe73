// XUIInGameThermalButton.h: switches on the heat in the scope, for as long as the player's rifle has power for it.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/input/UIHelperTouchDetectRegion.h"
#include "ui/framework/lookup/Widget.h"

class UIImage;

/// An opponent can scramble it for a while: then it flashes, and can't be touched.
class XUIInGameThermalButton final : public Widget
{
    REFLECTED_OBJECT(XUIInGameThermalButton)

public:
    Ref<UIImage> uiImageProgress;
    Ref<UIImage> uiImageIcon;
    Ref<UIImage> uiImageDisabled;

    /// At the beginning of a mission: how long the heat may show in it, in seconds.
    void Setup(float duration);
    float GetTimer() const { return activeDuration; }
    void SetScrambledDuration(float seconds) { scrambledDuration = seconds; }
    bool Scrambled() const { return scrambledDuration > 0; }

    /// Visible, and listening to fingers.
    bool GetVisible() const;
    void SetVisibility(UIElement::VisibilityType visibility) { GetUI().SetVisibility(visibility); }
    void EnableInput() { touchDetect->Enable(); }
    void DisableInput() { touchDetect->Disable(); }
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    /// Called in each frame in which it's pressed or held.
    TRANSIENT Callback<void(bool pressed, bool held)> onPress;
    TRANSIENT bool hidden = false; ///< whatever the HUD shows otherwise

    void EachFrame() override;

protected:
    void WhenBound() override { touchDetect.emplace(&GetUI()); }

private:
    void UpdateScrambled();
    void Press(bool pressed, bool held) const;

    std::optional<UIHelperTouchDetectRegion> touchDetect;
    float activeDuration = 0; ///< what is left of it
    float defaultDuration = 5;
    float scrambledDuration = 0;
};
