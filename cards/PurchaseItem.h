// PurchaseItem.h: what players buy for the game's own currencies. The server takes the cost and gives the cards; the client only shows
// both.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

class IDataFileProvider;

struct PurchaseItem {
    REFLECTED(PurchaseItem)

    std::vector<std::string> items; ///< the friendly ids of its cards
    std::vector<std::string> visibilityCriteria;
    std::vector<std::string> costs; ///< "commodityCash:50"; the first is what it costs
    std::string id;                 ///< by which it is bought
    std::string context;            ///< tells apart those that sell the same card
    bool discountWeapon = false;
    std::string cardIcon;

    /// What it costs, or empty.
    std::string_view Commodity() const { return costs.empty() ? std::string_view() : costs.front(); }
    /// How much of that it costs, by the first cost whose name contains it. notFound if that is none, or no number.
    std::int64_t CommodityCost(std::string_view commodity, std::int64_t notFound) const;

    static constexpr std::int64_t goldCostNotFound = 99'999'999, cashCostNotFound = 99'999'999, tokenCostNotFound = 99'999'999;
    std::int64_t GoldCost() const { return CommodityCost("commodityGold", goldCostNotFound); }
    std::int64_t CashCost() const { return CommodityCost("commodityCash", cashCostNotFound); }
    std::int64_t TokenCost() const { return CommodityCost("commodityToken", tokenCostNotFound); }
    // Whether it has such a price. The player may have less, or nothing at all.
    bool CanBuyWithGold() const { return GoldCost() != goldCostNotFound; }
    bool CanBuyWithCash() const { return CashCost() != cashCostNotFound; }
    bool CanBuyWithTokens() const { return TokenCost() != tokenCostNotFound; }
};

/// What is for sale. Items stay until the next load.
class MetaPurchaseManager
{
public:
    using Items = std::vector<const PurchaseItem*>;

    /// Requests the file.
    static void LoadData(IDataFileProvider& provider);
    static void SetPurchaseItems(std::vector<PurchaseItem> items);

    static const std::vector<PurchaseItem>& GetPurchaseItems();
    /// Null if there is none. Of two with the same id it is the last.
    static const PurchaseItem* GetPurchaseItem(std::string_view uid);
    /// Those that bring the card, in the order of the file.
    static const Items& GetPurchaseItemsByCardID(std::string_view friendlyID);
    static Items GetPurchaseItemsByCardIDAndContext(std::string_view friendlyID, std::string_view context);
};

/// Whether a card that isn't for sale counts as sold out: from that day on, such as "2024-03-01", or always without one.
bool CountsAsSoldOut(std::string_view hintDate);
