/*
 * Lists the friends to whom the player can make presents, and sends those presents to one friend
 * or to all at once. Show builds the rows and the sum that waits to be collected, then leaves the
 * common button, the empty notice and the day's counter to RefreshState, which can run again on
 * its own without touching the rows. A click on a row and a click on the common button both end in
 * Send, which looks at the daily limit before it asks the FriendManager for anything.
 */
#include "frontend/friends/page/XUIPageRewards.h"

#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/friends/FriendGifts.h"
#include "frontend/friends/page/FriendLists.h"
#include "frontend/friends/page/XUIPanelFriendItem.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;
using Status = FriendManager::Status;

void XUIPageRewards::WhenBound()
{
    // The empty id stands for everybody, since Send takes an id that isn't valid as the wish to
    // reach all friends.
    buttonAction->WhenClicked(Bind([] { World::StartTask(Send({})); }));
}

void XUIPageRewards::Show()
{
    const std::vector<MetaCashFriend> list = ListFriends({Status::GameFriend, Status::LinkFriend});
    rows.Show<XUIPanelFriendItem>(list, *uiStackPanel, *MenuController::uiPrefabs()->prefabPanelFriendItem, &GetFriendKey,
                                  [](XUIPanelFriendItem& row, const MetaCashFriend& each) {
                                      // The row calls this only with a valid id, so a click on one
                                      // friend can't end up in the branch of Send that serves all.
                                      row.onClickAction = Bind([](const MetaID& player) { World::StartTask(Send(player)); });
                                      row.PopulateForGift(each);
                                  });
    // The sum runs over the whole list, including friends whose row hides itself because their
    // gift state is Disabled.
    std::int64_t total = 0;
    for (const MetaCashFriend& each : list)
        total += GetWaitingValue(each);
    const std::string_view commodity = GetGiftCommodity();
    // Two colour tokens each open a span that a "</>" closes: the first tints the sprite, the
    // second the number.
    uiTextBlockCollect->SetText(fmt::format("{} {}<?{}></> {}{}</>", TextManager::Msg("TX_FRIENDS_Rewards_TabContent_Gifts_Collection"),
                                            UIPalette::ToTextToken(GetCommodityImageColour(commodity, false, false)),
                                            GetCommodityAtlasSprite(commodity), UIPalette::ToTextToken(GetCommodityTextColour(commodity)),
                                            FormatNumber(total)));
    // Has to follow the rows, because their count decides which text the empty notice gets.
    RefreshState();
    inView.Refresh();
}

void XUIPageRewards::Hide()
{
    if (MetaConstsManager::metaConsts->friendsFlushPanelsOnFocusChange)
        ClearRows(rows, *uiStackPanel);
}

void XUIPageRewards::RefreshState() const
{
    // The local pointer keeps this set of friends alive during the loop. It may be null; the loop
    // then has nothing to go over, the button is disabled and the empty notice appears.
    const std::shared_ptr<const MetaCashFriends> data = *cashFriendData;
    bool isAnybodyThere = false, canSend = false;
    for (const MetaCashFriend& each : data ? data->cashFriends : std::vector<MetaCashFriend>()) {
        const GiftState::Status status = GetGiftState(each).status;
        isAnybodyThere |= status != GiftState::Status::Disabled;
        canSend |= status == GiftState::Status::Allowed;
    }
    buttonAction->EnableButton(canSend);
    const std::string version = MetaConstsManager::metaConsts->friendsGiveFriendPoints ? "V2" : "";
    uiElementEmpty->SetVisibility(isAnybodyThere ? Collapsed : Visible);
    // With rows that are all disabled the key ends in "NoAction", without rows in "Info". Three
    // such rows while friend points are given make "TX_FRIENDS_Rewards_MainContent_NoActionV2".
    if (!isAnybodyThere)
        uiTextBlockEmpty->SetText(UIPalette::Expand(
            TextManager::Msg(fmt::format("TX_FRIENDS_Rewards_MainContent_{}{}", rows.GetCount() > 0 ? "NoAction" : "Info", version))));

    // The allowance is counted by the server's day, so the countdown takes the server's time and
    // not that of the device. At 21:30 the start of the day plus one day, less now, leaves two and
    // a half hours.
    const DateTime now = ServerClock::GetServerTime();
    const std::string left = UIPalette::Expand(TextManager::Msg(
        "TX_FRIENDS_Rewards_TabContent_Gifts_Remaining",
        {{"<VALUE>", FormatNumber(GetSendsLeft())}, {"<MAX>", FormatNumber(MetaConstsManager::metaConsts->friendsSendPerDay)}}));
    uiTextBlockRemaining->SetText(left + " " +
                                  TextManager::Msg("TX_FRIENDS_Rewards_TabContent_Gifts_Reset",
                                                   {{"<VALUE>", FormatTimeCountdown(QuantiseToDay(now) + std::chrono::days(1) - now)}}));
}

void XUIPageRewards::RefreshTimes() const
{
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        rows.GetRow<XUIPanelFriendItem>(i).RefreshTimes();
}

// Takes the id by value, because the coroutine may still run when the reference held by the click
// handler is gone. With no sends left nothing is requested, and a dialog with one button says so;
// its three texts share one key prefix.
Task<> XUIPageRewards::Send(MetaID player)
{
    FriendManager& manager = *FriendManager::Instance();
    if (GetSendsLeft() > 0) {
        co_await (player.Valid() ? manager.AcceptAndSendGift(player) : manager.AcceptAndSendGiftsToAll());
        co_return;
    }
    constexpr const char* key = "TX_FRIENDS_PopUp_ExceededSendCount_";
    co_await ModalDialog_GenericConfirmation::Ask({.title = fmt::format("{}Title", key),
                                                   .prompts = {fmt::format("{}Message", key)},
                                                   .positivePrompt = fmt::format("{}ButtonText", key),
                                                   .fader = DialogBasePayload::FaderType::Dark,
                                                   .layout = ModalDialog_GenericConfirmation::Layout::OneButtonPositive});
}

#include "frontend/friends/page/XUIPageRewards.described.h"
