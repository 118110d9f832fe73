/*
 * Runs the button and the power store of the thermal view. Setup fills activeDuration; EachFrame
 * passes presses to onPress and drains the store only while HUD_ZoomSlider reports the view as
 * both active and visible. Scrambling comes before all this: neither input nor drain goes on until
 * scrambledDuration is 0.
 */
#include "ui/hud/XUIInGameThermalButton.h"

#include "engine/Time.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIImage.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/PlatformInputManager.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr Color grey{128 / 255.f, 128 / 255.f, 128 / 255.f, 1}, pink{1, 128 / 255.f, 128 / 255.f, 1};

} // namespace

void XUIInGameThermalButton::Setup(float duration)
{
    activeDuration = defaultDuration = duration;
    uiImageProgress->SetFillAmount(1);
    uiImageIcon->SetVertexColour(duration > 0 ? Color::white : grey);
    uiImageDisabled->SetVisibility(Hidden);
}

bool XUIInGameThermalButton::GetVisible() const
{
    return GetUI().GetVisibility() == Visible && touchDetect->IsActive();
}

void XUIInGameThermalButton::EachFrame()
{
    if (Scrambled()) {
        UpdateScrambled();
        return;
    }
    touchDetect->Update();
    // Once empty it takes no presses, and after a Setup with 0 the division by defaultDuration
    // below isn't reached.
    if (activeDuration <= 0)
        return;
    if (GetUI().GetVisibility() == Visible) {
        const ControlState state = PlatformInputManager::Instance()->GetWeaponThermal(&*touchDetect);
        if (state.pressed || state.held)
            Press(state.pressed, state.held);
    }
    const HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider();
    if (!slider || !slider->GetIsThermalActive() || !slider->GetIsThermalVisible())
        return;
    activeDuration -= Time::delta;
    uiImageProgress->SetFillAmount(std::clamp(activeDuration / defaultDuration, 0.f, 1.f));
    if (activeDuration <= 0) {
        uiImageIcon->SetVertexColour(grey);
        Press(true, false); // Which switches it off.
    }
}

void XUIInGameThermalButton::UpdateScrambled()
{
    constexpr float flash = 0.25f;
    // Repeated in each scrambled frame, so an EnableInput in between doesn't last.
    touchDetect->Disable();
    // Each quarter of a second is half pink, half grey: 0.3 seconds left give a remainder of 0.05
    // and grey, 0.2 give pink.
    uiImageIcon->SetVertexColour(std::fmod(scrambledDuration, flash) < flash / 2 ? grey : pink);
    uiImageDisabled->SetVisibility(Visible);
    scrambledDuration = std::max(scrambledDuration - Time::delta, 0.f);
    // The frame that reaches 0 goes on to restore the button, since EachFrame won't come here
    // again until the next scrambling.
    if (Scrambled())
        return;
    touchDetect->Enable();
    uiImageIcon->SetVertexColour(activeDuration > 0 ? Color::white : grey);
    uiImageDisabled->SetVisibility(Hidden);
}

void XUIInGameThermalButton::Press(bool pressed, bool held) const
{
    if (onPress)
        onPress(pressed, held);
}

#include "ui/hud/XUIInGameThermalButton.described.h"
