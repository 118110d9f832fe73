// MessageReceiverBase.h: tells whoever has asked for it of messages to an object, such as "NavMeshUpdate" to a marker.
#pragma once

#include <string_view>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Map.h"

class MessageReceiverBase final : public Component
{
    REFLECTED_OBJECT(MessageReceiverBase)

public:
    using MessageAction = Callback<void()>;

    /// The case of letters matters. Who registers twice is called twice.
    void RegisterReceiveMessageDelegate(std::string_view messageType, MessageAction action);
    void ReceiveMessage(std::string_view messageType);

private:
    Map<std::string, Event<void()>> messageDictionary;
};
