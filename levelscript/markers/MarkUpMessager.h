// MarkUpMessager.h: tells markers what concerns many of them at once.
#pragma once

#include <string_view>

#include "core/Singletons.h"
#include "engine/Map.h"

class MessageReceiverBase;

/// Stands in a level. Without one, nothing happens.
class MarkUpMessager final : public MonoSingleton<MarkUpMessager>
{
    REFLECTED_OBJECT(MarkUpMessager)

public:
    /// False if the receiver is told of it already.
    static bool RegisterMessageInterest(std::string_view messageType, MessageReceiverBase& receiver);
    /// False if it wasn't told of it anyway.
    static bool UnregisterMessageInterest(std::string_view messageType, MessageReceiverBase& receiver);
    /// "NavMeshUpdate" for one: the ground has changed. Returns how many have received it.
    static int BroadcastMarkupMessage(std::string_view messageType);
    /// Nobody is told of anything any more.
    static void ReleaseMessageReceivers();

private:
    Map<std::string, Map<std::int32_t, Ref<MessageReceiverBase>>> messageReceiverLists; ///< by message and instance id
};
