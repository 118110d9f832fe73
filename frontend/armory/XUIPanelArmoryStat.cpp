/*
 * Draws a tile from three things that are set apart from each other: the state, the dimming and
 * the part. Recolour works out the colours from state and dimming together, so ShowState and
 * ShowDimmed can come in either order. ShowDelivery looks up the player's card of the part and
 * switches the countdown and the animation of the bars. A click hands the handler the text that
 * was set along with it.
 */
#include "frontend/armory/XUIPanelArmoryStat.h"

#include "cards/kinds/WeaponPartCardDefinition.h"
#include "frontend/armory/XUIWeaponPartProgressBars.h"
#include "frontend/cards/XUIBuffedIcon.h"
#include "player/ProfileManager.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUICountdown.h"

using enum UIElement::VisibilityType;

void XUIPanelArmoryStat::WhenBound()
{
    buttonRectAction->WhenClicked(Bind(this, [](XUIPanelArmoryStat& self) {
        // Calls a copy, which lives until the call returns even if onClick is cleared meanwhile.
        // Without a handler a click does nothing.
        if (const auto handler = self.onClick)
            handler(self.userDataID);
    }));
    ShowDelivery();
    Recolour();
}

void XUIPanelArmoryStat::SetEventHandler(Callback<void(const std::string& userDataID)> handler, std::string newUserDataID)
{
    onClick = std::move(handler);
    userDataID = std::move(newUserDataID);
    InstallEventHandlers();
}

void XUIPanelArmoryStat::InstallEventHandlers()
{
    buttonRectAction->InstallEventHandlers();
}

void XUIPanelArmoryStat::RemoveEventHandlers()
{
    buttonRectAction->RemoveEventHandlers();
}

UIElement* XUIPanelArmoryStat::GetButtonElement() const
{
    return buttonRectAction->GetUI();
}

// ---- What it shows

void XUIPanelArmoryStat::ShowTitle(const std::string& title) const
{
    uiTextBlockTitle->SetText(title);
}

void XUIPanelArmoryStat::SetValues(const std::string& left, const std::string& right) const
{
    // Compared before the colours are expanded. "12" and "12" put one 12 in the middle and empty
    // both sides; "12" and "15" fill the sides and empty the middle.
    const bool isOne = left == right;
    uiTextBlockValueLeft->SetText(isOne ? "" : UIPalette::Expand(left));
    uiTextBlockValueRight->SetText(isOne ? "" : UIPalette::Expand(right));
    uiTextBlockValueMid->SetText(isOne ? UIPalette::Expand(left) : "");
}

void XUIPanelArmoryStat::ShowProgress(int level, int indicatorLevel) const
{
    // The bars get the state as it is now; ShowState passes on later changes.
    progressBars->Show({.level = level, .indicatorLevel = indicatorLevel, .state = state});
}

void XUIPanelArmoryStat::HideProgress() const
{
    progressBars->Hide();
}

void XUIPanelArmoryStat::SetPartDef(const WeaponPartCardDefinition* part)
{
    partDef = part;
    ShowDelivery();
}

// Runs when bound, for each new part, and again as the countdown's done callback. Without a part,
// or without a card for it, the timer collapses and the countdown stops.
void XUIPanelArmoryStat::ShowDelivery()
{
    const SharedCard card = partDef ? ProfileManager::Instance()->FindCard(partDef->friendlyID) : nullptr;
    const bool isUpgrading = card && card->ValidTimeTillUpgrade();
    uiElementTimer->SetVisibility(isUpgrading ? Visible : Collapsed);
    // levelUpTime is only read once ValidTimeTillUpgrade has agreed.
    if (isUpgrading)
        countdownUpgrade->Show({.end = *card->levelUpTime, .done = Bind<&XUIPanelArmoryStat::ShowDelivery>(this)});
    else
        countdownUpgrade->Stop();
    progressBars->ShowAnimating(isUpgrading);
}

void XUIPanelArmoryStat::ShowPermanent(bool show) const
{
    // Switches the root along with the object, so showing it also undoes an earlier
    // ShowTemporary(false).
    GetSceneObject().SetActive(show);
    ShowTemporary(show);
}

void XUIPanelArmoryStat::ShowTemporary(bool show) const
{
    uiRoot->SetVisibility(show ? Visible : Collapsed);
}

// ---- Its colours

void XUIPanelArmoryStat::ShowState(State newState)
{
    state = newState;
    progressBars->SetState(state);
    Recolour();
}

void XUIPanelArmoryStat::ShowDimmed(bool dimmed)
{
    isDimmed = dimmed;
    Recolour();
}

void XUIPanelArmoryStat::Recolour() const
{
    constexpr Color colourDefaultBackground = detail::Rgb(0x093271), colourDefaultTitle = detail::Rgb(0x0EC2FD);
    constexpr float backgroundValue = 0.8f, dimmedValue = 0.5f;
    constexpr std::int32_t borderSizeNone = 0, borderSizeIssue = 2;

    const bool isMet = state == State::Met;
    // Any state but Required gets cY here; for Met the colour isn't used.
    const Color issue = state == State::Required ? UIPalette::cR : UIPalette::cY;
    // The alpha is applied last, so a tile ends with the same alpha whether it's dimmed or not.
    const auto finish = [&](Color colour, float alpha) { return SetAlpha(isDimmed ? ScaleValue(colour, dimmedValue) : colour, alpha); };
    uiBorderBackground->SetVertexColour(finish(isMet ? colourDefaultBackground : ScaleValue(issue, backgroundValue), 0.82f));
    uiTextBlockTitle->SetFontColour(finish(isMet ? colourDefaultTitle : UIPalette::cW, 0.99f));
    // The outline is optional, unlike the background and the title.
    if (!uiBorderOutline)
        return;
    const std::int32_t size = isMet ? borderSizeNone : borderSizeIssue;
    uiBorderOutline->SetVertexColour(finish(isMet ? UIPalette::cBk : issue, 0.99f));
    uiBorderOutline->SetBorder({.left = size, .right = size, .top = size, .bottom = size});
}

#include "frontend/armory/XUIPanelArmoryStat.described.h"
