#include "levelscript/messages/MessageReceiverBase.h"

void MessageReceiverBase::RegisterReceiveMessageDelegate(std::string_view messageType, MessageAction action)
{
    messageDictionary[messageType].Add(std::move(action));
}

void MessageReceiverBase::ReceiveMessage(std::string_view messageType)
{
    if (const auto* actions = messageDictionary.TryGet(messageType)) {
        const Event<void()> current = *actions; // One of them may add others, or destroy this object.
        current();
    }
}

#include "levelscript/messages/MessageReceiverBase.described.h"
