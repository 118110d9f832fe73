// Links by which players bring others into the game.
#include "analytics/AnalyticsDataManager.h"
#include "core/StringHelper.h"
#include "engine/platform/Clipboard.h"
#include "engine/platform/Preferences.h"
#include "frontend/cards/Obtain.h"
#include "frontend/friends/FriendManager.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"

namespace
{

/// The code of the link by which the game was installed. Analytics write it there.
constexpr std::string_view pendingInviteKey = "FriendManager:PIID";

void ForgetPendingInvite()
{
    Preferences::SetText(pendingInviteKey, "");
    Preferences::Save();
}

} // namespace

Task<> FriendManager::ShowInviteContactUI()
{
    const std::string link = MetaConstsManager::metaConsts->friendsShareURL;
    if (link.empty() || isActing)
        co_return;
    const Action action(*this);
    std::string code;
    Outcome outcome = Outcome::Failed;
    {
        const UIHelper::ServerWaitScope wait;
        const auto reply = co_await Replied(RequestCFCreateLink());
        outcome = reply.outcome;
        if (outcome == Outcome::Done)
            code = reply.result;
    }
    if (code.empty()) {
        if (outcome != Outcome::Failed) // Of errors he is told anyway.
            TellThatDeclined();
        co_return;
    }
    if (auto* hub = AnalyticsDataManager::NullableInstance())
        hub->LogSocialEvent({.eventType = "friendLinkCreate", .giftSent = code});
    std::string url = link;
    StringHelper::ReplaceAll(url, "[invite_code]", code);
    const bool isCopied = Clipboard::SetText(TextManager::Msg("TX_FRIENDS_ShareMessage_Text", {{"[share_url]", url}}));
    co_await ModalDialog_GenericConfirmation::Tell(
        "TX_FRIENDS_ShareMessage_Title",
        TextManager::Msg(isCopied ? "TX_FRIENDS_ShareMessage_Copied" : "TX_FRIENDS_ShareMessage_NotCopied", {{"<LINK>", url}}));
}

Task<> FriendManager::StorePendingInvite()
{
    if (!GetIsInviteSystemEnabled())
        co_return;
    const std::string pending = Preferences::GetText(pendingInviteKey);
    if (pending.empty()) // At the first start it comes later.
        co_return;
    isInvitePending = false; // If it fails, until the next boot.
    const std::string& inviter = ProfileManager::Instance()->GetProfile().inviterID;
    if (inviter == pending)
        ForgetPendingInvite();
    if (!inviter.empty())
        co_return;
    const Reply reply = co_await Replied(RequestCFStoreLink(pending));
    if (reply.outcome != Outcome::Failed) // What the server has declined it always will.
        ForgetPendingInvite();
    if (reply.outcome == Outcome::Declined)
        co_await ModalDialog_GenericConfirmation::Tell("TX_FRIENDS_WrongLink_Title", "TX_FRIENDS_WrongLink_Message");
}

Task<> FriendManager::UseInvite(std::int32_t levelBefore, std::int32_t levelNow)
{
    const std::int32_t level = MetaConstsManager::metaConsts->friendsUseInvitePoint;
    const Profile& player = ProfileManager::Instance()->GetProfile();
    if (levelBefore >= level || levelNow < level || !GetIsInviteSystemEnabled() || player.inviteUsed || player.inviterID.empty())
        co_return;
    co_await Replied(RequestCFUseLink()); // The level comes all the same.
}
