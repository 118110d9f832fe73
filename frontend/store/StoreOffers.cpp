/*
 * Keeps the server's offers by type, and lists which types belong to which page of the shop.
 * GetStoreOffers asks the server in one request for the types without a good entry, stores the
 * reply through Keep, and answers from what is kept. IsGood decides at each use whether an entry
 * still holds, so expired ones may stay in the map until they are replaced or forgotten. The lists
 * of types come from the constants, some in two variants chosen by an experiment's value.
 */
#include "frontend/store/StoreOffers.h"

#include "core/UnixTime.h"
#include "engine/Map.h"
#include "player/CardRequests.h"
#include "player/ProfileRegistration.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/TimeFormats.h"

namespace
{

// A type without an entry hasn't been answered for, or was forgotten. An entry without an offer
// means that the server had none.
struct KeptOffer {
    std::optional<MetaOffer> offer; ///< nothing if the server had none. Then it's asked again the next time
    DateTime goodUntil;
};

Global<Map<std::string, KeptOffer>> kept; ///< by type

// Offers kept for one profile mustn't outlast its reset.
const ProfileResetRegistration forget([] { kept->clear(); });

/// Other pages of the shop sell these.
bool IsForStore(std::string_view type)
{
    return !type.empty() && type != "Dynamic" && type != "Gacha";
}

bool IsGood(const std::string& type)
{
    const KeptOffer* known = kept->TryGet(type);
    const DateTime now = ServerClock::GetServerTime();
    // The offer's own end can come before goodUntil, and the earlier one counts. At the very
    // moment of either it's already over.
    return known && known->offer && now < known->goodUntil && (!known->offer->endTime || now < known->offer->endTime->Time());
}

void Keep(const std::string& type, const MetaOffer* offer)
{
    constexpr std::chrono::hours lifetime{1};
    // An offer with an empty iD counts as none, like a null pointer.
    const bool isReal = offer && !offer->iD.empty();
    const DateTime now = ServerClock::GetServerTime();
    // The hour is cut off at the change of day: an offer fetched at 10:00 holds until 11:00, one
    // fetched at 23:40 only until midnight.
    const DateTime tomorrow = QuantiseToDay(now) + std::chrono::days(1); // Which may bring others.
    (*kept)[type] = isReal ? KeptOffer{*offer, std::min<DateTime>(now + lifetime, tomorrow)} : KeptOffer{};
}

} // namespace

Task<std::vector<std::optional<MetaOffer>>> GetStoreOffers(std::vector<std::string> types)
{
    std::vector<std::string> missing;
    // A type listed twice is asked for once, but still gets two entries in the result.
    for (const std::string& type : types)
        if (IsForStore(type) && !IsGood(type) && std::ranges::count(missing, type) == 0)
            missing.push_back(type);
    if (!missing.empty()) {
        const auto reply = co_await Replied(RequestOffers(missing));
        // The reply is matched by position, and types beyond its end are kept as having no offer.
        // After a failed request nothing is stored, so those types come back empty and are asked
        // for again next time.
        if (reply.outcome == Outcome::Done && reply.result)
            for (std::size_t i = 0; i < missing.size(); ++i)
                Keep(missing[i], i < reply.result->size() ? &(*reply.result)[i] : nullptr);
    }
    std::vector<std::optional<MetaOffer>> offers;
    // Tested again, as an offer may have run out during the wait. The test also has to come before
    // the lookup, which would add an entry for an unknown type and so make IsStoreOfferKnown true.
    for (const std::string& type : types)
        offers.push_back(IsForStore(type) && IsGood(type) ? (*kept)[type].offer : std::nullopt);
    co_return offers;
}

void ForgetStoreOffer(const std::string& type)
{
    kept->erase(type);
}

bool IsStoreOfferKnown(const std::string& type)
{
    // Only looks for an entry, without the time limits of IsGood.
    return kept->TryGet(type) != nullptr;
}

bool IsGift(const MetaOffer& offer)
{
    return std::ranges::any_of(offer.rewards, [](const std::string& reward) { return reward.starts_with("commodityCG"); });
}

std::string GetPromotionText(const MetaOffer& offer)
{
    const std::string_view text = GetCommaSeparatedProperty(offer.meta, "prd");
    // "TX_OFFER_Extra|50" has its bar at 14: the 14 characters before it are the message, and "50"
    // is its value. Without a bar the whole text is the message and the value is empty. Both calls
    // of min keep substr within the text, as it throws for a start beyond the end.
    const std::size_t bar = std::min(text.find('|'), text.size());
    return bar == 0 ? "" : TextManager::Msg(text.substr(0, bar), {{"<VALUE>", text.substr(std::min(bar + 1, text.size()))}});
}

const std::vector<std::string>& GetCurrencyOfferTypes(StoreType store)
{
    // The result is a reference, so the empty list has to outlive the call. The others belong to
    // the constants; copy them before a wait, as Populate_Async does.
    static const std::vector<std::string> none;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const bool isDescending = consts.exp25Data.Value() == "descending";
    switch (store) {
    case StoreType::Cash:
        return isDescending ? consts.offerTypes_MET_Cash_v2 : consts.offerTypes_MET_Cash;
    case StoreType::Hard:
        return isDescending ? consts.offerTypes_MET_Hard_v2 : consts.offerTypes_MET_Hard;
    default:
        return none;
    }
}

std::vector<std::string> GetOfferTypes(StoreType store)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const bool isDescending = consts.exp25Data.Value() == "descending";
    switch (store) {
    case StoreType::Offers:
        return consts.offerTypes_MET_SpecialOffers;
    case StoreType::Gacha:
        return consts.offerTypes_MET_Gacha;
    // Gifts have no types of their own: these are the types for cash and then those for diamonds,
    // and IsGift tells which offers are meant. The joined list is new, so this function returns by
    // value.
    case StoreType::Gift: {
        std::vector<std::string> types = GetCurrencyOfferTypes(StoreType::Cash);
        std::ranges::copy(GetCurrencyOfferTypes(StoreType::Hard), std::back_inserter(types));
        return types;
    }
    case StoreType::Consumables_All:
        return consts.offerTypes_MET_Consumables;
    case StoreType::Consumables_Scanner:
        return isDescending ? consts.offerTypes_InGame_Scanner_v2 : consts.offerTypes_InGame_Scanner;
    case StoreType::Consumables_SlowMo:
        return isDescending ? consts.offerTypes_InGame_SlowMo_v2 : consts.offerTypes_InGame_SlowMo;
    case StoreType::Consumables_Supercharge:
        return isDescending ? consts.offerTypes_InGame_SuperCharge_v2 : consts.offerTypes_InGame_SuperCharge;
    // Cash and diamonds come through here; a store without a list gets an empty one.
    default:
        return GetCurrencyOfferTypes(store);
    }
}
