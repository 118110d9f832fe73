/*
 * Finds which match of a repeating schedule is on and when its turn began, by dividing the time
 * since the first start into rounds as long as all its matches together.
 */
#include "standin/messages/MatchTurns.h"

std::optional<MatchTurn> FindMatchTurn(std::vector<MatchScheduleItem> items, DateTime now)
{
    if (items.empty())
        return std::nullopt;
    const DateTime first = std::ranges::min(items, {}, &MatchScheduleItem::StartDate).StartDate().Time();
    std::erase_if(items, [&](const MatchScheduleItem& item) { return item.StartDate().Time() != first; });
    std::chrono::seconds length{};
    for (const MatchScheduleItem& item : items)
        length += item.GetDuration();
    // A length of 0 would make the remainder below a division by zero.
    if (length <= std::chrono::seconds::zero() || now < first)
        return std::nullopt;
    // This is where the current round began. With matches of 2 and 3 hours from 0:00, at 13:00 the
    // round began at 10:00, and the second match has been on since 12:00.
    DateTime start = now - (now - first) % length;
    for (const MatchScheduleItem& item : items) {
        if (now < start + item.GetDuration())
            return MatchTurn{item.matchFID, start};
        start += item.GetDuration();
    }
    return std::nullopt;
}
