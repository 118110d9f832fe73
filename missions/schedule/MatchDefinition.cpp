/*
 * Builds text keys from a mission's region, UID and stage and has TextManager resolve them, and
 * joins the day and hour of a schedule item into one server time.
 */
#include "missions/schedule/MatchDefinition.h"

#include <stdexcept>

#include "ui/text/TextManager.h"

std::string MatchDefinition::ResolvedMapTitle() const
{
    // A key of its own goes first, and its text may have the stage filled in; without one the
    // title is found by the mission.
    if (!mapTitle.empty())
        return TextManager::Msg(mapTitle, {{"<STAGE>", missionStage}});
    return TextManager::Msg(fmt::format("TX_MISSION_{}_{}_{}_Title", missionRegion, missionUID, missionStage));
}

std::string MatchDefinition::ResolvedMapInfo() const
{
    return TextManager::Msg(fmt::format("TX_MISSION_{}_{}_{}_Info", missionRegion, missionUID, missionStage));
}

std::string MatchDefinition::ResolvedMapRegion() const
{
    return TextManager::Msg(fmt::format("TX_MISSION_{}_Location", missionRegion));
}

std::string MatchDefinition::ResolvedMapRegionShort() const
{
    return TextManager::Msg(fmt::format("TX_MISSION_{}_IATACode", missionRegion));
}

ServerTime MatchScheduleItem::StartDate() const
{
    // An empty result becomes an exception here, so callers can stop before they change a
    // schedule.
    if (const auto start = SafeExtractServerTime(startDate, startTime))
        return *start;
    throw std::invalid_argument(fmt::format("The match \"{}\" begins on no day: \"{}\", hour {}.", matchFID, startDate, startTime));
}

#include "missions/schedule/MatchDefinition.described.h"
