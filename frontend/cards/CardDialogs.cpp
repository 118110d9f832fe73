/*
 * Gathers the reward ids of each chest in veryRawRewards into one list, without empty ones. No
 * reply gives an empty list.
 */
#include "frontend/cards/CardDialogs.h"

#include "player/ProfileManager.h"

std::vector<std::string> GetVeryRawRewardsList()
{
    std::vector<std::string> rewards;
    if (const auto& reply = ProfileManager::Instance()->veryRawRewards)
        for (const auto& [chest, ids] : reply->friendlyIDs2)
            std::ranges::copy_if(ids, std::back_inserter(rewards), [](const std::string& id) { return !id.empty(); });
    return rewards;
}
