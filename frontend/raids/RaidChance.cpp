#include "frontend/raids/RaidChance.h"

#include <algorithm>

#include "analytics/AnalyticsDataManager.h"
#include "cards/MissionWords.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/MissionBuffs.h"
#include "frontend/raids/RaidSlots.h"
#include "player/MissionRequests.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Of the missions there, and the chance of a boss. Null for a place in which nobody finds any.
struct Place {
    std::string_view missionType;
    float RaidBossDefinition::* chance = nullptr;
};

Place GetPlace(RaidBossDiscoveryLocation where)
{
    using enum RaidBossDiscoveryLocation;
    switch (where) {
    case campaign:
        return {MissionWords::storyMissionType, &RaidBossDefinition::chanceStory};
    case arena:
        return {MissionWords::arenaMissionType, &RaidBossDefinition::chanceArena};
    case pvp:
        return {MissionWords::pvpMissionType, &RaidBossDefinition::chancePVP};
    default:
        return {};
    }
}

/// What he would take along into such a mission raises the chance by so many per cent of itself.
float GetBonus(std::string_view missionType)
{
    const BuffFitting fitting;
    BuffManager::Instance()->RegisterMissionType(std::string(missionType), false);
    InitialiseMissionPerks(missionType);
    return BuffManager::Instance()->ModifyStat(0, BuffManager::RaidBossChanceHash);
}

} // namespace

float GetDiscoveryChance(const EventItem& event, std::string_view bossCode, RaidBossDiscoveryLocation where)
{
    const Place place = GetPlace(where);
    const RaidBossDefinition* boss = FindRaidBoss(bossCode);
    float chance = 0;
    if (event.GetHasBossChances())
        chance = GetRaidChance(event, raidBossData, where);
    else if (boss && place.chance)
        chance = boss->*place.chance;
    if (chance <= 0)
        return 0;
    chance += GetBonus(place.missionType) / 100 * chance;
    if (event.GetHasBossChances() && VIPManager::Instance()->GetIsVIP())
        chance += MetaConstsManager::metaConsts->raidBossVIPBoost;
    return std::clamp(chance, 0.f, 100.f);
}
