/*
 * Keeps a card that counts a player's league trophies, with his league as its value and the month
 * in genericI3. Keep compares the player before and after a message, closes a past month with its
 * rewards, then stores the new count and finds the league for it.
 */
#include "standin/players/LeagueCard.h"

#include "cards/LeagueManager.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"

namespace
{

/// Since the year 0.
std::int64_t GetMonth(DateTime time)
{
    // Months in one running number, so the same month of another year differs: January 2024 is
    // 2024 * 12 + 0 = 24288.
    const std::chrono::year_month_day day = std::chrono::floor<std::chrono::days>(time);
    return int(day.year()) * 12 + static_cast<std::int64_t>(static_cast<unsigned>(day.month())) - 1;
}

/// The index of the lowest that takes players with so many.
std::int64_t FindLeague(const std::vector<LeagueItem>& ladder, std::int64_t trophies)
{
    // A max of -1 has no upper end. If no league fits, the first one counts.
    const auto league = std::ranges::find_if(
        ladder, [=](const LeagueItem& each) { return each.min <= trophies && (trophies <= each.max || each.max == -1); });
    return league == ladder.end() ? 0 : league - ladder.begin();
}

} // namespace

void LeagueCard::Keep(const ServerMessage& message, const ServerPlayer& before, ServerPlayer& player)
{
    constexpr const char *cardID = "miscLeagueLevel", *trophyID = "commodityTrophy", *leagueTrophyID = "commodityLTrophy";

    const std::int64_t month = GetMonth(message.server.GetTime());
    const std::int64_t won = player.GetAmount(trophyID) - before.GetAmount(trophyID);
    const auto known = std::ranges::find(player.cards, cardID, &MetaCard::fID);
    const bool isNew = known == player.cards.end();
    // Most work, such as reading the ladder, is spared if neither the month nor the trophies have
    // changed.
    if (!isNew && known->genericI3 == month && won == 0)
        return;
    const std::optional<std::string> file = Files::Read(message.server.GetContent() / "data/Leagues.JSON");
    const auto ladder = ZubJson::ToRecords<LeagueItem>(file.value_or(""), "Leagues.JSON");
    if (ladder.empty())
        return;
    const std::int32_t resetValue = CardRules(message, player).GetConsts().leagueTrophyResetValue;
    MetaCard& card = player.GetCard(cardID);
    // A new card starts with all his trophies; later only the difference is added, never going
    // below 0.
    std::int64_t trophies = isNew ? player.GetAmount(trophyID) : std::max<std::int64_t>(card.genericI + won, 0);
    // The value still is the league of the past month here, so rewards come before it is found
    // anew. A ladder may have become shorter, hence the check of its size.
    if (!isNew && card.genericI3 != 0 && card.genericI3 != month && card.value < std::ssize(ladder)) {
        const std::vector<std::string>& rewards = ladder[static_cast<std::size_t>(card.value)].rewards;
        card.rewards.insert(card.rewards.end(), rewards.begin(), rewards.end());
        card.genericI2 = card.value;
        // With a reset value of 1000, 1400 trophies become 1000, and 600 stay 600.
        if (resetValue > 0)
            trophies = std::min<std::int64_t>(trophies, resetValue);
    }
    card.genericI = trophies;
    card.value = FindLeague(ladder, trophies);
    card.genericI3 = month;
    // A count of 0 is written only if he has that card, to replace an older count.
    if (trophies > 0 || player.Has(leagueTrophyID))
        player.GetCard(leagueTrophyID).value = trophies;
}
