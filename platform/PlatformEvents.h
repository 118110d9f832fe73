// PlatformEvents.h: what happens around the game that higher folders want to know.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

struct PlatformEvents {
    /// The system was short of memory, while the program had so many bytes of it.
    static inline Global<Event<void(std::int32_t resident)>> memoryWarned;
    /// The player came by a notification. The type is "local" or "remote" and the context "MISC" if it tells nothing else.
    static inline Global<Event<void(const std::string& type, const std::string& context)>> notificationOpened;
    /// The server knows what notifications the player wants, and the token by which he gets those that it sends.
    static inline Global<Event<void(std::int32_t flags, const std::string& pushToken)>> notificationFlagsSaved;
    /// Another account of the game services is signed in; the id is empty if none is.
    static inline Global<Event<void(const std::string& id, const std::string& provider)>> accountChanged;
};
