#include "server/StoredTime.h"

#include "engine/NumberText.h"

namespace
{

// Tenths of microseconds since the year 1, and that they are UTC in the two highest bits.
constexpr std::int64_t utcBit = std::int64_t(1) << 62, ticksPerMillisecond = 10'000;
constexpr DateTime beginning{std::chrono::sys_days(std::chrono::year(1) / 1 / 1)};

} // namespace

std::string WriteStoredTime(ServerTime time)
{
    return ToText(((time.Time() - beginning).count() * ticksPerMillisecond) | utcBit);
}

ServerTime ReadStoredTime(std::string_view text)
{
    const std::int64_t date = FromText<std::int64_t>(text).value_or(0) & (utcBit - 1);
    return ServerTime(beginning + std::chrono::milliseconds(date / ticksPerMillisecond));
}
