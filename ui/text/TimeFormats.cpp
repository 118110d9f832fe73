/*
 * Writes times as texts of the current language. Units splits a time into whole days, hours,
 * minutes and seconds, a key is chosen by which of them count, and Fill puts the numbers into its
 * text. The digital countdown needs no key, and FormatTimeAgo skips Units to round down to a
 * single unit.
 */
#include "ui/text/TimeFormats.h"

#include <fmt/format.h>

#include "engine/NumberText.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;

namespace
{

/// Whole units of a time. Below zero all of them are.
struct Units {
    // The casts cut towards zero, and the remainders keep the sign: -90 seconds give -1 minute and
    // -30 seconds. For 183,845 seconds the result is 2 days, 3 hours, 4 minutes and 5 seconds.
    explicit Units(milliseconds time)
        : days(duration_cast<std::chrono::days>(time).count()), hours(duration_cast<std::chrono::hours>(time).count() % 24),
          minutes(duration_cast<std::chrono::minutes>(time).count() % 60), seconds(duration_cast<std::chrono::seconds>(time).count() % 60)
    {
    }
    std::int64_t days;
    std::int64_t hours;
    std::int64_t minutes;
    std::int64_t seconds;
};

/// A text may name any of them. The padded one has two digits.
std::string Fill(std::string_view key, const Units& units, const std::int64_t Units::* padded = nullptr)
{
    // The units are told apart by member pointer. The default null matches none, so nothing is
    // padded.
    const auto write = [&](std::int64_t Units::* unit) { return unit == padded ? fmt::format("{:02}", units.*unit) : ToText(units.*unit); };
    return TextManager::Msg(key, {{"<DAYS>", write(&Units::days)},
                                  {"<HOURS>", write(&Units::hours)},
                                  {"<MINS>", write(&Units::minutes)},
                                  {"<SECS>", write(&Units::seconds)}});
}

// Gives the end of a key. The singular is only chosen if hasSingular says that the caller's set of
// keys has it.
std::string_view NameUnits(const Units& units, bool hasSingular)
{
    struct Row {
        std::int64_t count;
        std::int64_t next;
        std::string_view both;
        std::string_view many;
        std::string_view one;
    };
    // The first unit of at least 1 decides, and only its direct neighbour can join it: 2 days, 0
    // hours and 5 minutes are "Days". One day alone is "Day" or, without singulars, "Days"; with 2
    // hours it is "DaysHours".
    for (const Row& row : {Row{units.days, units.hours, "DaysHours", "Days", "Day"},
                           {units.hours, units.minutes, "HoursMins", "Hours", "Hour"},
                           {units.minutes, units.seconds, "MinsSecs", "Mins", "Min"}})
        if (row.count >= 1)
            return row.next >= 1 ? row.both : row.count == 1 && hasSingular ? row.one : row.many;
    // Also for times below zero, as none of their units reaches 1.
    return "Secs";
}

} // namespace

std::string FormatTimeLong(milliseconds time)
{
    const Units units(time);
    return Fill(fmt::format("TX_TIME_Remaining_{}", NameUnits(units, true)), units);
}

std::string FormatTimeShort(milliseconds time)
{
    const Units units(time);
    fmt::memory_buffer key; // Takes no memory: the map's tiles ask in each second.
    fmt::format_to(std::back_inserter(key), "TX_TIME_RemainingShort_{}", NameUnits(units, false));
    return Fill({key.data(), key.size()}, units);
}

std::string FormatTimeCountdown(milliseconds time)
{
    const Units units(time);
    // Unlike NameUnits, this keeps the key with two units when the second is 0, which is then
    // written "00".
    if (units.days >= 1)
        return Fill("TX_TIME_RemainingShort_DaysHours", units, &Units::hours);
    if (units.hours >= 1)
        return Fill("TX_TIME_RemainingShort_HoursMins", units, &Units::minutes);
    if (units.minutes >= 1)
        return Fill("TX_TIME_RemainingShort_MinsSecs", units, &Units::seconds);
    // Nothing is padded here, so the last nine seconds have one digit.
    return Fill("TX_TIME_RemainingShort_Secs", units);
}

std::string FormatTimeDigitalCountdown(milliseconds time)
{
    const Units units(time);
    // The hours are those left over from whole days: 26 hours show as "02:00:00".
    return fmt::format("{:02}:{:02}:{:02}", units.hours, units.minutes, units.seconds);
}

std::string FormatTimeAgo(milliseconds time, std::string_view veryOldKey)
{
    // Years of 365 days, so the limit is 1,825 days.
    if (time >= days(5 * 365))
        return TextManager::Msg(veryOldKey.empty() ? "TX_TIME_Ago_Ages" : veryOldKey);
    const auto fill = [](std::string_view key, auto count) { return TextManager::Msg(key, {{"<VALUE>", ToText(count.count())}}); };
    // From the largest unit down, so the first that fits is used. 47 hours are 1 day, since floor
    // drops the rest.
    if (time >= days(1))
        return fill("TX_TIME_Ago_Days", floor<days>(time));
    if (time >= hours(1))
        return fill("TX_TIME_Ago_Hours", floor<hours>(time));
    if (time >= minutes(1))
        return fill("TX_TIME_Ago_Minutes", floor<minutes>(time));
    // Times below zero end here as well, and floor takes them downwards: -500 milliseconds become
    // -1.
    return fill("TX_TIME_Ago_Seconds", floor<seconds>(time));
}
