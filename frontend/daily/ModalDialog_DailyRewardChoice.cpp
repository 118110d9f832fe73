/*
 * Offers the cards that a day of the calendar can bring and tells the server which one the player
 * picked. Choose opens the dialog only if that day has a list. A touch shows a card in full size,
 * and the end of that preview leads through Pick to Send, whose request carries the card's
 * position in the list. A request that is done closes the dialog, while another outcome unlocks
 * the way out. While the task in sending runs, further picks and the back button do nothing.
 */
#include "frontend/daily/ModalDialog_DailyRewardChoice.h"

#include <cmath>

#include "cards/FriendlyIDData.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIMiniCard.h"
#include "player/MetaCard.h"
#include "player/MissionRequests.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"

namespace
{

void OnCardCreated(const XUIGroupedCardListBase::UIActionPayload& created)
{
    auto* thumbnail = CastTo<XUIMiniCard>(created.card->miniCard.Get());
    if (!thumbnail)
        return;
    thumbnail->Populate(FriendlyIDData(created.card->friendlyID));
    if (thumbnail->GetMetaCard() && thumbnail->GetMetaCard()->IsCommodityCard()) // The card itself tells how much it is.
        thumbnail->HideCount();
    thumbnail->HideIconRank();
    thumbnail->HideXP();
    thumbnail->HideEquipped();
    thumbnail->HideNew();
    thumbnail->HideFooter();
}

} // namespace

// The day isn't reduced to its week: 1 to 5 map to the five lists, so day 1 reads lists[0], which
// is day2Rewards. Day 0 and days from 6 on end at once, so a caller can pass the following day
// unchecked.
Task<> ModalDialog_DailyRewardChoice::Choose(std::int64_t dayIndex)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::array lists{&consts.day2Rewards, &consts.day3Rewards, &consts.day4Rewards, &consts.day5Rewards, &consts.day6Rewards};
    if (dayIndex < 1 || dayIndex > std::ssize(lists) || lists[static_cast<std::size_t>(dayIndex - 1)]->empty())
        co_return;
    co_await Await<ModalDialog_DailyRewardChoice>(&UIPrefabContainer::prefabDialogDailyRewardChoice,
                                                  {.dayIndex = dayIndex, .possibleRewards = *lists[static_cast<std::size_t>(dayIndex - 1)]},
                                                  {.fader = DialogBasePayload::FaderType::Dark, .ignoreBackgroundClick = true});
}

void ModalDialog_DailyRewardChoice::Populate()
{
    constexpr int width = 140; ///< of a card, in layout units
    // Both AddGroup and the ids at the end need the same name, or the cards would have no group to
    // go to.
    const std::string groupName = "Default";

    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg("TX_DAILYREWARDCHOICE_Title"));
    AllowToLeave(false);
    cardGrid.Bind(*uiScrollViewerCards, *uiStackPanelCards);
    // The height is rounded up, as a plain conversion to int would make the cell lower than its
    // card.
    cardGrid
        .AddGroup({.groupName = groupName,
                   .staticAxisCount = 4,
                   .createCard = Bind(&CreateCard<XUIMiniCard>),
                   .cardWidth = width,
                   .cardHeight = int(std::ceil(XUIMiniCard::GetCardHeight(width)))})
        .GetPanel()
        .ShowHeader(false);
    constexpr float usualTime = -1;
    // Short, long and hard touches all do the same. The dialog is looked up at the time of the
    // touch, and without an open one nothing happens.
    const auto onClick = Bind([](const XUIGroupedCardListBase::UIActionPayload& clicked) { // Of itself, it would never let go.
        if (auto* dialog = FindOpen<ModalDialog_DailyRewardChoice>())
            dialog->OnClickCard(clicked);
    });
    cardGrid.SetClickCardHandler(onClick);
    cardGrid.SetLongClickCardHandler(onClick, usualTime);
    cardGrid.SetPressureTouchCardHandler(onClick);
    cardGrid.SetPostCreateCardDelegate(Bind(&OnCardCreated));
    cardGrid.Populate({.friendlyIDs = {{groupName, payload.possibleRewards}}});
}

void ModalDialog_DailyRewardChoice::AllowToLeave(bool allow)
{
    canLeave = allow;
    if (uiButtonHeaderClose)
        uiButtonHeaderClose->SetVisibility(allow ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
}

void ModalDialog_DailyRewardChoice::OnAndroidBackButton()
{
    // Even after a failure has unlocked the dialog, a second request has to end before he can
    // leave.
    if (canLeave && !sending.IsRunning())
        HideI();
}

void ModalDialog_DailyRewardChoice::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    cardGrid.Update();
}

void ModalDialog_DailyRewardChoice::OnHideComplete()
{
    cardGrid.Release();
    cardGrid.Shutdown();
    ModalDialogPrefabBase::OnHideComplete();
}

// ---- Choosing

void ModalDialog_DailyRewardChoice::OnClickCard(const XUIGroupedCardListBase::UIActionPayload& clicked)
{
    auto* thumbnail = CastTo<XUIMiniCard>(clicked.card->miniCard.Get());
    const auto reward = std::ranges::find(payload.possibleRewards, clicked.card->friendlyID);
    if (!thumbnail || reward == payload.possibleRewards.end() || IsBusy() || sending.IsRunning())
        return;
    // The preview outlasts this call, so it gets the position by value instead of the iterator or
    // the clicked card.
    const auto index = static_cast<std::size_t>(reward - payload.possibleRewards.begin());
    thumbnail->PreviewCardFullScreen(XUIMiniCard::DisplayFlags::ShowHintChosen,
                                     Bind(this, [index](ModalDialog_DailyRewardChoice& self) { self.Pick(index); }));
}

void ModalDialog_DailyRewardChoice::Pick(std::size_t index)
{
    // Asked again, because time has passed since the touch that opened the preview.
    if (!IsBusy() && !sending.IsRunning())
        sending = StartRoutine(Send(index));
}

Task<> ModalDialog_DailyRewardChoice::Send(std::size_t index)
{
    const UIHelper::ServerWaitScope wait;
    // The request counts days from 1 and cards from 0: the first card of dayIndex 1 goes out as
    // day 2, index 0.
    const Reply reply =
        co_await Replied(RequestPickDailyReward(static_cast<std::int32_t>(payload.dayIndex + 1), static_cast<std::int32_t>(index)));
    // Only a refusal by the server is told here. After any failure the cards stay, so he can pick
    // again or leave.
    if (reply.outcome != Outcome::Done) {
        if (reply.outcome == Outcome::Declined)
            TellThatDeclined();
        AllowToLeave(true);
        co_return;
    }
    answer = true;
    HideI();
}

#include "frontend/daily/ModalDialog_DailyRewardChoice.described.h"
