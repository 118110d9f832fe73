/*
 * Works out from the server's clock which match of a context is on. Each context holds its
 * matches, its items grouped by their start, and an override that goes before the schedule.
 * FindRound finds the present place in the repeating list of the earliest group, and
 * Round::FindTimes turns that place into the start and end of one match. The current match isn't
 * stored anywhere, so each question computes it anew.
 */
#include "missions/schedule/MatchScheduleManager.h"

#include "engine/GlobalState.h"
#include "engine/Map.h"
#include "server/ServerClock.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

namespace
{

using Match = MatchScheduleManager::Match;
using Times = MatchScheduleManager::Times;

struct MatchSchedule {
    std::vector<std::shared_ptr<MatchDefinition>> matches;
    std::map<ServerTime, std::vector<MatchScheduleItem>> rounds; ///< by their start
    std::string overrideID;                                      ///< empty for none
};
// Writers index this map and so create a context that is new, even if they set only an override.
// Readers use TryGet and answer with nothing for an unknown context.
Global<Map<std::string, MatchSchedule>> schedules;

/// The matches that take turns now. Each turn ends with the moment at which the next one follows.
struct Round {
    // Points into the schedule's own map, so a Round mustn't be kept beyond a change of the items.
    const std::vector<MatchScheduleItem>* items = nullptr; ///< null if nothing is on
    std::size_t current = 0;
    DateTime start; ///< of the present time through the list
    bool isFirstTime = true;
    std::chrono::seconds length{};

    /// The match's present turn, or else its last one, or else its first one, which is still to come. Nothing if it has none.
    std::optional<Times> FindTimes(std::string_view friendlyID) const
    {
        // One walk through the list adds up the durations from the start of the present pass. Up
        // to the current item the last hit wins. After it, the first hit counts during the first
        // pass, since it is the nearest to come; in later passes the last hit counts, since its
        // turn one pass earlier is the most recent.
        std::optional<Times> lastTime;
        std::optional<Times> next;
        DateTime begin = start;
        for (std::size_t i = 0; i < items->size(); ++i) {
            const DateTime end = begin + (*items)[i].GetDuration();
            if ((*items)[i].matchFID != friendlyID) {
                begin = end;
                continue;
            }
            if (i <= current)
                lastTime = {ServerTime(begin), ServerTime(end)};
            else if (!next || !isFirstTime)
                next = {ServerTime(begin), ServerTime(end)};
            begin = end;
        }
        // Items must not be null here; ScheduledMatchTimes checks that before it calls.
        if (lastTime || !next || isFirstTime)
            return lastTime ? lastTime : next;
        // Moves a turn that is still to come back by one pass. With A for 60 minutes and B for 30,
        // while A is on in the second pass, B's next turn is at minutes 150 to 180; less 90 that
        // gives 60 to 90, when it was last on.
        return Times{ServerTime(next->start.Time() - length), ServerTime(next->end.Time() - length)};
    }
};

Match Find(const MatchSchedule& schedule, std::string_view friendlyID)
{
    // If two matches share an id, the first one is found.
    const auto found = std::ranges::find(schedule.matches, friendlyID, &MatchDefinition::friendlyID);
    return found == schedule.matches.end() ? nullptr : *found;
}

Round FindRound(const MatchSchedule& schedule)
{
    const DateTime now = ServerClock::GetServerTime();
    // The map is sorted by start, so if its first group hasn't begun, none has.
    if (schedule.rounds.empty() || schedule.rounds.begin()->first.Time() > now)
        return {};
    const auto& [first, items] = *schedule.rounds.begin();
    std::chrono::seconds length{};
    for (const MatchScheduleItem& item : items)
        length += item.GetDuration();
    // Items without any duration would make the remainder below a division by zero.
    if (length <= std::chrono::seconds::zero())
        return {};
    // With items of 60 and 30 minutes that began 250 minutes ago, the length is 90, the rest 70
    // and the start of this pass minute 180. Taking away 60 leaves 10, and taking away 30 more
    // leaves -20, so the second item is current.
    const auto elapsed = std::chrono::floor<std::chrono::seconds>(now - first.Time());
    std::chrono::seconds rest = elapsed % length;
    const DateTime start = first.Time() + (elapsed - rest);
    for (std::size_t i = 0; i < items.size(); ++i) {
        rest -= items[i].GetDuration();
        // An item whose match isn't defined is passed over, and the next one with a definition
        // stands in for it. If none follows in the list, nothing is on.
        if (rest <= std::chrono::seconds::zero() && Find(schedule, items[i].matchFID))
            return {.items = &items, .current = i, .start = start, .isFirstTime = start == first.Time(), .length = length};
    }
    return {};
}

} // namespace

// ---- What there is

void MatchScheduleManager::AddMatchDefinitions(const std::string& context, std::vector<std::shared_ptr<MatchDefinition>> matches)
{
    // The context is noted in each match so that ScheduledMatchTimes can find the schedule from
    // the match alone.
    for (const auto& match : matches)
        match->context = context;
    (*schedules)[context].matches = std::move(matches);
}

void MatchScheduleManager::AddMatchDefinition(const std::string& context, std::shared_ptr<MatchDefinition> match)
{
    match->context = context;
    (*schedules)[context].matches.push_back(std::move(match));
}

void MatchScheduleManager::AddMatchScheduleItems(const std::string& context, std::vector<MatchScheduleItem> items)
{
    // Filled apart from the schedule, because StartDate may throw halfway; the old rounds are
    // replaced only when all items have been read. Items with the same start keep their order,
    // which is the order of their turns.
    std::map<ServerTime, std::vector<MatchScheduleItem>> rounds;
    for (MatchScheduleItem& item : items)
        rounds[item.StartDate()].push_back(std::move(item));
    (*schedules)[context].rounds = std::move(rounds);
}

void MatchScheduleManager::AddMatchScheduleItem(const std::string& context, const MatchScheduleItem& item)
{
    // Comes before the map is touched, so that a bad date leaves no empty group behind.
    const ServerTime start = item.StartDate();
    (*schedules)[context].rounds[start].push_back(item);
}

bool MatchScheduleManager::RemoveMatchScheduleEntry(std::string_view context)
{
    // The matches, the items and the override go together.
    return schedules->erase(std::string(context)) > 0;
}

std::vector<Match> MatchScheduleManager::AllMatches(std::string_view context)
{
    const MatchSchedule* schedule = schedules->TryGet(context);
    return schedule ? std::vector<Match>(schedule->matches.begin(), schedule->matches.end()) : std::vector<Match>();
}

Match MatchScheduleManager::GetMatchDefinition(std::string_view context, std::string_view friendlyID)
{
    const MatchSchedule* schedule = schedules->TryGet(context);
    return schedule ? Find(*schedule, friendlyID) : nullptr;
}

// ---- What is on

Match MatchScheduleManager::ScheduledMatch(std::string_view context)
{
    const MatchSchedule* schedule = schedules->TryGet(context);
    if (!schedule)
        return nullptr;
    // An override that names no known match gives null; it doesn't fall back to the schedule.
    if (!schedule->overrideID.empty())
        return Find(*schedule, schedule->overrideID);
    const Round round = FindRound(*schedule);
    return round.items ? Find(*schedule, (*round.items)[round.current].matchFID) : nullptr;
}

std::vector<std::string> MatchScheduleManager::ScheduledMatchList(std::string_view context)
{
    const Match match = ScheduledMatch(context);
    return match ? std::vector{match->friendlyID} : std::vector<std::string>();
}

Times MatchScheduleManager::ScheduledMatchTimes(const MatchDefinition& match)
{
    const MatchSchedule* schedule = schedules->TryGet(match.context);
    if (!schedule)
        return {};
    // An override leaves the round empty, which leads to the window around the present time below.
    const Round round = schedule->overrideID.empty() ? FindRound(*schedule) : Round();
    if (const auto times = round.items ? round.FindTimes(match.friendlyID) : std::nullopt)
        return *times;
    // This window moves along with the clock, so under an override the remaining time stays at
    // about an hour.
    const DateTime now = ServerClock::GetServerTime();
    return {ServerTime(now - std::chrono::hours(1)), ServerTime(now + std::chrono::hours(1))};
}

void MatchScheduleManager::SetScheduledMatchOverride(const std::string& context, std::string friendlyID)
{
    (*schedules)[context].overrideID = std::move(friendlyID);
}

std::chrono::seconds ScheduledTimeUntilStart(const MatchDefinition& match)
{
    return std::chrono::round<std::chrono::seconds>(MatchScheduleManager::ScheduledMatchTimes(match).start.SpanToServer());
}

std::chrono::seconds ScheduledTimeRemaining(const MatchDefinition& match)
{
    return std::chrono::round<std::chrono::seconds>(MatchScheduleManager::ScheduledMatchTimes(match).end.SpanToServer());
}

std::string DescribeTimeRemaining(const MatchDefinition& match)
{
    // A match that is over shows zero, not a negative countdown.
    const std::chrono::seconds left = std::max(ScheduledTimeRemaining(match), std::chrono::seconds(0));
    return TextManager::Msg("TX_MATCH_TimeRemaining", {{"<VALUE>", FormatTimeCountdown(left)}});
}
