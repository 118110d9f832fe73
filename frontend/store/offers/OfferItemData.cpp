/*
 * Brings two sources, an offer from the server and a pack from a card event, into one form. Each
 * constructor reads the meta text once into OfferMeta, and the methods draw on that: hours fall
 * back to the constants, and texts are looked up by a fixed prefix and the end that the meta
 * gives.
 */
#include "frontend/store/offers/OfferItemData.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "player/CardAmount.h"
#include "player/MetaCard.h"
#include "player/MetaOffers.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

namespace
{

// The prefix and the end make the key, so "Ammo" for an offer's text becomes
// "TX_OFFER_Offer_Ammo". An empty end means no text and is never looked up.
std::string GetText(std::string_view prefix, const std::string& end)
{
    return end.empty() ? std::string() : UIPalette::Expand(TextManager::Msg(fmt::format("{}{}", prefix, end)));
}

/// The server may say anything, and dates that lie too far away can't be kept.
std::int32_t LimitHours(std::int32_t hours)
{
    // That is 438000 hours either way; negative values are kept within the same distance.
    constexpr std::int32_t fiftyYears = 50 * 365 * 24;
    return std::clamp(hours, -fiftyYears, fiftyYears);
}

} // namespace

OfferItemData::OfferItemData(std::string offerType, const MetaOffer& offer)
    : type(Type::Offer), metaType(std::move(offerType)), id(offer.iD), cost(offer.cost), metaText(offer.meta),
      meta(OfferMeta::Read(offer.meta)), rewards(offer.rewards)
{
    // The examples come from the meta, which must be read by now. They follow the offer's own
    // rewards, and the check for cards then goes over both.
    const std::vector<std::string> examples = ExampleRewards();
    rewards.insert(rewards.end(), examples.begin(), examples.end());
    std::erase_if(rewards, [](const std::string& reward) { return !CardDefinitionManager::DummyCardFromFriendlyID(reward); });
}

// Index 0 is the usual purchase and index 1 the alternative one, each with its own id, guaranteed
// id and cost.
OfferItemData::OfferItemData(const CardEventManager::EventDetails& pack)
    : type(Type::Gacha), id(pack.eventItem.PurchaseUID(0)), cost(pack.eventItem.Commodity(0)),
      guaranteedID(pack.eventItem.PurchaseGuaranteedUID(0)), altID(pack.eventItem.PurchaseUID(1)),
      altGuaranteedID(pack.eventItem.PurchaseGuaranteedUID(1)), altCost(pack.eventItem.Commodity(1)), metaText(pack.eventItem.metaData),
      meta(OfferMeta::Read(pack.eventItem.metaData)), rewards(pack.eventItem.GetExampleRewardsForRegion())
{
    // An infinite event leaves the end time unset.
    if (!CardEventManager::Instance()->GetIsInfiniteEvent(pack.groupName))
        endTime = pack.endTime;
}

bool OfferItemData::IsFree() const
{
    // A cost that can't be read doesn't count as free; only a count of exactly 0 does.
    const auto amount = CardAmount::Read(cost);
    return amount && amount->count == 0;
}

std::int32_t OfferItemData::AvailabilityHours() const
{
    // The constant stands in only for a missing key: "av:0" stays 0.
    return LimitHours(meta.availability.value_or(MetaConstsManager::metaConsts->dynamicOfferAvailabilityHours));
}

std::int32_t OfferItemData::ExpiryHours() const
{
    return LimitHours(meta.expiry.value_or(MetaConstsManager::metaConsts->dynamicOfferRepeatHours));
}

std::string OfferItemData::OfferText() const
{
    return GetText("TX_OFFER_Offer_", meta.offerText);
}

std::string OfferItemData::FullscreenText(int number) const
{
    const std::array<const std::string*, 5> ends{&meta.fullScreenText1, &meta.fullScreenText2, &meta.fullScreenText3, &meta.fullScreenText4,
                                                 &meta.fullScreenText5};
    // The number counts from 1. One outside 1 to 5, even 0, makes at() throw.
    return GetText("TX_OFFER_Dialog_", *ends.at(static_cast<std::size_t>(number - 1)));
}

std::string OfferItemData::PanelText(int number) const
{
    const std::array<const std::string*, 6> ends{&meta.panelText1, &meta.panelText2, &meta.panelText3,
                                                 &meta.panelText4, &meta.panelText5, &meta.panelText6};
    // A "!" in panel texts 4, 5 and 6 takes full screen texts 1, 2 and 4. The 0 of the first three
    // means that they have no such partner, so there a "!" is an end like others.
    constexpr std::array sameAs{0, 0, 0, 1, 2, 4}; // On the full screen, for "!".
    const auto index = static_cast<std::size_t>(number - 1);
    // The checked access comes first, so that a wrong number throws before sameAs is indexed
    // without a check.
    const std::string& end = *ends.at(index);
    return end == "!" && sameAs[index] != 0 ? FullscreenText(sameAs[index]) : GetText("TX_OFFER_Panel_", end);
}

std::string OfferItemData::RosetteText() const
{
    return GetText("TX_OFFER_Rosette_", meta.rosetteText);
}

std::vector<std::string> OfferItemData::ExampleRewards() const
{
    // The list is a copy, so the meta keeps the region-locked examples too.
    std::vector<std::string> examples = meta.exampleRewards;
    std::erase_if(examples,
                  [](const std::string& reward) { return EquippableBaseCardDefinition::GetIsRegionLocked(FriendlyIDData(reward).cardID); });
    return examples;
}
