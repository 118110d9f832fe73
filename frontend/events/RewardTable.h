// RewardTable.h: what places or points in an event bring.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Reflect.h"

struct EventItem;

/// Ranges of places, or of points. Where they overlap, the first one counts.
struct EventRewardTable {
    struct RewardGroup {
        // Both belong to it. Below 0 there is no limit.
        std::int64_t min = -1;
        std::int64_t max = -1;
        std::vector<std::string> rewards; ///< "commodityCash:100"

        bool GetWithinRange(std::int64_t value) const { return (min < 0 || value >= min) && (max < 0 || value <= max); }
    };

    /// Null if there is none.
    const RewardGroup* GetGroup(std::size_t index) const { return index < groups.size() ? &groups[index] : nullptr; }
    const RewardGroup* GetGroupForPosition(std::int64_t position) const;
    /// The last place that brings something; -1 if all do.
    std::int64_t GetEntryCount() const { return groups.empty() ? 0 : groups.back().max; }

    std::vector<RewardGroup> groups;
};

/// How far the points of an event are on the way through its table.
struct RewardProgress {
    // Of ranges, counted from 0.
    std::int32_t group = 0;
    std::int32_t lastGroup = 0;
    // Within the range. The open one at the end is full.
    std::int64_t current = 0;
    std::int64_t total = 0;
    // Empty for none.
    std::vector<std::string> rewards;     ///< of the range
    std::vector<std::string> nextRewards; ///< of the one behind it
};
/// All 0 without a table, or if the points are in none of its ranges.
RewardProgress GetRewardProgress(const EventItem& event, std::int64_t trackedCommodity);
