/*
 * Finds the rank of a weapon part that the player has and works out levels, stats, points, prices
 * and delivery times. A part is a chain of ranks linked by GetNext, each with a card of its own,
 * and a level is the rank's starting level plus the value of its card. FindOwnedRank walks that
 * chain for the lookups, the points and the total, while prices and times use the rank and level
 * that the caller passes. Nothing is kept between calls: definitions, profile and constants are
 * read anew.
 */
#include "cards/WeaponParts.h"

#include "cards/CardDefinitionManager.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

struct OwnedRank {
    const WeaponPartCardDefinition& definition;
    std::optional<std::int64_t> value; ///< of the card; nothing for a part that the player hasn't upgraded yet
};

// Goes up from the given rank and stops at the first one for which find has a value, so the caller
// must pass the first rank to have all of them searched. Without a hit the first rank comes back
// with no value, which callers treat as not upgraded.
OwnedRank FindOwnedRank(const WeaponPartCardDefinition& firstRank, const FindCardValue& find)
{
    for (const WeaponPartCardDefinition* rank = &firstRank; rank; rank = rank->GetNext())
        if (const std::optional<std::int64_t> value = find(rank->friendlyID))
            return {*rank, value};
    return {firstRank, std::nullopt};
}

template<class Condition>
OwnedWeaponPart FindOwnedPart(std::string_view baseID, Condition condition)
{
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(baseID);
    if (!weapon)
        return {};
    const auto part = std::ranges::find_if(weapon->GetParts(), [&](const WeaponPartCardDefinition* each) { return condition(*each); });
    if (part == weapon->GetParts().end())
        return {};
    const OwnedRank owned = FindOwnedRank(**part, FindOwnCardValue);
    // A rank that begins at level 10 with a card value of 3 gives level 13. Without a card the
    // level is 0, whatever the first rank's own level says.
    return {*part, &owned.definition, owned.value ? owned.definition.level + *owned.value : 0};
}

/// Each level makes an upgrade dearer by the same factor.
std::string FormatPrice(const WeaponPartCardDefinition& part, float level, float rounding)
{
    const std::optional<CardAmount> cost = CardAmount::ReadFirst(part.levelUpCost);
    if (!cost)
        return "";
    // A cost of 50 with an increment of 10 is 50 * 1.1^3 = 66.55 at level 3. A rounding of 0.5
    // makes that 67, and 0 cuts it to 66.
    const float price = std::pow(1 + part.costIncrement / 100, level) * static_cast<float>(cost->count);
    return CardAmount{cost->friendlyID, ToInteger<std::int64_t>(std::floor(rounding + price))}.ToText();
}

/// As it is shown: accuracy in per cent.
float GetShownStat(const WeaponPartCardDefinition& part, std::int32_t level)
{
    auto stat = WeaponStatID::Damage;
    // The loop has no break, so of several stats above zero the last in the enum's order counts.
    // Damage stands in if there is none.
    for (std::int32_t id = 0; id < static_cast<std::int32_t>(WeaponStatID::None); ++id)
        if (part.GetStat(static_cast<WeaponStatID>(id)) > 0)
            stat = static_cast<WeaponStatID>(id);
    return part.GetStat(stat, level) * (stat == WeaponStatID::Stability ? 100.f : 1.f);
}

} // namespace

OwnedWeaponPart GetWeaponPartCard(std::string_view baseWeaponFID, std::string_view partType)
{
    return FindOwnedPart(baseWeaponFID, [&](const WeaponPartCardDefinition& part) { return part.wpart == partType; });
}

OwnedWeaponPart GetWeaponPartCard(std::string_view baseWeaponFID, WeaponStatID statID)
{
    return FindOwnedPart(baseWeaponFID, [&](const WeaponPartCardDefinition& part) { return part.GetStat(statID) > 0; });
}

const WeaponPartCardDefinition* GetPartDefForStat(std::string_view baseID, WeaponStatID statID)
{
    return GetWeaponPartCard(baseID, statID).rank;
}

const WeaponPartCardDefinition* GetPartDefFromType(std::string_view baseID, std::string_view partType)
{
    return GetWeaponPartCard(baseID, partType).rank;
}

const WeaponPartCardDefinition& GetOwnedRank(const WeaponPartCardDefinition& firstRank)
{
    return FindOwnedRank(firstRank, FindOwnCardValue).definition;
}

std::int32_t GetPartLevel(const WeaponPartCardDefinition& partDef)
{
    // Counts the card of exactly this rank, without a search along the chain, so the caller should
    // pass the rank that the player has.
    return static_cast<std::int32_t>(partDef.level + ProfileManager::Instance()->Commodity(partDef.friendlyID));
}

std::int32_t GetPartMaxLevel(const WeaponPartCardDefinition& partDef)
{
    // The top rank's starting level is the cap; there are no further levels within that rank.
    return partDef.GetTopRank().level;
}

std::string GetPartLevelUpCost(const WeaponPartCardDefinition& partDef, std::int32_t currLevel)
{
    // The exponent is the level reached so far, so the first upgrade, from level 0, costs the base
    // price. At the top level there is nothing to buy and the text is empty.
    return currLevel < GetPartMaxLevel(partDef) ? FormatPrice(partDef, static_cast<float>(currLevel), 0.5f) : "";
}

std::int32_t GetPartLevelUpSeconds(const WeaponPartCardDefinition& partDef, std::int32_t currLevel)
{
    return GetPartLevelUpSeconds(partDef, currLevel, VIPManager::Instance()->GetWeaponUpgradeInc(false));
}

std::int32_t GetPartLevelUpSeconds(const WeaponPartCardDefinition& partDef, std::int32_t currLevel, float weaponUpgradeInc)
{
    const WeaponCardDefinition* weapon = partDef.GetBaseWeapon();
    // A negative level turns into a huge index here and then fails the size check below, which
    // gives 0 seconds.
    const auto level = static_cast<std::size_t>(currLevel);
    if (!weapon || currLevel >= GetPartMaxLevel(partDef) || level >= weapon->deliveryTimes.size())
        return 0;
    const auto faster = ToInteger<std::int64_t>(RoundHalfToEven(weaponUpgradeInc));
    // With 20 per cent, 3600 seconds become 80 * 3600 / 100 = 2880. The clamp keeps the time from
    // going below zero or above the plain delivery time, and multiplying before dividing keeps the
    // precision.
    return static_cast<std::int32_t>((100 - std::clamp<std::int64_t>(faster, 0, 100)) * weapon->deliveryTimes[level] / 100);
}

std::string GetPartLevelUpCostImmediate(const WeaponPartCardDefinition& partDef, std::int32_t currLevel)
{
    const std::string price = GetPartLevelUpCost(partDef, currLevel);
    const std::optional<CardAmount> cost = CardAmount::Read(price);
    if (!cost)
        return "";
    const std::int64_t forCost = MetaConstsManager::CommodityToHard(cost->friendlyID, cost->count);
    // The time is the one already shortened for a VIP, so he also pays less for skipping it.
    const std::int64_t forTime = MetaConstsManager::TimeToHard(std::chrono::seconds(GetPartLevelUpSeconds(partDef, currLevel)));
    // A negative result from either conversion means no price at all, so it must not enter the
    // sum.
    return forCost < 0 || forTime < 0 ? "" : CardAmount{ProfileManager::commodityHardS, forCost + forTime}.ToText();
}

ServerTime::Span GetPartTimeToLevelUp(const WeaponPartCardDefinition& partDef)
{
    const SharedCard card = ProfileManager::Instance()->FindCard(partDef.friendlyID);
    return card && card->ValidTimeTillUpgrade() ? card->TimeTillUpgrade() : ServerTime::Span::zero();
}

std::optional<ServerTime> FindNextPartUpgrade()
{
    std::optional<ServerTime> next;
    for (const SharedCard& part : ProfileManager::Instance()->WeaponPartCards())
        if (part->ValidTimeTillUpgrade() && (!next || *part->levelUpTime < *next))
            next = *part->levelUpTime;
    return next;
}

float GetPartLevelUpNextStat(const WeaponPartCardDefinition& partDef, std::int32_t level)
{
    return GetShownStat(partDef, level + 1);
}

float GetPartLevelUpStatIncrease(const WeaponPartCardDefinition& partDef, std::int32_t level)
{
    // Both values are rounded before subtracting, so the increase fits the whole numbers: from
    // 10.4 to 11.6 it is 12 - 10 = 2, not 1.
    return static_cast<float>(RoundHalfToEven(GetShownStat(partDef, level + 1)) - RoundHalfToEven(GetShownStat(partDef, level)));
}

std::int64_t GetPartWeaponPoints(const WeaponPartCardDefinition& firstRank, const FindCardValue& find)
{
    const OwnedRank owned = FindOwnedRank(firstRank, find);
    const WeaponPartCardDefinition& rank = owned.definition;
    const WeaponPartCardDefinition* next = rank.GetNext();
    // Without a card or a next rank there is nothing to interpolate towards, and two ranks with
    // the same level would mean a division by zero.
    if (!owned.value || !next || next->level == rank.level)
        return rank.weaponPoints;
    const auto rise = static_cast<float>(std::int64_t(next->weaponPoints) - rank.weaponPoints);
    const auto steps = static_cast<float>(std::int64_t(next->level) - rank.level);
    // Points grow evenly between two ranks: from 100 to 200 over 10 levels, a card value of 3
    // gives 100 + 100 * 3 / 10 = 130.
    return rank.weaponPoints + ToInteger<std::int64_t>(RoundHalfToEven(rise * static_cast<float>(*owned.value) / steps));
}

// The result is a share, not per cent: 15 of 60 levels give 0.25. A weapon that the player doesn't
// have counts as 0.
float GetWeaponTotalUpgradePercent(const WeaponCardDefinition& wepDef)
{
    if (!ProfileManager::Instance()->HasCard(wepDef.friendlyID))
        return 0;
    std::int64_t levels = 0;
    std::int64_t top = 0;
    for (const WeaponPartCardDefinition* part : wepDef.GetParts()) {
        // Ends the loop rather than skipping one part, so the parts after this one don't count
        // either. The result thus depends on the order of GetParts.
        if (part->wpart == "thermal")
            break;
        const OwnedRank owned = FindOwnedRank(*part, FindOwnCardValue);
        levels += owned.value ? owned.definition.level + *owned.value : 0;
        top += GetPartMaxLevel(*part);
    }
    return top < 1 ? 0 : static_cast<float>(levels) / static_cast<float>(top);
}

std::string GetLevelUpCost(const MetaCard& weaponPart)
{
    const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(weaponPart.fID);
    // Cuts off the fraction of the price, where GetPartLevelUpCost rounds to the nearest.
    return part && weaponPart.value >= 1 ? FormatPrice(*part, static_cast<float>(weaponPart.value), 0) : "";
}

bool GetIsWeaponLevelSystemEnabled()
{
    // The order matters: the constants are read only once they are loaded.
    return MetaConstsManager::isLoaded && MetaConstsManager::metaConsts->uiShowWeaponLevels;
}

bool GetShowWeaponLevel(const MetaCard& weaponCard)
{
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponCard.fID);
    // The weapon must be known before its levelBuffID is read, and the buff is looked up only when
    // that ID isn't empty.
    return GetIsWeaponLevelSystemEnabled() && weaponCard.value >= 1 && weapon && !weapon->levelBuffID.empty() &&
           BuffManager::Instance()->GetWeaponLevelBuff(weapon->levelBuffID);
}

std::string GetResolvedWeaponNameText(std::string_view id)
{
    return TextManager::Msg(fmt::format("TX_WeaponName_{}", id));
}
