// What lessons in a mission can point at.
#include "flow/menus/MenuController.h"
#include "platform/SettingsManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/hud/XUIInGameThermalButton.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "world/player/controls/HUD_ZoomSlider.h"

namespace
{

using enum FocusOrientation;

/// Null while the HUD is hidden.
MenuMode_InGame* GetScreen()
{
    // The mode is compared first, and Get adds that the screen is awake. The last check reads what
    // the elements show at this moment, so a target has no element during a letterbox either, once
    // Update has hidden the HUD.
    MenuMode_InGame* screen = MenuController::GetMode() == MenuModes::inGame ? MenuMode_InGame::Get() : nullptr;
    return screen && screen->IsHUDVisible() ? screen : nullptr;
}

// The type is a template argument, not a parameter, so that each use is a plain function with the
// signature that a target takes.
template<PowerUpType type>
TutorialPlace FindPowerUp(const TutorialTarget::Request& /*request*/)
{
    const MenuMode_InGame* screen = GetScreen();
    const XUIInGamePowerUpButton* button = screen ? GameHUDManager::Instance()->GetPowerupButton(type) : nullptr;
    // A button that exists but isn't visible gives null too, for example while a lesson shows
    // another power-up alone.
    return {.element = button && button->GetVisible() ? &button->GetUI() : nullptr, .side = Top};
}

const TutorialTarget fire("fire", [](const TutorialTarget::Request&) -> TutorialPlace {
    MenuMode_InGame* screen = GetScreen();
    if (!screen || !screen->Controls().IsFireVisible())
        return {};
    return {.element = screen->Elements().uiButtonFireRegion,
            .side = SettingsManager::Instance()->GetFlipControls() ? Right : LeftTopMiddle};
});

const TutorialTarget zoom("zoom", [](const TutorialTarget::Request&) -> TutorialPlace {
    const MenuMode_InGame* screen = GetScreen();
    const HUD_ZoomSlider* slider = screen ? GameHUDManager::Instance()->HUDZoomSlider() : nullptr;
    SettingsManager& settings = *SettingsManager::Instance();
    // Equal settings, both on or both off, give LeftUpDown. If just one of them is on, the result
    // is BottomRight.
    return {.element = slider && slider->IsShowing() ? slider->GetPuck() : nullptr,
            .side = settings.GetFlipControls() == settings.GetFlipZoomControl() ? LeftUpDown : BottomRight};
});

const TutorialTarget thermal("thermal", [](const TutorialTarget::Request&) -> TutorialPlace {
    MenuMode_InGame* screen = GetScreen();
    if (!screen || !screen->Elements().buttonThermal->GetVisible())
        return {};
    UIElement& button = screen->Elements().buttonThermal->GetUI();
    // Worked out from the button itself on each request, where the other targets choose from fixed
    // sides.
    return {.element = &button, .side = DetermineBestSide(button)};
});

/// The message stands there. The finger only shows on its button.
const TutorialTarget bottomStrip("bottomStrip", [](const TutorialTarget::Request&) -> TutorialPlace {
    MenuMode_InGame* screen = GetScreen();
    // The strip's own visibility isn't asked for: a visible HUD is enough.
    return {.element = screen ? screen->Elements().uiBottomStrip.Get() : nullptr, .side = None};
});

const TutorialTarget slowMo("slowMo", &FindPowerUp<PowerUpType::SlowMo>);
const TutorialTarget scanner("scanner", &FindPowerUp<PowerUpType::Scanner>);
const TutorialTarget supercharge("supercharge", &FindPowerUp<PowerUpType::Supercharge>);

} // namespace
