// PointBoosters.h: perks and squad members that bring more points in an event while they are equipped. Their ids begin with that of the
// booster and "_".
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

class CardCatalogue;
struct EquippableBaseCardDefinition;

/// The first step of the chain that has the booster's name: "perkCalm_1_0" of "perkCalm". Null if there is none.
const EquippableBaseCardDefinition* FindPointBoosterBase(const CardCatalogue& catalogue, std::string_view booster);

/// In per cent. Rarities and ranks count from 1.
std::int32_t GetEventPointBoosterBonus(std::int32_t rarity, std::int32_t rank);
/// What the player's booster brings him in missions of that type; 0 if it isn't equipped.
std::int32_t GetEventPointBoosterBonus(std::string_view booster, std::string_view missionType);

struct PointBoosterBonuses {
    std::vector<std::int32_t> byRank; ///< up to the highest
    std::int32_t activeIndex = -1;    ///< that of the player's booster; -1 if it isn't equipped
};
PointBoosterBonuses GetEventPointsBoosterBonuses(std::string_view booster, std::string_view missionType);
