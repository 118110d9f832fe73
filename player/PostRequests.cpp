/*
 * Reads the parts of a post box message by their positions in `strs`, writes it as text for the
 * log, and sends the requests that fetch messages or act on them. What a position holds depends on
 * `msgType`, so the accessors check the kind before they read. The requests that take ids touch
 * `inboxStore` only in their `succeeded` step, so until the server has agreed the store keeps its
 * messages as they were.
 */
#include "player/PostRequests.h"

#include <stdexcept>

#include "player/InboxStore.h"
#include "server/ServerClock.h"

using enum MetaMessageType;
using Ids = CardMessage::Ids;
using Listener = RequestHandle::Listener;
using Texts = CardMessage::Texts;

namespace
{

// A kind without an enumerator is told by its number, so that type 10 gives "10" and the log or an
// exception still names it.
std::string GetName(MetaMessageType type)
{
    const reflect::Enumerator* known = reflect::TypeOf<MetaMessageType>()->FindEnumerator(static_cast<std::int64_t>(type));
    return known ? std::string(known->name) : std::to_string(static_cast<std::int32_t>(type));
}

void Expect(bool hasIt, MetaMessageType type, std::string_view what)
{
    if (!hasIt)
        throw std::logic_error(fmt::format("{} does not have a {}", GetName(type), what));
}

// MsgTypeNewCard isn't among these, because its card is the third text and not the first.
bool BringsCard(MetaMessageType type)
{
    return type == MsgTypeRequestedCard || type == MsgTypeAdvertCard;
}

bool IsDecision(MetaMessageType type)
{
    return type == MsgTypeCartelJoinAccept || type == MsgTypeCartelJoinDeny;
}

} // namespace

// The empty text is static because a reference is returned. A reference to one of `strs` holds
// only as long as that list isn't changed.
const std::string& MetaMessage::Text(std::size_t index) const
{
    static const std::string none;
    return index < strs.size() ? strs[index].text : none;
}

const std::string& MetaMessage::CartelName() const
{
    Expect(msgType == MsgTypeCartelInvite || IsDecision(msgType), msgType, "cartel name");
    return Text(0);
}

// An invitation has a cartel name but nobody who has decided, so it passes the check of
// CartelName() and throws here.
MetaID MetaMessage::ProfileID() const
{
    Expect(IsDecision(msgType), msgType, "profileID");
    return MetaID(Text(2));
}

const std::string& MetaMessage::Card() const
{
    Expect(BringsCard(msgType), msgType, "card");
    return Text(0);
}

void MetaMessage::ProfileName() const
{
    throw std::logic_error(GetName(msgType) + " does not have a name");
}

std::string MetaMessage::PreviewCard() const
{
    // The index `strs.size()` is out of range on purpose: Text() then gives its static empty
    // string, and the reference binds without a temporary.
    const std::string& card = BringsCard(msgType) ? Text(0) : msgType == MsgTypeNewCard ? Text(2) : Text(strs.size());
    // The first reward stands in both for kinds without a card and for a card text that is missing
    // or empty.
    return card.empty() && !rewards.empty() ? rewards.front() : card;
}

std::string MetaMessage::ToString() const
{
    std::string text = msgType == MsgTypeCartelInvite ? "Invite to join a cartel\n" : "";
    const auto add = [&](std::string_view title, std::string_view value) { text += fmt::format("{}\n{}\n", title, value); };
    add("Date", timeStamp.SendString());
    add("Opened date", openedDate.SendString());
    // The mark takes the place of the date. Without an expiry date neither is written.
    if (HasExpired())
        text += "<EXPIRED>\n";
    else if (expireDate)
        add("Expire date", expireDate->SendString());
    if (claimDate)
        add("Claim date", claimDate->SendString());
    if (criteria)
        add("Criteria", criteria->text);
    // The group is the low four bits of the flags: 0x1012 gives group 2, with the bits for auto
    // action and for staying after the action also set.
    text += fmt::format("{}\nGroup {}\n", GetName(msgType), static_cast<std::int32_t>(InboxGroup()));

    // These branches test the same kinds as the accessors that they call, so none of those throws
    // here.
    if (msgType == MsgTypeCartelInvite)
        text += "Please join my cartel\n" + CartelName();
    else if (IsDecision(msgType))
        text += fmt::format("{} cartel\n{}\nBy\n{}", msgType == MsgTypeCartelJoinAccept ? "Accepted into" : "Denied from", CartelName(),
                            ProfileID().Text());
    else if (BringsCard(msgType))
        text += (msgType == MsgTypeRequestedCard ? "Got a requested card\n" : "Reward for watching advert\n") + Card();
    // Only new cards and texts go on to their strings and rewards; for other kinds the rewards
    // aren't logged.
    if (msgType != MsgTypeNewCard && msgType != MsgTypeNewText)
        return text;
    text += fmt::format("Auto Action {}\n", AutoAction() ? "True" : "False");
    for (const MetaUTF8String& each : strs)
        text += each.text + "\n";
    // The brackets enclose the whole list, one reward to a line: two give "[a" and "b]", a single
    // one "[a]", and none leaves nothing.
    for (std::size_t i = 0; i < rewards.size(); ++i)
        text += fmt::format("{}{}{}\n", i == 0 ? "[" : "", rewards[i], i + 1 == rewards.size() ? "]" : "");
    return text;
}

// ---- Requests

std::shared_ptr<RequestHandleOf<std::int32_t>> RequestPostBoxNum()
{
    const auto handle = std::make_shared<RequestHandleOf<std::int32_t>>("PostBoxNum2");
    // The lambda holds the handle, so that the number can be put into it when the reply comes.
    // `at` throws if the reply lacks a value.
    const auto read = [handle](const JsonValue& line) {
        const auto reply = line.As<CardMessageResponseGeneric>();
        handle->returnParam = reply.i.at(0);
        // Kept for the next call, which sends it back to the server.
        inboxStore->chatGroupTimeStamp = reply.s.at(0);
    };
    SendRequest(handle, {.s = Texts{inboxStore->chatGroupTimeStamp}}, {.line = Bind(read)});
    return handle;
}

std::shared_ptr<RequestHandle> RequestPostBox(Listener listener)
{
    return SendRequest("PostBox2", {}, std::move(listener), {.succeeded = Bind([] { inboxStore->EndFetch(); })});
}

std::shared_ptr<RequestHandle> RequestGlobalPost(Listener listener)
{
    return SendRequest("GlobalPostBoxQ", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestActionPost(Ids ids, Listener listener)
{
    // The ids are captured by value, since this runs after the function has returned. A message
    // that persists is marked with the server's time; one that doesn't, or that the store no
    // longer finds, goes to RemoveMessage().
    const auto finish = [ids] {
        for (const MetaID& id : ids)
            if (const MetaMessage* message = inboxStore->FindMessage(id); message && message->PersistAfterAction())
                inboxStore->MarkAsDone(id, ServerTime(ServerClock::GetServerTime()));
            else
                inboxStore->RemoveMessage(id);
    };
    return SendRequest("ActionPost", {.u = ids}, std::move(listener), {.succeeded = Bind(finish)});
}

std::shared_ptr<RequestHandle> RequestDismissPost(Ids ids, Listener listener)
{
    const auto remove = [ids] {
        for (const MetaID& id : ids)
            inboxStore->RemoveMessage(id);
    };
    return SendRequest("DismissPost", {.u = ids}, std::move(listener), {.succeeded = Bind(remove)});
}

std::shared_ptr<RequestHandle> RequestReadPost(Ids ids, Listener listener)
{
    const auto mark = [ids] {
        // Read once, so that all messages of the request get the same time.
        const ServerTime now(ServerClock::GetServerTime());
        for (const MetaID& id : ids)
            inboxStore->MarkAsRead(id, now);
    };
    return SendRequest("ReadPost", {.u = ids}, std::move(listener), {.succeeded = Bind(mark)});
}

#include "player/PostRequests.described.h"
