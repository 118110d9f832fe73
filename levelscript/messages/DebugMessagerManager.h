// DebugMessagerManager.h: what has happened in the scripts of levels, for developers.
#pragma once

#include <deque>
#include <string>

#include "core/Singletons.h"
#include "engine/Math.h"

class DebugMessagerManager final : public MonoSingletonAuto<DebugMessagerManager>
{
    REFLECTED_OBJECT(DebugMessagerManager)

public:
    static constexpr std::size_t maximumCount = 1000; ///< the oldest are dropped

    struct MessageInstance {
        std::string messageUniqueID;
        std::string message;
        std::string from;
        std::string to;
        std::string handler;
        std::string action;
        std::string parameters;
        std::string results; ///< perhaps set later
        int time = -1;       ///< the number of the frame
        Color debugColor = Color::white;
        int sourceIndex = -999; ///< who has written it
    };

    void RegisterMessage(MessageInstance message);
    /// Where the next one will stand. Dropped messages count, too.
    int GetNextIndex() const { return droppedCount + static_cast<int>(messages.size()); }
    /// Nothing if none stands there any more, or yet.
    void SetDelayedMessageResult(int index, std::string result);
    void ClearMessageList();
    const std::deque<MessageInstance>& GetMessages() const { return messages; }

private:
    std::deque<MessageInstance> messages; ///< the oldest first
    int droppedCount = 0;
};
