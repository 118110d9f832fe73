/*
 * Checks the matches between two players and the schedule that says when they are on. A match is
 * followed through its region to its mission and on to the scenario file, where the starting
 * places of both sides are counted. The schedule in turn must name matches that are defined, and
 * have a real start and a length.
 */
#include "engine/Files.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/MetaMissions.h"
#include "standin/ContentCheck.h"

namespace
{

/// Null if there is none.
std::shared_ptr<const MetaMissionData> FindMission(ContentMistakes& mistakes, const PVPMatchDefinition& match)
{
    // Each step needs the one before: the region by its ID, then its missions, then the one with
    // the right UID and stage. A failure at any step gives null.
    const auto& regions = mistakes.Read<MetaCampaignData>("Campaign.JSON");
    const auto region = std::ranges::find(regions, match.missionRegion, &MetaCampaignData::regionID);
    const auto missions = region == regions.end() ? nullptr : mistakes.ReadMissions(*region);
    return missions ? missions->Find(match.missionUID, match.missionStage) : nullptr;
}

/// In its scenario, for each of the two players.
std::array<int, 2> CountPlaces(const ContentMistakes& mistakes, const std::string& region, const std::string& scenario)
{
    const std::filesystem::path file = mistakes.folder / "Missions" / region / (scenario + ".json");
    // Starts at zero for both, so a file that can't be read looks like a scenario without places,
    // and the caller reports it.
    std::array<int, 2> places{};
    const std::optional<std::string> json = Files::Read(file);
    if (!json)
        return places;
    const std::shared_ptr<const ScenarioData> scenarioData = ScenarioData::Read(*json, file);
    // Markers of other teams don't count, and the test also keeps the index below within the
    // array.
    for (const auto& player : scenarioData->playerMarkups)
        if (player->teamID == 0 || player->teamID == 1)
            ++places[static_cast<std::size_t>(player->teamID)];
    return places;
}

const RecordCheck<PVPMatchDefinition> matches("PVPMatchDefs1v1.JSON", [](ContentMistakes& mistakes, const PVPMatchDefinition& match) {
    mistakes.id = match.friendlyID;
    const auto mission = FindMission(mistakes, match);
    mistakes.Expect(mission != nullptr, "missionUID", "mission", fmt::format("{}:{}", match.missionUID, match.missionStage));
    // The rest needs the mission. If it is missing, that has just been reported, and the texts
    // below are still checked.
    if (mission) {
        if (!mission->isPVP)
            mistakes.Report("missionUID", "Campaign.JSON doesn't name it as the region's pvpMission");
        const auto [south, north] = CountPlaces(mistakes, match.missionRegion, mission->scenarioAsset);
        // Both sides need the same number of places, and at least one: 2 and 2 will do, but 2 and
        // 1 or 0 and 0 won't.
        if (south == 0 || south != north)
            mistakes.Report("missionUID", fmt::format("its players have {} and {} places", south, north));
    }
    // These may be left empty, unlike the two below, whose keys are built from the names of the
    // region and mission and must always have a text.
    for (const std::string* text : {&match.mapTitle, &match.modeTitle, &match.uiInfo, &match.roundHUDInfo, &match.gameHUDInfo})
        if (!text->empty())
            mistakes.ExpectText(*text);
    mistakes.ExpectText(fmt::format("TX_MISSION_{}_IATACode", match.missionRegion));
    mistakes.ExpectText(fmt::format("TX_MISSION_{}_{}_{}_Info", match.missionRegion, match.missionUID, match.missionStage));
    if (!match.ValidAutoTagTime())
        mistakes.Report("autoTagTime", "the round is over by then");
});

// Depends on the match definitions as well as on its own file, as an entry only refers to a match
// by its ID.
const RecordCheck<MatchScheduleItem> schedule("PVPMatchSchedule1v1.JSON", [](ContentMistakes& mistakes, const MatchScheduleItem& item) {
    mistakes.id = item.matchFID;
    const auto& all = mistakes.Read<PVPMatchDefinition>("PVPMatchDefs1v1.JSON");
    mistakes.Expect(all, "matchFID", "match", item.matchFID, &PVPMatchDefinition::friendlyID);
    if (!SafeExtractServerTime(item.startDate, item.startTime))
        mistakes.Report("startDate", "there is no such day or hour");
    // Catches negative lengths as well as zero.
    if (item.GetDuration() <= std::chrono::minutes::zero())
        mistakes.Report("durationHours", "it takes no time");
});

} // namespace
