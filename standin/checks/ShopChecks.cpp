/*
 * Looks for names in the purchases, gachas and gacha decks that lead nowhere. Each check is a
 * constant that ties a file's name to a function for one record. That function sets mistakes.id
 * before it checks anything, so that what it reports can be traced to the record.
 */
#include <numeric>

#include "cards/TimedCard.h"
#include "standin/ContentCheck.h"

namespace
{

const RecordCheck<PurchaseItem> purchases("Purchase.JSON", [](ContentMistakes& mistakes, const PurchaseItem& item) {
    mistakes.id = item.id;
    mistakes.ExpectCards("costs", item.costs, true);
    for (const std::string& each : item.items) {
        // A timed card's text holds more than an id, so only its friendlyID is looked up; other
        // texts are taken whole.
        const std::optional<TimedCard> timed = TimedCard::Read(each);
        const std::string card = timed ? std::string(timed->friendlyID) : each;
        // An item may name a gacha instead of a card, so only what isn't a gacha must be a card.
        if (std::ranges::count(mistakes.content.gachas, card, &GachaManager::SSGachaInfo::name) == 0)
            mistakes.ExpectCards("items", {card}, false);
    }
});

const RecordCheck<GachaManager::SSGachaInfo> gachas("Gacha.JSON", [](ContentMistakes& mistakes, const GachaManager::SSGachaInfo& gacha) {
    mistakes.id = gacha.name;
    mistakes.ExpectText("TX_Gacha_" + gacha.name);
    mistakes.Expect(mistakes.content.decks, "override", "deck", gacha.deckOverride, &GachaManager::GachaDeck::name);
    // Ten times 0.1f adds up to slightly more than 1, so sums up to 1.001 pass.
    constexpr float rounding = 0.001f;
    if (std::accumulate(gacha.random.begin(), gacha.random.end(), 0.f) > 1 + rounding)
        mistakes.Report("random", "these chances are more than 1 in all");
    for (const std::string& commodity : gacha.commodities)
        if (const auto item = GachaManager::CommodityItem::Build(commodity))
            mistakes.ExpectCard("commodities", "card", item->type);
        else
            mistakes.Report("commodities", fmt::format("{} is no amount", commodity));
});

const RecordCheck<GachaManager::GachaDeck> decks("GachaDecks.JSON", [](ContentMistakes& mistakes, const GachaManager::GachaDeck& deck) {
    mistakes.id = deck.name;
    mistakes.ExpectCards("regions", deck.GetCards(std::numeric_limits<std::int64_t>::max()), false);
});

} // namespace
