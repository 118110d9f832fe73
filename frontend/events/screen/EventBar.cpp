/*
 * Chooses the bar that an event fills. The usage follows from the event's type; the region follows
 * from whether the event is personal or, for a target of points, from the commodity that is
 * counted. Types without a bar get the defaults of EventBar, Unknown and -1.
 */
#include "frontend/events/screen/EventBar.h"

EventBar GetEventBar(const EventItem& event)
{
    constexpr std::int32_t anyPoints = 4;
    constexpr std::array<std::pair<std::string_view, std::int32_t>, 5> points{{{"commodityWinArena", 6},
                                                                               {"commodityLTrophy", 7},
                                                                               {"commodityWinPvPRound", 8},
                                                                               {"commodityCPGiven", 9},
                                                                               {"commodityArenaHero", 10}}};

    using enum StarBarManager::Usage;
    const bool isPersonal = event.cat == LeaderboardCategory::Personal;
    switch (event.type) {
    case LeaderboardEventType::KillCount:
        return {KillCount, isPersonal ? 2 : 0};
    case LeaderboardEventType::RaidBoss:
        return {RaidBoss, isPersonal ? 5 : 1};
    case LeaderboardEventType::HiddenTarget:
        return {HiddenTarget, 3};
    case LeaderboardEventType::PointsTarget: {
        // "commodityCPGiven" gives region 9, for example, while a commodity that isn't in the list
        // gives 4.
        const auto own = std::ranges::find(points, event.commodityFID, &std::pair<std::string_view, std::int32_t>::first);
        return {PointsTarget, own == points.end() ? anyPoints : own->second};
    }
    default:
        return {};
    }
}
