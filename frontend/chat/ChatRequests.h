// ChatRequests.h: what the server of the chats understands, though no screen offers it yet.
#pragma once

#include "frontend/chat/MetaChatMessage.h"
#include "server/RequestHandle.h"

/// One of the staff, to whom a private room can be handed over.
struct MetaPrivateChatUser {
    REFLECTED(MetaPrivateChatUser)

    KEY("InternalID") MetaID internalID;
    KEY("Name") MetaUTF8String name;
};

/// These take the place of all muted players. The names travel as they are.
std::shared_ptr<RequestHandle> RequestChatSetMutes(std::vector<MetaID> players, std::vector<std::string> names,
                                                   RequestHandle::Listener listener = {});

// ---- Private rooms. ChatRooms knows what has changed before the request is complete

/// One that waits for the player's consent.
std::shared_ptr<RequestHandle> RequestPrivateChatApprove(const MetaPrivateChatRoom& room, RequestHandle::Listener listener = {});
/// Hands it over to another one of the staff.
std::shared_ptr<RequestHandle> RequestPrivateChatAssignRoom(const MetaPrivateChatRoom& room, const MetaID& assignee,
                                                            RequestHandle::Listener listener = {});
/// To whom rooms can be handed over.
RecordRequest<std::vector<MetaPrivateChatUser>> RequestPrivateChatAssignees(RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestPrivateChatCreateGroup(std::string_view groupName, std::vector<MetaID> members,
                                                             RequestHandle::Listener listener = {});
