// MatchScheduleManager.h: which match is on. Each kind of match has a schedule of its own, its context, such as "PVP1v1":
//
//     MatchScheduleManager::AddMatchDefinitions("PVP1v1", std::move(matches));
//     MatchScheduleManager::AddMatchScheduleItems("PVP1v1", std::move(items));
//     ...
//     if (const auto match = MatchScheduleManager::ScheduledMatch<PVPMatchDefinition>("PVP1v1")) ...
#pragma once

#include <memory>
#include <string_view>

#include "missions/schedule/MatchDefinition.h"

/// Without a schedule there is no match.
class MatchScheduleManager
{
public:
    using Match = std::shared_ptr<const MatchDefinition>;

    // ---- What there is. The first two take the place of all that the context had

    static void AddMatchDefinitions(const std::string& context, std::vector<std::shared_ptr<MatchDefinition>> matches);
    /// Throws std::invalid_argument, and changes nothing, if one begins on no day: without it the others would come too early.
    static void AddMatchScheduleItems(const std::string& context, std::vector<MatchScheduleItem> items);
    static void AddMatchDefinition(const std::string& context, std::shared_ptr<MatchDefinition> match);
    static void AddMatchScheduleItem(const std::string& context, const MatchScheduleItem& item);
    /// Whether there was one.
    static bool RemoveMatchScheduleEntry(std::string_view context);

    /// In their order.
    static std::vector<Match> AllMatches(std::string_view context);
    static Match GetMatchDefinition(std::string_view context, std::string_view friendlyID);

    // ---- What is on, by the server's clock

    static Match ScheduledMatch(std::string_view context);
    /// Null if it's of another kind.
    template<class T>
    static std::shared_ptr<const T> ScheduledMatch(std::string_view context)
    {
        return std::dynamic_pointer_cast<const T>(ScheduledMatch(context));
    }
    /// Its friendly id, or nothing.
    static std::vector<std::string> ScheduledMatchList(std::string_view context);

    struct Times {
        ServerTime start;
        ServerTime end;
    };
    /// When it is on, or was last; before its first time, when that will be. An hour before and after now if it isn't scheduled, or if the
    /// context has a match set; both are the earliest moment if there is no such context.
    static Times ScheduledMatchTimes(const MatchDefinition& match);

    /// From now on that match is on, whatever the schedule says. Empty to end that.
    static void SetScheduledMatchOverride(const std::string& context, std::string friendlyID);
};

// In whole seconds, and below zero once it's over.
std::chrono::seconds ScheduledTimeUntilStart(const MatchDefinition& match);
std::chrono::seconds ScheduledTimeRemaining(const MatchDefinition& match);
/// For the player: when another match follows it.
std::string DescribeTimeRemaining(const MatchDefinition& match);
