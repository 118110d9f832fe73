// What players buy, and what they get for adverts.
#include "standin/CardRules.h"
#include "standin/StandIn.h"

namespace
{

/// Those that the player has bought.
std::vector<std::string> GetConsumedOffers(ServerPlayer& player)
{
    return player.profile["ConsumedOffers"].As<std::vector<std::string>>();
}

/// Null if there is none left.
const MetaOffer* FindOffer(ServerMessage& message, const ServerShop& shop, const std::string& type, std::span<const std::string> ignored)
{
    const std::vector<std::string> consumed = GetConsumedOffers(message.player);
    const std::vector<MetaOffer>* offers = shop.offers.TryGet(type);
    if (!offers)
        return nullptr;
    // The first offer in the shop's order wins: with offers a, b and c, where a is bought and b is
    // ignored, the answer is c.
    const auto offer = std::ranges::find_if(*offers, [&](const MetaOffer& each) {
        return std::ranges::count(ignored, each.iD) == 0 && std::ranges::count(consumed, each.iD) == 0;
    });
    // The pointer goes into the shop's own list, so it holds only as long as the shop does.
    return offer == offers->end() ? nullptr : &*offer;
}

void Purchase(ServerMessage& message, std::int64_t times)
{
    // 1 and 1000 pass, 0 and 1001 don't. This isn't a ServerRefusal, so the game reads "Server
    // refused" and the text goes to no reply.
    if (times < 1 || times > 1000)
        throw std::out_of_range("Nobody buys so many.");
    CardRules(message).Buy(message.s.at(0), times);
}

const MessageRegistration purchaseItem("PurchaseItem", [](ServerMessage& message) { Purchase(message, 1); });
const MessageRegistration purchaseItems("PurchaseItemMultiple", [](ServerMessage& message) { Purchase(message, message.i.at(0)); });

const MessageRegistration purchaseEnergy("PurchaseEnergy", [](ServerMessage& message) {
    CardRules rules(message);
    const std::string& kind = message.s.at(0);
    const MetaConsts& consts = rules.GetConsts();
    // A kind that is neither of the two gets the cost of ordinary energy here, even if it is no
    // energy at all. The check below turns that away before anything is paid.
    const std::vector<std::string>& cost = kind == "commodityPvPEnergy"     ? consts.pvpEnergyCost
                                           : kind == "commodityEventEnergy" ? consts.eventEnergyCost
                                                                            : consts.energyCost;
    if (cost.empty() || !MetaCard::IsEnergy(kind))
        throw ServerRefusal("GracefulFail:This isn't for sale");
    rules.Pay(cost.front(), message.i.at(0));
    rules.Give(kind, message.i.at(0));
});

const MessageRegistration getOffer("Offer", [](ServerMessage& message) {
    const CardRules rules(message);
    // The first text is the type, and the others are ids to pass over. If nothing is left, the
    // reply has no record of an offer.
    if (const MetaOffer* offer = FindOffer(message, rules.GetShop(), message.s.at(0), std::span(message.s).subspan(1)))
        message.ReplyRecord(*offer);
});
const MessageRegistration getOffers("Offers", [](ServerMessage& message) {
    const CardRules rules(message);
    std::vector<MetaOffer> offers;
    for (const std::string& type : message.s) { // The game knows by its place of what type one is.
        const MetaOffer* offer = FindOffer(message, rules.GetShop(), type, {});
        // An empty offer fills the gap. If the second of three types has nothing left, the third
        // is still at index 2.
        offers.push_back(offer ? *offer : MetaOffer());
    }
    message.ReplyRecord(offers);
});
/// The real server counts them.
const MessageRegistration clickOffer("OfferClick", [](ServerMessage&) {});
const MessageRegistration buyOffer("OfferBuy", [](ServerMessage& message) {
    CardRules rules(message);
    std::vector<std::string> consumed = GetConsumedOffers(message.player);
    // The message names the offer but not its type, so the lists of the types are searched in turn
    // until one has it.
    for (const auto& [type, offers] : rules.GetShop().offers) {
        const auto offer = std::ranges::find(offers, message.s.at(0), &MetaOffer::iD);
        // An offer that was bought before counts as absent, so buying it again ends at the refusal
        // below and costs nothing.
        if (offer == offers.end() || std::ranges::count(consumed, offer->iD) > 0)
            continue;
        rules.Pay(offer->cost);
        for (const std::string& reward : offer->rewards)
            rules.Give(reward);
        consumed.push_back(offer->iD);
        // The list above is a copy, so the purchase counts only once the longer list is written
        // back. From then on FindOffer passes over this id.
        message.player.profile["ConsumedOffers"] = JsonValue::List(consumed.begin(), consumed.end());
        return;
    }
    throw ServerRefusal("GracefulFail:There is no such offer");
});

const MessageRegistration getLootProbabilities("LootProbQ", [](ServerMessage& message) {
    if (const std::optional<MetaLootBoxProbs> chances = CardRules(message).GetChances(message.s.at(0)))
        message.ReplyRecord(*chances);
});

const MessageRegistration rewardAdvert("Advert", [](ServerMessage& message) {
    CardRules rules(message);
    const std::vector<std::string>* rewards = rules.GetShop().adverts.TryGet(message.s.at(0));
    // An advert that is known but has an empty list is not refused: it just gives nothing.
    if (!rewards)
        throw ServerRefusal("GracefulFail:There is no reward for this advert");
    for (const std::string& reward : *rewards)
        rules.Give(reward);
});

} // namespace
