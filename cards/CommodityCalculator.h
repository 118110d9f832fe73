// CommodityCalculator.h: adds up costs and rewards, such as "commodityCash:100", and finds what the player lacks.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"
#include "player/CardAmount.h"

/// What isn't a commodity with its amount is left out. Listings are in the order in which the commodities first came.
class CommodityCalculator
{
public:
    CommodityCalculator() = default;
    explicit CommodityCalculator(const std::vector<std::string>& commodities) { Add(commodities); }

    void Reset() { mapTypeToValue.clear(); }
    void Add(std::string_view commodity);
    void Add(const std::vector<std::string>& commodities);
    void Add(const CommodityCalculator& other);

    /// Without those that came to 0.
    std::vector<std::string> FetchTotals() const;
    const Map<std::string, std::int64_t>& GetTotals() const { return mapTypeToValue; }

    /// Whether any was added, or that one, whatever it came to.
    bool HasTotal() const { return !mapTypeToValue.empty(); }
    bool HasTotal(std::string_view type) const { return mapTypeToValue.contains(type); }
    /// 0 for one that wasn't added.
    std::string FetchTotal(std::string_view type) const;
    std::int64_t FetchTotalValue(std::string_view type) const;

    /// The largest total, and the first of equal ones. Without a type, and 0, if there is none.
    CardAmount FetchLargestTotal() const;

private:
    void Add(std::string_view type, std::int64_t amount);

    Map<std::string, std::int64_t> mapTypeToValue;
};

/// What the costs come to, also those of 0.
std::vector<std::string> MergeCommoditiesList(const std::vector<std::string>& commodities);
/// By how much the costs exceed what the player has. Empty if he can pay.
std::vector<std::string> MissingCommoditiesList(const std::vector<std::string>& costs);
/// What that costs in the hard currency, which only buys cash and gold: all others count as 0. -1 for more than the server sells.
Map<std::string, std::int64_t> MissingCommoditiesToHardMap(const std::vector<std::string>& costs);
/// For all together. -1 if one of them is.
std::int64_t MissingCommoditiesToHard(const std::vector<std::string>& costs);
