/*
 * Packs arguments into the texts, numbers and ids of a CardMessage and sends it under the name of
 * a server command, with the caller's listener. Two of the requests also keep ChatRooms in step:
 * an approval hands the rooms in the answer to Take, and a room that is handed over is removed
 * once that has succeeded.
 */
#include "frontend/chat/ChatRequests.h"

#include "frontend/chat/ChatRooms.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Ids = CardMessage::Ids;
using Listener = RequestHandle::Listener;

std::shared_ptr<RequestHandle> RequestChatSetMutes(std::vector<MetaID> players, std::vector<std::string> names, Listener listener)
{
    return SendRequest("ChatSetMutes", {.s = std::move(names), .i = Numbers(), .u = std::move(players)}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestPrivateChatApprove(const MetaPrivateChatRoom& room, Listener listener)
{
    // A line that gives no record leaves the rooms as they are.
    const auto read = [](const JsonValue& line) {
        if (auto answer = ReadRecord<std::optional<MetaPrivateChatRoomResp>>(line))
            ChatRooms::Instance()->Take(*std::move(answer));
    };
    return SendRequest("PrivateChatApprove", {.s = Texts(), .i = Numbers{static_cast<std::int32_t>(room.roomType)}, .u = room.uids},
                       std::move(listener), {.line = Bind(read)});
}

std::shared_ptr<RequestHandle> RequestPrivateChatAssignRoom(const MetaPrivateChatRoom& room, const MetaID& assignee, Listener listener)
{
    Ids ids = room.uids;
    // The assignee has to come first: a room with the ids {a, b} is sent as {assignee, a, b}.
    ids.insert(ids.begin(), assignee);
    // The key is copied into the callback, as the caller's room may be gone when the answer comes.
    return SendRequest("PrivateChatAssignRoom", {.i = Numbers{static_cast<std::int32_t>(room.roomType)}, .u = std::move(ids)},
                       std::move(listener), {.succeeded = Bind([key = room.Key()] { ChatRooms::Instance()->Remove(key); })});
}

RecordRequest<std::vector<MetaPrivateChatUser>> RequestPrivateChatAssignees(Listener listener)
{
    return SendRecordRequest<std::vector<MetaPrivateChatUser>>("PrivateChatAssigneesQ", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestPrivateChatCreateGroup(std::string_view groupName, std::vector<MetaID> members, Listener listener)
{
    return SendRequest("PrivateChatCreateGroup", {.s = Texts{MetaUTF8String::Encode(groupName)}, .u = std::move(members)},
                       std::move(listener));
}

#include "frontend/chat/ChatRequests.described.h"
