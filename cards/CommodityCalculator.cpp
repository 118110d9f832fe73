/*
 * Adds up amounts by commodity, and compares the totals with what the player holds. The free
 * functions first merge a list through the calculator, then list what is lacking or turn it into
 * prices in the hard currency.
 */
#include "cards/CommodityCalculator.h"

#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Amounts come from outside, and may be anything.
std::int64_t Sum(std::int64_t a, std::int64_t b)
{
    std::int64_t sum = 0;
    if (!__builtin_add_overflow(a, b, &sum))
        return sum;
    // A sum overflows only if both have the same sign, so that of b tells which limit to stay at.
    return b > 0 ? std::numeric_limits<std::int64_t>::max() : std::numeric_limits<std::int64_t>::min();
}

// Needs merged totals. Two costs of 60 cash each look payable with 100 held, but together they are
// 120, and 20 are missing.
std::vector<CardAmount> FindMissing(const CommodityCalculator& costs)
{
    std::vector<CardAmount> missing;
    for (const auto& [type, cost] : costs.GetTotals())
        if (const std::int64_t held = ProfileManager::Instance()->Commodity(type); cost > held)
            missing.push_back({type, cost - held});
    return missing;
}

} // namespace

void CommodityCalculator::Add(std::string_view type, std::int64_t amount)
{
    // An amount of 0 creates an entry too, which HasTotal then finds.
    std::int64_t& total = mapTypeToValue[type];
    total = Sum(total, amount);
}

void CommodityCalculator::Add(std::string_view commodity)
{
    if (const std::optional<CardAmount> amount = CardAmount::Read(commodity))
        Add(amount->friendlyID, amount->count);
}

void CommodityCalculator::Add(const std::vector<std::string>& commodities)
{
    for (const std::string& commodity : commodities)
        Add(commodity);
}

void CommodityCalculator::Add(const CommodityCalculator& other)
{
    // Totals of 0 aren't carried over, so HasTotal may differ between the two. Adding a calculator
    // to itself doubles it: 100 becomes 200.
    for (const auto& [type, total] : Map(other.mapTypeToValue)) // Which may be this one.
        if (total != 0)
            Add(type, total);
}

std::vector<std::string> CommodityCalculator::FetchTotals() const
{
    std::vector<std::string> totals;
    for (const auto& [type, total] : mapTypeToValue)
        if (total != 0)
            totals.push_back(CardAmount{type, total}.ToText());
    return totals;
}

std::string CommodityCalculator::FetchTotal(std::string_view type) const
{
    return CardAmount{type, FetchTotalValue(type)}.ToText();
}

std::int64_t CommodityCalculator::FetchTotalValue(std::string_view type) const
{
    const std::int64_t* total = mapTypeToValue.TryGet(type);
    return total ? *total : 0;
}

CardAmount CommodityCalculator::FetchLargestTotal() const
{
    // If all totals are below 0, this is the one closest to 0, not an empty amount.
    const auto largest = std::ranges::max_element(mapTypeToValue, {}, [](const auto& entry) { return entry.second; });
    return largest == mapTypeToValue.end() ? CardAmount() : CardAmount{largest->first, largest->second};
}

std::vector<std::string> MergeCommoditiesList(const std::vector<std::string>& commodities)
{
    std::vector<std::string> merged;
    for (const auto& [type, total] : CommodityCalculator(commodities).GetTotals())
        merged.push_back(CardAmount{type, total}.ToText());
    return merged;
}

std::vector<std::string> MissingCommoditiesList(const std::vector<std::string>& costs)
{
    const CommodityCalculator merged(costs);
    std::vector<std::string> missing;
    for (const CardAmount& amount : FindMissing(merged))
        missing.push_back(amount.ToText());
    return missing;
}

Map<std::string, std::int64_t> MissingCommoditiesToHardMap(const std::vector<std::string>& costs)
{
    const CommodityCalculator merged(costs);
    Map<std::string, std::int64_t> prices;
    // Only the missing part is priced, not the whole cost.
    for (const CardAmount& amount : FindMissing(merged))
        prices[amount.friendlyID] = MetaConstsManager::CommodityToHard(amount.friendlyID, amount.count);
    return prices;
}

std::int64_t MissingCommoditiesToHard(const std::vector<std::string>& costs)
{
    std::int64_t total = 0;
    for (const auto& [type, price] : MissingCommoditiesToHardMap(costs)) {
        // Must come before the sum, where -1 would pass for a price and lower the total. One such
        // price decides the outcome, whatever the others are. If nothing is missing, the result is
        // 0.
        if (price < 0)
            return -1;
        total = Sum(total, price);
    }
    return total;
}
