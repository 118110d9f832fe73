/*
 * Turns the record of one player into a row whose buttons and texts depend on its usage. All the
 * ways to fill it lead to Populate, which stores usage and record, sets the buttons, hides
 * countdown and commodity, and then lets ShowGift or ShowCommodity bring back what this usage
 * needs. Clicks on add, remove and action leave through the owner's callbacks with the stored id,
 * while the menu is opened here. The stored record also lets RefreshTimes rewrite the two texts
 * later without new data.
 */
#include "frontend/friends/page/XUIPanelFriendItem.h"

#include "engine/World.h"
#include "frontend/friends/FriendGifts.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/social/PlayerMenu.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUICountdown.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

using enum UIElement::VisibilityType;

namespace
{

UIElement::VisibilityType ShownIf(bool isShown)
{
    return isShown ? Visible : Collapsed;
}

/// The game's clock may be a little late: what has just happened isn't to come.
std::chrono::milliseconds GetTimeSince(const ServerTime& time)
{
    // A span of minus 2000 ms becomes 0, while one of 5000 ms stays as it is.
    return std::max<std::chrono::milliseconds>(std::chrono::milliseconds(0), time.SpanFromServer());
}

} // namespace

void XUIPanelFriendItem::WhenBound()
{
    for (XUIButtonHelper* button : {buttonMenu.Get(), buttonName.Get()})
        button->WhenClicked(Bind<&XUIPanelFriendItem::ShowMenu>(this));
    // Captures which member to call and not its present value, because the owner sets the
    // callbacks after binding, for instance when a list fills its rows.
    const auto tell = [this](XUIButtonHelper& button, Callback<void(const MetaID& player)> XUIPanelFriendItem::* action) {
        button.WhenClicked(Bind(this, [action](XUIPanelFriendItem& self) {
            // The handler is copied, and the id as well, so that both last through the call even
            // if it leads to this row being filled again.
            if (const Callback<void(const MetaID& player)> handler = self.*action; handler && self.player.profileID.Valid())
                handler(MetaID(self.player.profileID));
        }));
    };
    tell(*buttonAdd, &XUIPanelFriendItem::onClickAdd);
    tell(*buttonRemove, &XUIPanelFriendItem::onClickRemove);
    tell(*buttonAction, &XUIPanelFriendItem::onClickAction);
}

void XUIPanelFriendItem::PopulateForCandidate(const MetaFriendCandidate& data)
{
    // A candidate brings only his identity, so fields such as trophies keep their defaults.
    // Populate therefore gives this usage no commodity.
    Populate(Usage::Candidate, {.profileID = data.profileID,
                                .name = data.name,
                                .cartelUID = data.cartelUID,
                                .cartelName = data.cartelName,
                                .icon = data.icon,
                                .league = data.league,
                                .xp = data.xp});
}

void XUIPanelFriendItem::Populate(Usage newUsage, const MetaCashFriend& data)
{
    usage = newUsage;
    player = data;
    ShowPlayer();
    const bool isRequest = usage == Usage::Request;
    uiElementRequested->SetVisibility(ShownIf(isRequest && player.requested));
    for (XUIButtonHelper* button : {buttonMenu.Get(), buttonName.Get()})
        button->SetVisibility(ShownIf(HasPlayerMenu(GetSubject())));
    // The flag tells the direction of a request: true means that he asked the player, false that
    // the player asked him. A received request thus gets both the add and the remove button, a
    // sent one only the remove button.
    buttonAdd->SetVisibility(ShownIf(isRequest && player.requested));
    buttonRemove->SetVisibility(ShownIf(isRequest || usage == Usage::Friend));
    // No invitation to oneself: the player's own id gets no button. For a gift the button is
    // hidden here too, until ShowGift decides about it.
    buttonAction->SetVisibility(ShownIf(usage == Usage::Candidate && player.profileID != ProfileManager::Instance()->GetAnalID()));
    // A row can be filled again while its countdown runs. Left alone, that countdown would call
    // ShowGift when it ends, whatever the row shows by then.
    countdown->Stop();
    countdown->GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
    uiElementCommodity->SetVisibility(Collapsed);
    if (usage == Usage::Candidate)
        buttonAction->SetText(TextManager::Msg("TX_FRIENDS_FriendItem_Invite"));
    else if (usage == Usage::Gift)
        ShowGift();
    else
        ShowCommodity("commodityTrophy", player.trophies);
    RefreshTimes();
}

void XUIPanelFriendItem::ShowPlayer() const
{
    // A cartel is shown only with both a valid id and a name; otherwise the panel gets an empty
    // PlayerCartel.
    const bool hasCartel = player.cartelUID.Valid() && !player.cartelName.text.empty();
    playerInfoUI->Populate(
        {.name = player.name.text,
         .cartel = hasCartel ? PlayerCartel{PlayerCartel::State::Known, player.cartelName.text, player.icon} : PlayerCartel(),
         .league = player.league,
         .xp = player.xp});
}

void XUIPanelFriendItem::ShowCommodity(std::string_view commodity, std::int64_t value) const
{
    const std::string sprite = GetCommodityAtlasSprite(commodity);
    SafeUI::SetSprite(uiImageCommodity, sprite);
    uiImageCommodity->SetVertexColour(GetCommodityImageColour(commodity, false, false));
    uiTextBlockCommodity->SetText(FormatNumber(value));
    uiElementCommodity->SetVisibility(Visible);
}

// Runs from Populate, and again when the countdown ends. It works out the state afresh each time,
// so the row changes from countdown to button without help from the page.
void XUIPanelFriendItem::ShowGift()
{
    using enum GiftState::Status;
    const GiftState state = GetGiftState(player);
    // A disabled gift hides the whole row and not just its button.
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(ShownIf(state.status != Disabled));
    if (const std::int64_t value = GetWaitingValue(player); value > 0)
        ShowCommodity(GetGiftCommodity(), value);
    buttonAction->SetVisibility(ShownIf(state.status == Allowed));
    countdown->GetSceneObject().RequireComponent<UIElement>().SetVisibility(ShownIf(state.status == Waiting));
    // Waiting relies on sendTime being set, as it is read here without a test. A present sent at
    // 10:00 with friendsPingMinutes at 30 counts down to 10:30. In the other states the button
    // gets its text, and a present that waits to be accepted goes before the choice between the
    // two plain send texts.
    if (state.status == Waiting)
        countdown->Show(
            {.key = "TX_FRIENDS_FriendItem_Collect",
             .end = ServerTime(player.sendTime->Time() + std::chrono::minutes(MetaConstsManager::metaConsts->friendsPingMinutes)),
             .done = Bind<&XUIPanelFriendItem::ShowGift>(this)});
    else
        buttonAction->SetText(
            UIPalette::Expand(TextManager::Msg(player.commodity >= 1 ? "TX_FRIENDS_FriendItem_AcceptAndSend"
                                               : MetaConstsManager::metaConsts->friendsGiveFriendPoints ? "TX_FRIENDS_FriendItem_SendV2"
                                                                                                        : "TX_FRIENDS_FriendItem_Send")));
}

void XUIPanelFriendItem::RefreshTimes() const
{
    // Both start empty and are set in any case, so that a row with neither a request nor a
    // sendTime loses the texts of its former use.
    std::string top, bottom;
    if (usage == Usage::Request) {
        top = TextManager::Msg("TX_FRIENDS_FriendItem_Request");
        bottom = TextManager::Msg(player.requested ? "TX_FRIENDS_FriendItem_RequestReceived" : "TX_FRIENDS_FriendItem_RequestSent");
    } else if (player.sendTime) {
        top = TextManager::Msg("TX_FRIENDS_FriendItem_LastGifted");
        bottom = TextManager::Msg("TX_FRIENDS_FriendItem_LastGifted_Value",
                                  {{"<VALUE>", FormatTimeAgo(GetTimeSince(*player.sendTime), "TX_FRIENDS_FriendItem_LastGifted_Never")}});
    }
    uiTextBlockTextTop->SetText(UIPalette::Expand(top));
    uiTextBlockTextBottom->SetText(UIPalette::Expand(bottom));
}

PlayerMenuSubject XUIPanelFriendItem::GetSubject() const
{
    // Without a name the cartel's id is dropped too, so the menu and ShowPlayer agree on whether
    // he has a cartel. Populate asks HasPlayerMenu with this same subject to decide whether the
    // menu buttons are visible.
    return {.player = player.profileID, .cartel = player.cartelName.text.empty() ? MetaID() : player.cartelUID, .name = player.name.text};
}

void XUIPanelFriendItem::ShowMenu()
{
    ShowPlayerMenu(GetSubject(), *buttonMenu->GetUI(), GetSceneObject().RequireComponent<UIElement>());
}

#include "frontend/friends/page/XUIPanelFriendItem.described.h"
