// RegionMissions.h: all missions of a region, as its file has them.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"

class CardCatalogue;
struct MetaCampaignData;
struct MetaMissionData;

struct RegionMissions {
    using Mission = std::shared_ptr<const MetaMissionData>;

    /// The file is an object whose member "data" is the list of missions. Without its region in the campaign, all are of the type
    /// "unknown". Throws a JsonError if anything in it is wrong, since half a region is worse than none.
    static RegionMissions Read(std::string_view json, const MetaCampaignData* campaign, const CardCatalogue& cards);

    /// Those that the campaign names for the region, of all types. One that it names twice is there twice.
    static std::vector<std::string_view> GetSets(const MetaCampaignData& campaign);
    /// Null if there is none.
    Mission Find(std::string_view set, std::string_view mission) const;
    /// "mdeRifle:2" for each mission that comes before that one. Those that there aren't are logged and left out.
    std::vector<std::string> GetPrevMissions(const MetaMissionData& mission) const;

    std::vector<Mission> missions;                    ///< in the order of the file
    Map<std::string, Map<std::string, Mission>> sets; ///< by the ids of set and mission, in that order, too
};
