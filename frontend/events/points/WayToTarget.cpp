/*
 * Finds a mission of an event that isn't among the player's found targets, and opens its screen.
 * GoToMission splits the text into set and ID, looks for the region that has this set and waits
 * until that region's missions are loaded. Only then does it write the selection and change the
 * menu mode, so a failed load leaves the selection as it was.
 */
#include "frontend/events/points/WayToTarget.h"

#include "cards/MissionWords.h"
#include "flow/menus/MenuController.h"
#include "frontend/events/EventItem.h"
#include "frontend/events/EventStandings.h"
#include "frontend/map/MissionRoad.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/data/RegionMissions.h"
#include "player/MetaMissions.h"

std::string FindMissionWithTarget(const EventItem& event)
{
    const std::vector<std::string> found = GetFoundTargets(event);
    const auto next =
        std::ranges::find_if(event.missions, [&](const std::string& mission) { return std::ranges::count(found, mission) == 0; });
    return next == event.missions.end() ? "" : *next;
}

Task<> GoToMission(std::string mission)
{
    // "mdeRifle:2" gives the set "mdeRifle" and the ID "2". Without a colon the whole text becomes
    // the set, and the check below has to give up, as npos + 1 would wrap to 0.
    const std::size_t colon = mission.find(':');
    const std::string set = mission.substr(0, colon);
    const auto& regions = MissionManager::Instance()->GetCampaignData();
    const auto region = std::ranges::find_if(regions, [&](const auto& each) {
        const std::vector<std::string_view> sets = RegionMissions::GetSets(*each);
        return std::ranges::find(sets, set) != sets.end();
    });
    if (region == regions.end() || colon == mission.npos)
        co_return;
    // Copied before the wait, so that nothing after it reads through the iterator into the
    // campaign data.
    const std::string regionID = (*region)->regionID;
    if (!co_await LoadMissions(regionID))
        co_return;
    MissionSelection::regionID = regionID;
    MissionSelection::rawMissionType = std::string(MissionWords::bossMissionType); // As the map has all strands.
    MissionSelection::ChangeSetup().setID = set;
    MissionSelection::ChangeSetup().missionID = mission.substr(colon + 1);
    MenuController::TransitionToMode(MenuModes::campaignMission);
}
