/*
 * Turns touches and keys into fire and reload, colours the buttons by the answer, and decides
 * which buttons show and take input. In each frame the touch detectors are brought up to date,
 * their input goes to GameHUDManager, and its answer picks the state of a Look. Showing a button
 * and letting it take input are separate: EnableInputs switches input for all of them, and the
 * flags showReload and showThermal tell it which may come back on.
 */
#include "ui/hud/HUDControls.h"

#include "flow/LessonServices.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/hud/XUIInGameControl.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/hud/XUIInGameThermalButton.h"
#include "ui/render/UIImage.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/ControlTrigger.h"
#include "world/player/controls/ControlLayoutManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/HUD_ZoomSliderUI.h"
#include "world/player/controls/PlatformInputManager.h"

using enum UIElement::VisibilityType;

// ---- How a button looks

bool HUDControls::Look::Update(State newState, bool flashesAgain)
{
    constexpr float duration = 0.2f;
    // The exchange stores the new state even if it's the same. While a button stays Pressed, the
    // flash starts anew in each call if flashesAgain is set; otherwise it runs out once.
    if (newState != std::exchange(state, newState) || (flashesAgain && newState == State::Pressed)) {
        // A press jumps to blue and fades to white, while other changes start from the colour of
        // the moment. GetColour still needs the old goal and progress for that, so this line must
        // come before both are replaced.
        from = newState == State::Pressed ? UIPalette::cHudBlue : GetColour();
        to = newState == State::Disabled ? UIPalette::cGyD : UIPalette::cW;
        progress = {EasingFunctions::EaseType::Linear, 0, 1, duration, 0};
        return true;
    }
    // The call that completes the fade still returns true, so that the final colour reaches the
    // pictures. Only the one after it returns false.
    if (progress.IsOver())
        return false;
    progress.Advance();
    return true;
}

Color HUDControls::Look::GetColour() const
{
    return from + (to - from) * progress.Get();
}

// ---- The controls

HUDControls::HUDControls(UIElementCollection_InGame& elements)
    : elements(elements), touchDetectFire(elements.uiButtonFireRegion), touchDetectReload(elements.uiButtonReloadRegion)
{
    const auto addTip = [this](const UIElement& button, Controls control) {
        PlatformInputManager::AddControlTipFromGO(controlTips, &button.GetSceneObject(), control);
    };
    addTip(*elements.uiButtonFireRegion, Controls::Fire);
    addTip(*elements.uiButtonReloadRegion, Controls::Reload);
    addTip(elements.buttonThermal->GetUI(), Controls::Thermal);
    for (const XUIInGamePowerUpButton* button : elements.buttonPowerUpList)
        if (const PowerUp* powerup = button->GetPowerup())
            addTip(button->GetUI(), powerup->GetFacts().control);
    // There is no heat yet, so the thermal button stays hidden until a mission brings some.
    SetupThermal({});
}

// A finger counts only in the frame in which it lands, and not if the UI holds it, so a tap on
// another element doesn't answer the message.
bool HUDControls::HasTouchedScreen(const PlatformInputManager& input)
{
    for (int i = 0; i < Zub::InputManager::TouchCount(); ++i)
        if (Zub::InputManager::TouchBegan(i) && !UIRoot::HoldsFinger(Zub::InputManager::FingerID(i)))
            return true;
    return input.GetControlState(Controls::Fire).pressed;
}

void HUDControls::Update(bool isHUDVisible)
{
    // These come before the return below, so that the detectors keep up with the fingers while a
    // lesson message holds back the shots.
    touchDetectFire.Update();
    touchDetectReload.Update();

    const PlatformInputManager& input = *PlatformInputManager::Instance();
    // While the message waits, touched or not, neither fire nor reload is handed on and the looks
    // stand still.
    if (isHUDVisible && (*LessonServices::lessonMessage)().waitsForTouch) {
        if (HasTouchedScreen(input)) // Which is no shot.
            LessonServices::lessonMessageTouched->Broadcast("lessonMessageTouched");
        return;
    }
    GameHUDManager& hud = *GameHUDManager::Instance();
    const ControlState fire = input.GetWeaponFire(&touchDetectFire), reload = input.GetWeaponReload(&touchDetectReload);
    const ControlTrigger fireAnswer = hud.OnTouchDetectFire(fire.pressed, fire.held);
    const ControlTrigger reloadAnswer = hud.OnTouchDetectReload(reload.pressed, reload.held);

    using enum Look::State;
    // canStart wins over isDisabled. Fire that stays Pressed flashes once, but reload below starts
    // its flash again in each frame whose answer is canStart, and has no colour for being
    // disabled.
    if (fireLook.Update(fireAnswer.canStart ? Pressed : fireAnswer.isDisabled ? Disabled : Enabled, false))
        for (UIImage* image : elements.colouredImagesFireButton)
            SafeUI::SetRGBGeneric(image, fireLook.GetColour());
    if (reloadLook.Update(reloadAnswer.canStart ? Pressed : Enabled, true))
        for (UIElement* element : elements.colouredElementsReloadButton)
            SafeUI::SetRGBGeneric(element, reloadLook.GetColour());
}

/// So that it can be where the player has put it.
void HUDControls::MakeMovable(UIElement& element, const std::string& layoutID)
{
    // Layout can run many times, and each run would otherwise add one more component.
    if (element.GetSceneObject().GetComponent<XUIInGameControl>())
        return;
    auto& control = element.GetSceneObject().AddComponent<XUIInGameControl>();
    control.layoutID = layoutID;
    control.uiElement = &element;
}

void HUDControls::Layout() const
{
    if (ControlLayoutManager::GetCanCustomiseControls()) {
        ControlLayoutManager::Instance()->ValidateStoredLayouts();
        MakeMovable(*elements.uiButtonFireRegion, "FIRE");
        MakeMovable(*elements.uiButtonReloadRegion, "RELOAD");
        // The IDs count from 1, so the button at index 0 is POWERUP1.
        for (std::size_t i = 0; i < elements.buttonPowerUpList.size(); ++i)
            MakeMovable(elements.buttonPowerUpList[i]->GetUI(), fmt::format("POWERUP{}", i + 1));
    }
    // Slots without a button stay null, and no more than three buttons are handed on.
    std::array<UIElement*, 3> powerUpButtons{};
    for (std::size_t i = 0; i < std::min(powerUpButtons.size(), elements.buttonPowerUpList.size()); ++i)
        powerUpButtons[i] = &elements.buttonPowerUpList[i]->GetUI();
    ControlLayoutManager::PerformLayout({.zoomSlider = elements.hudZoomSlider->GetSceneObject().GetComponent<HUD_ZoomSliderUI>(),
                                         .fireRegion = elements.uiButtonFireRegion,
                                         .reloadRegion = elements.uiButtonReloadRegion,
                                         .thermal = &elements.buttonThermal->GetUI(),
                                         .buffs = elements.uiStackPanelBuffs,
                                         .pause = elements.xuiButtonPause->GetUI(),
                                         .arenaRanking = elements.uiGridArenaRanking,
                                         .powerUps = elements.uiElementPowerUps,
                                         .powerUpButtons = powerUpButtons});
}

// Switching off leaves the flags alone, so the choice of buttons outlasts it. Switching on then
// asks them: reload comes back unless ShowReload has hidden it, and thermal only if ShowThermal
// let it show.
void HUDControls::EnableInputs(bool active)
{
    if (!active) {
        touchDetectFire.Disable();
        touchDetectReload.Disable();
        elements.hudZoomSlider->DisableInput();
        elements.buttonThermal->DisableInput();
        return;
    }
    touchDetectFire.Enable();
    if (showReload)
        touchDetectReload.Enable();
    else
        touchDetectReload.Disable();
    elements.hudZoomSlider->EnableInput();
    if (showThermal)
        elements.buttonThermal->EnableInput();
}

void HUDControls::Reset()
{
    // Only the flag changes here. The detector follows with the next EnableInputs(true), and the
    // region's visibility is left to ShowReload.
    showReload = true;
}

void HUDControls::ShowFire(bool show)
{
    elements.uiButtonFireRegion->SetVisibility(show ? Visible : Hidden);
    show ? touchDetectFire.Enable() : touchDetectFire.Disable();
}

// Visibility alone isn't enough: a region that is drawn while its detector is off doesn't count.
bool HUDControls::IsFireVisible() const
{
    return elements.uiButtonFireRegion->GetVisibility() == Visible && touchDetectFire.IsActive();
}

void HUDControls::ShowReload(bool show)
{
    elements.uiButtonReloadRegion->SetVisibility(show ? Visible : Hidden);
    show ? touchDetectReload.Enable() : touchDetectReload.Disable();
    // Without this, the next EnableInputs(true) would switch on the detector of a hidden button.
    showReload = show;
}

bool HUDControls::IsReloadVisible() const
{
    return elements.uiButtonReloadRegion->GetVisibility() == Visible && touchDetectReload.IsActive();
}

void HUDControls::ShowReloadProgress(float progress) const
{
    elements.uiImageReloadProgress->SetFillAmount(progress);
    // At 0 the picture goes away altogether, so no reload means no ring or bar left over.
    elements.uiImageReloadProgress->SetVisibility(progress > 0 ? Visible : Hidden);
}

void HUDControls::ShowZoom(bool show) const
{
    elements.uiElementZoom->SetVisibility(show ? Visible : Hidden);
    if (show)
        elements.hudZoomSlider->EnableInput();
}

bool HUDControls::IsZoomVisible() const
{
    return elements.uiElementZoom->GetVisibility() == Visible;
}

void HUDControls::SetupThermal(std::optional<float> seconds)
{
    // No value and 0 seconds both give the button 0, but only the first keeps it hidden. This must
    // be set before ShowThermal reads it.
    hasThermal = seconds.has_value();
    elements.buttonThermal->Setup(seconds.value_or(0));
    elements.buttonThermal->SetScrambledDuration(0);
    ShowThermal(true, true);
}

// Force writes the button's own hidden flag, and a call without force only obeys it. After (false,
// true), a call with (true, false) changes nothing, and (true, true) brings the button back. After
// (false, false), a plain (true, false) is enough. Without heat it never shows, forced or not.
void HUDControls::ShowThermal(bool show, bool force)
{
    XUIInGameThermalButton& button = *elements.buttonThermal;
    if (force)
        button.hidden = !show;
    showThermal = show && hasThermal && !button.hidden;
    button.SetVisibility(showThermal ? Visible : Hidden);
    showThermal ? button.EnableInput() : button.DisableInput();
}
