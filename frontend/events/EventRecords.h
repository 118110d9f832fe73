// EventRecords.h: events and their rewards as the server's files have them.
#pragma once

#include "engine/Map.h"
#include "frontend/events/EventItem.h"
#include "frontend/events/RewardTable.h"

/// Of "LBEvents.JSON".
struct EventRecord : EventItem {
    REFLECTED(EventRecord)

    KEY("Theme") std::string themeName;
    KEY("Cat") std::string categoryName;
    KEY("Date") std::string day; ///< "2024-3-1"
    KEY("StartHour") std::int32_t startHour = 0;

    // Only the server reads these.
    KEY("Name") std::string name;
    KEY("From") std::string from;
    KEY("Tracking") std::string tracking;
    KEY("InItToWinIt") bool inItToWinIt = false;
    KEY("RewardType") std::string rewardType;

    /// What "Type" can be.
    static std::vector<std::string> ListTypes();
    /// Null, with a line in the log, if it has no type that this game knows, or begins at no moment.
    LiveEvent MakeEvent() const;
};

/// Of "LBRewards.JSON": a range of places or points with what it brings.
struct RewardRecord {
    REFLECTED(RewardRecord)

    KEY("Name") std::string name;                   ///< begins another table. Those without one continue it
    KEY("Places") std::vector<std::int64_t> places; ///< the first and the last, or one
    KEY("Rewards") std::vector<std::string> rewards;
};
/// Records that are in no table, or for no place, are left out, with a line in the log. Of two tables with the same name the last one
/// counts.
Map<std::string, EventRewardTable> MakeRewardTables(const std::vector<RewardRecord>& records);
