/*
 * Tells the state of a star bar's reward, collects it, and divides the bar for display.
 * CollectStarBarReward picks the request by usage, sends it through Obtain, logs what came and
 * then shows it. StarBarLayout::Make works in one of two units: amounts for a proportional bar, or
 * steps of length 1 for equal distances, where a page may cut out a part of the rewards.
 */
#include "frontend/cards/StarBarRewards.h"

#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "player/MissionRequests.h"

using Usage = StarBarManager::Usage;
using LayoutType = StarBarManager::LayoutType;

namespace
{

std::shared_ptr<RequestHandle> Request(Usage usage, std::int32_t region, std::int32_t index)
{
    switch (usage) {
    case Usage::Missions:
    case Usage::MissionsMap:
        return RequestStarBarReward(region, index);
    case Usage::Friends:
        return RequestFriendBarReward(index);
    case Usage::KillCount:
        return RequestEventStarBarReward(0, index);
    case Usage::HiddenTarget:
        return RequestEventStarBarReward(1, index);
    case Usage::PointsTarget:
        return RequestEventStarBarReward(2, index);
    case Usage::RaidBoss:
        return RequestEventStarBarReward(3, index);
    case Usage::Unknown:
    case Usage::WeaponDuplicate:
        break;
    }
    // Obtain takes null as nothing to ask and ends without a value, so CollectStarBarReward
    // returns false for these.
    return nullptr;
}

/// From 0 at the first value to 1 at the second.
float GetPart(float amount, float from, float to)
{
    // From 10 to 20, an amount of 15 gives 0.5. If the second isn't above the first, there is no
    // distance to divide by, and the part jumps from 0 to 1 when the amount reaches it.
    return to > from ? std::clamp((amount - from) / (to - from), 0.f, 1.f) : amount >= to ? 1.f : 0.f;
}

// With rewards at 10 and 30, an amount of 20 and a total of 50, the spaces are 10 and 20 with 20
// after them, filled is 20 and rest is 30.
StarBarLayout PlaceByAmount(const StarBarManager::Rewards& rewards, float amount, float total)
{
    StarBarLayout layout;
    float last = 0;
    for (const StarBarManager::RegionRewardInfo& reward : rewards) {
        // Stopping here relies on the ascending order: what follows lies beyond the end of the
        // bar, too.
        if (float(reward.stars) > total)
            break;
        layout.places.push_back({.reward = reward, .space = float(reward.stars) - last});
        last = float(reward.stars);
    }
    layout.spaceAfter = std::max(0.f, total - last);
    layout.filled = amount;
    layout.rest = std::max(0.f, total - amount);
    return layout;
}

} // namespace

StarBarRewardState GetStarBarRewardState(Usage usage, const StarBarManager::RegionRewardInfo& reward, std::int64_t amount)
{
    if (amount < reward.stars)
        return StarBarRewardState::Locked;
    // Asked before the lookup below, so a bar that needs no collecting never gets as far as
    // Unlocked or Collected.
    if (!StarBarManager::GetCanCollectRewards(usage))
        return StarBarRewardState::Earned;
    return StarBarManager::GetHasRewardBeenCollected(usage, reward.region, reward.index) ? StarBarRewardState::Collected
                                                                                         : StarBarRewardState::Unlocked;
}

// The reward is taken by value because it's read again after the waiting, when the caller's own
// may be gone.
Task<bool> CollectStarBarReward(Usage usage, StarBarManager::RegionRewardInfo reward)
{
    const auto rewards =
        co_await Obtain({.request = Bind([usage, region = reward.region, index = reward.index] { return Request(usage, region, index); })});
    if (!rewards)
        co_return false;
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance()) {
        hub->LogReceiveItemStarBar({.reward = AnalyticsDataManager::BuildRewardTable(GetVeryRawRewardsList(*rewards)),
                                    .reason = std::string(StarBarManager::GetInternalName(usage)),
                                    .context = AnalyticsDataManager::BuildContextInformation()},
                                   reward.region, reward.index);
    }
    co_await ShowRewards(
        {.packs = *rewards, .pack = reward.GetRewardPackSetup(), .bragText = std::string(StarBarManager::GetBragText(usage))});
    co_return true;
}

StarBarLayout StarBarLayout::Make(LayoutType type, const StarBarManager::Rewards& rewards, float amount, std::int64_t total, float atLeast,
                                  Page page)
{
    if (type == LayoutType::Proportional)
        return PlaceByAmount(rewards, amount, float(total));
    const int count = int(rewards.size());
    int start = 0;
    int end = count;
    if (type == LayoutType::PagedUniform && page.rewards > 0) {
        const int index = page.index >= 0 ? page.index : GetPage(rewards, std::int64_t(amount), page.rewards);
        end = std::min(count, (index + 1) * page.rewards);
        // With 7 rewards, 3 to a page and index 2, end is 7 and start goes back from 6 to 4, so
        // the last three are shown.
        start = std::clamp(index * page.rewards, 0, std::max(0, end - page.rewards)); // So the last page is full, too.
    }
    StarBarLayout layout;
    float last = 0;
    if (start > 0) {
        // The reward just before the page marks its left edge, and its stars are where the first
        // step begins to fill.
        layout.places.push_back({.reward = rewards[std::size_t(start) - 1], .space = 0});
        last = float(layout.places.front().reward.stars);
    }
    for (int i = start; i < end; ++i) {
        const StarBarManager::RegionRewardInfo& reward = rewards[std::size_t(i)];
        layout.places.push_back({.reward = reward, .space = 1});
        // Each step fills on its own scale. With rewards at 10, 20 and 40 and an amount of 30, the
        // parts are 1, 1 and 0.5, so 2.5 of 3 is filled.
        layout.filled += GetPart(amount, last, float(reward.stars));
        last = float(reward.stars);
    }
    // The lower bound is capped at the number of steps, as std::clamp needs it not to exceed the
    // upper one.
    layout.filled = std::clamp(layout.filled, std::min(atLeast, float(end - start)), float(end - start));
    layout.rest = float(end - start) - layout.filled;
    return layout;
}

int StarBarLayout::GetPage(const StarBarManager::Rewards& rewards, std::int64_t amount, int rewardsPerPage)
{
    if (rewards.empty() || rewardsPerPage < 1)
        return 0;
    const auto reached = std::ranges::count_if(rewards, [&](const StarBarManager::RegionRewardInfo& each) { return each.stars <= amount; });
    // With 6 rewards and 3 to a page, 3 reached give page 1. All 6 reached would give page 2,
    // which doesn't exist, so the count is held at 5 and page 1 stays.
    return std::min(int(reached), int(rewards.size()) - 1) / rewardsPerPage;
}
