/*
 * Sums up a match for the analytics. Counters kept during play are copied, while trophies and
 * chests are found by comparing the player's profile as it is now with what was noted earlier, so
 * the result depends on when this is called.
 */
#include <numeric>

#include "missions/play/MatchReport.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"

MatchReport PVPMatch::Describe() const
{
    // Either may be null: its numbers are then 0. Three kills against one give "3:1".
    const MetaPvPProfile* me = MyProfile();
    const MetaPvPProfile* opponent = OpponentProfile1v1();
    const int kills = me ? me->kills : 0;
    MatchReport report{.outcome = fmt::format("{}:{}", kills, opponent ? opponent->kills : 0),
                       .uid = matchKey,
                       .cycleType = definition->AnalyticsCycleType(),
                       .isVehicle = definition->IsVehicle(),
                       .isResumed = isResumed,
                       .energy = costOnJoin,
                       .userSpawnPoints = userSpawnPoints,
                       .enemySpawnPoints = enemySpawnPoints,
                       .enemyTrophyCount = opponent ? opponent->trophy : 0,
                       .kills = kills,
                       .enemyShots = numEnemyShots,
                       .enemyScopeOverCount = numScopeOvers,
                       .enemyRenderCount = numOnScreenFrames,
                       .rounds = static_cast<int>(roundTimes.size()),
                       .disconnects = numDisconnects,
                       .autoTagDuration = definition->AutoTagDuration()};
    if (opponent) {
        report.enemyIds = {opponent->ClientAnalID()};
        report.enemyClans = {opponent->ClientAnalClanID()};
    }
    // Avoids a division by zero. Sum and count are int, so 40, 35 and 50 give 125 / 3 = 41.
    if (!roundTimes.empty())
        report.averageRoundTime = std::accumulate(roundTimes.begin(), roundTimes.end(), 0) / report.rounds;
    // 1,520 now against 1,500 in the seat's profile are 20; a loss gives a negative number.
    report.trophiesWon = me ? static_cast<int>(ProfileManager::Instance()->LeagueTrophies() - me->trophy) : 0;
    // A chest is new if startingChests lacks its iID, but it is listed by fID, so two new ones
    // with the same fID make one entry.
    for (const SharedCard& card : ProfileManager::Instance()->MiscCards())
        if (PVPManager::GetIsChestCard(*card) && std::ranges::find(startingChests, card->iID) == startingChests.end() &&
            std::ranges::find(report.chestsWon, card->fID) == report.chestsWon.end())
            report.chestsWon.push_back(card->fID);
    return report;
}
