/*
 * Loads the matches for two players and their schedule from data files, and turns a match's fields
 * into what other code asks for: numbers for the server, its mission and weapon, texts and labels.
 * LoadMatches is registered through a global BootFiles object and passes the parsed records to
 * MatchScheduleManager. Each file fills its own part of the context, so neither needs the other to
 * have come first.
 */
#include "missions/schedule/PVPMatchDefinition.h"

#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/NumberText.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/ProfileManager.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

namespace
{

void LoadMatches(IDataFileProvider& provider)
{
    provider.RequestDataFile2("PVPMatchDefs1v1.JSON", Bind([](const std::string& json) {
                                  std::vector<std::shared_ptr<MatchDefinition>> matches;
                                  for (PVPMatchDefinition& match : ZubJson::ToRecords<PVPMatchDefinition>(json, "PVPMatchDefs1v1.JSON"))
                                      matches.push_back(std::make_shared<PVPMatchDefinition>(std::move(match)));
                                  MatchScheduleManager::AddMatchDefinitions(PVPMatchDefinition::context1v1, std::move(matches));
                              }));
    provider.RequestDataFile2("PVPMatchSchedule1v1.JSON", Bind([](const std::string& json) {
                                  std::vector<std::string> leftOut;
                                  auto items = ZubJson::ToRecords<MatchScheduleItem>(json, "PVPMatchSchedule1v1.JSON", &leftOut);
                                  if (!leftOut.empty())
                                      items.clear(); // Without one of them the others would come at other times than on the server.
                                  // Runs with an empty list too, which replaces any earlier
                                  // schedule; then no match is on unless an override is set.
                                  MatchScheduleManager::AddMatchScheduleItems(PVPMatchDefinition::context1v1, std::move(items));
                              }));
}
// Constructing this object during start-up is what registers LoadMatches, which nothing here calls
// directly.
const BootFiles files(ProfileManager::idBoot4, &LoadMatches);

} // namespace

std::int32_t PVPMatchDefinition::MatchModes() const
{
    // Each mode has a bit of its own, so they can be combined: armour with thermal gives 5. The
    // other modes add nothing.
    return (IsArmour() ? 1 : 0) | (IsHeadshot() ? 2 : 0) | (IsThermal() ? 4 : 0);
}

std::uint8_t PVPMatchDefinition::MatchMap() const
{
    return MatchMap(MissionManager::Instance()->RegionIDs());
}

std::uint8_t PVPMatchDefinition::MatchMap(const std::vector<std::string>& regions) const
{
    // The number depends on the region's place in the list, so results can be compared only if the
    // lists have the same order.
    const auto found = std::ranges::find(regions, missionRegion);
    const auto region = found == regions.end() ? -1 : found - regions.begin();
    // Eight numbers for each region: index 2 and stage 3 give 19. Stages must stay within 0 to 7
    // and indexes below 32, or numbers would coincide. A stage that isn't a number counts as 0,
    // and an unknown region counts as -1, so that stage 3 wraps to 251.
    return static_cast<std::uint8_t>(8 * region + FromText<std::int32_t>(missionStage).value_or(0));
}

std::shared_ptr<const MetaMissionData> PVPMatchDefinition::MissionData() const
{
    return MissionManager::Instance()->MissionData(missionRegion, missionUID, missionStage);
}

std::string PVPMatchDefinition::WeaponType() const
{
    const auto mission = MissionData();
    // A missing mission, a mission without a spec and a spec without a type all lead to the
    // default.
    return mission && mission->resolvedMinSpec && !mission->resolvedMinSpec->type.empty() ? mission->resolvedMinSpec->type : "rifle";
}

// ---- In the player's language

std::string PVPMatchDefinition::ResolvedModeTitle() const
{
    return TextManager::Msg(modeTitle);
}

std::string PVPMatchDefinition::ResolvedUIInfo() const
{
    return TextManager::Msg(uiInfo);
}

std::string PVPMatchDefinition::ResolvedRoundHUDInfo() const
{
    // The empty key is caught here, so TextManager isn't asked for it.
    return roundHUDInfo.empty() ? "" : TextManager::Msg(roundHUDInfo);
}

std::string PVPMatchDefinition::ResolvedGameHUDInfo() const
{
    return TextManager::Msg(gameHUDInfo);
}

// ---- For developers and analytics

std::string PVPMatchDefinition::DebugTitle() const
{
    // A region "RegionNorth" with headshot and best of three becomes "North HS B3".
    std::string title = missionRegion;
    ReplaceAll(title, "Region", "");
    for (const auto& [isOn, mark] : {std::pair(IsHeadshot(), " HS"), {IsArmour(), " A"}, {IsThermal(), " T"}, {IsBestOf3(), " B3"}})
        if (isOn)
            title += mark;
    return title;
}

std::string PVPMatchDefinition::AnalyticsCycleType() const
{
    // Armour with best of three gives "Armour Best Of 3"; a match with none of these modes gives
    // an empty text.
    return fmt::format("{}{}{}", IsHeadshot() ? "Headshot" : "", IsArmour() ? "Armour" : "", IsBestOf3() ? " Best Of 3" : "");
}

#include "missions/schedule/PVPMatchDefinition.described.h"
