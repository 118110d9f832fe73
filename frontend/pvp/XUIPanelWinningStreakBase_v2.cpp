/*
 * Shows one line that offers a shield or counts down the running one. Populate fetches first, lets
 * the base class pick ShowProtected or ShowOffer, and then shows or collapses the whole widget.
 */
#include "frontend/pvp/XUIPanelWinningStreakBase_v2.h"

#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

using enum UIElement::VisibilityType;

void XUIPanelWinningStreakBase_v2::Populate()
{
    FetchShield();
    PopulateShieldState();
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(IsOfUse() ? Visible : Collapsed);
}

void XUIPanelWinningStreakBase_v2::ShowProtected(std::chrono::milliseconds remaining)
{
    uiTextBlockInfo->SetText(TextManager::Msg("TX_WINSTREAK_Protection_Active", {{"<VALUE>", FormatTimeCountdown(remaining)}}));
    buttonProtect->Enable(false);
    // The time stands in the text, so the button goes. ShowOffer has to make it visible again once
    // the shield has ended.
    buttonProtect->SetVisibility(Collapsed);
}

void XUIPanelWinningStreakBase_v2::ShowOffer()
{
    uiTextBlockInfo->SetText(TextManager::Msg("TX_WINSTREAK_Protection_Available", {{"<VALUE>", GetOfferedTime()}}));
    buttonProtect->Show({.cost = offer->cost});
    buttonProtect->Enable(AllowsInteraction());
    buttonProtect->SetVisibility(Visible);
}

#include "frontend/pvp/XUIPanelWinningStreakBase_v2.described.h"
