#include "cards/TimedCard.h"
#include "standin/ContentCheck.h"

namespace
{

const RecordCheck<PurchaseItem> purchases("Purchase.JSON", [](ContentMistakes& mistakes, const PurchaseItem& item) {
    mistakes.id = item.id;
    mistakes.ExpectCards("costs", item.costs, true);
    for (const std::string& each : item.items) {
        const std::optional<TimedCard> timed = TimedCard::Read(each);
        const std::string card = timed ? std::string(timed->friendlyID) : each;
        if (std::ranges::count(mistakes.content.gachas, card, &GachaManager::SSGachaInfo::name) == 0)
            mistakes.ExpectCards("items", {card}, false);
    }
});

const RecordCheck<GachaManager::SSGachaInfo> gachas("Gacha.JSON", [](ContentMistakes& mistakes, const GachaManager::SSGachaInfo& gacha) {
    mistakes.id = gacha.name;
    mistakes.ExpectText("TX_Gacha_" + gacha.name);
    mistakes.Expect(std::ranges::count(mistakes.content.decks, gacha.deckOverride, &GachaManager::GachaDeck::name) > 0, "override", "deck",
                    gacha.deckOverride);
    for (const std::string& commodity : gacha.commodities)
        if (const auto item = GachaManager::CommodityItem::Build(commodity))
            mistakes.Expect(mistakes.content.catalogue.Find(item->type), "commodities", "card", item->type);
        else
            mistakes.Report("commodities", fmt::format("{} is no amount", commodity));
});

const RecordCheck<GachaManager::GachaDeck> decks("GachaDecks.JSON", [](ContentMistakes& mistakes, const GachaManager::GachaDeck& deck) {
    mistakes.id = deck.name;
    mistakes.ExpectCards("regions", deck.GetCards(std::numeric_limits<std::int64_t>::max()), false);
});

} // namespace
