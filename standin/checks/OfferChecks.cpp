/*
 * Checks what the store shows and sells: the offers in server/Shop.json, the packs, the weapons'
 * links to packs and the schedule of the packs. Offers and packs share CheckMeta for their
 * layouts, skins and texts. The offers are also weighed against each other, by adding up what each
 * one brings and costs in cash and diamonds, to find a way of buying that ends with more than it
 * began with.
 */
#include "cards/CardEventManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Files.h"
#include "frontend/store/offers/OfferMeta.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "server/GlobalVersion.h"
#include "standin/CardRules.h"
#include "standin/ContentCheck.h"
#include "standin/DataTimes.h"

namespace
{

/// Also of packs, which are shown like offers.
void CheckMeta(ContentMistakes& mistakes, const char* field, const std::string& text)
{
    const OfferMeta meta = OfferMeta::Read(text);
    // The layouts are outside the data folder, in templates beside it, while the skins are inside.
    const std::filesystem::path layouts = mistakes.folder / "../templates/offers", skins = mistakes.folder / "Common/UI/Skins";
    // Empty names aren't skipped here, unlike those of the texts below: an empty one is looked for
    // as ".json" and reported if there is no such file.
    for (const std::string& layout : {meta.fullScreenLayout, meta.panelLayout, meta.buttonLayout, meta.offerLayout})
        mistakes.Expect(std::filesystem::exists(layouts / (layout + ".json")), field, "layout", layout);
    for (const std::string& skin : {meta.fullScreenSkin, meta.panelSkin, meta.buttonSkin, meta.offerSkin})
        mistakes.Expect(std::filesystem::exists(skins / (skin + ".json")), field, "skin", skin);
    mistakes.ExpectCards(field, meta.exampleRewards, false);
    // The prefix is put before what the meta gives: a titleText of "Sale" needs
    // TX_OFFER_Title_Sale.
    for (const auto& [prefix, end] : {std::pair("Title", meta.titleText), std::pair("Button", meta.buttonText),
                                      std::pair("Offer", meta.offerText), std::pair("Rosette", meta.rosetteText)})
        if (!end.empty())
            mistakes.ExpectText(fmt::format("TX_OFFER_{}_{}", prefix, end));
    // A "!" counts as no key here, just like an empty text.
    for (const std::string& end : {meta.panelText1, meta.panelText2, meta.panelText3, meta.panelText4, meta.panelText5, meta.panelText6})
        if (!end.empty() && end != "!")
            mistakes.ExpectText("TX_OFFER_Panel_" + end);
    for (const std::string& end :
         {meta.fullScreenText1, meta.fullScreenText2, meta.fullScreenText3, meta.fullScreenText4, meta.fullScreenText5})
        if (!end.empty())
            mistakes.ExpectText("TX_OFFER_Dialog_" + end);
}

/// What it brings of a currency, less what it costs of it, if the buyer's cartel is full and all others there get their gifts.
double GetGain(const ServerOffer& offer, std::string_view currency, std::int32_t others)
{
    // Gives 0 for other cards and for a text that can't be read, so each reward can be added
    // without a test.
    const auto count = [](const std::string& text, std::string_view friendlyID) {
        const std::optional<CardAmount> amount = CardAmount::Read(text);
        return amount && amount->friendlyID == friendlyID ? static_cast<double>(amount->count) : 0;
    };
    // The gift has CG after "commodity": for a currency "commodityX" it is "commodityCGX". The
    // currency has to begin with that word, as its length is cut off unseen.
    const std::string gift = fmt::format("commodityCG{}", currency.substr(std::string_view("commodity").size()));
    double gain = -count(offer.cost, currency);
    // With a cost of 100, a reward of 40, a gift of 2 and 49 others, the gain is -100 + 40 + 98 =
    // 38.
    for (const std::string& reward : offer.rewards)
        gain += count(reward, currency) + others * count(reward, gift);
    return gain;
}

const ContentCheck offers([](ContentMistakes& mistakes) {
    const std::filesystem::path file = mistakes.folder.parent_path() / "server/Shop.json";
    if (!std::filesystem::exists(file) || mistakes.content.catalogue.GetAll().empty()) // Some tests have no cards.
        return;
    // Without the file of constants, others is 0 and gifts to the cartel count for nothing.
    const std::optional<std::string> consts = Files::Read(mistakes.folder / GlobalVersion::TweakFileName());
    const std::int32_t others = consts ? FromJson<MetaConsts>(*consts).cartelMaxMembers - 1 : 0;
    mistakes.file = "server/Shop.json";
    double mostCash = 0;                                         // For a diamond.
    // Starts at infinity, so that nothing is reported at the end if no offer sells diamonds for
    // cash.
    double leastPrice = std::numeric_limits<double>::infinity(); // Of one, in cash.
    const auto now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
    // The loop binds to a member of the shop just read, which keeps the whole shop alive until it
    // ends.
    for (const auto& [type, list] : ReadWithTimes<ServerShop>(file, now).offers)
        for (const ServerOffer& offer : list) {
            mistakes.id = offer.iD;
            mistakes.ExpectCards("Cost", {offer.cost}, true);
            mistakes.ExpectCards("Rewards", offer.rewards, false);
            CheckMeta(mistakes, "Meta", offer.meta);
            const double cash = GetGain(offer, ProfileManager::commodityCashS, others);
            const double hard = GetGain(offer, ProfileManager::commodityHardS, others);
            const std::string_view currency = CardStore::TrimFriendly(offer.cost);
            // Only what can be bought again and again, and is paid in one of the two currencies,
            // can be part of an endless exchange.
            if (!offer.isRepeatable || (currency != ProfileManager::commodityCashS && currency != ProfileManager::commodityHardS))
                continue;
            // An offer that loses neither currency and gains one is a mistake by itself. Past this
            // branch, a gain in one means a loss in the other, so neither division below is by
            // zero. Paying 1000 cash for 20 diamonds makes a price of 50, and getting 600 cash for
            // 10 diamonds makes 60.
            if (cash >= 0 && hard >= 0 && cash + hard > 0)
                mistakes.Report("Rewards", "a full cartel gets more than it costs");
            else if (hard > 0)
                leastPrice = std::min(leastPrice, -cash / hard);
            else if (cash > 0)
                mostCash = std::max(mostCash, cash / -hard);
        }
    // The comparison joins two different offers, so it's reported under no single one. With the
    // prices 50 and 60, each diamond bought and changed back leaves 10 cash more.
    mistakes.id = "all";
    if (leastPrice <= mostCash)
        mistakes.Report("offers", "who changes cash into diamonds and back has more than before, or his cartel has");
});

// The purchases of both lists have to be known, and the pack's metaData goes through the same
// check as an offer's.
const RecordCheck<CardEventItem> packs("CardEventDefinitions.JSON", [](ContentMistakes& mistakes, const CardEventItem& pack) {
    mistakes.id = pack.friendlyID;
    if (!pack.friendlyID.starts_with("gachaSupplyDrop")) // These come by themselves.
        mistakes.ExpectGacha("friendlyID", pack.friendlyID);
    for (const std::string& purchase : pack.purchaseUIDs)
        mistakes.ExpectPurchase("purchaseUIDs", purchase);
    for (const std::string& purchase : pack.purchaseGuaranteedUIDs)
        mistakes.ExpectPurchase("purchaseGuaranteedUIDs", purchase);
    mistakes.ExpectCards("exampleRewards", pack.exampleRewards, false);
    CheckMeta(mistakes, "metaData", pack.metaData);
});

const RecordCheck<WeaponCardDefinition> weapons("SniperWeapon.JSON", [](ContentMistakes& mistakes, const WeaponCardDefinition& weapon) {
    mistakes.id = weapon.friendlyID;
    const auto& known = mistakes.Read<CardEventItem>("CardEventDefinitions.JSON");
    // A weapon needs no pack, and without any pack records there is nothing to compare with.
    if (!weapon.gachaID.empty() && !known.empty())
        mistakes.Expect(known, "gachaID", "pack", weapon.gachaID, &CardEventItem::friendlyID);
});

const RecordCheck<CardEventScheduleItem> turns("CardEventSchedule.JSON", [](ContentMistakes& mistakes, const CardEventScheduleItem& turn) {
    mistakes.id = turn.friendlyID;
    const auto& known = mistakes.Read<CardEventItem>("CardEventDefinitions.JSON");
    // A copy, to which the turn's own pack is added, so that it and those for regions go through
    // the same lookup.
    std::vector<std::string> ids = turn.regionFriendlyIDs;
    ids.push_back(turn.friendlyID);
    for (const std::string& id : ids)
        mistakes.Expect(known, "friendlyID", "pack", id, &CardEventItem::friendlyID);
    // A turn of zero or negative length is reported under durationHours, though the sum comes from
    // TotalMinutes.
    if (turn.TotalMinutes() <= 0)
        mistakes.Report("durationHours", "it takes no time");
});

} // namespace
