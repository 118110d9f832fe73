/*
 * Builds the missions of a region from JSON and answers questions about them. Read goes through
 * the records in order and completes each from the one before it: ReadRecord takes what the JSON
 * gives, Inherit fills gaps, FindType looks up the type, and ResolveWeapons needs that type for
 * the weapon specs. Each finished mission goes into the list and into the map by set and id, which
 * Find and GetPrevMissions search. A wrong record throws, so no partly read region gets out.
 */
#include "missions/data/RegionMissions.h"

#include <set>

#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "core/StringHelper.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/MetaMissions.h"

namespace
{

using Words = MissionWords;

/// In this order: a set that the campaign names twice is of the first type.
constexpr std::pair<std::string MetaCampaignData::*, std::string_view> typesOfSets[] = {
    {&MetaCampaignData::storyMissions, Words::storyMissionType},         {&MetaCampaignData::arenaMissions, Words::arenaMissionType},
    {&MetaCampaignData::vehicleMissions, Words::vehicleMissionType},     {&MetaCampaignData::rifleMissions, Words::rifleMissionType},
    {&MetaCampaignData::automaticMissions, Words::automaticMissionType}, {&MetaCampaignData::pistolMissions, Words::pistolMissionType},
    {&MetaCampaignData::shotgunMissions, Words::shotgunMissionType},     {&MetaCampaignData::bossMissions, Words::bossMissionType},
    {&MetaCampaignData::zombieMissions, Words::zombieMissionType},       {&MetaCampaignData::alienMissions, Words::alienMissionType},
    {&MetaCampaignData::doboMissions, Words::doboMissionType},           {&MetaCampaignData::robotMissions, Words::robotMissionType},
    {&MetaCampaignData::polarMissions, Words::polarMissionType},         {&MetaCampaignData::cashMissions, Words::cashMissionType},
};
/// Those for which the region's own weapons are meant.
constexpr std::string MetaCampaignData::* setsWithWeapons[] = {&MetaCampaignData::rifleMissions, &MetaCampaignData::pistolMissions,
                                                               &MetaCampaignData::shotgunMissions, &MetaCampaignData::automaticMissions,
                                                               &MetaCampaignData::bossMissions};

// Looks the set up in the campaign's fields, the match set before the others.
std::string_view FindType(const MetaCampaignData& campaign, const std::string& set)
{
    // Must come first: a campaign field that is empty would otherwise equal an empty set id and
    // give it a type.
    if (set.empty())
        return Words::unknownMissionType;
    if (campaign.pvpMission == set)
        return Words::pvpMissionType;
    const auto type = std::ranges::find_if(typesOfSets, [&](const auto& each) { return campaign.*each.first == set; });
    return type == std::end(typesOfSets) ? Words::unknownMissionType : type->second;
}

/// What a mission has from the one before it.
void Inherit(MetaMissionData& mission, const MetaMissionData& previous)
{
    // The previous mission has already inherited, so a value passes on from record to record until
    // one replaces it. A record can't clear such a field: empty counts as not given.
    for (std::string MetaMissionData::* field :
         {&MetaMissionData::headShotReward, &MetaMissionData::multiKillReward, &MetaMissionData::missionAmbience,
          &MetaMissionData::cardIconPath, &MetaMissionData::cardIcon, &MetaMissionData::tambloEnvSwitch})
        if ((mission.*field).empty())
            mission.*field = previous.*field;
    // Starts with all sounds of the previous mission; the record's own events then replace those
    // of the same key or add new ones.
    mission.resolvedMissionAudioEventMap = previous.resolvedMissionAudioEventMap;
    for (const std::string& event : mission.missionAudioEventMap) {
        const std::size_t colon = event.find(':');
        if (colon == event.npos)
            throw JsonError(fmt::format("{} {}: missionAudioEventMap: \"{}\" isn't \"key:sound\"", mission.UID, mission.missionID, event));
        // Cuts at a second colon, if there is one: "shot:bang:2" has colons at 4 and 9, so 9 - 4 -
        // 1 = 4 characters give "bang". Without a second one the count is huge and substr stops at
        // the end.
        mission.resolvedMissionAudioEventMap[event.substr(0, colon)] = event.substr(colon + 1, event.find(':', colon + 1) - colon - 1);
    }
}

/// The region of both is that of the campaign, or none.
void ResolveWeapons(MetaMissionData& mission, const MetaMissionData& previous, const MetaCampaignData* campaign, const CardCatalogue& cards)
{
    const std::string& type = mission.resolvedMissionType;
    // The first record has no resolved specs before it, so its base is null.
    auto minimum = std::make_shared<MissionWeaponSpec>(mission.minWeaponSpec6, previous.resolvedMinSpec.get(), type, cards);
    auto recommended = std::make_shared<MissionWeaponSpec>(mission.recWeaponSpec6, previous.resolvedRecommendedSpec.get(), type, cards);
    // If either type changes, both specs are read again without a base, even the one whose type
    // stayed the same.
    if (previous.resolvedMinSpec && (minimum->type != previous.resolvedMinSpec->type ||
                                     recommended->type != previous.resolvedRecommendedSpec->type)) { // Other weapons have other numbers.
        *minimum = MissionWeaponSpec(mission.minWeaponSpec6, nullptr, type, cards);
        *recommended = MissionWeaponSpec(mission.recWeaponSpec6, nullptr, type, cards);
    }
    // Unset leaves the region that the specs have by now; -1 takes it away.
    std::optional<std::int32_t> region;
    // A campaign region of 2 gives 3 here. The test for -1 keeps "none" from becoming region 0,
    // and the one for an empty id keeps it from matching an empty field.
    if (campaign && campaign->region != -1 && !mission.UID.empty() &&
        std::ranges::any_of(setsWithWeapons, [&](auto set) { return campaign->*set == mission.UID; }))
        region = campaign->region + 1;
    // Comes second, so that it wins over the campaign's region if both apply.
    if (ThemeManager::GetIsThemedMissionType(type) || type == Words::arenaMissionType || type == Words::cashMissionType)
        region = -1;
    if (region)
        minimum->region = recommended->region = *region;
    mission.resolvedMinSpec = std::move(minimum);
    mission.resolvedRecommendedSpec = std::move(recommended);
}

/// A record keeps what it was given before where its JSON has nothing.
void ReadRecord(const JsonValue& json, MetaMissionData& mission)
{
    const auto* members = json.TryGet<JsonValue::Members>();
    if (!members)
        throw JsonError("A mission is expected.");
    // Members that are null are left out of this copy, so they count as missing and don't
    // overwrite what Read has set beforehand.
    JsonValue::Members present;
    for (const auto& [key, value] : *members)
        if (!value.IsNull())
            present[key] = value;
    JsonValue(std::move(present)).Read(*reflect::TypeOf<MetaMissionData>(), &mission);
}

} // namespace

// The views point into the campaign's strings, so they are valid only while it lives and stays
// unchanged. The match set comes first, then the order of typesOfSets.
std::vector<std::string_view> RegionMissions::GetSets(const MetaCampaignData& campaign)
{
    std::vector<std::string_view> sets{campaign.pvpMission};
    for (const auto& [set, type] : typesOfSets)
        sets.push_back(campaign.*set);
    std::erase(sets, "");
    return sets;
}

RegionMissions RegionMissions::Read(std::string_view json, const MetaCampaignData* campaign, const CardCatalogue& cards)
{
    const JsonValue file = JsonValue::Parse(json);
    const auto* records = file["data"].TryGet<JsonValue::List>();
    if (!records)
        throw JsonError("An object with a list of missions is expected.");

    RegionMissions region;
    MetaMissionData first;
    first.tambloEnvSwitch = "Default";
    // A blank mission stands before the first record, so that the loop needs no special case.
    // Later this points to missions that region.missions keeps alive, even when the vector grows.
    const MetaMissionData* previous = &first;
    for (const JsonValue& record : *records) {
        const auto mission = std::make_shared<MetaMissionData>();
        // These are copied before the record is read, so that whatever it names replaces them.
        // Inherit runs afterwards and only fills what is empty.
        mission->UID = previous->UID;
        mission->missionScene = previous->missionScene;
        mission->costsb = previous->costsb;
        ReadRecord(record, *mission);
        Inherit(*mission, *previous);
        // Needs the set id from above, and must be done before ResolveWeapons, which reads the
        // type.
        mission->resolvedMissionType = campaign ? FindType(*campaign, mission->UID) : Words::unknownMissionType;
        mission->isPVP = mission->resolvedMissionType == Words::pvpMissionType;
        ResolveWeapons(*mission, *previous, campaign, cards);
        mission->resolvedMissionVariables = MissionVariables(*mission);
        const auto packs = StringHelper::SplitParts(mission->extraContentPacks, "+");
        mission->resolvedExtraContentPacks.assign(packs.begin(), packs.end());
        // An id must be unique within its set only. try_emplace leaves the first mission in place
        // and reports the second.
        if (mission->missionID.empty() || !region.sets[mission->UID].try_emplace(mission->missionID, mission).second)
            throw JsonError(fmt::format("The set \"{}\" has no or two missions \"{}\".", mission->UID, mission->missionID));
        region.missions.push_back(mission);
        previous = mission.get();
    }
    return region;
}

// The caller shares ownership, so the mission outlives the region if need be.
RegionMissions::Mission RegionMissions::Find(std::string_view set, std::string_view mission) const
{
    const auto* missionsOfSet = sets.TryGet(set);
    const Mission* found = missionsOfSet ? missionsOfSet->TryGet(mission) : nullptr;
    return found ? *found : nullptr;
}

// An item without a colon is skipped, "set:id" is taken as it stands, and "set:from:to" becomes
// one entry for each number in that range that the set has.
std::vector<std::string> RegionMissions::GetPrevMissions(const MetaMissionData& mission) const
{
    std::vector<std::string> found;
    for (const std::string& item : mission.prevMissions) {
        const std::size_t colon = item.find(':');
        // For "mdeRifle:2:5" the colons are at 8 and 10, so the set is "mdeRifle" and the range
        // goes from 2 to 5, both included.
        const std::size_t second = colon == item.npos ? colon : item.find(':', colon + 1);
        if (colon == item.npos)
            continue;
        if (second == item.npos) {
            found.push_back(item);
            continue;
        }
        const std::string set = item.substr(0, colon);
        const auto first = FromText<std::int32_t>(std::string_view(item).substr(colon + 1, second - colon - 1));
        const auto last = FromText<std::int32_t>(std::string_view(item).substr(second + 1));
        if (!first || !last)
            continue;
        // Goes by what the set has: a data file may name a range that no set could have.
        std::set<std::int32_t> numbers;
        // Ids that aren't numbers are passed over. The std::set puts the rest in ascending order,
        // whatever their order in the file.
        if (const auto* known = sets.TryGet(set))
            for (const auto& [id, each] : *known)
                if (const auto number = FromText<std::int32_t>(id); number && *first <= *number && *number <= *last)
                    numbers.insert(*number);
        for (const std::int32_t number : numbers)
            found.push_back(fmt::format("{}:{}", set, number));
        // From 2 to 5 there are 4 numbers and the difference is 3, so 3 or fewer found means a
        // gap. The 64 bits keep the difference of extreme limits from overflowing. A range that
        // runs backwards finds nothing and logs nothing.
        if (std::int64_t(numbers.size()) <= std::int64_t(*last) - *first)
            Log::Error(fmt::format("{} {}: prevMissions: not all of \"{}\" are there", mission.UID, mission.missionID, item));
    }
    return found;
}
