// NotifStats.h: which notifications came while the player was away, and which he opened.
#pragma once

#include <string>
#include <vector>

#include "core/UnixTime.h"
#include "engine/Map.h"

/// Told by their contexts. They stay on the device, and only while the server's settings ask for them.
struct NotifStats {
    REFLECTED(NotifStats)

    struct TrackedNotif {
        REFLECTED(TrackedNotif)

        std::string context;
        DateTime dt;
    };

    std::vector<TrackedNotif> scheduled; ///< what the system got last
    std::vector<TrackedNotif> sent;      ///< whose time came while the player was away
    std::vector<TrackedNotif> opened;

    static NotifStats Load();

    static void LogScheduled(std::vector<TrackedNotif> notifications);
    static void LogOpened(const std::string& context);
    /// To be called when the player has returned.
    static void ConvertScheduledToSent();
    /// Forgets what was sent and opened.
    static void Collect();
};

/// How many there were so far of each context.
struct NotifHistory {
    REFLECTED(NotifHistory)

    Map<std::string, std::int64_t> sent;
    Map<std::string, std::int64_t> opened;

    std::int64_t TotalSent() const;
    std::int64_t TotalOpened() const;

    static NotifHistory Load();
    /// Adds what the statistics have, which forget it, and keeps the result.
    void UpdateFromStats();
};
