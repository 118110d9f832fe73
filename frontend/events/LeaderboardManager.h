// LeaderboardManager.h: which events there are, and which of them the player sees.
//
//     if (const LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::RaidBoss))
//         co_await OpenEvent(event);
#pragma once

#include "core/Singletons.h"
#include "engine/Callback.h"
#include "engine/Map.h"
#include "engine/Task.h"
#include "frontend/events/EventItem.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/RewardTable.h"

class IDataFileProvider;

/// Each place on the map shows one event at a time: the one that goes on, or else one that is announced, has just ended, or comes next.
class LeaderboardManager final : public MonoSingletonAuto<LeaderboardManager>
{
    REFLECTED_OBJECT(LeaderboardManager)

public:
    enum class EventVisibility : std::int32_t {
        Hidden = 0,
        Blocked = 1, ///< he sees them, but they're closed
        Playable = 2
    };
    static EventVisibility GetPlayerEventVisibility();

    // ---- Events by their places. Null, or empty, if there is none

    LiveEvent GetActiveEvent(int pinIndex) const;
    /// One of that type, in whichever place, also if the place shows another one. Without force only if the player may know of it.
    LiveEvent GetActiveEvent(LeaderboardEventType type, bool forceUnlocked = false) const;
    /// Of all places: those in that phase, or all for Unknown.
    std::vector<LiveEvent> GetActiveEvents(EventItem::ActiveState state = {}) const;
    /// The last one of the same kind in the same place that is over.
    LiveEvent GetPreviousEvent(const EventItem& event) const;
    /// Again after a boot. Null if it isn't there any more.
    LiveEvent FindEvent(std::string_view code, ServerTime date) const;

    /// Null if there is none of that name.
    const EventRewardTable* GetRewardTable(std::string_view name) const { return rewardTables.TryGet(name); }

    // ---- Whether he has already seen that there are raid bosses

    static bool GetPlayerIsRaidBossAware();
    static void SetPlayerIsRaidBossAware();

    // ---- Files

    void LoadData(IDataFileProvider& provider);
    /// In place of all that there were, in the order of their file.
    void SetEvents(std::vector<LiveEvent> events);
    void SetRewardTables(Map<std::string, EventRewardTable> tables) { rewardTables = std::move(tables); }

    /// There are other ones than before.
    static inline Global<Event<void()>> eventsChanged;

private:
    /// Places come in the order of the file, and so do the events in each.
    using Pins = Map<int, std::vector<LiveEvent>>;

    TRANSIENT Pins pins;
    TRANSIENT Map<std::string, EventRewardTable> rewardTables;
};
