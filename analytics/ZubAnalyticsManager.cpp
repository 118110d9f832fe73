/*
 * Supplies analytics with the times of installation and update, converts moments to and from ISO
 * 8601 text, and feeds the frame statistics.
 */
#include "analytics/ZubAnalyticsManager.h"

#include <regex>

#include "engine/Files.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "server/ServerTime.h"

DateTime ZubAnalyticsManager::FirstInstallTime()
{
    constexpr std::string_view key = "FirstInstallTime";
    // The first call fixes the moment for all later ones. A stored text that isn't a number is
    // replaced by the present time.
    if (const auto stored = FromText<std::int64_t>(Preferences::GetText(key)))
        return DateTime(std::chrono::milliseconds(*stored));
    const std::int64_t now = Time::UnixMilliseconds();
    Preferences::SetText(key, std::to_string(now));
    return DateTime(std::chrono::milliseconds(now));
}

DateTime ZubAnalyticsManager::LastUpdateTime()
{
    std::error_code error;
    const auto changed = std::filesystem::last_write_time(Files::packageFolder, error);
    // If the folder can't be examined the result is a default DateTime, not an exception.
    return error ? DateTime() : std::chrono::floor<std::chrono::milliseconds>(std::chrono::file_clock::to_sys(changed));
}

std::string ZubAnalyticsManager::ToISO8601(DateTime time)
{
    // Rounds down even before 1970, so the time of day is never negative.
    const auto day = std::chrono::floor<std::chrono::days>(time);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss clock(time - day);
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:03}Z", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                       static_cast<unsigned>(date.day()), clock.hours().count(), clock.minutes().count(), clock.seconds().count(),
                       clock.subseconds().count());
}

DateTime ZubAnalyticsManager::FromISO8601(std::string_view text)
{
    // The sixth group takes the seconds with their fraction, such as "07.089".
    static const std::regex form(R"((\d{4})-(\d\d)-(\d\d)T(\d\d):(\d\d):(\d\d(\.\d{1,9})?)Z?)");
    std::match_results<std::string_view::const_iterator> parts;
    if (!std::regex_match(text.begin(), text.end(), parts, form))
        return ServerTime().Time();
    const auto number = [&](int part) { return FromText<std::int32_t>(parts[part].str()).value_or(0); };
    const std::chrono::year_month_day date(std::chrono::year(number(1)), std::chrono::month(number(2)), std::chrono::day(number(3)));
    const double seconds = FromText<double>(parts[6].str()).value_or(0);
    // The pattern checks only digits. This refuses a date such as 2021-02-30, the hour 24 and a
    // leap second.
    if (!date.ok() || number(4) > 23 || number(5) > 59 || seconds >= 60)
        return ServerTime().Time();
    // Rounding matters, as 7.089 has no exact double and truncating could lose a millisecond.
    // 59.9996 seconds become 60000 ms and so carry into the next minute.
    return std::chrono::sys_days(date) + std::chrono::hours(number(4)) + std::chrono::minutes(number(5)) +
           std::chrono::milliseconds(std::llround(seconds * 1000));
}

void ZubAnalyticsManager::UpdateFPSStats()
{
    fpsStats->AddTimeDelta(Time::unscaledDelta);
}
