/*
 * Tuning lists for raid bosses and for other events, each with a personal variant, are combined
 * with the counters of a card to tell how far overkill has filled and what filling it costs.
 * WorkOutOverkill makes the OverkillPoints that GetOverkillOffer then takes, and GetPartOfCost
 * lowers the price when fewer points are missing than are sold at once. Nothing is kept between
 * calls.
 */
#include "frontend/events/OverkillRules.h"

#include "player/CardAmount.h"
#include "player/MetaCard.h"
#include "tuning/MetaConsts.h"

OverkillPoints WorkOutOverkill(const EventItem& event, const MetaCard* card, const MetaConsts& consts)
{
    const bool isPersonal = event.cat == LeaderboardCategory::Personal;
    const std::vector<std::int32_t>& thresholds = event.type == LeaderboardEventType::RaidBoss
                                                      ? (isPersonal ? consts.raidBossOverKillThreshSingle : consts.raidBossOverKillThresh)
                                                      : (isPersonal ? consts.zombOverKillThreshSingle : consts.zombOverKillThresh);
    OverkillPoints overkill{.exists = !thresholds.empty()};
    if (card) {
        overkill.points = card->genericI;
        overkill.triggered = card->genericI2;
        overkill.reduction = card->genericI3;
    }
    // Each time it was triggered moves on by one threshold, and the last one repeats: with 100,
    // 200 and 300, a fifth trigger still needs 300. An empty list is handled apart, since clamp
    // must not get an upper bound below the lower one.
    const std::int64_t last = std::ssize(thresholds) - 1;
    const std::int64_t threshold =
        last < 0 ? 0 : thresholds[static_cast<std::size_t>(std::clamp<std::int64_t>(overkill.triggered, 0, last))];
    // A reduction of 50 turns 200 into 150; one larger than the threshold gives 0.
    overkill.threshold = std::max<std::int64_t>(threshold - overkill.reduction, 0);
    return overkill;
}

std::int32_t GetOverkillLength(const EventItem& event, const MetaConsts& consts)
{
    return event.type == LeaderboardEventType::RaidBoss ? consts.raidBossOverKillSeconds : consts.zombOverKillSeconds;
}

OverkillOffer GetOverkillOffer(const EventItem& event, const OverkillPoints& overkill, const MetaConsts& consts)
{
    const bool isRaid = event.type == LeaderboardEventType::RaidBoss, isPersonal = event.cat == LeaderboardCategory::Personal;
    const auto& counts = isRaid ? (isPersonal ? consts.raidBossOverKillPurchaseSingle2 : consts.raidBossOverKillPurchase2)
                                : (isPersonal ? consts.zombOverKillPurchaseSingle2 : consts.zombOverKillPurchase2);
    const auto& costs = isRaid ? (isPersonal ? consts.raidBossOverKillCostSingle : consts.raidBossOverKillCost)
                               : (isPersonal ? consts.zombOverKillCostSingle : consts.zombOverKillCost);
    const std::int64_t missing = overkill.threshold - overkill.GetClamped();
    if (counts.empty() || costs.empty() || missing <= 0)
        return {};
    const auto triggered = static_cast<std::size_t>(std::max<std::int64_t>(overkill.triggered, 0));
    // Each list is clamped by its own length, so they may differ: with two counts and three costs,
    // triggered 2 takes the second count and the third cost.
    const std::int64_t count = counts[std::min(triggered, counts.size() - 1)];
    const std::string& cost = costs[std::min(triggered, costs.size() - 1)];
    if (count <= 0)
        return {};
    // Never sells more than is missing. If 100 points cost 10 and 30 are missing, the offer is 30
    // points for 3.
    return count <= missing ? OverkillOffer{count, cost} : OverkillOffer{missing, GetPartOfCost(cost, count, missing)};
}

std::string GetPartOfCost(const std::string& cost, std::int64_t points, std::int64_t part)
{
    const std::optional<CardAmount> amount = CardAmount::Read(cost);
    if (!amount || points <= 0 || cost.find(':') == cost.npos)
        return cost;
    // Multiplied before dividing, as the share would otherwise be lost in whole numbers. The
    // result is rounded down but is at least 1: 5 of 100 points at a cost of 10 give 0, so 1 is
    // asked.
    return CardAmount{amount->friendlyID, std::max<std::int64_t>(part * amount->count / points, 1)}.ToText();
}
