/*
 * Fills the friends' page and hands its clicks to FriendManager. Show builds the rows for
 * requests, game friends, link friends and candidates first, since the hints for empty lists go by
 * the number of rows. Clicks start tasks that the page doesn't wait for, and their results appear
 * when Show runs again. Between those calls RefreshTimes updates the friends' rows, and Hide can
 * drop all rows.
 */
#include "frontend/friends/page/XUIPageFriends.h"

#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/friends/page/FriendLists.h"
#include "frontend/friends/page/XUIPanelFriendItem.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;
using Status = FriendManager::Status;

namespace
{

void ExplainBeside(XUIButtonHelper& button, const char* key)
{
    // Only the pointer to the key is kept until the click, so it has to be a literal or live as
    // long as the button's callback.
    button.WhenClicked(Bind([key, self = Ref<XUIButtonHelper>(&button)] {
        ModalDialog_ToolTip::Show({.uiFocus = self->GetUI(),
                                   .texts = {TextManager::Msg(key)},
                                   .layout = ModalDialog_ToolTip::Layout::LeftItem,
                                   .fader = ModalDialog_ToolTip::FaderType::Dark});
    }));
}

std::string GetTitle(const char* key, std::int32_t count, std::int32_t most)
{
    return UIPalette::Expand(TextManager::Msg(key, {{"<VALUE>", FormatNumber(count)}, {"<MAX>", FormatNumber(most)}}));
}

} // namespace

void XUIPageFriends::WhenBound()
{
    ExplainBeside(*buttonGame, "TX_FRIENDS_Friends_TabContent_GameToolTip");
    ExplainBeside(*buttonLink, "TX_FRIENDS_Friends_TabContent_LinkToolTip");
}

void XUIPageFriends::Show()
{
    // Serves the three lists of MetaCashFriend. Candidates are of another type with another key,
    // so ShowCandidates makes its own call.
    const auto show = [](ListedRows& rows, UIPanel& parent, const std::vector<MetaCashFriend>& list, const auto& fill) {
        rows.Show<XUIPanelFriendItem>(list, parent, *MenuController::uiPrefabs()->prefabPanelFriendItem, &GetFriendKey, fill);
    };
    // Requests from others come before the player's own invitations, as ListFriends puts them.
    // Lapsed ones of both kinds are Unknown and don't appear.
    show(requests, *uiStackPanelRequests, ListFriends({Status::Requested, Status::Invited}),
         [](XUIPanelFriendItem& row, const MetaCashFriend& each) {
             row.onClickAdd = Bind([](const MetaID& player) { World::StartTask(FriendManager::Instance()->AcceptFriend(player)); });
             // Declines a request or takes back an invitation at once, without a question. Rows of
             // friends go through Remove instead, which asks first.
             row.onClickRemove = Bind([](const MetaID& player) { World::StartTask(FriendManager::Instance()->RemoveFriend(player)); });
             row.PopulateForRequest(each);
         });
    const auto fillFriend = [](XUIPanelFriendItem& row, const MetaCashFriend& each) {
        row.onClickRemove = Bind([](const MetaID& player) { World::StartTask(Remove(player)); });
        row.PopulateForFriend(each);
    };
    show(gameFriends, *uiStackPanelGame, ListFriends({Status::GameFriend}), fillFriend);
    show(linkFriends, *uiStackPanelLink, ListFriends({Status::LinkFriend}), fillFriend);
    ShowCandidates();

    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const FriendManager::Counts counts = FriendManager::GetTotalFriendCounts();
    // Goes by the rows just shown, so it has to stay below the calls that fill them.
    uiElementRequestsEmpty->SetVisibility(requests.GetCount() == 0 ? Visible : Collapsed);
    uiElementGameEmpty->SetVisibility(gameFriends.GetCount() == 0 ? Visible : Collapsed);
    uiElementLinkEmpty->SetVisibility(linkFriends.GetCount() == 0 ? Visible : Collapsed);
    // Counts open invitations too, as the limit for inviting does. With 45 friends and 5 invited
    // the title says 50, while the list below has 45 rows.
    uiTextBlockGameTitle->SetText(
        GetTitle("TX_FRIENDS_Friends_TabContent_GameTitle", counts.game + counts.invited, consts.friendsMaxCount_Game));
    uiTextBlockGameInfo->SetText(UIPalette::Expand(TextManager::Msg("TX_FRIENDS_Friends_TabContent_GameInfo")));
    uiTextBlockLinkTitle->SetText(GetTitle("TX_FRIENDS_Friends_TabContent_LinkTitle", counts.link, consts.friendsMaxCount_Link));
    uiElementLinkSection->SetVisibility(FriendManager::GetIsInviteSystemEnabled() ? Visible : Collapsed);
    // The suffix goes at the very end of both keys, so the second one becomes "..._Info2V2".
    const std::string version = consts.friendsGiveFriendPoints ? "V2" : "";
    uiTextBlockInfo1->SetText(UIPalette::Expand(TextManager::Msg("TX_FRIENDS_AddFriends_TabContent_Info" + version)));
    uiTextBlockInfo2->SetText(UIPalette::Expand(TextManager::Msg("TX_FRIENDS_AddFriends_TabContent_Info2" + version)));
    inView.Refresh();
}

void XUIPageFriends::ShowCandidates()
{
    const FriendManager& manager = *FriendManager::Instance();
    std::vector<MetaFriendCandidate> list;
    // Candidates are fetched on their own schedule, so some may have become friends or been
    // invited since. They are left out here, and one whose invitation lapses shows up again.
    for (const MetaFriendCandidate& each : manager.GetCandidates())
        if (manager.GetFriendStatus(each.profileID) == Status::Unknown)
            list.push_back(each);
    SortByName(list);
    uiElementCandidates->SetVisibility(list.empty() ? Collapsed : Visible);
    candidates.Show<XUIPanelFriendItem>(
        list, *uiStackPanelCandidates, *MenuController::uiPrefabs()->prefabPanelFriendItem,
        [](const MetaFriendCandidate& each) { return each.profileID.Text(); },
        [this](XUIPanelFriendItem& row, const MetaFriendCandidate& each) {
            // The page goes along with the click so that InvitePlayer can offer Manage when the
            // limit is reached. The callback uses the page then, after the dialog, so the page
            // must still exist.
            row.onClickAction = Bind(this, [](XUIPageFriends& self, const MetaID& player) {
                World::StartTask(FriendManager::Instance()->InvitePlayer(player, Bind<&XUIPageFriends::Manage>(&self)));
            });
            row.PopulateForCandidate(each);
        });
}

void XUIPageFriends::Hide()
{
    // Unless the tuning asks for it, the rows stay in place while the page is hidden.
    if (!MetaConstsManager::metaConsts->friendsFlushPanelsOnFocusChange)
        return;
    // Each set of rows is paired with the panel it was shown in. A further list on this page needs
    // its pair here, or its rows would outlast the others.
    for (const auto& [rows, parent] :
         {std::pair(&requests, uiStackPanelRequests.Get()), std::pair(&gameFriends, uiStackPanelGame.Get()),
          std::pair(&linkFriends, uiStackPanelLink.Get()), std::pair(&candidates, uiStackPanelCandidates.Get())})
        ClearRows(*rows, *parent);
}

void XUIPageFriends::RefreshTimes() const
{
    // Only friends' rows are gone through. Requests and candidates keep what they showed until the
    // next Show.
    for (const ListedRows* rows : {&gameFriends, &linkFriends})
        for (std::size_t i = 0; i < rows->GetCount(); ++i)
            rows->GetRow<XUIPanelFriendItem>(i).RefreshTimes();
}

/// There are too many of them.
void XUIPageFriends::Manage() const
{
    // Back to the start of the page. InvitePlayer gets this as the action of its second button
    // when the limit is reached.
    uiScrollViewer->SetTargetPosition({}, false);
}

Task<> XUIPageFriends::ScrollToCandidates() const
{
    co_await NextFrame{}; // What is above them may not be laid out yet.
    // The target is the negative of the section's place: if it begins at 600, the content is moved
    // to -600, which brings its top edge to the top of the view.
    uiScrollViewer->SetTargetPosition({0, -uiElementCandidates->GetFinalRect().y}, false);
}

Task<> XUIPageFriends::Remove(MetaID player)
{
    constexpr const char* key = "TX_FRIENDS_PopUP_RemoveFriend_";
    // No action is held while the question is open, so another may begin meanwhile. RemoveFriend
    // then returns Declined and the friend stays.
    if (co_await ModalDialog_GenericConfirmation::Ask({.title = fmt::format("{}Title", key),
                                                       .prompts = {fmt::format("{}Message", key)},
                                                       .positivePrompt = fmt::format("{}ButtonText_Yes", key),
                                                       .negativePrompt = fmt::format("{}ButtonText_No", key),
                                                       .fader = DialogBasePayload::FaderType::Dark}))
        co_await FriendManager::Instance()->RemoveFriend(player);
}

#include "frontend/friends/page/XUIPageFriends.described.h"
