// ShopNotes.h: what the stand-in server remembers of a player's adverts and offers. Both are kept by his public id.
#pragma once

#include <string>
#include <vector>

#include "engine/Map.h"
#include "engine/Reflect.h"

struct MetaEndMissionData;
struct MetaMissionData;
struct ServerMessage;

/// What adverts have changed, or can, for his next steps.
struct AdvertNotes {
    REFLECTED(AdvertNotes)

    std::vector<std::string> lastRewards; ///< of his last mission, until they are doubled
    bool hasLost = false;                 ///< and can have another try
    std::string lastMission;              ///< "mdeRifle:1"
    bool isRetryFree = false;             ///< he begins that one again for nothing
    bool isLevelDoubled = false;          ///< his next new level brings twice as much

    /// What his last mission has brought him can be doubled once, or another try is free.
    static void Note(ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end);
    /// Whether it was so. It isn't any more.
    static bool Take(ServerMessage& message, bool AdvertNotes::* note);
    /// Whether he begins the mission for nothing. He doesn't any more.
    static bool TakeRetry(ServerMessage& message, const MetaMissionData& mission);
    static std::string GetId(const MetaMissionData& mission);
};

/// What he was offered, by the ids of the offers: when that ends, in seconds since 1970, or 0 for never.
struct OfferEnds {
    REFLECTED(OfferEnds)

    Map<std::string, std::int64_t> ends;
};
