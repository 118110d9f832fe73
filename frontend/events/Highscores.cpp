/*
 * Keeps the top entry of leaderboards for a number of minutes and fetches it again when asked for
 * after that. The two public getters build a key and call Get, which answers at once: with the
 * entry if it's fresh, else with null while a task may fetch it. Callers therefore have to ask
 * again later.
 */
#include "frontend/events/Highscores.h"

#include "engine/World.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/LeaderboardItem.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"

namespace
{

struct Known {
    Highscore top;
    DateTime asked; ///< the earliest moment if it's out of date
};
Global<Map<std::string, Known>> highscores;
// Shared by all keys, so a second board has to wait until the first fetch is done.
Global<TaskHandle> running; ///< one at a time

// The strings are taken by value, because the task goes on after the caller's references may be
// gone.
Task<> Fetch(std::string key, std::string board, ServerTime season)
{
    const auto reply = co_await Replied(RequestLB(std::move(board), season, false, 1, 0));
    // Looked up after the wait, so no reference into the map is held while other code runs.
    Known& known = (*highscores)[key];
    known.asked = ServerClock::GetServerTime(); // Also if it failed, so that the next try waits, too.
    // After a failure the former top stays and counts as fresh for another interval.
    if (reply.outcome != Outcome::Done || !reply.result)
        co_return;
    const std::vector<MetaLBSlot>& top = reply.result->topN;
    known.top = top.empty() ? nullptr : std::make_shared<const MetaLBSlot>(top.front());
}

/// While it's out of date there is none.
Highscore Get(const std::string& key, const std::string& board, ServerTime season, std::int32_t minutes)
{
    const Known* known = highscores->TryGet(key);
    // With 15 minutes, an entry asked for 10 minutes ago is still given and one from 20 minutes
    // ago is not.
    if (known && ServerClock::GetServerTime() - known->asked < std::chrono::minutes(minutes))
        return known->top;
    if (!running->IsRunning() && !UIHelper::IsWaitingForServer())
        running = World::StartTask(Fetch(key, board, season));
    return nullptr;
}

} // namespace

Highscore GetHighscore_Arena(const MatchDefinition& match)
{
    const std::int32_t minutes = MetaConstsManager::metaConsts->leaderboardsFetchInterval_ArenaHighscore;
    // An interval of 0 or less turns this highscore off.
    if (minutes <= 0)
        return nullptr;
    const ServerTime start = MatchScheduleManager::ScheduledMatchTimes(match).start;
    const std::string board = fmt::format("Arena_{}:{}", match.missionUID, match.missionStage);
    // The start is part of the key, so the next run of the same match begins with an entry of its
    // own.
    return Get(fmt::format("{}:{}", board, UnixTimeSeconds(start.Time())), board, start, minutes);
}

Highscore GetHighscore_Leaderboard(std::string_view code)
{
    const std::int32_t minutes = MetaConstsManager::metaConsts->leaderboardsFetchInterval_Highscore;
    const auto board = minutes > 0 ? LeaderboardItem::Find(code) : nullptr;
    return board ? Get(fmt::format("LB:{}", code), board->code, board->GetLBFetchDate(), minutes) : nullptr;
}

void ClearLeaderboardCaches()
{
    // Setting the time back is enough for Get to treat an entry as too old; the entry itself stays
    // until a reply replaces it.
    LeaderboardEntries::ForceAllOutOfDate();
    for (auto& [key, known] : *highscores)
        known.asked = DateTime();
}
