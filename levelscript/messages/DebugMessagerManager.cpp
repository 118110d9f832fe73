/*
 * Keeps the latest messages in a queue and lets indices go on counting past dropped ones, so a
 * late result reaches its own message or none.
 */
#include "levelscript/messages/DebugMessagerManager.h"

void DebugMessagerManager::RegisterMessage(MessageInstance message)
{
    messages.push_back(std::move(message));
    if (messages.size() > maximumCount) {
        messages.pop_front();
        ++droppedCount;
    }
}

void DebugMessagerManager::SetDelayedMessageResult(int index, std::string result)
{
    // With 3 dropped, index 3 is messages[0].
    if (index >= droppedCount && index < GetNextIndex())
        messages[index - droppedCount].results = std::move(result);
}

void DebugMessagerManager::ClearMessageList()
{
    // Must precede the clearing, as the next index counts the messages still held.
    droppedCount = GetNextIndex();
    messages.clear();
}

#include "levelscript/messages/DebugMessagerManager.described.h"
