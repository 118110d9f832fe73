/*
 * Plays through what can happen on the map: opening strands, changing regions, winning missions,
 * downloading a region and leaving in the middle of it. Touches go to scene objects by name, and
 * the results are read back from visible texts, pins and the player's profile. Kiln Hills is open
 * from the start, while Chalk Islands needs a card or enough wins and then a download, and several
 * tests depend on that order. Time has to pass between touch and check, by Run or by waiting for a
 * region's name.
 */
#include "content/GameAssetManager.h"
#include "core/EventManager.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "flow/FlowServices.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/arena/map/XUIPanelMapDetails_Arena.h"
#include "frontend/map/MapColumn.h"
#include "frontend/map/MapPanels.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/ModalDialog_WeaponCriteria.h"
#include "frontend/map/XUIMapPin.h"
#include "frontend/map/XUIMapPinHQ.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/missionflow/ModalDialog_NewRegionUnlocked.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "player/CardRequests.h"
#include "player/MetaCard.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "server/CardMessage.h"
#include "tests/support/MissionTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIDownloadBar.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using MapPinTest = ProgramTest;

/// The player looks around on the map.
class MapScreenTest : public MissionTest
{
protected:
    // The program is started here, so data files of a test's own would come too late; the test of
    // the pin at the end uses another fixture for that reason.
    MapScreenTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        FlowServices::checkAndSetStoryDone("TX_STORY_RegionMDE_First"); // It would come before the first mission.
    }

    // A failed ASSERT leaves only this helper, not the test that called it. The same goes for
    // Leave.
    static void Open()
    {
        MenuController::TransitionToHome();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
    }
    static void Leave()
    {
        MenuController::TransitionToMode(MenuModes::perks);
        ASSERT_TRUE(AwaitMode(MenuModes::perks));
    }
    /// The map isn't covered any more, and what it shows stands still.
    static bool AwaitRegion(const std::string& name)
    {
        // The name alone could already be the new one while the fader still hides the map, and
        // touches would be lost on it.
        return AwaitThat([&] {
            const SceneObject* fader = World::FindSceneObject("Border: Mission Full Screen Fader");
            return GetText("TextBlock: Mission Region Name") == name && !IsVisible(*fader);
        });
    }
    static bool IsVisible(const SceneObject& object) { return object.RequireComponent<UIElement>().GetIsVisibleInHierarchy(); }
    // An object that doesn't exist counts as not visible, so this can also be asked about things
    // that may not have been made yet.
    static bool IsVisible(std::string_view name)
    {
        const SceneObject* object = World::FindSceneObject(name);
        return object && IsVisible(*object);
    }
    // Unlike IsVisible, this needs the object to be there.
    static std::string GetText(std::string_view name) { return World::FindSceneObject(name)->RequireComponent<UITextBlock>().GetText(); }
    /// Those of missions.
    static std::string GetPins()
    {
        // The titles come in the order of the children, each with a space after it: "Missions
        // Quick cash " means two pins, "Missions" and "Quick cash". A region whose pins aren't
        // there gives an empty text. Pins that also are an XUIMapPinHQ are left out.
        std::string pins;
        for (const XUIMapPin* pin : World::FindSceneObject("Pin Canvas")->GetComponentsInChildren<XUIMapPin>())
            if (!pin->GetSceneObject().GetComponent<XUIMapPinHQ>())
                pins += pin->uiTextBlockTitle->GetText() + " ";
        return pins;
    }
    /// As if he had won what comes before.
    static void GiveRegion()
    {
        // One card with value 1 opens Chalk Islands, but doesn't download its data.
        MetaCard region;
        region.fID = "commoditySniperRgn";
        region.value = 1;
        ProfileManager::Instance()->AddCard(region);
    }

    const LogCapture log;
};

// Starts with a pin and its details, then walks through all three regions and back. Events are
// collected along the way, and in the end the first region has to look as it did at the beginning.
TEST_F(MapScreenTest, APinOpensItsStrandAndClosedRegionsSayWhatIsMissing)
{
    Open();
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    EXPECT_EQ(GetText("TextBlock: Mission Region Short Name"), "Region 1");
    EXPECT_EQ(GetPins(), "Missions Quick cash ") << "The boss comes after the second mission.";
    Run(2);

    // Each event adds its name and a space, so the text shows which ones came, in what order and
    // how often.
    std::string told; // Transitions of the panels may listen.
    for (const std::string name : {"ShowPanel", "ShowPrompt", "ShowRegionLocked"})
        EventManager::AddListener("Graph_MissionSelect_" + name, Bind([&told, name](Component*, EventArguments*) { told += name + " "; }));

    MenuMode_Map& map = *MenuMode_Map::GetInstance();
    const XUIMapPin& pin = *World::FindSceneObject("Pin Canvas")->GetComponentsInChildren<XUIMapPin>()[1];
    Touch(pin.button->GetSceneObject());
    Run(0.3f);
    EXPECT_TRUE(map.GetShownDetails());
    EXPECT_EQ(told, "ShowPanel ShowPrompt ");
    EXPECT_TRUE(pin.IsHighlighted());
    EXPECT_TRUE(IsVisible("Element: Mission Foldout"));
    // The title is touched as well as the button: if it counted as ground, the details would
    // close.
    Touch(pin.uiTextBlockTitle->GetSceneObject());
    Run(0.3f);
    EXPECT_TRUE(pin.IsHighlighted()) << "The words belong to it.";
    Touch("TextBlock: Mission Name");
    Run(0.3f);
    EXPECT_TRUE(map.GetShownDetails()) << "Only a touch beside them closes them.";
    Touch("Button: Ground");
    Run(0.3f);
    EXPECT_FALSE(map.GetShownDetails() || pin.IsHighlighted() || IsVisible("Element: Mission Foldout"));

    // Cleared so that the next comparison holds only what the change of region sends.
    told.clear();
    Touch("Button: Mission Region Next");
    ASSERT_TRUE(AwaitRegion("Chalk Islands"));
    EXPECT_TRUE(IsVisible("Region Locked UI"));
    EXPECT_EQ(told, "ShowPanel ShowRegionLocked ");
    EXPECT_EQ(GetPins(), "");
    // Looking at a closed region must not be saved as his place, or he'd come back to a region
    // that he can't play.
    EXPECT_EQ(MissionManager::Instance()->ProfileRegion("rifle"), "RegionMDE") << "He can't come back to where he has never been.";
    // The arena's details are opened directly, as only their effect on the notice of the closed
    // region matters here.
    map.ShowDetails(*World::FindObject<XUIPanelMapDetails_Arena>(), {.name = "Arena"});
    Run(0.3f);
    EXPECT_FALSE(IsVisible("Region Locked UI")) << "There the arena's details are.";
    map.HideDetails();
    Run(0.3f);
    EXPECT_TRUE(IsVisible("Region Locked UI"));
    Touch("Button: Mission Region Next");
    ASSERT_TRUE(AwaitRegion("Far Shore"));
    EXPECT_TRUE(IsVisible("Region Locked UI"));
    Touch("Button: Mission Region Next");
    // Nothing is expected to change, so there's no new name to wait for and a second simply
    // passes.
    Run(1);
    EXPECT_EQ(*MissionSelection::regionID, "RegionFAR") << "It's the last one.";
    Touch("Button: Mission Region Prev");
    ASSERT_TRUE(AwaitRegion("Chalk Islands"));
    Touch("Button: Mission Region Prev");
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    EXPECT_FALSE(IsVisible("Region Locked UI"));
    EXPECT_EQ(GetPins(), "Missions Quick cash ");
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

// The camera turns to the pin he chose last, but only on his next visit. Moving it right at the
// touch would pull the map away under his finger.
TEST_F(MapScreenTest, ThePlayerComesBackToWhereHeWas)
{
    Open();
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    const auto getView = [] {
        // Read from the scene each time, as the camera may be another one after he has left and
        // come back.
        return World::FindObject<MenuMode_ElementCollection_Map>()->elements.mapCamera->GetTransform().GetPosition();
    };
    const Vector3 usual = getView();
    XUIMapPin& pin = *World::FindSceneObject("Pin Canvas")->GetComponentsInChildren<XUIMapPin>()[1];
    // The pin is moved far enough for the camera's place to differ clearly; otherwise both visits
    // could look the same.
    pin.PlaceAt({4, 0, 11}); // On a larger map.
    // Released on the button itself and not by a touch on the screen, so it doesn't matter where
    // the moved pin is seen.
    pin.button->GetUIButton()->ForceReleaseEvent();
    Run(0.5f);
    EXPECT_EQ(getView(), usual) << "He has just touched it.";
    Leave();
    Open();
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    EXPECT_GT(Distance(getView(), usual), 1);
}

// Which strand is chosen on arrival depends on the group he is in: the last open one by default,
// the first one for the group "test".
TEST_F(MapScreenTest, SomePlayersTakeTheFirstRegionsStrandsInTurn)
{
    LessonServices::showsCashMissions = Bind([] { return false; }); // So the boss's strand is the last one.
    // The region gets only two strands, one mission each. The boss's criteria, 1>0 and 2>0, hold
    // from the start, so both strands are open without a win.
    MissionManager::Instance()->OnRegionDataLoaded("RegionMDE", R"({"data": [
        {"UID": "mdeRifle", "missionID": "1", "objective1": "enemyKills>=1"},
        {"UID": "mdeBoss", "missionID": "1", "objective1": "enemyKills>=1", "showCriteria2": "1>0", "showCriteria3": "2>0"}]})");
    for (const auto& [group, strand] : {std::pair("", "mdeBoss"), {"test", "mdeRifle"}}) {
        MetaConstsManager::metaConsts->expm06Data = MetaABTestString(JsonValue(group));
        // The choice is made on arrival, so he has to leave and come back after the group has
        // changed.
        Leave();
        Open();
        ASSERT_TRUE(AwaitRegion("Kiln Hills"));
        EXPECT_EQ(MissionSelection::GetSetup().setID, strand);
    }
}

// A whole run through the first region: three missions, the boss, and the next region. Each win
// has to show in the count on the first pin, and each step depends on what was won before it.
TEST_F(MapScreenTest, WhatIsWonOpensTheNextMissionTheBossAndTheNextRegion)
{
    const auto getProgress = [] {
        return World::FindSceneObject("Pin Canvas")->GetComponentInChildren<XUIMapPin>()->uiTextBlockProgress->GetText();
    };
    // Waits before the touch, so that the button has slid in, and after it, so that its effect can
    // be seen.
    const auto press = [](std::string_view button) {
        Run(1);
        Touch(button);
        Run(1);
    };
    // From the loading screen to the map again: waits until loading is done, starts, shoots that
    // many enemies and leaves the result. The loading screen is looked up anew, inactive ones
    // included, since it may not be shown yet.
    const auto win = [](int enemies) {
        const auto& start = *World::FindSceneObject("UIRoot:Map")->GetComponentInChildren<XUIPanelMissionLoadingScreen>(true);
        ASSERT_TRUE(AwaitThat([&] { return start.buttonOverlayContinue->IsEnabled(); }));
        Touch(start.buttonOverlayContinue->GetSceneObject());
        ASSERT_TRUE(AwaitMode(MenuModes::inGame) && AwaitThat([] { return GetMission().missionStarted; }));
        ShootEnemies(enemies);
        EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
        ASSERT_TRUE(AwaitMode(MenuModes::map));
    };
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    EXPECT_EQ(getProgress(), "0/3");
    press("Button: Continue");
    win(5);
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    EXPECT_EQ(getProgress(), "1/3");
    EXPECT_EQ(GetText("TextBlock: Mission Name"), "Keep your head");
    EXPECT_EQ(GetPins(), "Missions Quick cash ");

    press("Button: Continue");
    press("Button: Secondary"); // A better weapon would only make it easier.
    win(3);
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    EXPECT_EQ(getProgress(), "2/3");
    // With 2/3 the boss's pin has come in between the other two, while at 1/3 it was still
    // missing.
    EXPECT_EQ(GetPins(), "Missions Boss Quick cash ");

    // The details are closed and opened again by the pin, so what follows starts from a touch on
    // the map.
    press("Button: Ground");
    Touch(World::FindSceneObject("Pin Canvas")->GetComponentInChildren<XUIMapPin>()->button->GetSceneObject());
    press("Button: Continue");
    const auto* dialog = World::FindObject<ModalDialog_WeaponCriteria>();
    ASSERT_TRUE(dialog);
    // Here the dialog offers an upgrade, so he can't simply go on as before the second mission.
    EXPECT_EQ(dialog->payload.actions, ModalDialog_WeaponCriteria::Actions::Upgrade) << "This one needs a better weapon.";
    press("Button: Cancel");
    // Two levels are what the third mission needs. Each request is awaited before the next one
    // starts, as the second level builds on the first.
    for (int level = 0; level < 2; ++level)
        ASSERT_TRUE(Await(*RequestStartLevelUp("wpartRifleAmmo_0", true)));
    press("Button: Continue");
    win(5);
    // The boss's two missions are won by requests alone, without being played. The start has to
    // come before the end, which carries no mission of its own.
    for (const char* boss : {"1", "2"}) {
        ASSERT_TRUE(Await(*RequestStartMission("mdeBoss", boss, "", "", 0)));
        ASSERT_TRUE(Await(*RequestEndMission2({.win = true, .objectives = std::vector{true}}, "", "")));
    }
    // This has to be true for the dialog to come; closing it leads him to the new region.
    EXPECT_TRUE(MissionManager::Instance()->CheckUnlockRegion());
    ASSERT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_NewRegionUnlocked>() != nullptr; }));
    Run(1);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitRegion("Chalk Islands"));
    // The region is open now, but its data still has to be fetched.
    EXPECT_TRUE(IsVisible("Button: Download Region Data"));
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

// The pins have to fit between the column on the left and the details on the right, in both
// regions and with as many pins as there can be here.
TEST_F(MapScreenTest, NoPinLiesBehindWhatStandsBesideThem)
{
    // Missions 2 and 3 are won but not the first: that's enough to bring out the boss, and the
    // strand itself still has something to play.
    for (const char* set : {"mdeRifle", "islRifle"})
        ProfileManager::Instance()->HandleMessages(
            JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseMetaMissionStats)},
                               {"D", fmt::format(R"({{"Hash": "{}", "StageData": {{"2": {{"o": 1}}, "3": {{"o": 1}}}}}})", set)}});
    GiveRegion();
    Open();
    for (const char* region : {"Kiln Hills", "Chalk Islands"}) {
        ASSERT_TRUE(AwaitRegion(region));
        if (IsVisible("Button: Download Region Data"))
            Touch("Button: Download Region Data");
        ASSERT_TRUE(AwaitThat([] { return GetPins() == "Missions Boss Quick cash "; })) << region;
        // Details may already be open on arrival; a touch then might do something else, so the pin
        // is touched only if there are none.
        if (!MenuMode_Map::GetInstance()->GetShownDetails())
            Touch(World::FindSceneObject("Pin Canvas")->GetComponentInChildren<XUIMapPin>()->button->GetSceneObject());
        ASSERT_TRUE(AwaitThat([] { return IsVisible("Element: Mission Foldout"); }));
        EXPECT_TRUE(World::FindSceneObject("Pin Canvas")->GetComponentInChildren<XUIMapPin>()->HasAppeared())
            << region << ": Its details come with it, and not before.";
        Run(5); // New ones appear one after the other.
        const auto getRect = [](const SceneObject& object) { return *UIHelper::GetScreenRect(object.RequireComponent<UIElement>()); };
        const Rect column = getRect(World::FindObject<XUIMapColumn>()->GetSceneObject());
        const Rect details = getRect(*World::FindSceneObject("Element: Mission Foldout"));
        for (const XUIMapPin* pin : World::FindSceneObject("Pin Canvas")->GetComponentsInChildren<XUIMapPin>()) {
            // The words are measured apart from the button, as they may reach further to the side.
            for (const SceneObject* part : {&pin->button->GetSceneObject(), &pin->uiButtonWords->GetSceneObject()}) {
                const Rect rect = getRect(*part);
                // The left edge must not be under the column and the right edge not under the
                // details; touching either is still allowed.
                EXPECT_TRUE(rect.x >= column.GetRight() && rect.GetRight() <= details.x) << region << ": " << pin->GetName();
            }
        }
        Touch("Button: Mission Region Next");
    }
}

// Leaving a region while it's being downloaded asks him first. If he agrees he gets back to the
// first region, and a second try has to bring the pins and make the region his own.
TEST_F(MapScreenTest, ADownloadCanBeGivenUpAndBegunAgain)
{
    const auto answer = [](const char* button) {
        Run(0.5f);
        Touch(button);
        Run(0.5f);
    };
    const auto isDownloading = [] { return World::FindSceneObject("Download Bar")->RequireComponent<XUIDownloadBar>().IsDownloading(); };
    GiveRegion();
    Open();
    ASSERT_TRUE(AwaitRegion("Kiln Hills")) << "He was there last.";
    Touch("Button: Mission Region Next");
    ASSERT_TRUE(AwaitRegion("Chalk Islands"));
    // He may enter, as he has the card, but without data there are no pins.
    EXPECT_EQ(GetPins(), "");

    Touch("Button: Download Region Data");
    ASSERT_TRUE(isDownloading());
    Touch("Button: Mission Region Prev");
    ASSERT_TRUE(ModalDialog_GenericConfirmation::IsActive());
    // The positive answer gives the download up, and only then does the region change.
    answer("Button: Positive Action");
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    EXPECT_EQ(GetPins(), "Missions Quick cash ");

    Touch("Button: Mission Region Next");
    ASSERT_TRUE(AwaitRegion("Chalk Islands"));
    if (IsVisible("Button: Download Region Data")) // Otherwise all has come while he was asked.
        Touch("Button: Download Region Data");
    ASSERT_TRUE(AwaitThat([] { return GetPins() == "Missions Quick cash "; }));
    EXPECT_FALSE(IsVisible("Button: Download Region Data"));
    // Saved as his place only now that he can play there; the visits below show that it's kept.
    EXPECT_EQ(MissionManager::Instance()->ProfileRegion("rifle"), "RegionISL");
    Leave();
    MenuController::TransitionToMode(MenuModes::map);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitRegion("Chalk Islands"));
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

// He leaves after 0, 6, 12 and so on up to 54 frames, ten visits in all and at most 54 * 0.02 =
// 1.08 seconds each. Whatever was still being loaded then must leave nothing behind.
TEST_F(MapScreenTest, AVisitMayEndAtAnyMoment)
{
    const auto countObjects = [] {
        // What is being removed gets a moment to go before the rest is counted.
        Run(0.2f);
        return World::FindAllLoaded<SceneObject>().size();
    };
    GiveRegion();
    Open();
    ASSERT_TRUE(AwaitRegion("Kiln Hills"));
    Leave();
    // Counted after a complete visit, so that things which the first visit makes and keeps don't
    // look like leftovers.
    const auto before = countObjects();
    for (int frames = 0; frames < 60; frames += 6) { // While a region's data, its model or its pack arrive.
        MenuController::TransitionToMode(MenuModes::map);
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        // At 6, 18, 30, 42 and 54 frames he also goes on to the next region, so both an open one
        // and a change are broken off.
        if (frames % 12)
            Touch("Button: Mission Region Next");
        for (int i = 0; i < frames; ++i)
            World::Frame(0.02f);
        if (SceneObject* button = World::FindSceneObject("Button: Download Region Data"); button && IsVisible(*button))
            Touch(*button);
        MenuController::SetMode(MenuModes::perks);
        ASSERT_TRUE(AwaitMode(MenuModes::perks));
        // The number has to be exactly the same each time, so even a single object left by one
        // visit is found, along with the frame it was left at.
        EXPECT_EQ(countObjects(), before) << "after " << frames;
        // A request that was broken off must not leave him waiting for the server.
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

// Uses the fixture that starts nothing by itself, because the tweak has to be written before the
// program loads it. The first half checks the badge and the highlight, the second the boss's
// appearance behind a dialog.
TEST_F(MapPinTest, APinTellsWhatIsOnAndAppearsOnlyOnceTheQuestionsAreOver)
{
    WriteDataFile(
        "LiveTweaks.JSON",
        R"([{"Name": "Free", "StartDate": "2020-01-01", "StartHour": 0, "EndDate": "2099-12-31", "EndHour": 0, "Duration": 1000000,
                       "Type": "NoCampaignEnergyCost", "Value": [], "Repeat": "", "RepeatPeriod": 0}])");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<XUIMapPin>() != nullptr; }));
    Run(2);
    XUIMapPin& pin = *World::FindSceneObject("Pin Canvas")->GetComponentInChildren<XUIMapPin>();
    const auto isVisible = [](const UIElement* element) { return element->GetIsVisibleInHierarchy(); };
    EXPECT_TRUE(isVisible(pin.buttonMiniEvent->GetUI()));
    EXPECT_EQ(pin.buttonMiniEvent->GetUITextBlock()->GetText(), "Free");
    Touch(pin.buttonMiniEvent->GetSceneObject());
    Run(0.5f);
    EXPECT_TRUE(World::FindObject<ModalDialog_ToolTip>());
    Press(KeyCode::Escape);
    Run(0.5f);
    // The badge depends only on what the pin is told to track, and the tweak itself is still
    // running.
    pin.TrackMiniEvents(XUIMapPin::None);
    Run(0.1f);
    EXPECT_FALSE(isVisible(pin.buttonMiniEvent->GetUI()));

    // Has to be visible first, or its absence after the graying out would prove nothing.
    EXPECT_TRUE(isVisible(pin.uiElementHighlight));
    pin.ShowGrayedOut(true);
    Run(0.1f);
    EXPECT_FALSE(isVisible(pin.uiElementHighlight) || isVisible(pin.uiElementProgress));

    // The reveal is ordered with a delay of 0.5 before the question opens, so the two compete from
    // here on.
    pin.ShowBossReveal(0.5f);
    const auto* question = ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = "Wait", .positivePrompt = "TX_GENERIC_OK"});
    ASSERT_TRUE(question);
    // Four times the delay passes, and the pin still has to wait for his answer.
    Run(2);
    EXPECT_FALSE(isVisible(&pin.GetUI()));
    Touch("Button: Positive Action");
    Run(0.7f);
    // Even 0.7 after the answer it isn't there, so the delay can't have run out behind the dialog.
    // One second later it has to be visible, with the boss's mark.
    EXPECT_FALSE(isVisible(&pin.GetUI()));
    Run(1);
    EXPECT_TRUE(isVisible(&pin.GetUI()) && isVisible(pin.uiElementBossActive));
}

} // namespace
