/*
 * Lays the rewards of an event out as a track of point ranges, finds where a number of points lies
 * on it, and counts the rewards that wait to be collected. A ClanChest has ranges in its own
 * reward table; other types get theirs from the star bar, by way of FindBarRewards.
 */
#include "frontend/events/points/RewardTrack.h"

#include "frontend/cards/StarBarRewards.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/screen/EventBar.h"

namespace
{

/// The bar's own, or null if it has none, or if it belongs to another event now.
const StarBarManager::Rewards* FindBarRewards(const EventItem& event)
{
    // The active event is looked up by type only, so code and date are both compared: a later run
    // with the same code mustn't lend its rewards to an earlier one.
    const LiveEvent owner = LeaderboardManager::Instance()->GetActiveEvent(event.type, true);
    if (!owner || owner->code != event.code || owner->date != event.date)
        return nullptr;
    const EventBar bar = GetEventBar(event);
    return StarBarManager::GetForRegion(bar.usage, bar.region);
}

} // namespace

RewardTrack GetRewardTrack(const EventItem& event)
{
    if (event.type == LeaderboardEventType::ClanChest) {
        const EventRewardTable* table = LeaderboardManager::Instance()->GetRewardTable(event.rewardTable);
        return table ? table->groups : RewardTrack();
    }
    const StarBarManager::Rewards* rewards = FindBarRewards(event);
    if (!rewards || rewards->empty())
        return {};
    // Each reward closes the group before it and opens its own, which needs rewards in rising
    // order of stars. Rewards at 10 and 25 give 0 to 9, 10 to 24, and 25 onwards, where the last
    // max keeps its default.
    RewardTrack track{{.min = 0}};
    for (const StarBarManager::RegionRewardInfo& reward : *rewards) {
        track.back().max = reward.stars - 1;
        track.push_back({.min = reward.stars, .rewards = reward.rewards});
    }
    return track;
}

// The whole part is the index of the group and the fraction the way through it. With groups 0 to 9
// and 10 to 24, 4 points give 0.4 and 16 give 1 + 6/15 = 1.4. Points outside all groups give 0.
float GetTrackPosition(const RewardTrack& track, std::int64_t points)
{
    const auto range = std::ranges::find_if(track, [=](const EventRewardTable::RewardGroup& each) { return each.GetWithinRange(points); });
    if (range == track.end())
        return 0;
    const auto index = static_cast<float>(range - track.begin());
    // A negative max means no upper end, so there is no fraction to work out and the group counts
    // as full.
    if (range->max < 0)
        return index + 1;
    const std::int64_t first = std::max<std::int64_t>(range->min, 0);
    return index + static_cast<float>(points - first) / static_cast<float>(range->max + 1 - first);
}

std::int32_t CountWaitingRewards(const EventItem& event)
{
    // A ClanChest isn't counted here, as its rewards aren't on the bar.
    const StarBarManager::Rewards* rewards = event.type == LeaderboardEventType::ClanChest ? nullptr : FindBarRewards(event);
    if (!rewards)
        return 0;
    const std::int64_t points =
        event.type == LeaderboardEventType::HiddenTarget ? std::ssize(GetFoundTargets(event)) : GetPlayerContribution(event);
    // Only the state Unlocked counts; rewards in other states are left out.
    return static_cast<std::int32_t>(std::ranges::count_if(*rewards, [&](const StarBarManager::RegionRewardInfo& reward) {
        return GetStarBarRewardState(GetEventBar(event).usage, reward, points) == StarBarRewardState::Unlocked;
    }));
}
