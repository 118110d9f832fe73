/*
 * Times go into the preferences as text, in ticks counted from a default ServerTime, and are read
 * back with the same base. Reading and writing must use the same unit, or stored values shift.
 */
#include "frontend/events/TimePreference.h"

#include "data/PlayerPrefsHelper.h"
#include "engine/NumberText.h"
#include "engine/platform/Preferences.h"
#include "server/ServerTime.h"

namespace
{

constexpr std::int64_t ticksPerMs = 10'000;
constexpr DateTime unreadable = std::chrono::sys_days(std::chrono::year(2000) / 1 / 1);
constexpr DateTime end = std::chrono::sys_days(std::chrono::year(10'000) / 1 / 1);

} // namespace

DateTime ReadTimePreference(std::string_view key)
{
    const std::optional<std::int64_t> ticks = FromText<std::int64_t>(PlayerPrefsHelper::ReadString(key, "0"));
    // Whole milliseconds only: 12,345 ticks become 1. A missing key reads as 0 and so gives the
    // base itself, while text that is no number is caught below.
    const DateTime time = ServerTime().Time() + std::chrono::milliseconds(ticks.value_or(-1) / ticksPerMs);
    return ticks && *ticks >= 0 && time < end ? time : unreadable;
}

void WriteTimePreference(std::string_view key, DateTime time)
{
    PlayerPrefsHelper::WriteString(key, std::to_string((time - ServerTime().Time()).count() * ticksPerMs));
    Preferences::Save();
}
