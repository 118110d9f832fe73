/*
 * Works out what a match promises, as a table of places, streak and total. Each place is reckoned
 * without the streak, and the streak is then what it adds to the first place, so that the two
 * always make up the total.
 */
#include "missions/play/arena/ArenaPayout.h"

#include <algorithm>

#include "missions/play/arena/ArenaMatch.h"
#include "missions/play/arena/ArenaRewardTable.h"
#include "missions/play/arena/ArenaRewards.h"
#include "player/ProfileManager.h"

int GetPaidCash(const ArenaMatch& match, int earned)
{
    // The pot caps the bonus, too: 450 earned and a bonus of 100 with a pot of 500 pay 500. A
    // negative pot pays 0.
    return std::min(earned + match.firstPlayBonus, std::max(match.pot, 0));
}

ArenaPayout WorkOutPayout(const ArenaMatch& match)
{
    ArenaMatch plain = match;
    plain.winStreak = 0;
    ArenaPayout payout;
    for (int rank = 0; rank < static_cast<int>(payout.places.size()); ++rank)
        payout.places[static_cast<std::size_t>(rank)] = {.cash = GetPaidCash(match, GetArenaRewardRank(match, rank, false)),
                                                         .heroPoints = GetArenaRewardArenaHero(plain, rank),
                                                         .clanPoints = GetArenaRewardClanPoints(plain, rank)};
    ArenaPayout::Sum& first = payout.places.front();
    // Rank and streak share one cap. With a pot of 1000, 900 for the rank and 300 for the streak,
    // the streak's cash is only 100.
    const int all = GetPaidCash(match, GetArenaRewardRank(match, 0, false) + GetArenaRewardWinStreak(match));
    payout.streak = {
        .cash = all - first.cash, .heroPoints = GetArenaRewardHPWinStreak(match), .clanPoints = GetArenaRewardCPWinStreak(match)};
    payout.total = {
        .cash = all, .heroPoints = first.heroPoints + payout.streak.heroPoints, .clanPoints = first.clanPoints + payout.streak.clanPoints};
    if (!ArenaRewardTable::Includes(match.includeRewards, "WINSTREAK")) {
        payout.streak = {};
        // A reference into the places, so this changes the table itself.
        first = payout.total;
    }
    const ProfileManager& player = *ProfileManager::Instance();
    const int clanFactor = player.IsMiscCardActive("miscCrown_ClanBst") ? 2 : 1;
    const int heroFactor = player.IsMiscCardActive("miscCrown_HeroBst") ? 2 : 1;
    const auto boost = [&](ArenaPayout::Sum& sum) {
        // Cash is left alone, as doubling it could exceed the pot.
        sum.clanPoints *= clanFactor;
        sum.heroPoints *= heroFactor;
    };
    std::ranges::for_each(payout.places, boost);
    boost(payout.streak);
    boost(payout.total);
    return payout;
}
