/*
 * Turns a record of the data file into a tweak, whose dates and type are checked once at
 * construction, and then tells for a moment on the server's clock whether the tweak is scheduled
 * and whether it is active.
 */
#include "tuning/LiveTweakItem.h"

#include "core/EnumHelper.h"
#include "server/ServerClock.h"

namespace
{

ServerTime ReadTime(const std::string& day, std::int32_t hour)
{
    const std::optional<ServerTime> time = SafeExtractServerTime(day, hour);
    if (!time)
        throw std::invalid_argument(fmt::format("there is no hour {} on a day \"{}\"", hour, day));
    return *time;
}

} // namespace

LiveTweakItem::LiveTweakItem(const SSLiveTweakInfo& info)
    : startTime(ReadTime(info.startDate, info.startHour)), endTime(ReadTime(info.endDate, info.endHour)), duration(info.duration),
      itemType(EnumHelper::EnumValue<ItemType>(info.type).value_or(ItemType::Unknown)), values(info.value)
{
    if (itemType == ItemType::Unknown)
        throw std::invalid_argument(fmt::format("there is no type \"{}\"", info.type));
    if (endTime < startTime)
        throw std::invalid_argument("it ends before it begins");
    // A period below 0 becomes 0, which GetIsActive treats as no repetition.
    if (info.repeat == "Days")
        period = std::chrono::days(std::max(info.repeatPeriod, 0));
}

bool LiveTweakItem::GetIsScheduled() const
{
    return GetIsScheduled(ServerClock::GetServerTime());
}

bool LiveTweakItem::GetIsScheduled(DateTime now) const
{
    return startTime.Time() <= now && now <= endTime.Time();
}

bool LiveTweakItem::GetIsActive() const
{
    return GetIsActive(ServerClock::GetServerTime());
}

bool LiveTweakItem::GetIsActive(DateTime now) const
{
    // With a period of 7 days and a duration of 24 hours, 7 days and 3 hours after the start leave
    // 3 hours: active. After exactly 8 days, 24 hours are left, which is no longer below the
    // duration.
    const DateTime::duration elapsed = now - startTime.Time();
    return GetIsScheduled(now) && (period > period.zero() ? elapsed % period : elapsed) < duration;
}

#include "tuning/LiveTweakItem.described.h"
