/*
 * Decides about offers from what it's given, without reading a clock or a file itself. RuleOffer
 * goes through its conditions in order, and the first that applies gives the step and the reason.
 * The other two count recent spending and look up how often an offer must be held back before it's
 * shown again.
 */
#include "frontend/store/offers/OfferRules.h"

#include "engine/NumberText.h"
#include "player/CardAmount.h"

namespace
{

/// With at most two decimals.
std::string ToShortText(double minutes)
{
    return ToText(RoundHalfToEven(minutes, 2));
}

} // namespace

OfferRuling RuleOffer(const OfferSituation& situation, const KeptOffer* kept)
{
    using Step = OfferRuling::Step;
    const OfferSkip& skip = situation.skip;
    // This comes before all else, and no skip gets round it.
    if (!situation.allowsPersonalisedOffers)
        return {Step::Decline, "Declined due to GDPR (AllowPersonalisedOffers:false)"};
    if (situation.isLearning && !skip.tutorial)
        return {Step::Decline, "Declined: Tutorial active, and not yet completed 'SlowMo' and 'Armour' tutorials"};
    // Fractions are kept, so 90 seconds are 1.5 minutes.
    const double passed = std::chrono::duration<double, std::ratio<60>>(situation.now - situation.lastOfferTime).count();
    if (!skip.coolDown && passed < situation.coolDownMinutes)
        return {Step::Decline, fmt::format("[OF] Offer Declined: Cooldown period not over yet ({}m passed of {}m)", ToShortText(passed),
                                           situation.coolDownMinutes)};
    if (!kept)
        return {Step::Ask};
    const bool isOnSale = kept->offer && situation.now < kept->onSaleUntil && situation.isContentThere;
    // A kept offer that can't be sold now still blocks its type until notAgainBefore; from that
    // moment on the server may be asked.
    if (!isOnSale)
        return situation.now < kept->notAgainBefore
                   ? OfferRuling{Step::Decline, "Declined: Waiting for existing offer of this type to expire"}
                   : OfferRuling{Step::Ask};
    // With 5 needed, a count of 3 gives Count and a count of 5 gives Repeat. With the skip 0 are
    // needed, so the kept offer comes back at once.
    const std::int32_t needed = skip.repeatCount ? 0 : situation.repeatCount;
    if (kept->reshowCount >= needed)
        return {Step::Repeat};
    return {Step::Count, fmt::format("Declined: Reshow count not yet reached ({}/{})", kept->reshowCount, needed)};
}

bool HasSpent(std::vector<Spending>& spendings, std::int64_t amount, std::int32_t minutes, DateTime now)
{
    if (spendings.empty())
        return false;
    // Old spendings leave the caller's own list. With 60 minutes, one of 100 from 61 minutes ago
    // goes, while 50 from exactly 60 minutes ago and 30 from now stay and make 80.
    std::erase_if(spendings, [&](const Spending& spending) { return now - spending.time > std::chrono::minutes(minutes); });
    std::int64_t sum = 0;
    for (const Spending& spending : spendings)
        sum += spending.amount;
    return sum >= amount;
}

// The first entry for the type counts, and capitals matter here. A number that can't be read gives
// 0, while a type that isn't listed gets the usual 5.
std::int32_t GetRepeatCount(const std::vector<std::string>& counts, std::string_view type)
{
    constexpr std::int32_t usual = 5;
    for (const std::string& count : counts)
        if (const auto parts = SplitAmount(count); parts && parts->first == type)
            return FromText<std::int32_t>(parts->second).value_or(0);
    return usual;
}

#include "frontend/store/offers/OfferRules.described.h"
