/*
 * Plays live events from the map to the score against the test's server, and checks points,
 * prices, places, bars and bosses on the way. A test writes the server's files before Start, then
 * opens an event, chooses a stage, enters, fights and leaves the score, with the helpers of
 * EventVisitTest. To let time pass it moves the server ahead with SetFaults and then sets the
 * game's clock from the server, as the two are separate. Results are read from the screen as well
 * as from the player's cards, so that what is shown and what is paid have to agree.
 */
#include "core/FlowAnalytics.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/MenuMode_Leaderboard.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/map/XUIPanelMapDetails_Event.h"
#include "frontend/events/screen/EventWeaponInfo.h"
#include "frontend/events/screen/ModalDialog_PurchaseEventItem.h"
#include "frontend/raids/RaidSlots.h"
#include "player/MissionRequests.h"
#include "server/ServerClock.h"
#include "tests/frontend/events/EventVisit.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/widgets/options/XUIPanelEnergyCost.h"
#include "ui/widgets/options/XUIProgressBar.h"
#include "world/player/PlayerController.h"

namespace
{

using Type = LeaderboardEventType;

class EventPlayTest : public EventVisitTest
{
protected:
    /// One of the sample's settings, as it is written there.
    void ChangeSetting(std::string_view from, std::string_view to) const
    {
        std::string text = Files::Read(serverFolder.path / "content/data/TweakG_WW500061.JSON").value();
        WriteDataFile("TweakG_WW500061.JSON", text.replace(text.find(from), from.size(), to));
    }
    // Goes a little more than two days and seven hours ahead. Without the second line the game
    // would learn of it later than the server.
    void EndEvents() const
    {
        SetFaults(R"({"secondsAhead": 200000})");
        ServerClock::SetServerTime(server->GetTime());
    }
    /// In the player's game alone.
    static void Give(MetaCard card)
    {
        card.iID = MetaID(card.fID);
        ProfileManager::Instance()->AddCard(std::move(card));
    }

    // Lives as long as the test, so it also holds what is logged while the game starts.
    const LogCapture log;
};

TEST_F(EventPlayTest, MedalsOpenTheNextStage)
{
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    ASSERT_TRUE(ChooseStage(0));
    // What the screen promises before the mission is compared with the mission's limit, the score
    // and the card afterwards. All of them have to name the same number.
    const std::string promised = Elements().bonuses->uiTextBlockTotal->GetText();
    const std::int64_t energy = Get("commodityEventEnergy");
    // The callback stays in the shared list after this test has ended, so it owns the counter
    // together with the test. A reference to a local variable would dangle.
    const auto loadings = std::make_shared<int>();
    FlowAnalytics::logged->Add(Bind([loadings](const FlowEvent& event) { *loadings += event.type == "startTransitionToLoadingScreen"; }));
    ASSERT_TRUE(Enter());
    EXPECT_EQ(*loadings, 1);
    EXPECT_EQ(Get("commodityEventEnergy"), energy - 1);
    EXPECT_EQ(std::to_string(GetMission().event->killMedalsMax), promised);
    const ModalDialog_MissionComplete* result = Fight();
    EXPECT_TRUE(result->eventScore->uiTextBlockScore->GetText().ends_with(" " + promised));
    EXPECT_EQ(result->eventScore->uiTextBlockTotal->GetText(), promised);
    EXPECT_EQ(std::to_string(Get("commodityZombKills")), promised);
    ASSERT_TRUE(LeaveScore());
    EXPECT_EQ(GetScreen()->GetStage(), 0) << "He comes back to where he was.";
    // The medals of one mission reach the second stage but not the third, which is therefore left
    // to be bought below.
    EXPECT_TRUE(GetScreen()->GetSituation().IsOpen(1));
    EXPECT_FALSE(GetScreen()->GetSituation().IsOpen(2));

    // He looks at all places, which are those of the event.
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitState(InterfaceMode::Overview));
    Run(0.3f);
    Touch(Elements().buttonRanking->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard));
    const auto* board = static_cast<UIElementCollection_Leaderboard*>(MenuController::RawLogicMode<MenuMode_Leaderboard>()->GetElements());
    EXPECT_EQ(board->uiElementBoards->GetVisibility(), UIElement::VisibilityType::Collapsed);
    Run(1);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitState(InterfaceMode::Overview));

    // The third is bought.
    const std::int64_t hard = Get("commodityHard");
    Run(0.3f);
    Touch(Stage(2).buttonAction->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return GetScreen()->GetSituation().IsOpen(2); }));
    EXPECT_EQ(Get("commodityHard"), hard - 20);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::map)) << "One step back, whatever he has played.";
    // The message is put together only if the check fails. There is then at least one line in the
    // log, so back() is allowed.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(EventPlayTest, WhoNeverShootsIsNotPraised)
{
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    ASSERT_TRUE(ChooseStage(0));
    ASSERT_TRUE(Enter());
    // Nothing is fired: the mission runs until it ends by itself.
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_MissionComplete::IsShowing(); }, 0.05f));
    const auto* result = World::FindObject<ModalDialog_MissionComplete>();
    EXPECT_EQ(result->uiTextBlockHeaderTitle->GetText(), "Mission over");
    EXPECT_EQ(result->uiTextBlockHeaderTitle2->GetText(), "No points this time.");
}

TEST_F(EventPlayTest, NoStageIsSoldInTheLastMinutes)
{
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    const auto isForSale = [] { return Stage(1).buttonAction->GetSceneObject().RequireComponent<XUIButtonHelper>().IsEnabled(); };
    EXPECT_TRUE(isForSale());
    // The jump leaves exactly one minute. With 90000 seconds to go, for example, the server moves
    // ahead by 89940.
    const auto left = std::chrono::duration_cast<std::chrono::seconds>(FindEvent(Type::KillCount)->GetEnd().SpanToServer());
    SetFaults(fmt::format(R"({{"secondsAhead": {}}})", left.count() - 60));
    ServerClock::SetServerTime(server->GetTime());
    Run(2);
    EXPECT_FALSE(isForSale()) << "For one minute.";
    Touch(Stage(1).buttonPanel->GetSceneObject());
    const auto find = [] { return ModalDialogPrefabBase::FindOpen<ModalDialog_PurchaseEventItem>(); };
    ASSERT_TRUE(AwaitThat([&] { return find() != nullptr; })) << "He still learns what he lacks.";
    // The dialog still opens from the stage's panel, but without its button to buy.
    EXPECT_FALSE(find()->buttonPurchase->GetSceneObject().RequireComponent<UIElement>().GetIsVisibleInHierarchy());
}

TEST_F(EventPlayTest, WhoIsThrownOutOfHisCartelDoesNotPlayOnForIt)
{
    WriteDataFile("LBEvents.JSON", R"([{"Code": "hunt", "Type": "KillCount", "Cat": "Cartel", "ClanHop": true, "pinIndex": 1,
        "FID": "commodityZombKills", "localTextID": "FoxHunt", "Theme": "Zombie", "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 3}])");
    Start();
    ASSERT_TRUE(EnterCartel());
    ASSERT_TRUE(GoThere(Type::KillCount));
    ASSERT_TRUE(ChooseStage(0));
    // Goes straight to the server and past the cartel's own screen, so the event screen stays open
    // and has to cope with the loss.
    ASSERT_TRUE(Await(*SendRequest("LeaveCartel"))); // As if somebody threw him out.
    Run(1);
    ModalDialogPrefabBase::OnExitUI(); // He is told.
    Run(1);
    Touch(Elements().buttonActionRight->GetSceneObject());
    EXPECT_TRUE(AwaitThat(&ModalDialog_GenericConfirmation::IsActive)) << "He learns why he can't.";
    EXPECT_EQ(GetScreen()->GetInterfaceMode(), InterfaceMode::Loadout);
}

TEST_F(EventPlayTest, ANewMatchBeginsWithWhatIsOpen)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Asks for the third stage, which isn't open for a player who has just started. The screen
    // must fall back to the overview instead of trusting the request.
    MenuController::TransitionToMode(MenuModes::eventMission,
                                     EventRequest{.event = FindEvent(Type::KillCount), .stage = 2}); // He won it in the match before.
    EXPECT_TRUE(AwaitState(InterfaceMode::Overview));
}

TEST_F(EventPlayTest, RegionsAreThoseOfAllMatches)
{
    // The first entry brings in RegionISL although it names no event context. RegionMDE is used by
    // two entries and must still be listed once.
    WriteDataFile("ZombMatchDefs.JSON", R"([
        {"friendlyID": "inNoSchedule", "missionRegion": "RegionISL", "missionUID": "islRifle", "missionStages": ["1"]},
        {"friendlyID": "foxNight", "missionRegion": "RegionMDE", "missionUID": "mdeNight", "missionStages": ["1"], "evtContext": "zombie"},
        {"friendlyID": "raidNight", "missionRegion": "RegionMDE", "missionUID": "mdeNight", "missionStages": ["9"], "evtContext": "zombie_raid"}])");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(FindEvent(Type::KillCount)->Regions(), (std::vector<std::string>{"RegionISL", "RegionMDE"}));
}

TEST_F(EventPlayTest, WhoFightsMayFinish)
{
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    ASSERT_TRUE(ChooseStage(0));
    ASSERT_TRUE(Enter());
    // The event ends in the middle of the mission. What he scores after that still has to be paid
    // and to count for his place.
    EndEvents();
    EXPECT_EQ(Fight()->eventScore->uiTextBlockTotal->GetText(), "15");
    ASSERT_TRUE(LeaveScore());
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitState(InterfaceMode::Overview));
    // The rank is negative until the server has told it.
    ASSERT_TRUE(AwaitThat([] { return Elements().leaderboardUI->GetPlayerRank() >= 0; }));
    EXPECT_EQ(Elements().leaderboardUI->rows.front()->GetPlace().slot.value, 15) << "They count for his place, too.";
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_TRUE(AwaitThat([] {
        const auto* details = World::FindObject<XUIPanelMapDetails_Event>();
        return details && details->leaderboardUI->uiTextBlockTitle->GetText() == "Your place: 1";
    })) << "The prize is his own.";
}

TEST_F(EventPlayTest, ThePlaceIsKnownWithoutTheOverview)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    const LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(Type::KillCount);
    // Goes straight to the first stage's loadout. The rank has to be fetched on this way too,
    // since the overview is never opened.
    MenuController::TransitionToMode(MenuModes::eventMission, EventRequest{.event = event, .stage = 0});
    ASSERT_TRUE(AwaitState(InterfaceMode::Loadout));
    EXPECT_TRUE(AwaitThat([&] { return event->leaderboard->GetPlayerRank() >= 0; }));
}

TEST_F(EventPlayTest, AnEventWithoutAMatchHasNoStagesOfTheLastOne)
{
    WriteEvents(R"(, "matchOverride": "none")");
    Start();
    ASSERT_TRUE(EnterCartel());
    // The raid is opened first so that the shared stage panels are filled. The event without a
    // match must then hide them and not show what the raid has left behind.
    ASSERT_TRUE(GoThere(Type::RaidBoss));
    Press(KeyCode::Escape);
    ASSERT_TRUE(GoThere(Type::KillCount));
    EXPECT_EQ(Stage(0).GetSceneObject().RequireComponent<UIElement>().GetVisibility(), UIElement::VisibilityType::Collapsed);
}

TEST_F(EventPlayTest, ThePlacesAreTheLastOnesWhenItEndsBeforeHisEyes)
{
    RestartServer(); // Which now has the sample's made-up players.
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    const auto getBest = [] { return Elements().leaderboardUI->rows.front()->GetPlace().slot.value; };
    ASSERT_TRUE(AwaitThat([&] { return getBest() > 0; }));
    const std::int64_t before = getBest();
    EndEvents();
    // The places have to be fetched once more after the end. The best value has grown by then, so
    // a list kept from before would fail here.
    EXPECT_TRUE(AwaitThat([&] { return getBest() > before; }));
}

TEST_F(EventPlayTest, TheBottomBarsTakeTurns)
{
    WriteDataFile("LBEvents.JSON", R"([{"Code": "raid", "Type": "RaidBoss", "Cat": "Personal", "Theme": "Zombie", "pinIndex": 1, "Days": 3,
        "Date": "<date-1d>", "StartHour": "<hour-1d>", "RewardTable": "places", "localTextID": "BellowsRaid", "payUnlockRB": true,
        "FID": "commodityRBPoints", "bosses": ["bellows"]}])");
    // A single reward at 100 stars. The 100 points given further down reach it exactly.
    WriteDataFile("ZombBar.JSON", R"([{"region": 5, "index": 0, "stars": 100, "rewards": ["commodityHard:3"]}])");
    Start();
    ASSERT_TRUE(GoThere(Type::RaidBoss));
    XUIStarBar& stars = *Elements().starBarUI;
    const XUIOverkillBar& overkill = *Elements().overkillBarOverview;
    EXPECT_TRUE(stars.IsShowing());
    EXPECT_FALSE(overkill.IsShowing());
    ASSERT_TRUE(AwaitThat([&] { return overkill.IsShowing(); }));
    EXPECT_FALSE(stars.IsShowing());

    // It begins anew when he comes back. A raid is looked at in each second, but the bar counts in one go.
    ASSERT_TRUE(ChooseStage(0));
    Run(4); // It's celebrated.
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitState(InterfaceMode::Overview));
    EXPECT_TRUE(stars.IsShowing());
    // The value carries the start of the event as its time, so that it counts for this match and
    // not for an earlier one.
    const std::int64_t start = UnixTimeSeconds(FindEvent(Type::RaidBoss)->date.Time());
    Give({.fID = "commodityRBPoints", .value = 100, .lBValues = {{.code = "raid", .time = start, .value = 100}}});
    ASSERT_TRUE(AwaitThat([&] { return stars.CanCollect(); }));
    EXPECT_EQ(stars.uiTextBlockStarDelta->GetText(), "+100");
    // Long enough for the bars to change places, which they must not do while something can be
    // collected.
    Run(10);
    EXPECT_FALSE(overkill.IsShowing()) << "A reward waits.";
}

TEST_F(EventPlayTest, UpgradesComeBeforeTheStake)
{
    std::string missions = Files::Read("sample/data/RegionMDE.JSON").value();
    // Changes the first such text after the name of the scenario. The other scenarios in the file
    // keep their values.
    const auto ask = [&](const char* scenario, std::string_view damage) { // More than his rifle does.
        missions.replace(missions.find(damage, missions.find(scenario)), damage.size(), "Damage:110");
    };
    ask("sc_yard10", "Damage:60");
    ask("sc_yard11", "Damage:0");
    WriteDataFile("RegionMDE.JSON", missions);
    Start();
    ASSERT_TRUE(EnterCartel());
    ASSERT_TRUE(GoThere(Type::RaidBoss));
    ASSERT_TRUE(ChooseStage(0));
    const auto showsUpgrades = [] { return Elements().buttonUpgrades->GetUI()->GetVisibility() == UIElement::VisibilityType::Visible; };
    EXPECT_TRUE(showsUpgrades());
    EXPECT_FALSE(Elements().energyCost->GetIsVisible());
    // The first boss can be fought without upgrades, so the price of the fight takes their place
    // after a while. With the second boss the hint is still there after five seconds and the price
    // stays hidden.
    ASSERT_TRUE(AwaitThat([] { return Elements().energyCost->GetIsVisible(); })) << "They are only suggested.";
    EXPECT_FALSE(showsUpgrades());

    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitState(InterfaceMode::Overview));
    ASSERT_TRUE(ChooseStage(1));
    Run(5);
    EXPECT_TRUE(showsUpgrades()) << "The second boss requires them.";
    EXPECT_FALSE(Elements().energyCost->GetIsVisible());
}

TEST_F(EventPlayTest, OverkillThatTakesNoPointsCanBeSetOff)
{
    // With a threshold of 0 the bar is ready from the beginning, without any points.
    ChangeSetting(R"("zombOverKillThreshSingle": [60, 120])", R"("zombOverKillThreshSingle": [0])");
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    const XUIOverkillBar& bar = *Elements().overkillBarOverview;
    ASSERT_EQ(bar.GetState(), XUIOverkillBar::State::Ready);
    ASSERT_TRUE(AwaitThat([&] { return bar.IsShowing(); }));
    // A touch while the bar is still moving in is ignored. The same touch a second later works, so
    // the first one had no effect that lasts.
    Touch(bar.buttonAction->GetSceneObject());
    Run(1);
    EXPECT_EQ(bar.GetState(), XUIOverkillBar::State::Ready) << "It was still sliding.";
    Touch(bar.buttonAction->GetSceneObject());
    EXPECT_TRUE(AwaitThat([&] { return bar.GetState() == XUIOverkillBar::State::Active; }));
}

TEST_F(EventPlayTest, OverkillCountsDouble)
{
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    const XUIOverkillBar& bar = *Elements().overkillBarOverview;
    ASSERT_TRUE(AwaitThat([&] { return bar.IsShowing(); }));
    // Overkill takes three purchases. The bar stays off before each of them and is ready after the
    // last. Each round waits for the server's answer, so that the next touch isn't made during a
    // request.
    for (int i = 0; i < 3; ++i) {
        ASSERT_EQ(bar.GetState(), XUIOverkillBar::State::Off);
        Run(0.5f);
        Touch(bar.buttonPurchase->GetSceneObject());
        Run(0.5f);
        ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    }
    EXPECT_EQ(Get("commodityHard"), 291);
    ASSERT_EQ(bar.GetState(), XUIOverkillBar::State::Ready);
    Touch(bar.buttonAction->GetSceneObject());
    ASSERT_TRUE(AwaitThat([&] { return bar.GetState() == XUIOverkillBar::State::Active; }));
    ASSERT_TRUE(ChooseStage(0));
    ASSERT_TRUE(Enter());
    // One mission is worth 15 medals, and the multiplier of 2 makes 30 of them. The limit, the
    // multiplier and the card are checked separately.
    EXPECT_EQ(GetMission().event->killMedalsMax, 30);
    EXPECT_EQ(GetMission().event->killMedalMultiplier, 2);
    Fight();
    EXPECT_EQ(Get("commodityZombKills"), 30);
}

TEST_F(EventPlayTest, LimitedPlaysGoAndComeBack)
{
    WriteEvents(R"(, "limitedPlay": true)");
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    ASSERT_TRUE(ChooseStage(0));
    const LiveEvent event = FindEvent(Type::KillCount);
    EXPECT_EQ(GetLimitedPlayState(*event).current, 5);
    const LimitedPlaysPanel& panel = *Elements().limitedPlaysPanel;
    EXPECT_EQ(panel.uiTextBlockValueLeft->GetText(), "<#FFFFFF><?Icon_Points_ArenaHero:c></> 5 of 5 attempts");
    EXPECT_EQ(panel.uiTextBlockValueRight->GetText(), "");
    const std::int64_t energy = Get("commodityEventEnergy");
    ASSERT_TRUE(Enter());
    // A limited event takes one of the plays and leaves the energy alone.
    EXPECT_EQ(Get("commodityEventEnergy"), energy);
    EXPECT_EQ(GetLimitedPlayState(*event).current, 4);
    // One second more than an hour, after which the play that was used has come back.
    SetFaults(R"({"secondsAhead": 3601})");
    ServerClock::SetServerTime(server->GetTime());
    EXPECT_EQ(GetLimitedPlayState(*event).current, 5);
}

TEST_F(EventPlayTest, WhoHasNoPlaysLeftIsToldSo)
{
    WriteEvents(R"(, "limitedPlay": true)");
    // With a limit of 0 there is nothing to fill, so the progress bar has to be hidden and the
    // text on the right says why he can't play.
    ChangeSetting(R"("eventLimitedPlayLimit": 5)", R"("eventLimitedPlayLimit": 0)");
    Start();
    ASSERT_TRUE(GoThere(Type::KillCount));
    ASSERT_TRUE(ChooseStage(0));
    const LimitedPlaysPanel& panel = *Elements().limitedPlaysPanel;
    EXPECT_TRUE(panel.uiTextBlockValueLeft->GetText().ends_with("0 of 0 attempts"));
    EXPECT_EQ(panel.uiTextBlockValueRight->GetText(), "No attempts left");
    EXPECT_EQ(panel.progressBar->GetSceneObject().RequireComponent<UIElement>().GetVisibility(), UIElement::VisibilityType::Hidden);
}

TEST_F(EventPlayTest, WhoseLoadoutIsDeclinedIsArmedAllTheSame)
{
    Start();
    // The fault names no number of times, unlike those that are to happen once. The purchase of
    // the loadout fails, so no card for the weapon exists, and yet he must hold one in the
    // mission.
    SetFaults(R"({"faults": [{"message": "PurchaseItem", "error": "GracefulFail:No"}]})");
    ASSERT_TRUE(GoThere(Type::KillCount));
    ASSERT_TRUE(ChooseStage(0));
    ASSERT_TRUE(Enter());
    EXPECT_FALSE(ProfileManager::Instance()->FindCard("equipWeaponZombie"));
    const PlayerController* player = PlayerController::GetActivePlayer();
    EXPECT_TRUE(player && player->GetWeapon());
}

TEST_F(EventPlayTest, TellsWhatAHitIsWorth)
{
    Start();
    ASSERT_TRUE(EnterCartel());
    ASSERT_TRUE(GoThere(Type::RaidBoss));
    ASSERT_TRUE(ChooseStage(0));
    Run(3.5f); // It's celebrated.
    Touch(Elements().bonuses->buttonDamage->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_ToolTip>(); }));
    // The texts are asked for directly, without opening the dialogs of each weapon. One hit does
    // 100, and the medal event tells its 15 medals.
    EXPECT_EQ(GetWeaponRaidBossInfo(*FindEvent(Type::RaidBoss), ""), "Damage: 100\nTotal: 100");
    EXPECT_EQ(GetWeaponKillCoinsInfo(*FindEvent(Type::KillCount), 0), "Medals: 15");
}

/// The server's answer to a purchase, and to a question about one boss, tells only of him.
TEST_F(EventPlayTest, BossesThatAnAnswerLeavesOutStay)
{
    Start();
    ASSERT_TRUE(EnterCartel());
    ASSERT_TRUE(GoThere(Type::RaidBoss));
    ASSERT_TRUE(ChooseStage(0));
    Run(4); // It's celebrated.
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitState(InterfaceMode::Overview));
    ASSERT_TRUE(ChooseStage(1));
    // Names the second boss to the server, whose answer then leaves out the first.
    const std::string second = GetScreen()->GetSituation().GetBoss(1)->BuildRBPack();
    ASSERT_TRUE(Await(*RequestRBGetOne(second)));
    Run(2);
    for (const int slot : {0, 1})
        EXPECT_EQ(GetScreen()->GetSituation().GetBoss(slot)->state, RaidBossState::Active) << slot;

    // Empties the list and asks the same question again. A single boss comes back, which proves
    // that the answer was partial and that the first boss above was kept by the game.
    raidBossData->bosses.clear();
    ASSERT_TRUE(Await(*RequestRBGetOne(second)));
    EXPECT_EQ(raidBossData->bosses.size(), 1U) << "So that this test can fail.";
}

TEST_F(EventPlayTest, TheWayIntoAnEventEndsWithANewBoot)
{
    Start();
    ASSERT_TRUE(EnterCartel());
    SetFaults(R"({"faults": [{"message": "CartelDataQ", "delay": 8, "times": 1}]})");
    // This request takes eight seconds, so OpenEvent is still waiting when the restart comes half
    // a second later.
    World::StartTask(CartelDataManager::Instance()->FetchPlayerCartel(true)); // His loadout waits behind it.
    const auto opening = World::StartTask(OpenEvent(FindEvent(Type::KillCount)));
    Run(0.5f);
    MenuController::ForceRestart();
    // Waits until the restart has dropped the old profile, for at most 2000 frames. Before that
    // the mode is still the map of the old session, and the next line would be content with it too
    // early.
    for (int frame = 0; frame < 2000 && ProfileManager::ProfileValid(); ++frame)
        World::Frame(0.01f);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // The task must have ended with the old session. If it were still running, or the screen still
    // counted as being left, the event couldn't be opened again.
    EXPECT_FALSE(opening.IsRunning() || MenuController::IsLeavingScreen());
    EXPECT_TRUE(GoThere(Type::KillCount));
}

TEST_F(EventPlayTest, ABossIsFoundHitAndCollected)
{
    Start();
    ASSERT_TRUE(EnterCartel());
    ASSERT_TRUE(GoThere(Type::RaidBoss));
    ASSERT_TRUE(Stage(0).uiElementLocked->GetVisibility() == UIElement::VisibilityType::Visible);
    const std::int64_t hard = Get("commodityHard");
    ASSERT_TRUE(ChooseStage(0));
    // Finding the boss costs 10 of the hard currency, paid when the locked stage is chosen.
    EXPECT_EQ(Get("commodityHard"), hard - 10);
    const std::string promised = Elements().bonuses->uiTextBlockTotal->GetText();
    // The limit of nine plays ends the test if the boss never falls. Each play has to take some of
    // his health, which is compared with the value from before it.
    for (int play = 0; play < 9 && GetScreen()->GetSituation().GetBoss(0)->hpCurrent > 0; ++play) {
        SCOPED_TRACE(play);
        Run(3.5f); // It's celebrated.
        const std::int64_t health = GetScreen()->GetSituation().GetBoss(0)->hpCurrent;
        ASSERT_TRUE(Enter());
        ShootOnce();
        EXPECT_TRUE(AwaitThat([] { return GetMission().numRaidBossHits > 0; }));
        // Checked after the first hit and before Fight goes on, since the damage adds up from
        // there.
        EXPECT_EQ(std::to_string(GetMission().raidBossDamage), promised) << "What one hit does.";
        Fight();
        EXPECT_GT(GetMission().raidBossDamage, 0);
        ASSERT_TRUE(LeaveScore());
        EXPECT_LT(GetScreen()->GetSituation().GetBoss(0)->hpCurrent, health);
    }
    ASSERT_EQ(GetScreen()->GetSituation().GetBoss(0)->state, RaidBossState::Defeated_TokensToCollect);
    EXPECT_TRUE(Elements().bossNews->GetSceneObject().IsActive()) << "It's celebrated.";
    ASSERT_TRUE(AwaitState(InterfaceMode::Overview)) << "There is nobody left to fight.";
    Run(4);
    Touch(Stage(0).buttonAction->GetSceneObject());
    // Rewards may open dialogs one after another, so Escape is pressed in each turn until the
    // points have arrived.
    ASSERT_TRUE(AwaitThat([] {
        Press(KeyCode::Escape);
        return Get("commodityRBPoints") > 0;
    }));
}

TEST_F(EventPlayTest, NobodyFightsABossWhoHasEscaped)
{
    std::string bosses = Files::Read("sample/data/RaidBoss.JSON").value();
    // The 10 is the length of the text that is searched for. With 24000 instead of 500 the boss
    // outlives the mission and can still escape.
    WriteDataFile("RaidBoss.JSON", bosses.replace(bosses.find("\"hp\": 500,"), 10, "\"hp\": 24000,"));
    Start();
    ASSERT_TRUE(EnterCartel());
    ASSERT_TRUE(GoThere(Type::RaidBoss));
    ASSERT_TRUE(ChooseStage(0));
    Run(4);
    ASSERT_TRUE(Enter());
    ShootOnce();
    EXPECT_TRUE(AwaitThat([] { return GetMission().numRaidBossHits > 0; }));
    // Ends the mission at once instead of waiting for its time to run out.
    GetMission().OnMissionTimeout();
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_MissionComplete::IsShowing(); }));
    Run(6);
    // The boss is still alive, so he comes back to the loadout. With a defeated one he would be
    // led to the overview.
    ASSERT_TRUE(LeaveScore() && AwaitState(InterfaceMode::Loadout));
    // A little over two hours later the boss is gone. The loadout is still open, so the button has
    // to lead back to the overview and not into a mission.
    SetFaults(R"({"secondsAhead": 8000})");
    ServerClock::SetServerTime(server->GetTime());
    Touch(Elements().buttonActionRight->GetSceneObject());
    EXPECT_TRUE(AwaitState(InterfaceMode::Overview));
}

} // namespace
