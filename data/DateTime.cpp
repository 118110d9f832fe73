/*
 * Writes a point in time as text with fixed columns and reads it back by those columns. Reading
 * checks itself by writing its result again.
 */
#include "data/DateTime.h"

#include "core/NumberText.h"
#include "engine/Json.h"

using namespace std::chrono;

void DateTime::ToJson(JsonValue& json) const
{
    // Rounds towards the past, also before 1970, so that the time of day is never negative: -1 ms
    // gives 1969-12-31 23:59:59.
    const auto time = floor<seconds>(Time(*this));
    const auto day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(time - day);
    json = fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                       static_cast<unsigned>(date.day()), clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

void DateTime::FromJson(const JsonValue& json)
{
    const auto text = json.As<std::string>();
    const auto part = [&](std::size_t begin, std::size_t size) {
        return begin < text.size() ? FromText<std::int32_t>(text.substr(begin, size)).value_or(0) : 0;
    };
    const auto date = year(part(0, 4)) / part(5, 2) / part(8, 2);
    if (date.ok())
        *this = Time(sys_days(date) + hours(part(11, 2)) + minutes(part(14, 2)) + seconds(part(17, 2)));
    // "2020-01-02 25:00:00" would come back as "2020-01-03 01:00:00" and is refused, though the
    // value has changed by then.
    JsonValue understood;
    ToJson(understood);
    if (understood != json)
        throw JsonError("a date and time is expected");
}

#include "data/DateTime.described.h"
