/*
 * Applies a layout to one HUD element: offset and scale go straight to uiElement, while alpha goes
 * through a state captured from the scene object. WhenBound must come first, as it makes sure that
 * there is a uiElement.
 */
#include "ui/hud/XUIInGameControl.h"

#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/text/TextManager.h"

void XUIInGameControl::WhenBound()
{
    if (!uiElement)
        uiElement = &GetSceneObject().RequireComponent<UIElement>();
}

std::string XUIInGameControl::GetDescription() const
{
    return TextManager::Msg("TX_DIALOG_ControlLayout_Name_" + layoutID);
}

void XUIInGameControl::SetScale(float scale)
{
    if (canScale)
        uiElement->SetScale({scale, scale});
}

void XUIInGameControl::SetAlpha(float alpha)
{
    if (!canAlpha)
        return;
    alphaScaler = alpha;
    if (!alphaState)
        alphaState.emplace().Capture(GetSceneObject());
    alphaState->SetAlpha(alpha);
}

void XUIInGameControl::RebakeAlpha()
{
    if (!canAlpha || alphaScaler == 1)
        return;
    if (alphaState)
        alphaState->SetAlpha(1); // What they show then is their own.
    // The capture must come between the two SetAlpha calls: taken at 0.5, it would make faded
    // values the base, and 0.5 would then give a quarter.
    alphaState.emplace().Capture(GetSceneObject());
    alphaState->SetAlpha(alphaScaler);
}

#include "ui/hud/XUIInGameControl.described.h"
