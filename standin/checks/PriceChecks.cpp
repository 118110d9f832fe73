// Offers are cheaper than the same things one by one, and the price that is crossed out on them is no higher than what these cost. On the
// shelves of the shop, a large pack is no dearer than small ones, also while these are on sale.
#include <limits>

#include "cards/FriendlyIDData.h"
#include "engine/NumberText.h"
#include "frontend/store/offers/OfferMeta.h"
#include "player/CardAmount.h"
#include "player/CardStore.h"
#include "standin/CardRules.h"
#include "standin/ContentCheck.h"
#include "standin/DataTimes.h"

namespace
{

/// What is only a tile on a shelf of the shop promises nothing.
bool IsPraised(const ServerOffer& offer)
{
    return !OfferMeta::Read(offer.meta).offerLayout.empty();
}

class PriceList
{
public:
    PriceList(const CardCatalogue& catalogue, const ServerShop& shop, const std::vector<PurchaseItem>& purchases) : catalogue(catalogue)
    {
        for (const PurchaseItem& purchase : purchases)
            if (!purchase.costs.empty())
                Add(purchase.id, purchase.costs.front(), purchase.items);
        for (const auto& [type, offers] : shop.offers)
            for (const ServerOffer& offer : offers)
                if (offer.isRepeatable || !IsPraised(offer)) // Others come when it suits them.
                    Add(offer.iD, offer.cost, offer.rewards);
    }

    /// Of all that is in the offer, from other sellers. Infinite if one of these things is nowhere else.
    double AddUp(const ServerOffer& offer) const
    {
        const std::string_view currency = CardStore::TrimFriendly(offer.cost);
        double sum = 0;
        for (const std::string& reward : offer.rewards) {
            const double count = Count(reward);
            sum += count * GetPrice(CardStore::TrimFriendly(reward), currency, offer.iD, IsPraised(offer) ? infinity : count);
        }
        return sum;
    }

private:
    static constexpr double infinity = std::numeric_limits<double>::infinity();

    struct Price {
        std::string_view seller, currency;
        double each;
        double atOnce; ///< so many he sells
    };

    double Count(const std::string& item) const
    {
        const std::optional<CardAmount> amount = CardAmount::Read(item);
        const CardDefinition* card = amount ? catalogue.Find(amount->friendlyID) : nullptr;
        return amount ? static_cast<double>(amount->count) + (card && FriendlyIDData::HasDuplicates(*card)) : 1;
    }

    /// Who buys several things for one of them has paid that for it.
    void Add(std::string_view seller, const std::string& cost, const std::vector<std::string>& items)
    {
        for (const std::string& item : items)
            if (const double price = Count(cost), count = Count(item); price > 0 && count > 0)
                prices[CardStore::TrimFriendly(item)].push_back({seller, CardStore::TrimFriendly(cost), price / count, count});
    }

    /// Of one, from who sells no more at once, also if the currency has to be changed first.
    double GetPrice(std::string_view item, std::string_view currency, std::string_view exceptSeller, double mostAtOnce) const
    {
        double lowest = item == currency ? 1 : infinity;
        if (const auto known = prices.find(item); known != prices.end())
            for (const Price& price : known->second)
                if (price.seller != exceptSeller && price.atOnce <= mostAtOnce)
                    lowest = std::min(lowest, price.each * GetRate(price.currency, currency, exceptSeller));
        return lowest;
    }
    double GetRate(std::string_view wanted, std::string_view currency, std::string_view exceptSeller) const
    {
        double lowest = wanted == currency ? 1 : infinity;
        if (const auto known = prices.find(wanted); known != prices.end())
            for (const Price& price : known->second)
                if (price.currency == currency && price.seller != exceptSeller)
                    lowest = std::min(lowest, price.each);
        return lowest;
    }

    const CardCatalogue& catalogue;
    std::map<std::string_view, std::vector<Price>> prices; ///< by what is sold
};

const ContentCheck check([](ContentMistakes& mistakes) {
    const std::filesystem::path file = mistakes.folder.parent_path() / "server/Shop.json";
    if (!std::filesystem::exists(file) || mistakes.content.catalogue.GetAll().empty()) // Some tests have no cards.
        return;
    const auto shop = ReadWithTimes<ServerShop>(file, std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now()));
    const PriceList prices(mistakes.content.catalogue, shop, mistakes.content.purchases);
    mistakes.file = "server/Shop.json";
    for (const auto& [type, offers] : shop.offers)
        for (const ServerOffer& offer : offers) {
            const std::optional<CardAmount> cost = CardAmount::Read(offer.cost);
            if (!cost)
                continue;
            mistakes.id = offer.iD;
            const double oneByOne = prices.AddUp(offer);
            constexpr double rounding = 1e-6;
            const auto price = static_cast<double>(cost->count);
            if (IsPraised(offer) ? price >= oneByOne : price > oneByOne + rounding)
                mistakes.Report("Cost", fmt::format("one by one, its content costs {:.1f}", oneByOne));
            const auto crossedOut = FromText<std::int64_t>(OfferMeta::Read(offer.meta).originalPrice);
            if (crossedOut && static_cast<double>(*crossedOut) > std::ceil(oneByOne))
                mistakes.Report("Meta", fmt::format("op: one by one, its content costs {:.1f}", oneByOne));
        }
});

} // namespace
