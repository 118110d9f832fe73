/*
 * Keeps receivers in lists by message type and passes a broadcast on to those in the matching
 * list. Messages aren't stored, so a receiver has to register before the broadcast it wants to
 * hear.
 */
#include "levelscript/markers/MarkUpMessager.h"

#include "levelscript/messages/MessageReceiverBase.h"

bool MarkUpMessager::RegisterMessageInterest(std::string_view messageType, MessageReceiverBase& receiver)
{
    auto* messager = Instance();
    return messager && messager->messageReceiverLists[messageType].try_emplace(receiver.GetInstanceId(), &receiver).second;
}

bool MarkUpMessager::UnregisterMessageInterest(std::string_view messageType, MessageReceiverBase& receiver)
{
    auto* messager = Instance();
    return messager && messager->messageReceiverLists[messageType].erase(receiver.GetInstanceId()) > 0;
}

int MarkUpMessager::BroadcastMarkupMessage(std::string_view messageType)
{
    auto* messager = Instance();
    const auto* receivers = messager ? messager->messageReceiverLists.TryGet(messageType) : nullptr;
    if (!receivers)
        return 0;
    int count = 0;
    // The loop runs over a copy, so a receiver may register or unregister while it is told. One
    // added meanwhile waits for the next broadcast; one removed meanwhile still hears this one.
    for (const auto& [id, receiver] : Map(*receivers)) { // They may do anything.
        if (!receiver)
            continue;
        receiver->ReceiveMessage(messageType);
        ++count;
    }
    return count;
}

void MarkUpMessager::ReleaseMessageReceivers()
{
    if (auto* messager = Instance())
        messager->messageReceiverLists.clear();
}

#include "levelscript/markers/MarkUpMessager.described.h"
