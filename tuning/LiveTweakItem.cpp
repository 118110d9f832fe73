#include "tuning/LiveTweakItem.h"

#include "core/EnumHelper.h"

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
    if (info.repeat == "Days")
        period = std::chrono::days(std::max(info.repeatPeriod, 0));
}

bool LiveTweakItem::GetIsScheduled() const
{
    return startTime.SpanFromServer() >= ServerTime::Span::zero() && endTime.SpanToServer() >= ServerTime::Span::zero();
}

bool LiveTweakItem::GetIsActive() const
{
    if (!GetIsScheduled())
        return false;
    const ServerTime::Span elapsed = startTime.SpanFromServer();
    return (period > period.zero() ? elapsed % period : elapsed) < duration;
}

#include "tuning/LiveTweakItem.described.h"
