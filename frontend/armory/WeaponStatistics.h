// WeaponStatistics.h: what the armoury tells of a weapon beside its parts: numbers, limits that it raises, and what it's good for.
#pragma once

#include <string>
#include <vector>

#include "cards/kinds/WeaponPartCardDefinition.h"

struct WeaponCardDefinition;

/// A line: a statistic with its value, a stat with its range or compared with that of another weapon, or a specialty.
struct WeaponStatistic {
    enum class Kind { Statistic, Range, Comparison, Specialty };

    Kind kind = Kind::Statistic;
    std::string name = {}; ///< of a text "TX_WEAPON_Statistic_"
    std::string value = {};
    WeaponStatID stat = WeaponStatID::None;

    bool operator==(const WeaponStatistic&) const = default;
};
/// Of the player's weapon as it is, or of one that he could have as far as it can be upgraded.
std::vector<WeaponStatistic> GetWeaponStatistics(const WeaponCardDefinition& weapon, bool isOwned);
/// The stats of the player's weapon, and of one that he could buy, as it is delivered: "105 > 130".
std::vector<WeaponStatistic> CompareWeapons(std::string_view own, std::string_view offered);
/// Only the limits that the player's weapon raises, and its trophies.
std::vector<WeaponStatistic> GetWeaponLimits(const WeaponCardDefinition& weapon);

/// With what it is offered to those who haven't got it. Empty without a heading.
struct WeaponOffer {
    std::string heading;
    std::string feature;
    std::string specialty;
};
WeaponOffer GetWeaponOffer(const WeaponCardDefinition& weapon);
