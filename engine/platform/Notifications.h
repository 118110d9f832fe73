// Notifications.h: what the system is to tell the player while the program doesn't run.
#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Math.h"

struct Notification {
    int id = 0; ///< given when it is scheduled
    std::string title;
    std::string text;
    std::chrono::system_clock::time_point time;
    std::string channel;
    std::string group; ///< those of one group are shown together
    std::string smallIcon;
    std::string largeIcon;
    std::optional<Color> accent;
    std::string data; ///< comes back when the player opens it
};

/// On systems without such a service this keeps the list and writes what happens to the log.
class Notifications
{
public:
    static int Schedule(Notification notification);
    /// Takes it back if it's scheduled, or away if it's shown.
    static void Cancel(int id);
    static void CancelAll();
    /// Those whose time is still to come, the next first.
    static std::vector<Notification> GetScheduled();

    /// The one that brought the player here last, if any. A system service or a test sets it.
    static inline Global<std::optional<Notification>> opened;
};
