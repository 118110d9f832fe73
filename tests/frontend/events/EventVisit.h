// EventVisit.h: somebody who plays the missions of live events by touches, for tests.
#pragma once

#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/map/XUIPanelEventMini.h"
#include "frontend/events/map/XUIPanelMapDetails_Event.h"
#include "frontend/events/raid/RaidBossPanel.h"
#include "frontend/events/raid/XUIBossNews.h"
#include "frontend/events/screen/LimitedPlaysPanel.h"
#include "frontend/events/screen/MenuMode_EventMission.h"
#include "frontend/events/screen/XUIButtonEventItem.h"
#include "frontend/events/screen/XUIEventBonuses.h"
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"
#include "frontend/events/screen/XUIOverkillBar.h"
#include "frontend/map/MapColumn.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/missionflow/XUIEventScore.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionEvent.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/widgets/XUIButtonHelper.h"

/// One event of each kind, whose missions stay the same.
class EventVisitTest : public MissionTest
{
protected:
    using InterfaceMode = MenuMode_EventMission::InterfaceMode;

    // The constructor runs before the body of a test, so the body finds these files and may call
    // WriteEvents again with more fields for the hunt.
    EventVisitTest()
    {
        WriteEvents("");
        // The name must equal the RewardTable in WriteEvents, through which both events refer to
        // these rewards.
        WriteDataFile("LBRewards.JSON", R"([{"Name": "places", "Places": [1], "Rewards": ["commodityHard:5"]}])");
        // 240000 hours are 10000 days, about 27 years from the start of 2024, so that the schedule
        // doesn't run out while the events go on.
        WriteDataFile("ZombMatchSchedule.JSON",
                      R"([{"matchFID": "foxNight", "startDate": "2024-1-1", "durationHours": 240000, "evtContext": "zombie"},
                          {"matchFID": "raidNight", "startDate": "2024-1-1", "durationHours": 240000, "evtContext": "zombie_raid"}])");
        // Without experience, so that no new level comes between.
        Files::ReplaceInCache(
            serverFolder.path / "content/server/NewPlayer.json",
            R"({"profile": {"Name": "Mila"}, "cards": [{"fID": "commodityEnergy", "value": 99}, {"fID": "commodityHard", "value": 300},
                                  {"fID": "commodityEventEnergy", "value": 99}, {"fID": "commodityTEventPlays", "value": 1},
                                  {"fID": "weaponRifle"}, {"fID": "heroHero_1_1"}, {"fID": "squadMila_1_0"}, {"fID": "squadOtto_1_0"},
                                  {"fID": "equipWeaponStory"}, {"fID": "equipSquadStory"}, {"fID": "equipPerkStory"}]})");
    }
    // Writes both events anew. The text of moreOfHunt lands right behind the last common field of
    // the hunt, inside its object, so if it holds fields it must begin with a comma. The raid
    // doesn't get it.
    void WriteEvents(std::string_view moreOfHunt) const
    {
        // The start lies a day back and the event lasts three, so both should be live with about
        // two days left.
        constexpr std::string_view common =
            R"("Theme": "Zombie", "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 3, "RewardTable": "places")";
        // The text passes through fmt, so a brace of the JSON is written twice, and {0} puts the
        // same theme, start and reward table into both events.
        WriteDataFile("LBEvents.JSON",
                      fmt::format(R"([{{"Code": "hunt", "Type": "KillCount", "Cat": "Personal", "pinIndex": 1, "FID": "commodityZombKills",
                                        "localTextID": "FoxHunt", "toastSetup": ["bg:2B6CB8"], {0} {1}}},
                                      {{"Code": "raid", "Type": "RaidBoss", "Cat": "Cartel", "ClanHop": true, "payUnlockRB": true, "pinIndex": 2,
                                        "FID": "commodityRBPoints", "bosses": ["bellows", "ferryman"], "localTextID": "BellowsRaid",
                                        "toastSetup": ["bg:B02A3C"], {0}}}])",
                                  common, moreOfHunt));
    }

    // Null while another mode is active. The waits below rely on this and ask for the screen
    // before they use it.
    static MenuMode_EventMission* GetScreen()
    {
        return MenuController::GetMode() == MenuModes::eventMission ? MenuController::RawLogicMode<MenuMode_EventMission>() : nullptr;
    }
    // Dereferences the screen without a check, so call it only while the event mission mode is
    // active.
    static UIElementCollection_EventMission& Elements()
    {
        return *static_cast<UIElementCollection_EventMission*>(GetScreen()->GetElements());
    }
    // The state alone is not enough: a transition, a screen that is being left or an answer still
    // due from the server could swallow the next touch. When this returns true, the caller may
    // touch at once.
    static bool AwaitState(InterfaceMode state)
    {
        return AwaitThat([=] {
            return GetScreen() && GetScreen()->GetInterfaceMode() == state && !GetScreen()->TransitionInActive() &&
                   !MenuController::IsLeavingScreen() && !UIHelper::IsWaitingForServer();
        });
    }

    /// Where the raid is fought. From the map.
    static bool EnterCartel()
    {
        if (!AwaitMode(MenuModes::map) || !Await(World::StartTask(JoinCartel(MetaID("cartelOwls")))))
            return false;
        Run(1); // He is shown who they are.
        MenuOverlay_SocialFoldout::HideChatWindow();
        // Joining may have led him to another screen. If so, he is taken home, so that GoThere
        // finds the map it needs.
        if (MenuController::GetMode() != MenuModes::map)
            MenuController::TransitionToHome();
        return AwaitMode(MenuModes::map);
    }
    /// From the map, by its panel.
    static bool GoThere(LeaderboardEventType type)
    {
        if (!AwaitMode(MenuModes::map))
            return false;
        Run(1);
        auto& column = *World::FindObject<XUIMapColumn>();
        // Touches the first panel whose event has this type. If there is none, nothing is touched,
        // and the wait for the details below fails instead.
        for (XUIPanelEventMini* panel : column.GetSceneObject().GetComponentsInChildren<XUIPanelEventMini>(true))
            if (panel->GetEvent() && panel->GetEvent()->type == type) {
                Touch(column.FindElement(*panel)->GetSceneObject()); // Or the tile that stands for it.
                break;
            }
        if (!AwaitThat([] { return CastTo<XUIPanelMapDetails_Event>(MenuMode_Map::GetInstance()->GetShownDetails()); }))
            return false;
        // It slides in, and a touch on the way may miss it.
        for (int i = 0; i < 20 && MenuController::GetMode() == MenuModes::map && !MenuController::IsLeavingScreen(); ++i) {
            // One round takes half a second before the touch and half a second after it, so 20
            // rounds give the panel about 20 seconds, besides the waits for the server. The loop
            // ends early once the map is left or being left.
            Run(0.5f);
            AwaitThat([] { return !UIHelper::IsWaitingForServer(); });
            const auto* details = World::FindObject<XUIPanelMapDetails_Event>(); // None if the screen has changed since.
            // Asked again, because the screen may have begun to leave during the wait above, and a
            // second touch would then hit something else.
            if (details && !MenuController::IsLeavingScreen())
                Touch(details->buttonOpen->GetSceneObject());
            Run(0.5f);
        }
        // The loop doesn't tell whether a touch worked. This wait does: it fails if the overview
        // hasn't come.
        return AwaitState(InterfaceMode::Overview);
    }
    // The index counts from 0 and isn't checked against the number of stages. A negative one would
    // turn into a huge position.
    static XUIButtonEventItem& Stage(int index) { return *Elements().eventItemUIsOverview[static_cast<std::size_t>(index)]; }
    static bool ChooseStage(int index)
    {
        Run(0.3f);
        Touch(Stage(index).buttonAction->GetSceneObject());
        return AwaitState(InterfaceMode::Loadout);
    }
    /// From the loadout into the mission.
    static bool Enter()
    {
        Run(0.3f);
        Touch(Elements().buttonActionRight->GetSceneObject());
        // The order matters: the second wait reads the elements of the screen without a check, and
        // runs only if the first has seen that screen in its loading state.
        if (!AwaitThat([] { return GetScreen() && GetScreen()->GetInterfaceMode() == InterfaceMode::Loading; }) ||
            !AwaitThat([] { return Elements().loadingScreenUI->buttonOverlayContinue->IsEnabled(); }))
            return false;
        Touch(Elements().loadingScreenUI->buttonOverlayContinue->GetSceneObject());
        const bool isThere = AwaitThat([] {
            return MenuController::GetMode() == MenuModes::inGame && !MenuController::GenericTransitionActive() &&
                   MissionManager::Current() && MissionManager::Current()->missionStarted;
        });
        // An opening cutscene would hold up the mission, so it is skipped, and the mission counts
        // as entered only when none is playing any more.
        if (CutsceneManager* films = CutsceneManager::Instance())
            films->SkipClicked();
        return isThere && AwaitThat([] { return !CutsceneManager::IsPlaying(); });
    }
    /// Until the mission is decided. Returns its result.
    static ModalDialog_MissionComplete* Fight()
    {
        // The condition does the fighting: each time it is asked, it shoots once, until the end of
        // the mission is requested. From then on it just waits for the dialog.
        AwaitThat([] {
            if (MissionManager::Current() && !MissionManager::Current()->MissionEndRequested())
                ShootOnce();
            return ModalDialog_MissionComplete::IsShowing();
        });
        Run(6); // It counts.
        return World::FindObject<ModalDialog_MissionComplete>();
    }
    // Needs the dialog that Fight waits for. It is content with any state of the event screen, so
    // a caller who needs a certain one goes on with AwaitState.
    static bool LeaveScore()
    {
        Touch(World::FindObject<ModalDialog_MissionComplete>()->buttonContinue->GetSceneObject());
        return AwaitThat([] { return GetScreen() && !GetScreen()->TransitionInActive() && !MenuController::IsLeavingScreen(); });
    }
    static std::int64_t Get(std::string_view commodity) { return ProfileManager::Instance()->Commodity(commodity); }
    // The true lifts the demand that the player has done the lesson for this type, so the event is
    // found for a new player too.
    static LiveEvent FindEvent(LeaderboardEventType type) { return LeaderboardManager::Instance()->GetActiveEvent(type, true); }
};
