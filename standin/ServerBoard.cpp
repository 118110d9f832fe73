/*
 * Works out which span of time a board's season covers, from the schedules in LeaderBoards.JSON or
 * the dates in LBEvents.JSON. Find takes a board's code and the second in which a season begins,
 * and refuses whatever doesn't match exactly. FindBoardPrizes goes the other way: it steps back
 * day by day to the season that ended last, then hands its beginning to Find. Both rely on
 * GetSeason, which knows a season only by its first moment.
 */
#include "standin/ServerBoard.h"

#include "engine/Log.h"
#include "engine/NumberText.h"
#include "server/ServerTime.h"
#include "standin/DataFolder.h"
#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"

using namespace std::chrono;

namespace
{

/// None if the file is damaged, as for the game.
std::vector<JsonValue> ReadRecords(const ServerMessage& message, const DataFolder& data, const char* file)
{
    try {
        return JsonValue::Parse(message.server.ReadDataFile(data, file).value_or("[]"), file).As<std::vector<JsonValue>>();
    } catch (const JsonError& error) {
        // A damaged file costs a warning and leaves the boards unknown, but doesn't end the
        // message with this error.
        Log::Warning(error.what());
        return {};
    }
}

/// Those of that code.
std::vector<JsonValue> FindRecords(const ServerMessage& message, const DataFolder& data, const char* file, const std::string& code)
{
    std::vector<JsonValue> found = ReadRecords(message, data, file);
    // Records without a code, or with one that isn't text, go too.
    std::erase_if(found, [&](const JsonValue& record) {
        const auto* own = record["Code"].TryGet<std::string>();
        return !own || *own != code;
    });
    return found;
}

bool Is(const JsonValue& record, const char* member, std::string_view text)
{
    const auto* own = record[member].TryGet<std::string>();
    return own && *own == text;
}

/// The season of that schedule that begins then. Nothing if none does.
std::optional<std::pair<DateTime, DateTime>> GetSeason(const JsonValue& board, const char* schedule, DateTime begin)
{
    const sys_days day = floor<days>(begin);
    const year_month_day date(day);
    // Every season begins at midnight, so a time within a day begins none.
    if (day != begin)
        return std::nullopt;
    if (Is(board, schedule, "Daily"))
        return std::pair(begin, begin + days(1));
    // Weeks begin on Sunday.
    if (Is(board, schedule, "Weekly") && weekday(day) == Sunday)
        return std::pair(begin, begin + days(7));
    // Adding a calendar month to the first of one gives the first of the next, however long the
    // month is, and passes from December to January.
    if (Is(board, schedule, "Monthly") && date.day() == std::chrono::day(1))
        return std::pair(begin, DateTime(sys_days(date + months(1))));
    return std::nullopt;
}

bool HasSeasons(const JsonValue& board, const char* schedule)
{
    return Is(board, schedule, "Daily") || Is(board, schedule, "Weekly") || Is(board, schedule, "Monthly");
}

/// Both are the same if the record makes no sense.
std::pair<DateTime, DateTime> GetSpan(const JsonValue& event)
{
    const auto begin = SafeExtractServerTime(event["Date"].As<std::string>(), event["StartHour"].As<std::int32_t>());
    if (!begin)
        return {};
    // With StartHour 18, Days 2 and Hours 6 it lasts 54 hours, and ends at midnight three days
    // after its date.
    return {begin->Time(), begin->Time() + days(event["Days"].As<std::int32_t>()) + hours(event["Hours"].As<std::int32_t>())};
}

} // namespace

ServerBoard ServerBoard::Find(const ServerMessage& message, const std::string& code, const std::string& season)
{
    const std::optional<std::int64_t> second = FromText<std::int64_t>(season);
    const DateTime now = message.server.GetTime();
    // Text that is no number, a negative one and a season yet to come are refused before any file
    // is read.
    if (!second || *second < 0 || *second > UnixTimeSeconds(now))
        throw Declined("There is no such season");
    const DateTime begin{seconds(*second)};

    const DataFolder data = message.server.GetData();
    JsonValue record;
    std::pair<DateTime, DateTime> span;
    std::string event;
    if (const auto boards = FindRecords(message, data, "LeaderBoards.JSON", code); !boards.empty()) {
        record = boards.front();
        // If a board has both schedules, that of the rewards decides.
        const char* const schedule = HasSeasons(record, "RewardSched") ? "RewardSched" : "ResetSched";
        // A board without a schedule has one span, from 1970 until now, which only season "0"
        // matches. If there is a schedule but no season begins then, the span stays empty and is
        // refused below.
        span = HasSeasons(record, schedule) ? GetSeason(record, schedule, begin).value_or(span) : std::pair(DateTime(), now);
    } else if (const auto events = FindRecords(message, data, "LBEvents.JSON", code); !events.empty()) {
        const auto isThen = [&](const JsonValue& event) { return GetSpan(event).first == begin; }; // The same one may come again.
        const auto found = std::ranges::find_if(events, isThen);
        // If none begins then, any record will do, since its beginning differs from the one asked
        // for and the check below refuses it.
        record = found == events.end() ? events.front() : *found;
        span = GetSpan(record);
        event = code;
    } else {
        throw Declined("There is no such board");
    }
    // The second condition catches empty spans, such as that of an event without a valid date,
    // which would otherwise match season "0".
    if (span.first != begin || span.first >= span.second)
        throw Declined("There is no such season");
    return {.commodity = record["FID"].As<std::string>(),
            .ranksCartels = Is(record, "Cat", "Cartel"),
            .isForVIPs = record["vipOnlyLeaderboard"].As<bool>(),
            .from = span.first,
            .to = span.second,
            .event = std::move(event),
            .hiddenTargets = Is(record, "Type", "HiddenTarget") ? std::ssize(record["missions"].As<std::vector<std::string>>()) : 0};
}

std::vector<BoardPrize> FindBoardPrizes(const ServerMessage& message)
{
    // The first day of the month that ended last is at most 61 days back, as on 31 August for
    // July, so twice this is far enough for each schedule.
    constexpr days longest(31);

    const sys_days today = floor<days>(message.server.GetTime());
    std::vector<BoardPrize> prizes;
    for (const JsonValue& record : ReadRecords(message, message.server.GetData(), "LeaderBoards.JSON")) {
        const auto* crown = record["RewardCrown"].TryGet<std::string>();
        const auto* code = record["Code"].TryGet<std::string>();
        // Without a crown there is nothing to win, and without a reward schedule no end at which
        // to pay. Boards of cartels aren't for single players.
        if (!crown || crown->empty() || !code || !HasSeasons(record, "RewardSched") || Is(record, "Cat", "Cartel"))
            continue;
        for (sys_days begin = today; begin >= today - 2 * longest; begin -= days(1)) {
            const auto season = GetSeason(record, "RewardSched", begin);
            // A season that ends at today's midnight is over. On a Wednesday a weekly board passes
            // over last Sunday, whose week still runs, and takes the Sunday before.
            if (!season || season->second > today)
                continue;
            // The crown is the text before the first colon, or all of it if there is none.
            prizes.push_back({.code = *code,
                              .crown = crown->substr(0, crown->find(':')),
                              .season = ServerBoard::Find(message, *code, std::to_string(UnixTimeSeconds(season->first)))});
            // Going backwards, the first that fits is the latest.
            break;
        }
    }
    return prizes;
}

#include "standin/ServerBoard.described.h"
