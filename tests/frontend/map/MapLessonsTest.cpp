/*
 * Checks how lessons steer the player around the map and the screens next to it. The fixture
 * starts the program with an empty list of lessons, and each test teaches it a step whose keys say
 * what to open, hide or skip. Most go through Arrive, which leaves the map, sets the step and
 * comes back, and then wait for the screen that should follow. What is expected is read from the
 * shown details, from the element that the finger points at, and from the state that a screen
 * reports to the lessons.
 */
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "flow/LessonServices.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/arena/map/XUIPanelArenaMini.h"
#include "frontend/arena/map/XUIPanelMapDetails_Arena.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/challenges/XUIPanelChallengeMini.h"
#include "frontend/events/map/XUIPanelMapDetails_Event.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/XUIPanelMapDetails_Campaign.h"
#include "frontend/pvp/XUIPanelMapDetails_PvP.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/social/news/TickerTapeManager.h"
#include "frontend/social/news/XUIPanelTickerTape.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/MenuOverlay_Tutorial.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tests/pvp/MatchVisit.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/XUIInGamePause.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// Matches, the arena and an event are open, and each test has the lessons that it needs.
class MapLessonsTest : public MatchVisit
{
protected:
    // The files have to be written before Start, which loads them. The event began a day ago and
    // lasts three, so it's running at whatever time the test is run.
    MapLessonsTest()
    {
        WriteDataFile("LBEvents.JSON", R"([{"Code": "hunt", "Type": "KillCount", "Cat": "Personal", "pinIndex": 1, "Theme": "Zombie",
                                            "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 3, "FID": "commodityZombKills",
                                            "localTextID": "FoxHunt", "RewardTable": "marketWeek", "toastSetup": ["bg:2B6CB8"]}])");
        WriteDataFile("TutorialData.JSON", "[]");
        TutorialManager::enableTutorial = true;
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    // An error in the log fails each test here, whatever else it checks. The last line is read
    // only if the check fails, so an empty log does no harm.
    ~MapLessonsTest() override { EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second; }

    // Asked for anew each time rather than kept.
    static TutorialManager& Lessons() { return *TutorialManager::Instance(); }
    static MenuMode_Map& GetMap() { return *MenuMode_Map::GetInstance(); }
    /// From now on that step goes on, with keys such as R"("hideContinue=1")".
    static void Teach(std::string_view keys, const std::string& step = "step")
    {
        // The keys go in as they are, as quoted strings with commas between them; an empty text
        // gives a step without keys. SetData replaces the whole list, so a second call also takes
        // away the step before it.
        std::string steps =
            fmt::format(R"([{{"onBoardingSet": [1], "friendlyID": "{0}", "profileID": "{0}", "data2": [{1}]}})", step, keys);
        // These steps have a criterion that is TRUE from the start, so the places they stand for
        // are open and don't get in the way of the one being taught.
        for (const char* done : {"pvpUnlock", "arenaUnlock", "eventUnlock", "mapIconsUnlocked", "cashUnlock"})
            steps += fmt::format(R"(, {{"onBoardingSet": [1], "friendlyID": "{0}", "profileID": "{0}", "skipCriteria4": ["TRUE"]}})", done);
        Lessons().SetData(FromJson<std::vector<TutorialData>>(steps + "]"));
        Lessons().StartTutorial(step);
        Lessons().CheckStartTutorial();
    }
    static bool GoTo(MenuModes screen)
    {
        MenuController::TransitionToMode(screen);
        return AwaitMode(screen);
    }
    // The mode alone isn't enough: the map has to report a state to the lessons as well, which is
    // what they choose their texts by.
    static bool AwaitMap()
    {
        const bool isThere = AwaitMode(MenuModes::map) && AwaitThat([] { return !GetMap().GetTutorialState().empty(); });
        Run(0.5f); // The details slide in.
        return isThere;
    }
    /// He comes to the map while a step with these keys goes on.
    static bool Arrive(std::string_view keys, const std::string& step = "step")
    {
        // The map is left first, so that the step is already there when the map opens and decides
        // what to show.
        if (!GoTo(MenuModes::perks))
            return false;
        Teach(keys, step);
        MenuController::TransitionToHome();
        // True only means that he is on his way. Where he ends up depends on the keys, so the
        // caller has to wait for the map or for another screen.
        return true;
    }
    // Null while the finger points at nothing, so most callers check that before they use it.
    static UIElement* GetTarget() { return MenuOverlay_Tutorial::GetInstance()->GetTrackingElement(); }

    // Made before the constructor's body runs, so it also catches errors while the program starts.
    const LogCapture log;
};

// First come the places with details of their own, then the campaign's strands, and last a step
// that opens nothing. The order counts for the challenges' panel, which has to be absent until a
// step unlocks it.
TEST_F(MapLessonsTest, TheMapOpensWhatALessonNamesAndHidesTheWayOn)
{
    // Looked up once, inactive ones included, as only one of them is shown at a time. The pointers
    // are compared again after he has left the map and come back.
    const std::pair<const char*, const XUIMapDetails*> cases[] = {
        {"pvp", GetMap().ModeRoot()->GetComponentInChildren<XUIPanelMapDetails_PvP>(true)},
        {"arena", GetMap().ModeRoot()->GetComponentInChildren<XUIPanelMapDetails_Arena>(true)},
        {"event:-1", GetMap().ModeRoot()->GetComponentInChildren<XUIPanelMapDetails_Event>(true)}};
    for (const auto& [focus, details] : cases) {
        SCOPED_TRACE(focus);
        ASSERT_TRUE(Arrive(fmt::format(R"("mapFocus={}")", focus)) && AwaitMap());
        ASSERT_EQ(GetMap().GetShownDetails(), details);
        const UIElement* button = TutorialTarget::Find("introContinue").element;
        // Each kind of details has its own button, so it has to be checked that the name leads to
        // the one in the details that are open.
        ASSERT_TRUE(button && button->GetTransform().IsChildOf(&details->GetTransform()));
        EXPECT_TRUE(button->GetIsVisibleInHierarchy());
        EXPECT_EQ(World::FindObject<XUIPanelArenaMini>()->uiElementSelected->GetVisibility() == UIElement::VisibilityType::Visible,
                  std::string_view(focus) == "arena");
        // Taught while the map stays open: the button has to go without a new visit.
        Teach(R"("hideContinue=1")");
        Run(0.1f);
        EXPECT_FALSE(button->GetIsVisibleInHierarchy());
    }

    // The button stays where the step names the shown strand with a mission: mdeCash:1 as the
    // focus, mdeRifle:1 as mission2. The focus "rifle" names none, and the mission is the boss's,
    // so there it's hidden. The focus event:-7 opens no event but falls back to the strand of
    // mission2.
    const struct {
        const char *keys, *set;
        bool canPlay;
    } strands[] = {
        {R"("mapFocus=mdeCash:1", "hideOtherPlay=1", "mission=mdeBoss:1")", "mdeCash", true},
        {R"("mapFocus=rifle", "hideOtherPlay=1", "mission=mdeBoss:1")", "mdeRifle", false},
        {R"("mapFocus=event:-7", "hideOtherPlay=1", "mission=mdeBoss:1", "mission2=mdeRifle:1")", "mdeRifle", true},
    };
    for (const auto& [keys, set, canPlay] : strands) {
        SCOPED_TRACE(keys);
        ASSERT_TRUE(Arrive(keys) && AwaitMap());
        const auto* details = CastTo<XUIPanelMapDetails_Campaign>(GetMap().GetShownDetails());
        ASSERT_TRUE(details);
        EXPECT_EQ(details->GetMission()->setID, set);
        EXPECT_EQ(GetMap().GetContinueButton()->GetIsVisibleInHierarchy(), canPlay);
    }

    // The same step names a focus and closes the details; closing wins, and the challenges' panel
    // appears beside it.
    EXPECT_FALSE(GetMap().FindMiniPanelElement<XUIPanelChallengeMini>());
    ASSERT_TRUE(Arrive(R"("mapFocus=pvp", "closeMissionDetails=1", "challengeUnlock=1")") && AwaitMap());
    EXPECT_FALSE(GetMap().GetShownDetails());
    EXPECT_TRUE(GetMap().FindMiniPanelElement<XUIPanelChallengeMini>());
}

TEST_F(MapLessonsTest, TheFingerLeadsOverTheDetailsToTheLobby)
{
    // The key is made of the step's name and the state of the screen, so one step can have a text
    // for each screen it passes.
    for (const char* state : {"missionMap", "missionDetails"}) // The second one is the lobby's.
        TextManager::Append(TextManager::Texts{{fmt::format("TX_TUTORIAL_POPUP_step_{}", state), "<Element:pvp>Play a match."}});
    ASSERT_TRUE(Arrive(R"("closeMissionDetails=1")") && AwaitMap());
    // The two targets come one after the other: touching the match on the map opens its details,
    // and the button in them leads to the lobby.
    for (const char* target : {"Match", "Button: Lobby"}) {
        ASSERT_TRUE(AwaitThat([&] { return GetTarget() && GetTarget()->GetName() == target; })) << target;
        Run(0.5f);
        Touch(GetTarget()->GetSceneObject());
    }
    ASSERT_TRUE(AwaitMode(MenuModes::pvp1v1Lobby));
    EXPECT_TRUE(AwaitThat([] { return GetTarget() && GetTarget() == TutorialTarget::Find("pvpLobbyContinue").element; }));
}

// A foldout covers what the step is about, so the finger has to point at the way out of it first.
// That's checked with the chat on several screens, then with the shop, and last with a step that
// wants the foldout open.
TEST_F(MapLessonsTest, TheFingerLeadsOutOfFoldouts)
{
    using enum MenuModes;
    TextManager::Append(TextManager::Texts{{"TX_TUTORIAL_POPUP_step_sideTab", "Later."}});
    Teach(R"("mission=mdeRifle:1")");
    // The mission's screen has to be the last one, as the part with the shop starts from there and
    // expects its play button afterwards.
    for (const MenuModes screen : {perks, squad, armory, map, campaignMission}) {
        SCOPED_TRACE(int(screen));
        ASSERT_TRUE(GoTo(screen));
        if (!MenuController::GetOverlayStripUsage(screen).right)
            continue;
        MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Global);
        ASSERT_TRUE(AwaitThat([] { return GetTarget() && GetTarget() == TutorialTarget::Find("closeChat").element; }));
        // Where the mission's own screen is open, the text that puts him off isn't shown, but the
        // finger still leads out.
        EXPECT_EQ(LessonPrompts::Instance()->GetPrompt()->message.ends_with("Later."), screen != campaignMission);
        // The finger only shows the way here; it doesn't block the other buttons.
        EXPECT_TRUE(UIRoot::GetAllowedElements().empty());
        Run(0.5f);
        Touch(GetTarget()->GetSceneObject());
        ASSERT_TRUE(AwaitThat([] { return !MenuOverlay_SocialFoldout::IsOpen(); }));
    }

    // Checked before and during the visit to the shop, as the same target changes: only there does
    // it hide the message.
    EXPECT_FALSE(TutorialTarget::Find("back").hidesMessage);
    World::StartTask(MenuOverlay_ShopFoldout::Visit(StoreType::Cash));
    ASSERT_TRUE(AwaitThat([] { return GetTarget() == MenuOverlay_TopStrip::GetInstance()->GetBackButton(); }));
    EXPECT_TRUE(TutorialTarget::Find("back").hidesMessage);
    Run(0.5f);
    Touch(GetTarget()->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return GetTarget() && GetTarget() == TutorialTarget::Find("missionPlay").element; }));

    ASSERT_TRUE(Arrive(R"("joinClan=1")", "joinClan") && AwaitMap());
    // This step is about joining, so the clan's page of the chat is its goal, and the state
    // changes to match.
    MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Cartel);
    EXPECT_TRUE(AwaitThat([] { return GetMap().GetTutorialState() == "cartelView"; }));
    Run(0.1f);
    EXPECT_FALSE(LessonPrompts::Instance()->GetPrompt()) << "That's where it wants him.";
}

// The states are read at once, without waiting, so they have to follow from what is set at that
// moment.
TEST_F(MapLessonsTest, ScreensHaveStatesForTheLessonsOfMatchesAndTheArena)
{
    ASSERT_TRUE(AwaitMap());
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Both the group and the list are needed: they let matches stand in for the first mission of
    // the rifle's strand and of the boss's.
    consts.exp11Data = MetaABTestString(JsonValue("new"));
    consts.pvpOnboardingMissionAlias = {"RegionMDE:mdeRifle:1:yardStandard", "RegionMDE:mdeBoss:1:yardStandard"};
    EXPECT_EQ(GetMap().GetTutorialState(), "missionDetails3");
    // Opened directly in the details, as there's no pin to touch.
    CastTo<XUIPanelMapDetails_Campaign>(GetMap().GetShownDetails())->OpenStrand("mdeBoss"); // It has no pin yet.
    EXPECT_EQ(GetMap().GetTutorialState(), "missionDetailsPlayBossPVP");

    ASSERT_TRUE(GoTo(MenuModes::armory));
    // The same step has two goals, money or a gun, and the armory has to tell them apart by
    // arenaTargetGun alone: 0 gives "weapon" and 1 gives "weaponBuy".
    for (const auto& [isGun, state] : {std::pair(0, "weapon"), {1, "weaponBuy"}}) {
        Teach(fmt::format(R"("arenaTargetCash=5000", "arenaTargetGun={}")", isGun), "arenaIntro");
        EXPECT_EQ(MenuMode_Armory::GetInstance()->GetTutorialState(), state);
    }
}

// Some steps are ended by the map itself: one merely by his coming, the other after he has been
// asked for a rating.
TEST_F(MapLessonsTest, TheMapEndsStepsAndAsksForARating)
{
    ASSERT_TRUE(Arrive("", "starBar"));
    EXPECT_TRUE(AwaitThat([] { return Lessons().IsComplete("starBar"); }));

    ASSERT_TRUE(Arrive(R"("storyBoard=1", "rateGame=1")", "opinion") && AwaitMap());
    EXPECT_TRUE(Lessons().IsComplete("opinion")) << "There is no place yet where he could tell it.";
    // The step was completed without asking, so it has to be taken back before it can come again,
    // now with a place to send him to.
    Lessons().Reset("opinion");
    MetaConstsManager::metaConsts->appRateURL = "https://tolvo.example/rate";
    ASSERT_TRUE(Arrive(R"("storyBoard=1", "rateGame=1")", "opinion") && AwaitMode(MenuModes::storyBoard));
    Run(1.5f);
    Touch("Button: Cancel");
    ASSERT_TRUE(AwaitMap());
    EXPECT_FALSE(MenuController::IsLeavingScreen()) << "He is asked once.";
    EXPECT_TRUE(Lessons().IsComplete("opinion"));
}

// The link names the kind of the event that the fixture has written. He comes from another screen,
// so the link has to take him to the map first and then on to the event.
TEST_F(MapLessonsTest, ALinkToAnEventLeadsOverTheMap)
{
    Teach("");
    ASSERT_TRUE(GoTo(MenuModes::perks));
    CustomLinkHandler link;
    link.Init("GOTO:EVENT:KILLCOUNT", nullptr, {});
    link.OnLeaveUI();
    // Waited for separately, as the map is only passed on the way and the next check wouldn't show
    // that he had been there.
    ASSERT_TRUE(AwaitThat([] { return MenuController::GetMode() == MenuModes::map; }));
    // Either the event's mission opens or a dialog comes in between; both show that the link went
    // on.
    EXPECT_TRUE(AwaitThat([] { return MenuController::GetMode() == MenuModes::eventMission || UIRoot::IsModalActive(); }));
}

/// He has lost the first mission and left out the third one: the bosses are enough.
TEST_F(MapLessonsTest, TheArenaAndTheSeasonOpenWithTheIslandsWhicheverWayHeTook)
{
    // The real list of lessons replaces the taught one here, so the criteria under test are those
    // of the sample data.
    Lessons().SetData(FromJsonFile<std::vector<TutorialData>>("sample/data/TutorialData.JSON"));
    for (const char* set : {"mdeRifle", "mdeBoss"})
        ProfileManager::Instance()->HandleMessages(
            JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseMetaMissionStats)},
                               {"D", fmt::format(R"({{"Hash": "{}", "StageData": {{"1": {{"o": 1}}, "2": {{"o": 1}}}}}})", set)}});
    // Lessons are checked anew on each call, so the answer belongs to the moment of asking. Each
    // word ends with a space, the last one too.
    const auto getOpen = [] {
        Lessons().CheckStartTutorial();
        std::string open;
        for (const char* place : {"arenaUnlock", "challengeUnlock"})
            open += LessonServices::isLessonDone(place) ? "open " : "closed ";
        for (const char* lesson : {"arenaIntro", "seasonIntro"})
            open += LessonServices::isLessonAvailable(lesson) ? "told " : "untold ";
        return open;
    };
    EXPECT_EQ(getOpen(), "closed closed untold untold ");
    // Two wins in each strand aren't enough while the region is missing.
    EXPECT_EQ(LessonServices::missionsUntilLesson("arenaUnlock"), 2);
    MetaCard islands;
    islands.fID = "commoditySniperRgn";
    islands.value = 1;
    // The card for the islands opens everything at once, with no further mission won.
    ProfileManager::Instance()->AddCard(islands);
    EXPECT_EQ(getOpen(), "open open told told ");
}

// The message is valid from now on for an hour, so time can't be what hides it at first. It
// appears only after a step that allows all buttons.
TEST_F(MapLessonsTest, NewsOfEventsComeOnceHeKnowsThese)
{
    const DateTime now = ServerClock::GetServerTime();
    TickerTapeManager::Instance()->SetItems(
        {{.startTime = ServerTime(now), .endTime = ServerTime(now + std::chrono::hours(1)), .messageKey = "TX_TICKER_Market"}});
    // Kept across the change of screens, as the ticker doesn't belong to the map.
    const auto& ticker = *World::FindObject<XUIPanelTickerTape>();
    Run(1);
    EXPECT_FALSE(ticker.uiTextBlockMessage->GetIsVisibleInHierarchy());
    ASSERT_TRUE(Arrive(R"("allowAllButtons=1")") && AwaitMap());
    EXPECT_TRUE(ticker.uiTextBlockMessage->GetIsVisibleInHierarchy());
}

TEST_F(MapLessonsTest, ALessonMaySkipTheMap)
{
    // The step names a weapon to buy, so he lands in the armory with that one already open instead
    // of on the map.
    ASSERT_TRUE(Arrive(R"("skipMap=1", "mission=mdeRifle:1", "buyWeapon=weaponRifleMagpie")") && AwaitMode(MenuModes::armory));
    EXPECT_EQ(MenuMode_Armory::GetInstance()->GetView().weapon->friendlyID, "weaponRifleMagpie");
    // Going home must not skip the map a second time, or he couldn't get away from the armory.
    MenuController::TransitionToHome();
    ASSERT_TRUE(AwaitMap()) << "He may not be able to buy it.";

    // Two missions are named and none to buy, so he goes straight into the game, and it's the
    // second one, mdeRifle, that starts.
    ASSERT_TRUE(Arrive(R"("skipMap=1", "mission=mdeCash:1", "mission2=mdeRifle:1")") && AwaitMode(MenuModes::inGame));
    ASSERT_TRUE(AwaitThat([] { return MissionManager::Current() && GetMission().missionStarted; }));
    EXPECT_EQ(GetMission().missionHash, "mdeRifle");
    // Escape is pressed again on each try, since the first ones may only end the film; it stops as
    // soon as the game is paused.
    ASSERT_TRUE(AwaitThat([] {
        Press(KeyCode::Escape); // A film comes first.
        return PauseManager::GamePaused();
    }));
    const XUIInGamePause& pause = *World::FindObject<XUIInGamePause>();
    EXPECT_TRUE(pause.buttonResume->GetUI()->GetIsVisibleInHierarchy());
    // Within a lesson he can go on but neither leave nor begin again.
    EXPECT_FALSE(pause.buttonQuit->GetUI()->GetIsVisibleInHierarchy() || pause.buttonRestart->GetUI()->GetIsVisibleInHierarchy());
}

TEST_F(MapLessonsTest, AMatchMayStandInForTheMissionOfALesson)
{
    MetaConstsManager::metaConsts->exp11Data = MetaABTestString(JsonValue("new"));
    // No arrival on the map is awaited, as the step leads past it into a match.
    ASSERT_TRUE(Arrive(R"("skipMap=1", "mission=mdeRifle:2")"));
    ASSERT_TRUE(Wait([] { return GetMatch() && GetMatch()->MatchPlayModeActive(); }, 60));
    // The match still knows the mission that it stands in for.
    EXPECT_TRUE(GameSessionController::ActiveSession()->AliasedMissionInstance());
}

} // namespace
