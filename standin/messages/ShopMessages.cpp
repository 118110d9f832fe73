// What players buy, and what they get for adverts.
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "player/MetaMissions.h"
#include "standin/AdvertRegistration.h"
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/ShopNotes.h"
#include "standin/StandIn.h"
#include "standin/players/ServerCartel.h"

namespace
{

// ---- Offers

constexpr std::string_view cartelPrefix = "commodityCG";

/// Those that the player has bought.
std::vector<std::string> GetConsumedOffers(ServerPlayer& player)
{
    // A copy, so that whoever adds to it has to write the whole list back to the profile, as
    // OfferBuy does.
    return player.profile["ConsumedOffers"].As<std::vector<std::string>>();
}

/// As the player sees it: some end a while after he has first been offered them. Nothing if it's over, or if he wasn't offered it.
std::optional<MetaOffer> GetPresentOffer(ServerMessage& message, const ServerOffer& offer)
{
    // Just the part that is a MetaOffer is copied; what ServerOffer adds for the server's own use
    // isn't sent.
    MetaOffer present = static_cast<const MetaOffer&>(offer);
    // FindOffer writes the end when it first offers it. No entry thus means that he has never been
    // offered it, and 0 that no time was set for him.
    const std::int64_t* end = message.records.Get<OfferEnds>(message.player.publicID).ends.TryGet(offer.iD);
    if (!end)
        return std::nullopt;
    // For 0, an end that the offer itself brings stays as it is and still counts below.
    if (*end != 0)
        present.endTime = ServerTime::FromSeconds(*end);
    // The end itself is already too late: with an end at 4600, it can be had at 4599 but not at
    // 4600.
    const bool isOver = present.endTime && present.endTime->Time() <= message.server.GetTime();
    return isOver ? std::nullopt : std::optional(std::move(present));
}

/// By one shot: as the player has upgraded the weapon, or as it is delivered if he hasn't got it.
float GetDamage(const ServerPlayer& player, const CardCatalogue& catalogue, std::string_view weapon)
{
    // Parts aren't added up: the best single one counts. It stays 0 for a weapon without parts
    // that count.
    float damage = 0;
    for (const WeaponPartCardDefinition& part : catalogue.GetAll<WeaponPartCardDefinition>()) {
        if (part.baseWeaponID != weapon)
            continue;
        const auto card = std::ranges::find(player.cards, part.friendlyID, &MetaCard::fID);
        const bool isOwned = card != player.cards.end();
        // A part that he owns counts at its own level plus the value of its card: level 0 with a
        // value of 3 is read at level 3. Of those that he hasn't got, just the ones of level 0
        // count, as they are.
        if (isOwned || part.level == 0)
            damage =
                std::max(damage, part.GetStat(WeaponStatID::Damage, part.level + static_cast<std::int32_t>(isOwned ? card->value : 0)));
    }
    return damage;
}

/// Whether it does more damage than each weapon of its type that the player has.
bool IsBetterWeapon(const ServerPlayer& player, const CardCatalogue& catalogue, const WeaponCardDefinition& weapon)
{
    const float damage = GetDamage(player, catalogue, weapon.friendlyID);
    // True if he has no weapon of this type, as nothing then speaks against it. Equal damage isn't
    // better. A weapon that he has would be measured against itself and fail, so CanUse deals with
    // those before.
    return std::ranges::all_of(player.cards, [&](const MetaCard& card) {
        const auto* own = catalogue.Find<WeaponCardDefinition>(card.fID);
        return !own || own->weaponType != weapon.weaponType || GetDamage(player, catalogue, own->friendlyID) < damage;
    });
}

/// Whether he could do something with it: he has come far enough, and has no weapon that is as good. Offers by the weapon's own id are for
/// whoever wants that one, and for further copies, too.
bool CanUse(ServerMessage& message, const CardRules& rules, const std::string& type, const std::string& reward)
{
    // "commodityHard:1" becomes "commodityHard". Without a colon, find gives npos and the whole
    // text is the id.
    const std::string id = reward.substr(0, reward.find(':'));
    const CardDefinition* card = rules.GetCatalogue().Find(id);
    // An id that the catalogue doesn't know isn't turned away: all casts below give null for it,
    // and its region is 0.
    if (card && !rules.IsOfUse(id))
        return false;
    const auto* weapon = dynamic_cast<const WeaponCardDefinition*>(card);
    const auto* step = dynamic_cast<const EquippableBaseCardDefinition*>(card);
    // The card of a step names its base, and it is the base whose region counts below.
    const auto* base = step ? dynamic_cast<const EquippableBaseCardDefinition*>(rules.GetCatalogue().Find(step->baseID)) : nullptr;
    // This has to come before the comparison of damage, which a weapon that he owns can't pass.
    // Further copies are thus offered just under the weapon's own purchase id.
    if (weapon && message.player.Has(id))
        return weapon->purchaseID == type;
    if (weapon && weapon->purchaseID != type && !IsBetterWeapon(message.player, rules.GetCatalogue(), *weapon))
        return false;
    // A weapon can be had one region earlier than a base: with a minRegion of 3, the weapon needs
    // an amount of 2, the base one of 3. Anything else needs 0.
    const std::int32_t region = weapon ? weapon->minRegion - 1 : base ? base->minRegion : 0;
    return region <= message.player.GetAmount("commoditySniperRgn");
}

/// Nothing if there is none left.
std::optional<MetaOffer> FindOffer(ServerMessage& message, const CardRules& rules, const std::string& type,
                                   std::span<const std::string> ignored)
{
    const std::vector<std::string> consumed = GetConsumedOffers(message.player);
    const std::vector<ServerOffer>* offers = rules.GetShop().offers.TryGet(type);
    // The order of the shop's list decides: the first offer that passes is taken. A type that the
    // shop doesn't know gives an empty list.
    for (const ServerOffer& offer : offers ? *offers : std::vector<ServerOffer>()) {
        if (std::ranges::count(ignored, offer.iD) > 0 || std::ranges::count(consumed, offer.iD) > 0 ||
            !std::ranges::all_of(offer.rewards, [&](const std::string& reward) { return CanUse(message, rules, type, reward); }))
            continue;
        // The clock starts when he is first offered it and isn't set again, so that asking once
        // more doesn't prolong it. With 3600 seconds and a first look at 1000, the end stays 4600.
        // It has to be written before GetPresentOffer, which takes a missing entry for an offer
        // never made.
        Map<std::string, std::int64_t>& ends = message.records.Get<OfferEnds>(message.player.publicID).ends;
        if (!ends.TryGet(offer.iD))
            ends[offer.iD] = offer.seconds > 0 ? UnixTimeMilliseconds(message.server.GetTime()) / 1000 + offer.seconds : 0;
        // One that has ended gives nothing here, and the loop goes on to the next of its type.
        if (std::optional<MetaOffer> present = GetPresentOffer(message, offer))
            return present;
    }
    return std::nullopt;
}

/// Regions are sold one after the other, and once.
void CheckRegion(const ServerMessage& message)
{
    const auto file = message.server.GetContent() / "data/Campaign.JSON";
    if (!std::filesystem::exists(file))
        return;
    const auto campaign = FromJsonFile<std::vector<MetaCampaignData>>(file);
    // Purchases that unlock no region aren't found and pass.
    const auto region = std::ranges::find(campaign, message.s.at(0), &MetaCampaignData::unlockPurchaseID);
    // With an amount of 2, just region 3 can be bought: neither 2 again nor 4.
    if (region != campaign.end() && region->region != message.player.GetAmount("commoditySniperRgn") + 1)
        throw Declined("The player hasn't come so far, or has come further");
}

void Purchase(ServerMessage& message, std::int64_t times)
{
    // The count comes from the message as it is. It is checked before anything is changed; 1 and
    // 1000 are still taken.
    if (times < 1 || times > 1000)
        throw std::out_of_range("Nobody buys so many.");
    message.isSale = true;
    CheckRegion(message);
    CardRules(message).Buy(message.s.at(0), times);
}

const MessageRegistration purchaseItem("PurchaseItem", [](ServerMessage& message) { Purchase(message, 1); });
const MessageRegistration purchaseItems("PurchaseItemMultiple", [](ServerMessage& message) { Purchase(message, message.i.at(0)); });

const MessageRegistration purchaseEnergy("PurchaseEnergy", [](ServerMessage& message) {
    CardRules rules(message);
    const std::string& kind = message.s.at(0);
    const MetaConsts& consts = rules.GetConsts();
    const std::vector<std::string>& cost = kind == "commodityPvPEnergy"     ? consts.pvpEnergyCost
                                           : kind == "commodityEventEnergy" ? consts.eventEnergyCost
                                                                            : consts.energyCost;
    // Every kind but the two named above gets energyCost, even one that is no energy, so IsEnergy
    // has to turn that away here. With an empty list, the loop below would take nothing for it.
    if (cost.empty() || !MetaCard::IsEnergy(kind))
        throw Declined("This isn't for sale");
    for (const std::string& each : cost)
        rules.Pay(each, message.i.at(0));
    rules.Give(kind, message.i.at(0));
});

// The first text is the type, the others are the ids of offers to pass over. If none is left, no
// record is added to the reply.
const MessageRegistration getOffer("Offer", [](ServerMessage& message) {
    const CardRules rules(message);
    if (const auto offer = FindOffer(message, rules, message.s.at(0), std::span(message.s).subspan(1)))
        message.ReplyRecord(*offer);
});
// Here, no offers are passed over by id. Asking starts the clock of each offer that is found, just
// as with Offer.
const MessageRegistration getOffers("Offers", [](ServerMessage& message) {
    const CardRules rules(message);
    std::vector<MetaOffer> offers;
    for (const std::string& type : message.s) // The game knows by its place of what type one is.
        offers.push_back(FindOffer(message, rules, type, {}).value_or(MetaOffer()));
    message.ReplyRecord(offers);
});
/// "commodityCGCash:200" brings each of the others in the player's cartel as much cash.
void GiveToCartel(ServerMessage& message, std::string_view reward)
{
    // Without a cartel the gift lapses, but the purchase goes on with the other rewards.
    const auto cartel = ServerCartel::Find(message, message.player.GetText("CartelUID"));
    if (!cartel)
        return;
    // Cutting off "commodityCG" leaves "Cash:200", which becomes "commodityCash:200".
    const std::string gift = fmt::format("commodity{}", reward.substr(cartelPrefix.size()));
    // The ids are gathered first, so that no post is sent while the players are still being walked
    // through.
    std::vector<std::string> others;
    for (const ServerPlayer* player : cartel->GetPlayers(message))
        if (player->publicID != message.player.publicID)
            others.push_back(player->publicID);
    for (const std::string& player : others)
        SendPost(message, player,
                 {.msgType = MetaMessageType::MsgTypeNewCard,
                  .strs = {{"TX_INBOXMESSAGE_CartelGift_Title"}, {"TX_INBOXMESSAGE_CartelGift_Desc"}, {gift}},
                  .rewards = {gift},
                  .flags = std::int32_t(MetaMessage::InBoxGroup::Rewards)});
}

/// The real server counts them.
const MessageRegistration clickOffer("OfferClick", [](ServerMessage&) {});
const MessageRegistration buyOffer("OfferBuy", [](ServerMessage& message) {
    message.isSale = true;
    CardRules rules(message);
    std::vector<std::string> consumed = GetConsumedOffers(message.player);
    // The message brings just the id of the offer, not its type, so all types are searched.
    for (const auto& [type, offers] : rules.GetShop().offers) {
        const auto offer = std::ranges::find(offers, message.s.at(0), &ServerOffer::iD);
        // An offer that he has never been shown has no end in his records and is passed over like
        // one that is over or used up. If no type has another, the search ends in the refusal
        // below.
        if (offer == offers.end() || !GetPresentOffer(message, *offer) || std::ranges::count(consumed, offer->iD) > 0)
            continue;
        rules.CheckUse(offer->rewards); // He may have got them elsewhere meanwhile.
        // Checked, then paid, then given: if one of the first two throws, no reward has gone out
        // yet.
        rules.Pay(offer->cost);
        // What starts with "commodityCG" goes to the others of the cartel, and the buyer himself
        // gets nothing of it.
        for (const std::string& reward : offer->rewards)
            if (reward.starts_with(cartelPrefix))
                GiveToCartel(message, reward);
            else
                rules.Give(reward);
        // A repeatable one isn't noted as consumed and can be bought until its end.
        if (offer->isRepeatable)
            return;
        consumed.push_back(offer->iD);
        message.player.profile["ConsumedOffers"] = JsonValue::List(consumed.begin(), consumed.end());
        return;
    }
    throw Declined("There is no such offer");
});

const MessageRegistration getLootProbabilities("LootProbQ", [](ServerMessage& message) {
    if (const std::optional<MetaLootBoxProbs> chances = CardRules(message).GetChances(message.s.at(0)))
        message.ReplyRecord(*chances);
});

// ---- Adverts

/// The zone's card keeps count. Throws a ServerRefusal if he has to wait.
void CountView(ServerMessage& message, const CardRules& rules, const char* token)
{
    const auto* definition = dynamic_cast<const CommodityCardDefinition*>(rules.GetCatalogue().Find(token));
    if (!definition)
        return;
    const DateTime now = message.server.GetTime();
    const std::int64_t second = UnixTimeMilliseconds(now) / 1000;
    const ServerTime today(std::chrono::floor<std::chrono::days>(now));
    MetaCard& card = message.player.GetCard(token);
    // The card holds just one time stamp, the day of the last count. On another day, the views are
    // filled up again. The time of the last view stays, so that a pause reaches past midnight.
    if (card.timeStamps != std::vector{today}) {
        card.timeStamps = {today};
        // genericI is the number of views left today. A cap of 0 or less means none, for which the
        // largest number stands.
        card.genericI = definition->viewCap > 0 ? definition->viewCap : std::numeric_limits<std::int32_t>::max();
    }
    constexpr std::int64_t secondsPerMinute = 60;
    // genericI2 is the second of the last view. With a coolDown of 5 and a view at 1000, the next
    // is possible from 1300 on.
    if (card.genericI <= 0 || second < card.genericI2 + definition->coolDown * secondsPerMinute)
        throw Declined("There is no advert there now");
    --card.genericI;
    card.genericI2 = second;
    // A greater value is kept; just 0 or less is raised to 1.
    card.value = std::max<std::int64_t>(card.value, 1); // As long as he has one, the game offers the zone.
}

/// The cards of the zones, as the game knows them, too.
const char* GetToken(std::string_view zone)
{
    static const std::map<std::string_view, const char*> tokens{{"ArenaPot", "commodityTArenaPot"},
                                                                {"DoubleMissionRewards", "commodityT2XMsnRwd"},
                                                                {"DoublePlayerLevelUp", "commodityT2XLvlUpRwd"},
                                                                {"Energy", "commodityTEnergy"},
                                                                {"EnergyEvent", "commodityTEEnergy"},
                                                                {"EnergyPVP", "commodityTPEnergy"},
                                                                {"Gold", "commodityTHard"},
                                                                {"MissionRetry", "commodityTMsnRetry"},
                                                                {"PvPChestExtra", "commodityTPvPChest"},
                                                                {"PvPChestTime", "commodityTChestTime"},
                                                                {"SupplyChestExtra", "commodityTDropChest"},
                                                                {"TPBoost", "commodityTPBoost"},
                                                                {"EventPlays", "commodityTEventPlays"},
                                                                {"RBSpin", "commodityTRBSpin"},
                                                                {"Cash", "commodityTCash"}};
    const auto token = tokens.find(zone);
    return token == tokens.end() ? "" : token->second;
}

const MessageRegistration rewardAdvert("Advert", [](ServerMessage& message) {
    const std::string& zone = message.s.at(0);
    CardRules rules(message);
    // Counted first, so that a player who has to wait is refused before he pays for skipping the
    // advert.
    CountView(message, rules, GetToken(zone));
    if (message.i.at(0) != 0) // He hasn't watched it.
        rules.Pay("commodityHard:1");
    // A function registered for the zone goes before the shop's list, which is then not read at
    // all.
    if (AdvertRegistration::PayFor(zone, message))
        return;
    const std::vector<std::string>* rewards = rules.GetShop().adverts.TryGet(zone);
    if (!rewards)
        throw Declined("There is no reward for this advert");
    for (const std::string& reward : *rewards)
        rules.Give(reward);
});

const AdvertRegistration doubleMission("DoubleMissionRewards", [](ServerMessage& message) {
    AdvertNotes& notes = message.records.Get<AdvertNotes>(message.player.publicID);
    if (notes.hasLost || notes.lastRewards.empty())
        throw Declined("There is nothing to double");
    CardRules rules(message);
    // The notes are emptied before the first reward is given, so that the same rewards are doubled
    // just once: the next advert finds them empty and is declined.
    for (const std::string& reward : std::exchange(notes.lastRewards, {}))
        rules.Give(reward);
});
const AdvertRegistration retryMission("MissionRetry", [](ServerMessage& message) {
    AdvertNotes& notes = message.records.Get<AdvertNotes>(message.player.publicID);
    // Clearing hasLost makes one defeat good for one retry. It also lifts the bar that it sets for
    // DoubleMissionRewards.
    if (!std::exchange(notes.hasLost, false))
        throw Declined("There is nothing to try again");
    notes.isRetryFree = true;
});
const AdvertRegistration doubleLevel("DoublePlayerLevelUp", [](ServerMessage& message) {
    // Just noted here; nothing is given at once, and a second advert before the note is used adds
    // nothing.
    message.records.Get<AdvertNotes>(message.player.publicID).isLevelDoubled = true;
});

// Registrations are global objects, and the order in which those of different source files are
// made isn't fixed. A static within a function is made at the first call, so the map exists before
// the first of them writes to it.
std::map<std::string, AdvertRegistration::Pay, std::less<>>& GetAdverts()
{
    static std::map<std::string, AdvertRegistration::Pay, std::less<>> adverts;
    return adverts;
}

} // namespace

AdvertRegistration::AdvertRegistration(const char* zone, Pay pay)
{
    // A second registration for the same zone replaces the first.
    GetAdverts()[zone] = pay;
}

// False means that no function is registered, and the caller has to find the reward itself. What
// the function throws, such as a Declined, goes through to the caller.
bool AdvertRegistration::PayFor(const std::string& zone, ServerMessage& message)
{
    const auto advert = GetAdverts().find(zone);
    if (advert == GetAdverts().end())
        return false;
    advert->second(message);
    return true;
}
