// BossLookup.h: the bosses of a region, as menus show them.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct MetaMissionData;

struct NextBossData {
    std::string name; ///< in the player's language
    std::string unlockMissionType;
    std::int32_t unlockMissionCount = 0; ///< how many missions of that type he still has to win first; 0 if he can play the boss's
    std::string orders;
    std::string image;
    std::string unlockMsg;                     ///< empty while it's closed
    std::string fallbackImage;                 ///< if the other can't be loaded
    std::shared_ptr<const MetaMissionData> md; ///< never null
};
/// The first that the player hasn't beaten. Empty if there is none, or if the region isn't loaded.
std::optional<NextBossData> FindNextBoss(std::string_view regionID, bool useRoundImage);

struct BossImage {
    std::string image; ///< a round one
    bool isBeaten = false;
};
/// Of all bosses, in the order of the region's file.
std::vector<BossImage> FetchBossImages(std::string_view regionID);
