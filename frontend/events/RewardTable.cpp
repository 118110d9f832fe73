/*
 * Points are matched to the first range of an event's table that holds them, and their way through
 * that range is worked out for display. The table is fetched by name from LeaderboardManager on
 * each call.
 */
#include "frontend/events/RewardTable.h"

#include "frontend/events/LeaderboardManager.h"

const EventRewardTable::RewardGroup* EventRewardTable::GetGroupForPosition(std::int64_t position) const
{
    const auto found = std::ranges::find_if(groups, [=](const RewardGroup& group) { return group.GetWithinRange(position); });
    return found == groups.end() ? nullptr : &*found;
}

RewardProgress GetRewardProgress(const EventItem& event, std::int64_t trackedCommodity)
{
    const EventRewardTable* table = LeaderboardManager::Instance()->GetRewardTable(event.rewardTable);
    const EventRewardTable::RewardGroup* group = table ? table->GetGroupForPosition(trackedCommodity) : nullptr;
    if (!group)
        return {};
    // The group points into the table's own vector, so the distance from its start is its index.
    const auto index = static_cast<std::size_t>(group - table->groups.data());
    RewardProgress progress{.group = static_cast<std::int32_t>(index),
                            .lastGroup = static_cast<std::int32_t>(table->groups.size()) - 1,
                            .rewards = group->rewards};
    if (const EventRewardTable::RewardGroup* next = table->GetGroup(index + 1))
        progress.nextRewards = next->rewards;
    // Both ends belong to a range, hence the 1. Up to 9, 4 points are 4 of 10; from 10 to 19, 14
    // points are also 4 of 10. A range from 100 without an end shows 100 of 100.
    if (group->min < 0) {
        progress.current = trackedCommodity;
        progress.total = group->max + 1;
    } else if (group->max < 0) {
        progress.current = progress.total = group->min;
    } else {
        progress.current = trackedCommodity - group->min;
        progress.total = group->max - group->min + 1;
    }
    return progress;
}
