/*
 * Stores a DateTime in JSON as text in whole seconds and reads it back. ToJson alone defines the
 * format: FromJson picks the numbers out by their positions, then accepts only a text that ToJson
 * would write the same way.
 */
#include "core/UnixTime.h"

#include "engine/Json.h"
#include "engine/NumberText.h"

using namespace std::chrono;

void reflect::ValueTraits<DateTime>::ToJson(const void* time, JsonValue& json)
{
    // Rounds down, not toward zero, so that the clock stays within 0 to 24 hours for times before
    // 1970, too.
    const auto second = floor<seconds>(*static_cast<const DateTime*>(time));
    const auto day = floor<days>(second);
    const year_month_day date(day);
    const hh_mm_ss clock(second - day);
    json = fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", int(date.year()), unsigned(date.month()), unsigned(date.day()),
                       clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

void reflect::ValueTraits<DateTime>::FromJson(void* time, const JsonValue& json)
{
    const auto text = json.As<std::string>();
    const auto part = [&](std::size_t begin, std::size_t size) {
        return begin < text.size() ? FromText<std::int32_t>(text.substr(begin, size)).value_or(0) : 0;
    };
    const auto date = year(part(0, 4)) / part(5, 2) / part(8, 2);
    DateTime read;
    if (date.ok())
        read = sys_days(date) + hours(part(11, 2)) + minutes(part(14, 2)) + seconds(part(17, 2));
    // Hour 25 would turn into 01 of the next day, and February 30 leaves read at 1970. Either way
    // the texts differ, and the target stays untouched.
    JsonValue understood;
    ToJson(&read, understood);
    if (understood != json)
        throw JsonError("a date and time is expected");
    *static_cast<DateTime*>(time) = read;
}
