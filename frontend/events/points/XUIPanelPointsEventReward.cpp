/*
 * Fills a mark of the reward track and redraws it as the points change. Populate sets what stays
 * the same: the number of points, the card of the first reward and the click. ShowProgress follows
 * with what depends on the filled part and the state. It comes second because the card's height
 * depends on whether the text for further rewards is visible.
 */
#include "frontend/events/points/XUIPanelPointsEventReward.h"

#include "cards/CardLayoutPackSetup.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "frontend/cards/FurtherRewards.h"
#include "frontend/cards/XUIMiniCard.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/options/GridShares.h"

using enum UIElement::VisibilityType;

void XUIPanelPointsEventReward::Populate(std::int64_t points, const std::vector<std::string>& rewards, const Callback<void()>& onClick)
{
    uiTextBlockValue->SetText(FormatNumber(points));
    buttonCollect->WhenClicked(onClick);
    GetCardElement().SetVisibility(rewards.empty() ? Hidden : Visible);
    SafeUI::ShowText(uiTextBlockFurtherRewards, DescribeFurtherRewards(rewards));
    if (rewards.empty())
        return;
    const FriendlyIDData data(rewards.front());
    // A pack is drawn with the picture of its kind. Null means that the ID is of no pack, and the
    // card is drawn from its own data.
    const GachaManager::GachaItem* pack = GachaManager::Get(data.cardID);
    if (pack)
        miniCard->PopulateAsImage(std::string(CardLayoutPackSetup::GetSpriteForPackType(pack->cardPack)));
    else
        miniCard->Populate(data);
    miniCard->HideEquipped();
    miniCard->HideCount();
    miniCard->HideNew();
    // The same callback as on the button, so whoever gets it has to look at the state to tell
    // collecting from explaining.
    miniCard->EnableClick(Bind([onClick](UIControl&) { onClick(); }));
}

void XUIPanelPointsEventReward::ShowProgress(float part, State newState)
{
    // While the points are counted up this is called at every step, so a mark that stays the same
    // stops here. shownPart is empty at first, which lets the first call through even with Locked
    // and 0.
    if (shownPart == part && state == newState)
        return;
    shownPart = part;
    state = newState;
    const bool isReached = state != State::Locked;
    SetShare(uiGridProgressLayout, part);
    uiBorderProgress->SetVisibility(part > 0 ? Visible : Hidden);
    uiElementProgressGlow->SetVisibility(part > 0 ? Visible : Collapsed);
    uiBorderMarker->SetVertexColour(isReached ? UIPalette::cW : UIPalette::cGyD);
    uiTextBlockValue->SetFontColour(isReached ? UIPalette::cW : UIPalette::cBN);
    miniCard->SetGreyedOut(!isReached);
    // Further rewards take their line from the card's height: with the default values a reached
    // card shrinks from 130 to 108, a locked one from 110 to 88.
    const std::int32_t room = uiTextBlockFurtherRewards->GetVisibility() == Visible ? cardHeightFurther : 0;
    miniCard->SetSizeFromHeight(static_cast<float>((isReached ? cardHeightLarge : cardHeightSmall) - room));
    if (isReached)
        notifyIcon->Show(state == State::Waiting, XUINotifyIcon::Badge::Red);
    else
        notifyIcon->Hide(true);
    // While the reward waits, the button is there and the icon is hidden. Otherwise the icon shows
    // a padlock for Locked or a tick for Collected.
    buttonCollect->SetVisibility(state == State::Waiting ? Visible : Hidden);
    const std::string sprite = state == State::Locked ? "MET_Icon_Padlock" : "Icon_Tick";
    SafeUI::SetSprite(uiImageState, sprite);
    uiImageState->SetVertexColour(state == State::Locked ? UIPalette::cGyL : UIPalette::cGain);
    uiImageState->SetVisibility(state == State::Waiting ? Hidden : Visible);
}

UIElement& XUIPanelPointsEventReward::GetCardElement() const
{
    return miniCard->GetSceneObject().RequireComponent<UIElement>();
}

#include "frontend/events/points/XUIPanelPointsEventReward.described.h"
