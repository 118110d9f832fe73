/*
 * Holds what one chat room shows and talks to the server about it. Fetch sends the hash of the
 * last answer and gives the reply to Take, which drops muted players, counts what is new and
 * passes the rest to Show. Show merges it with the notices, and raises the version if the result
 * differs from before. What the player sends isn't added here: it appears with a later Fetch. The
 * requests differ by the kind of room, and a private one is named by its type and ids instead of a
 * single id.
 */
#include "frontend/chat/ChatRoom.h"

#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/chat/ChatMutes.h"
#include "frontend/chat/ChatRules.h"
#include "player/PostRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

using Ids = CardMessage::Ids;
using Numbers = CardMessage::Numbers;
using Texts = CardMessage::Texts;

namespace
{

/// As the server's messages begin that are about a room: its kind, perhaps more, and for a private one its type.
Numbers WriteKind(const ChatRoom& room, Numbers more = {})
{
    // The order matters to the server: kind, then the rest, then the type. A report of category 4
    // in a private room of type 1 gives {2, 4, 1}, in a global one {0, 4}.
    more.insert(more.begin(), static_cast<std::int32_t>(room.GetKind()));
    if (room.GetKind() == ChatRoom::Kind::Private)
        more.push_back(static_cast<std::int32_t>(room.GetInfo().roomType));
    return more;
}

/// The ids, and those by which the server finds the room.
Ids WriteRoom(const ChatRoom& room, Ids ids)
{
    // Of a private room's ids at most the first two are sent here, while its other requests send
    // the whole list.
    if (room.GetKind() == ChatRoom::Kind::Private)
        std::ranges::copy(room.GetInfo().uids | std::views::take(2), std::back_inserter(ids));
    else
        ids.push_back(room.GetID());
    return ids;
}

// The hash tells the server what is known already. After ForgetHash it's empty.
RecordRequest<MetaChatMessageAll> RequestMessages(const ChatRoom& room, const std::string& hash)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    switch (room.GetKind()) {
    case ChatRoom::Kind::Global:
        return SendRecordRequest<MetaChatMessageAll>(
            "ChatGetAllQ", {.s = Texts{hash}, .i = Numbers{consts.chatGlobalMaxMessageCount}, .u = Ids{room.GetID()}});
    case ChatRoom::Kind::Cartel:
        return SendRecordRequest<MetaChatMessageAll>("CartelChatGetAllQ",
                                                     {.s = Texts{hash}, .i = Numbers{consts.chatCartelMaxMessageCount}});
    case ChatRoom::Kind::Private:
        break;
    }
    return SendRecordRequest<MetaChatMessageAll>(
        "PrivateChatGetAllMsgQ", {.s = Texts{hash},
                                  .i = Numbers{static_cast<std::int32_t>(room.GetInfo().roomType), consts.chatPMMaxMessageCount},
                                  .u = room.GetInfo().uids});
}

// Takes the handle by value, so that it lives until the reply is there.
Task<Outcome> Await(std::shared_ptr<RequestHandle> request)
{
    co_return (co_await Replied(request)).outcome;
}

bool IsOwn(const MetaChatMessage& message)
{
    // Without the check, a message that has no sender would count as his own while his own id
    // isn't valid either.
    const MetaID sender = message.SenderID();
    return sender.Valid() && sender == ProfileManager::Instance()->GetAnalID();
}

/// Not while nothing is known of his rank. After he has joined, the list of members comes before his own record.
bool IsAtLeastElder()
{
    const CartelDataManager& cartels = *CartelDataManager::Instance();
    const CartelPtr cartel = cartels.GetCachedPlayerCartel();
    const MetaCartelMember* member = cartels.GetCachedPlayerCartelMember().get();
    if (!member && cartel)
        member = cartel->GetPlayer();
    // Leader has the lowest number of the ranks that count and Elder the highest. A rank outside
    // of these doesn't.
    return member && member->rank >= MetaCartelRank::Leader && member->rank <= MetaCartelRank::Elder;
}

} // namespace

bool IsForPlayer(const MetaChatMessage& message)
{
    using enum MetaChatType;
    // A type that isn't named here stays hidden. NewCartel without recipients is for the whole
    // cartel, otherwise just for those listed.
    switch (message.msgType) {
    case CartelRecruit:
    case SeekCartel:
    case AdminChat:
    case NewGlobal:
        return true;
    case CartelJoinRequest:
        return CartelHelpers::GetIsPlayerCartelValid() && IsAtLeastElder();
    case CartelRequestCards:
        return CartelHelpers::GetIsPlayerCartelValid();
    case NewCartel:
        return CartelHelpers::GetIsPlayerCartelValid() &&
               (message.recip.empty() || std::ranges::count(message.recip, ProfileManager::Instance()->GetAnalID()) > 0);
    default:
        return false;
    }
}

int ChatRoom::CountUnseen() const
{
    // The comparison gives 0 or 1. The room list tells just the time and sender of the last
    // message, so a last word from himself or a muted player makes the room count as seen.
    if (kind == Kind::Private)
        return info.timeStamp > seen && info.lastSender != ProfileManager::Instance()->GetAnalID() && !IsMuted(info.lastSender);
    return static_cast<int>(std::ranges::count_if(
        messages, [this](const MetaChatMessage& each) { return each.timeStamp > seen && !IsOwn(each) && IsForPlayer(each); }));
}

bool ChatRoom::TellsThatLeft(const MetaID& player) const
{
    constexpr std::array<std::string_view, 3> partings{"CARTELMESSAGE_LeaveCartel", "CARTELMESSAGE_Kicked", "CARTELMESSAGE_PlayerKicked"};
    // Searches from the newest back and stops at the first message about that player. If he was
    // kicked and has joined again since, the message about joining is found and the answer is
    // false.
    const auto last = std::ranges::find_if(messages | std::views::reverse, [&](const MetaChatMessage& each) {
        return each.msgType == MetaChatType::NewCartel && player.Valid() && each.profileID == player && !each.strs.empty();
    });
    return last != messages.rend() && std::ranges::any_of(partings, [&](std::string_view key) { return last->Text(0).ends_with(key); });
}

void ChatRoom::SetSeen(ServerTime until)
{
    // Goes forward only: after 100, a call with 80 leaves it at 100.
    seen = std::max(seen, until);
}

// ---- Requests

Task<Outcome> ChatRoom::Send(const std::string& text) const
{
    Texts line = WriteChatLine(text);
    switch (kind) {
    case Kind::Global:
        return Await(SendRequest("ChatPut2", {.s = std::move(line), .u = Ids{id}}));
    case Kind::Cartel:
        return Await(SendRequest("CartelChatPut2", {.s = std::move(line), .i = Numbers{0, 0}, .u = Ids()}));
    case Kind::Private:
        break;
    }
    return Await(
        SendRequest("PrivateChatPutMsg", {.s = std::move(line), .i = Numbers{static_cast<std::int32_t>(info.roomType)}, .u = info.uids}));
}

std::shared_ptr<RequestHandle> ChatRoom::Report(const MetaChatMessage& message, std::int32_t category) const
{
    // The ids are the sender, the message and then the room, in this order.
    return SendRequest("ReportChatAbuse",
                       {.s = Texts(), .i = WriteKind(*this, {category}), .u = WriteRoom(*this, {message.SenderID(), message.internalID})});
}

Task<Outcome> ChatRoom::Delete(MetaID message) const
{
    return Await(SendRequest("AdminDeleteChatMessage", {.s = Texts(), .i = WriteKind(*this), .u = WriteRoom(*this, {std::move(message)})}));
}

Task<Outcome> ChatRoom::Snapshot(const std::string& name) const
{
    Texts texts{MetaUTF8String::Encode(name)};
    switch (kind) {
    case Kind::Global:
        return Await(SendRequest("AdminSnapshotGlobalChatRoomQ", {.s = std::move(texts), .u = Ids{id}}));
    case Kind::Cartel:
        return Await(SendRequest("AdminSnapshotCartelChatRoomQ", {.s = std::move(texts), .u = Ids{id}}));
    case Kind::Private:
        break;
    }
    return Await(SendRequest("AdminSnapshotPrivateChatRoomQ",
                             {.s = std::move(texts), .i = Numbers{static_cast<std::int32_t>(info.roomType)}, .u = info.uids}));
}

// ---- What the server has

Task<bool> ChatRoom::Fetch(std::shared_ptr<ChatRoom> room)
{
    // The shared pointer keeps the room alive during the wait, even if ChatRooms lets go of it
    // meanwhile.
    auto reply = co_await Replied(RequestMessages(*room, room->hash));
    // Has to come before the check of the outcome, which would return without noting it. Once set,
    // it stays.
    room->isGone |= reply.error == ServerErrorType::ChatRoomDeleted;
    if (reply.outcome != Outcome::Done)
        co_return false;
    if (room->kind == Kind::Private)
        room->info.unread = false;
    co_return reply.result.has_value() && room->Take(*std::move(reply.result));
}

bool ChatRoom::Take(MetaChatMessageAll all)
{
    // An answer without a hash changes nothing: the old hash and messages stay.
    if (all.hash.empty())
        return false;
    hash = std::move(all.hash);
    // Done before anything is counted, so a muted player's message is neither news nor remembered
    // in fromServer. After he is unmuted, it counts as new.
    std::erase_if(all.messages, [](const MetaChatMessage& each) {
        return (each.msgType == MetaChatType::NewGlobal || each.msgType == MetaChatType::NewCartel) && IsMuted(each.profileID);
    });
    // Compares with the previous answer, so both counts must be done before fromServer is
    // refilled. If that had {1, 2} and this one has {2, 3}, just 3 is new. At the first answer
    // everything is.
    const auto isNew = [this](const MetaChatMessage& each) { return !fromServer.contains(each.internalID); };
    const bool hasNews = std::ranges::any_of(all.messages, isNew);
    foundBosses += static_cast<int>(
        std::ranges::count_if(all.messages, [&](const MetaChatMessage& each) { return isNew(each) && each.IsFoundBoss(); }));
    fromServer.clear();
    for (const MetaChatMessage& each : all.messages)
        fromServer.insert(each.internalID);
    Show(std::move(all.messages));
    return hasNews;
}

void ChatRoom::AddNotice(const MetaMessage& notice)
{
    if (std::ranges::count(notices, notice.internalID, &MetaChatMessage::internalID) > 0)
        return;
    // The notice gets the present server time, not one of its own, and so stands below what is
    // older.
    MetaChatMessage message{.internalID = notice.internalID,
                            .timeStamp = ServerTime(ServerClock::GetServerTime()),
                            .msgType = MetaChatType::AdminChat,
                            .strs = notice.strs};
    if (message.strs.size() > 3 && message.Text(3).empty())
        message.strs[2].text.clear(); // A button that leads nowhere.
    notices.push_back(std::move(message));
    // These already contain the earlier notices, which Show then adds a second time and sorts out
    // by their ids.
    Show(messages);
}

void ChatRoom::Show(std::vector<MetaChatMessage> all)
{
    std::ranges::copy(notices, std::back_inserter(all));
    // The sort is stable and the notices come last, so at equal times the server's message stands
    // first. Of two with the same id, the earlier one stays.
    std::ranges::stable_sort(all, {}, &MetaChatMessage::timeStamp);
    std::unordered_set<MetaID> ids;
    std::erase_if(all, [&](const MetaChatMessage& each) { return !ids.insert(each.internalID).second; });
    // An equal list keeps its version, so whoever compares versions doesn't draw it again.
    if (all == messages)
        return;
    messages = std::move(all);
    ++version;
}
