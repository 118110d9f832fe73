// WeaponParts.h: what players upgrade of their weapons, part by part, and what that costs.
//
// A player has no card of a part that he hasn't upgraded yet. Then its first rank counts, at the level where that begins.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "player/CardAmount.h"
#include "server/ServerTime.h"

struct MetaCard;
struct WeaponCardDefinition;
struct WeaponPartCardDefinition;
enum class WeaponStatID : std::int32_t;

/// A part of a weapon as the player has it.
struct OwnedWeaponPart {
    const WeaponPartCardDefinition* basePart = nullptr; ///< its first rank. Null, like the next, if the weapon has no such part.
    const WeaponPartCardDefinition* rank = nullptr;     ///< that the player has
    std::int64_t level = 0;                             ///< 0 if he hasn't upgraded it yet
};
/// The first part of that type, such as "barrel", or the first that changes that stat.
OwnedWeaponPart GetWeaponPartCard(std::string_view baseWeaponFID, std::string_view partType);
OwnedWeaponPart GetWeaponPartCard(std::string_view baseWeaponFID, WeaponStatID statID);

/// The rank that the player has of the weapon's part which changes that stat. Null if no part does.
const WeaponPartCardDefinition* GetPartDefForStat(std::string_view baseID, WeaponStatID statID);
/// The rank that the player has of the weapon's part of that type, such as "barrel". Null if there is none.
const WeaponPartCardDefinition* GetPartDefFromType(std::string_view baseID, std::string_view partType);

/// The rank that the player has of the part with that first rank.
const WeaponPartCardDefinition& GetOwnedRank(const WeaponPartCardDefinition& firstRank);
/// With the levels that the player has gained in this rank.
std::int32_t GetPartLevel(const WeaponPartCardDefinition& partDef);
/// That of the last rank.
std::int32_t GetPartMaxLevel(const WeaponPartCardDefinition& partDef);

/// The price of the upgrade from that level: "commodityCash:1331". Empty if there is none.
std::string GetPartLevelUpCost(const WeaponPartCardDefinition& partDef, std::int32_t currLevel);
/// How long that takes, less what it is quicker for VIPs.
std::int32_t GetPartLevelUpSeconds(const WeaponPartCardDefinition& partDef, std::int32_t currLevel);
/// How long the upgrade from that level takes if it is quicker by so many per cent.
std::int32_t GetPartLevelUpSeconds(const WeaponPartCardDefinition& partDef, std::int32_t currLevel, float weaponUpgradeInc);
/// The price in hard currency for having it at once. Empty if the server doesn't sell that.
std::string GetPartLevelUpCostImmediate(const WeaponPartCardDefinition& partDef, std::int32_t currLevel);
/// What is left of the upgrade that is under way; zero if none is.
ServerTime::Span GetPartTimeToLevelUp(const WeaponPartCardDefinition& partDef);

/// When the first of the player's upgrades that are under way is done. Nothing if there are none.
std::optional<ServerTime> FindNextPartUpgrade();

/// The stat that the part changes, one level on, as it is shown: and by how much that is more.
float GetPartLevelUpNextStat(const WeaponPartCardDefinition& partDef, std::int32_t level);
float GetPartLevelUpStatIncrease(const WeaponPartCardDefinition& partDef, std::int32_t level);

/// Of the rank and level that the player has of the part with that first rank.
std::int64_t GetPartWeaponPoints(const WeaponPartCardDefinition& firstRank, const FindCardValue& find = FindOwnCardValue);
/// How far the player has upgraded the weapon, from 0 to 1. Parts from the thermal one on don't count.
float GetWeaponTotalUpgradePercent(const WeaponCardDefinition& wepDef);

/// What the value of the card has cost: "commodityCash:1210". Empty if there is none.
std::string GetLevelUpCost(const MetaCard& weaponPart);

/// Whether further copies of a weapon make it better.
bool GetIsWeaponLevelSystemEnabled();
/// Whether the player's weapon has such a level.
bool GetShowWeaponLevel(const MetaCard& weaponCard);

std::string GetResolvedWeaponNameText(std::string_view id);
