/*
 * Turns moments from numbers, texts and split-up dates into milliseconds in UTC, and back. The
 * beginning of the year 1 stands for no moment: FromSeconds and FromText return it for 0 and for
 * empty text, and ToJson writes it as an empty text. FromJson chooses by the kind of value, since
 * numbers count seconds but texts count nanoseconds.
 */
#include "server/ServerTime.h"

#include "engine/Json.h"
#include "engine/NumberText.h"
#include "server/ServerClock.h"

using namespace std::chrono;

ServerTime ServerTime::FromSeconds(std::int64_t unixSeconds)
{
    constexpr sys_seconds end = sys_days(year(10'000) / 1 / 1);
    // The upper bound is exclusive: 9999-12-31 23:59:59 is the last second that passes.
    if (unixSeconds < UnixTimeSeconds(ServerTime().time) || unixSeconds >= UnixTimeSeconds(end))
        throw std::invalid_argument(fmt::format("{} seconds lead out of the calendar", unixSeconds));
    return unixSeconds == 0 ? ServerTime() : ServerTime(DateTime(seconds(unixSeconds)));
}

ServerTime ServerTime::FromText(std::string_view text)
{
    if (text.empty() || text == "Empty")
        return {};
    const std::optional<std::int64_t> number = ::FromText<std::int64_t>(text);
    if (!number)
        throw std::invalid_argument(fmt::format("\"{}\" is no server time", text));
    // What is less than a millisecond is cut off: "1999999" becomes 1 ms.
    return ServerTime(DateTime(duration_cast<milliseconds>(nanoseconds(*number))));
}

DateTime ServerTime::LocalTime() const
{
    const std::time_t second = UnixTimeSeconds(time);
    std::tm local{};
    localtime_r(&second, &local);
    return std::max(time + seconds(local.tm_gmtoff), ServerTime().time); // There is nothing before the year 1.
}

ServerTime::Span ServerTime::SpanFromServer() const
{
    return ServerClock::GetServerTime() - time;
}

std::string ServerTime::SendString() const
{
    // Rounding down, not towards zero, gives moments before 1970 the day in which they lie.
    const sys_days day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(time - day);
    const auto hour = clock.hours().count();
    return fmt::format("{}-{:02}-{:02} {:02}:{:02} {}", int(date.year()), unsigned(date.month()), unsigned(date.day()),
                       hour > 12 ? hour - 12 : hour, clock.minutes().count(), hour < 12 ? "AM" : "PM");
}

void ServerTime::FromJson(const JsonValue& json)
{
    const auto* seconds = json.TryGet<std::int64_t>();
    *this = seconds ? FromSeconds(*seconds) : FromText(json.As<std::string>());
}

void ServerTime::ToJson(JsonValue& json) const
{
    const auto milliseconds = time.time_since_epoch();
    // This has to come first: the year 1 lies far outside the 292 years or so that 64 bits of
    // nanoseconds reach to either side of 1970.
    if (*this == ServerTime())
        json = "";
    else if (abs(milliseconds) <= floor<DateTime::duration>(nanoseconds::max()))
        json = std::to_string(nanoseconds(milliseconds).count());
    else
        json = UnixTimeSeconds(time); // Such as the end of what never ends, in the year 9999.
}

std::optional<ServerTime> SafeExtractServerTime(std::string_view day, std::int32_t hour, char delimiter, bool formatDMY)
{
    std::array<std::int32_t, 3> parts{};
    for (std::int32_t& part : parts) {
        const std::size_t end = std::min(day.find(delimiter), day.size());
        // The -1 lets text that is no number fail the check below.
        part = ::FromText<std::int32_t>(day.substr(0, end)).value_or(-1);
        if (part < 0 || part > 9999)
            return std::nullopt;
        // Behind the last part there is no delimiter, so end + 1 would lie past the end of the
        // text.
        day.remove_prefix(std::min(end + 1, day.size()));
    }
    if (formatDMY)
        std::swap(parts.front(), parts.back());
    // A month or day of 0 gets past this; ok() refuses it below, as it does 2023-02-29.
    if (parts[0] < 1 || parts[1] > 12 || parts[2] > 31 || hour < 0 || hour > 23)
        return std::nullopt;
    const year_month_day date = year(parts[0]) / parts[1] / parts[2];
    if (!date.ok())
        return std::nullopt;
    return ServerTime(sys_days(date) + hours(hour));
}

#include "server/ServerTime.described.h"
