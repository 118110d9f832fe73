/*
 * Carries out the player's answer to a message as a task that doesn't depend on the post box being
 * open. AcceptMessage and RejectMessage choose a coroutine by the message's type and hand it to
 * Start, which lets one answer per message run at a time. The coroutines send the request and wait
 * for the reply. Where the server declines, or no rewards come, they refresh the inbox, since the
 * list shown may be out of date.
 */
#include "frontend/social/inbox/MessageActions.h"

#include "engine/World.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/inbox/MessageLook.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"

using enum MetaMessageType;

namespace
{

/// To which the player has answered, until the server has, and he has seen what came.
Global<std::vector<MetaID>> answered;

void Start(const MetaID& id, Task<> answer)
{
    if (std::ranges::count(*answered, id) > 0)
        return;
    answered->push_back(id);
    World::StartTask([](MetaID id, Task<> answer) -> Task<> {
        // Takes the id off the list however the coroutine ends, so that the message can be
        // answered again. The lambda captures nothing and takes its values as parameters, because
        // those live in the coroutine's frame, while captures would go with the lambda.
        struct Mark {
            const MetaID& id;
            ~Mark() { std::erase(*answered, id); }
        };
        const Mark mark{id};
        co_await std::move(answer);
    }(id, std::move(answer)));
}

/// For analytics: which text it was, or that somebody has typed it.
std::string GetReason(const MetaMessage& message)
{
    std::string_view title = message.Text(0);
    if (title.empty())
        return "inboxReward";
    if (!title.starts_with("TX_"))
        return "inboxReward:admin_panel";
    // For example, "TX_INBOXMESSAGE_Gift_Title" loses its prefix here and its suffix below, which
    // gives "inboxReward:Gift". A key with neither prefix keeps its "TX_".
    for (const std::string_view prefix : {"TX_INBOXMESSAGE_", "TX_AUTO"})
        if (title.starts_with(prefix))
            title.remove_prefix(prefix.size());
    if (constexpr std::string_view suffix = "_Title"; title.ends_with(suffix))
        title.remove_suffix(suffix.size());
    return fmt::format("inboxReward:{}", title);
}

// The parameters are taken by value, as the task outlives the call and perhaps the panel that the
// message came from.
Task<> Collect(MetaMessage message, CardLayoutPackSetup packSetup, std::string touched)
{
    const std::optional<RewardTable> rewards =
        co_await Obtain({.request = Bind([id = message.internalID] { return RequestActionPost({id}); }),
                         .received = {.reason = GetReason(message), .context = std::move(touched)}});
    if (!rewards) {
        co_await InboxManager::Instance()->Refresh(); // He may have it already, from another device.
        co_return;
    }
    // The brag text is optional: its key is made from the title's, and without a text for it an
    // empty string is passed.
    const std::string brag = "TX_CARTELMESSAGE_DynamicBrag_" + message.Text(0);
    RewardTable all = InOneChest(*rewards);
    if (!all.empty())
        co_await ShowRewards({.packs = std::move(all), .pack = packSetup, .bragText = TextManager::GetHasMessage(brag) ? brag : ""});
}

Task<> MarkAsRead(MetaID id)
{
    co_await Replied(RequestReadPost({id}));
}

/// Deletes it, or is done with it.
Task<> End(std::shared_ptr<RequestHandle> (*send)(CardMessage::Ids ids, RequestHandle::Listener listener), MetaID id)
{
    // Lasts to the end of the function, so it covers the refresh as well as the request.
    const UIHelper::ServerWaitScope wait;
    const Reply reply = co_await Replied(send({id}, {}));
    if (reply.outcome == Outcome::Declined)
        co_await InboxManager::Instance()->Refresh(); // The server knows something else.
}

Task<> Join(MetaID id, bool hasAsked)
{
    if (CartelHelpers::GetIsPlayerCartelValid()) {
        co_await ModalDialog_GenericConfirmation::Tell("TX_INBOX_CartelInvite_MustLeaveCartel_Title",
                                                       "TX_INBOX_CartelInvite_MustLeaveCartel_Prompt",
                                                       "TX_INBOX_CartelInvite_MustLeaveCartel_ButtonText");
        co_return;
    }
    if (OwnCartelChange::IsUnderWay())
        co_return;
    // Comes after both checks, so an attempt that ends there leaves the join request remembered.
    if (hasAsked)
        ForgetCartelJoinRequest(); // If it's full by now, he can ask again.
    if (co_await AwaitJoin(RequestActionPost({id})) == Outcome::Declined)
        co_await InboxManager::Instance()->Refresh(); // The server knows something else.
}

} // namespace

void AcceptMessage(const MetaMessage& message, const MessageLook& look, std::string touched)
{
    const MetaID& id = message.internalID;
    if (message.msgType == MsgTypeNewCard) {
        Start(id, Collect(message, look.packSetup, std::move(touched)));
    } else if (message.msgType == MsgTypeCartelInvite || message.msgType == MsgTypeCartelJoinAccept) {
        Start(id, Join(id, message.msgType == MsgTypeCartelJoinAccept));
    } else if (message.msgType == MsgTypeCartelJoinDeny) {
        // Done at once and not in the task, so the request is forgotten even if Start drops a
        // repeated answer.
        ForgetCartelJoinRequest();
        Start(id, End(&RequestActionPost, id));
    } else if (message.msgType == MsgTypeNewText) {
        // The message's link, if it has one, is followed by XUIPanelInboxItem and not here.
        Start(id, MarkAsRead(id));
    }
}

void RejectMessage(const MetaMessage& message)
{
    if (message.msgType == MsgTypeCartelJoinAccept)
        ForgetCartelJoinRequest();
    Start(message.internalID, End(&RequestDismissPost, message.internalID));
}
