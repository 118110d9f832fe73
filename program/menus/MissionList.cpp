/*
 * Lists the missions of the opened regions and leads the player into one. The screen's Begin calls
 * Show, which starts a task that loads missing regions and then has Fill replace all rows. AddRow
 * makes one row, and gives it a handler if IsMissionOpen agrees; that handler runs Play, which
 * asks for the energy before PlayMission sets the session and leaves the menus.
 */
#include "program/menus/MissionList.h"

#include "cards/MissionWords.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "missions/MissionServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/MissionResult.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"

namespace
{

// The regions up to the highest one unlocked, whether their missions are loaded or not.
std::vector<std::string> GetOpenRegions()
{
    std::vector<std::string> open;
    for (const auto& region : MissionManager::Instance()->GetCampaignData())
        if (region->region <= ProfileManager::Instance()->MaxUnlockedRegion())
            open.push_back(region->regionID);
    return open;
}

// The names are taken by value, as the row that was clicked may be gone before the energy is
// granted.
Task<> Play(std::string region, std::string set, std::string mission)
{
    const auto data = MissionManager::Instance()->MissionData(region, set, mission);
    // Without data no energy is asked for, and a refusal leaves the player in the list.
    if (data && co_await (*MissionServices::getEnergy)(data->resolvedMissionType, data->costsb))
        PlayMission(region, set, mission);
}

/// "Hit 2 heads · Reward: 250 Cash"
std::string Describe(const std::string& region, const MetaMissionData& mission)
{
    std::string rewards;
    // Rewards, text and state are all those of objective 0.
    for (const std::string& reward : mission.GetObjectiveRewards(0))
        rewards += (rewards.empty() ? "" : ", ") + DescribeReward(reward);
    std::string text = MissionInstance(region, mission.UID, mission.missionID).ResolvedObjectiveText(0, false);
    // If there is nothing but spaces, npos + 1 is 0 and the whole text goes.
    text.erase(text.find_last_not_of(' ') + 1); // Where the tally would stand.
    if (!rewards.empty())
        text += " · " + TextManager::Msg("TX_MISSION_Reward", {{"<REWARD>", rewards}});
    return mission.GetObjectiveState(0) ? text + " · " + TextManager::Msg("TX_MISSION_Done") : text;
}

/// The player's way to missions, until there is a map.
class MenuMode_Missions final : public MenuMode
{
public:
    void Begin(int prevMode) override
    {
        MenuMode::Begin(prevMode);
        if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
            // After a mission, the screen before this one was that mission.
            strip->ShowBackButton(TextManager::Msg("TX_MENU_Back"), Bind([](UIControl&) { MenuController::TransitionToHome(); }));
            strip->SetupView(MenuOverlay_TopStrip::View::Campaign);
            strip->SetupTitle("missions", {.text = TextManager::Msg("TX_MENU_Missions")});
        }
        // Filled again at each Begin, so a mission that was just done shows as done and opens what
        // follows it.
        if (auto* list = ModeRoot()->GetComponentInChildren<MissionList>(true))
            list->Show();
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Missions.json"}; }
};

// Nothing refers to this object by name; its construction is what connects the mode with the
// screen.
const MenuModeRegistration<MenuMode_Missions> missionScreen(MenuModes::campaignMission);

} // namespace

// Needs the region's missions to be loaded, which Fill has checked before it adds a row. Open
// means that objective 0 of all previous missions is done and that the mission's own criteria
// hold.
bool IsMissionOpen(const std::string& region, const MetaMissionData& mission)
{
    for (const std::string& earlier : MissionManager::Instance()->GetRegionMissions(region)->GetPrevMissions(mission)) {
        // "A:3" gives the set "A" and the mission "3". Without a colon both parts are the whole
        // string, because npos + 1 is 0.
        const std::size_t colon = earlier.find(':');
        const auto data = MissionManager::Instance()->MissionData(region, earlier.substr(0, colon), earlier.substr(colon + 1));
        // An earlier mission that can't be found counts as not done, so the later one stays
        // closed.
        if (!data || !data->GetObjectiveState(0))
            return false;
    }
    return mission.showCriteria.empty() || ProfileManager::Instance()->EvaluateExpressionBool(mission.showCriteria);
}

bool PlayMission(const std::string& region, const std::string& set, const std::string& mission)
{
    try {
        // Comes before the transition, so a mission that can't be built returns false with the
        // menus still in place.
        GameSessionController::SetNextSession(std::make_shared<GameSession>(MissionInstance(region, set, mission)));
    } catch (const std::invalid_argument&) {
        Log::Exception("PlayMission");
        return false;
    }
    MenuController::TransitionToMode(MenuModes::inGame);
    return true;
}

void MissionList::Show()
{
    World::StartTask(LoadAndFill());
}

Task<> MissionList::LoadAndFill()
{
    // The list can be destroyed while the load is awaited. The Ref shows that afterwards, so no
    // member may be used before it has been tested.
    const Ref<MissionList> self = this;
    std::vector<std::string> missing = GetOpenRegions();
    // Drops the regions that are loaded already; if none is left, nothing is requested.
    std::erase_if(missing, [](const std::string& region) { return MissionManager::Instance()->GetRegionMissions(region); });
    if (!missing.empty()) {
        const auto load = MissionManager::Instance()->LoadRegionData(missing);
        co_await load;
        load->AckResponse(); // Whoever shows errors hears of it; the other regions are listed.
    }
    if (self)
        self->Fill();
}

void MissionList::Fill()
{
    // Empties the member first, so the new rows start from an empty list. A row may have been
    // destroyed by others, hence the test.
    for (const Ref<SceneObject>& each : std::exchange(rows, {}))
        if (each)
            World::Destroy(each);
    // Asks for the regions again after the wait. One that failed to load has no missions here and
    // is passed over.
    for (const std::string& region : GetOpenRegions())
        if (const RegionMissions* missions = MissionManager::Instance()->GetRegionMissions(region))
            for (const RegionMissions::Mission& mission : missions->missions)
                if (mission->resolvedMissionType != MissionWords::arenaMissionType) // Which has a screen of its own.
                    try {
                        AddRow(region, *mission);
                    } catch (const std::invalid_argument&) {
                        Log::Exception("MissionList"); // The others can be played.
                    }
}

void MissionList::AddRow(const std::string& region, const MetaMissionData& mission)
{
    // Done before the copy is made: if it throws, Fill goes on to the next mission and no
    // half-filled row stays behind.
    const std::string details = Describe(region, mission);
    SceneObject& added = World::Instantiate(*row, &GetTransform());
    // Noted at once, so that the next Fill removes the row even if a step below throws.
    rows.emplace_back(&added);
    UIHelper::SetTextBlockText(&added, "Name",
                               TextManager::Msg(fmt::format("TX_MISSION_{}_{}_{}_Name", region, mission.UID, mission.missionID)));
    UIHelper::SetTextBlockText(&added, "Details", details);
    const bool isOpen = IsMissionOpen(region, mission);
    UIHelper::SetTextBlockText(&added, "Action", TextManager::Msg(isOpen ? "TX_MISSION_Play" : "TX_MISSION_Closed"));
    // A closed mission keeps its row but gets no handler. The handler holds copies of the names,
    // so it doesn't depend on the mission data staying where it is.
    if (isOpen)
        UIHelper::AddButtonReleaseHandler(&added, "Button: Play", Bind([region, set = mission.UID, place = mission.missionID](UIControl&) {
            World::StartTask(Play(region, set, place));
        }));
}

#include "program/menus/MissionList.described.h"
