/*
 * Plays whole missions from the menu to the result and back, and compares the text of the result,
 * the cash in the profile and the stage data with what a win, a loss or a quit should bring. The
 * fixture's helpers act as the player does, by touches and keys, and then wait for the mode that
 * must follow. A test reads its cash once the mission runs, ends the mission, leaves the result
 * and waits for the map before it compares, since the profile and the menu have settled by then.
 * Server faults, analytics, memory and the arena have tests of their own.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/MissionCriteria.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/DebugMessagerManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionWeapon.h"
#include "missions/play/arena/ArenaMatch.h"
#include "missions/scenario/ScenarioManager.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "program/MissionStart.h"
#include "server/RequestHandle.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/MissionTest.h"
#include "tests/support/TakenMemory.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

/// What the player is told, against what the server gives.
class MissionFlowTest : public MissionTest
{
protected:
    static std::int64_t GetCash() { return ProfileManager::Instance()->Cash(); }
    static bool IsOpen(const std::string& set, const std::string& mission)
    {
        return IsMissionOpen("RegionMDE", *MissionManager::Instance()->MissionData("RegionMDE", set, mission));
    }
    static void Pause()
    {
        Press(KeyCode::Escape);
        Run(0.5f);
    }
    // Quitting leads to the armory, so the way home is a second step. An ASSERT in here ends only
    // this helper; the test that called it runs on and has to notice by its own checks, such as
    // IsInMenu.
    static void GiveUp()
    {
        Pause();
        Touch("Button: Quit");
        ASSERT_TRUE(AwaitMode(MenuModes::armory));
        MenuController::TransitionToHome();
    }
    /// Wins, loses, gives up or, once it has begun anew, gives up the mission that is being played.
    static void End(std::string_view how)
    {
        if (how == "won") {
            ShootEnemies(5);
            LeaveResult();
        } else if (how == "lost") {
            Lose();
            LeaveResult();
        } else {
            if (how == "restarted")
                Restart();
            GiveUp();
        }
    }
    // Reports a player's death straight to the objectives, so that a loss needs no enemy who
    // shoots well and comes at once.
    static void Lose()
    {
        GetMission().objectives.AddToCriteria(std::array{MissionCriteria::Entry{.state = MissionCriteria::criteriaState_playerDeaths}});
    }
    static void Restart()
    {
        // A weak pointer doesn't keep the old mission alive. It also tells the two apart if the
        // new one should get the address of the old: once the old one is gone, lock gives null,
        // which no running mission equals.
        const std::weak_ptr<MissionInstance> before = GetMission().weak_from_this();
        Pause();
        Touch("Button: Restart");
        ASSERT_TRUE(AwaitThat([&] { return &GetMission() != before.lock().get() && GetMission().missionStarted; }));
        ASSERT_TRUE(AwaitMode(MenuModes::inGame));
    }
    /// Starts the program. Their missions are open.
    static void LoadIslands()
    {
        Start();
        ASSERT_TRUE(AwaitMenu());
        const auto region = MissionManager::Instance()->LoadRegionData("RegionISL");
        AwaitThat([&] { return !region->KeepWaiting(); });
        ASSERT_FALSE(region->AckResponse());
    }
    static bool IsInMenu()
    {
        // This waits, despite its name. The map's mode alone isn't enough, as a transition may
        // still be running when the mode has changed already.
        return AwaitThat([] { return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive(); });
    }

    static constexpr std::int64_t levelCash = 100; ///< for the second level
    LogCapture log;
};

TEST_F(MissionFlowTest, FiveKillsBringTheRewardAndTheNextMission)
{
    ASSERT_TRUE(Play());
    EXPECT_EQ(GetCurrentMissionWeaponType().missionType, "rifle");
    // Read after the start, so the sums below hold only what the end of a mission brings.
    const std::int64_t cash = GetCash();
    EXPECT_EQ(ProfileManager::Instance()->Commodity("commodityEnergy"), 9);
    EXPECT_FALSE(IsOpen("mdeRifle", "2"));
    ShootEnemies(5);
    EXPECT_EQ(LeaveResult(), "Mission complete: 200 Mission, 30 Headshots, 230 Total");
    ASSERT_TRUE(IsInMenu());
    EXPECT_EQ(GetCash(), cash + 230 + levelCash);
    EXPECT_TRUE(IsOpen("mdeRifle", "2"));

    ASSERT_TRUE(Play());
    ShootEnemies(5);
    EXPECT_EQ(LeaveResult(), "Mission complete: 20 Mission, 30 Headshots, 50 Total") << "Its objective pays once.";
    ASSERT_TRUE(IsInMenu());
    // 230 for the first win and 50 for the second make 280. The cash for the level came once, with
    // the first.
    EXPECT_EQ(GetCash(), cash + 280 + levelCash);

    ASSERT_TRUE(Play("mdeRifle", "2"));
    // Giving up pays nothing, not even the consolation of a loss, but it is counted among the
    // quits.
    GiveUp();
    ASSERT_TRUE(IsInMenu());
    EXPECT_EQ(GetCash(), cash + 280 + levelCash);
    EXPECT_EQ(MissionManager::MissionUserStageData("mdeRifle", "2")->quits, 1);
    // The text after << is only put together if the check fails. There is at least one line then,
    // so back() has something to give; it is the last line, which needn't be the error.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionFlowTest, WhoLosesGetsTheConsolation)
{
    ASSERT_TRUE(Play());
    const std::int64_t cash = GetCash();
    Lose();
    EXPECT_EQ(LeaveResult(), "Mission failed: 20 Mission, 20 Total");
    ASSERT_TRUE(IsInMenu());
    EXPECT_EQ(GetCash(), cash + 20);
    EXPECT_TRUE(Sound::IsActive("Amb/Frontend"));
    EXPECT_FALSE(Sound::IsActive("Amb/Yard"));
    EXPECT_EQ(MissionManager::MissionUserStageData("mdeRifle", "1")->losses, 1);
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionFlowTest, AnalyticsLearnHowItBeganAndEnded)
{
    const std::shared_ptr<AnalyticsRecorder> recorder = AnalyticsRecorder::Install();
    // Writes the values of the keys as JSON, each with a space after it, which is why the expected
    // texts end with one. A missing event or key becomes "-" and so shows up in the comparison
    // instead of ending the test.
    const auto tell = [&](const char* name, std::initializer_list<const char*> keys) {
        const EventTable* event = recorder->Find(name);
        std::string told;
        for (const char* key : keys)
            told += fmt::format("{} ", event && event->contains(key) ? event->TryGet(key)->ToText() : "-");
        return told;
    };
    const auto tellEnd = [&] {
        return tell("mission_complete_single", {"mission_outcome", "enemies_killed", "cash_won", "objective_data", "mission_starts",
                                                "mission_wins", "reason_failed", "mission_type", "recommended_flag"});
    };
    ASSERT_TRUE(Play());
    EXPECT_EQ(tell("mission_start_single", {"mission_type", "mission_region", "mission_mission", "mission_stage"}),
              R"("rifle" "RegionMDE" "mdeRifle" "1" )");
    // The shots wait until the player has control. This event comes after the one for the start.
    AwaitThat([&] { return tell("zub_game_flow", {"event_type"}) == "\"playerHasControl\" "; });
    ShootEnemies(5);
    LeaveResult();
    ASSERT_TRUE(IsInMenu());
    // The cash won is the 230 of the result, without the 100 for the new level. The first
    // objective is met, and both starts and wins stand at 1.
    EXPECT_EQ(tellEnd(), R"("win" 5 230.0 {"one":1,"two":0,"three":0} 1 1 "" "rifle" 1 )");
    EXPECT_NE(tell("mission_complete_single", {"weapon_data"}).find(R"("id":"weapon)"), std::string::npos);

    ASSERT_TRUE(Play());
    GiveUp();
    ASSERT_TRUE(IsInMenu());
    // Quitting is told as a loss with "quit" for its reason. Starts have risen to 2 while wins
    // stay at 1. Find has to give the newest event here, since the first end went out under the
    // same name.
    EXPECT_EQ(tellEnd(), R"("loss" 0 0.0 {"one":0,"two":0,"three":0} 2 1 "quit" "rifle" 1 )");
}

TEST_F(MissionFlowTest, ItsRewardComesOnceIfTheServerGoesMeanwhile)
{
    for (const char* fault : {R"("delay": 600)", R"("failure": "ReplyLost")"}) { // It hasn't heard of the end yet, or it has.
        SetFaults("{}");
        ASSERT_TRUE(Play());
        const std::int64_t cash = GetCash();
        // The first round finds no win and expects 200 + 30 and the level's 100. The second finds
        // the win of the first and expects 20 + 30.
        const int wins = MissionManager::MissionUserStageData("mdeRifle", "1")->wins;
        SetFaults(fmt::format(R"({{"faults": [{{"message": "EndMission2", {}}}]}})", fault));
        ShootEnemies(5);
        ASSERT_TRUE(AwaitThat([] { return GetMission().MissionEndRequested(); }));
        // The request travels in real time, so the frames alone wouldn't give it any. Twenty
        // rounds of 10 ms leave it at least 200 ms, while only 0.2 seconds pass in the game.
        for (int i = 0; i < 20; ++i) {
            World::Frame(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        // The faults have to go before the server comes back, or they would also hit the next try
        // to report the end.
        SetFaults("{}");
        RestartServer();
        EXPECT_EQ(LeaveResult(), wins == 0 ? "Mission complete: 200 Mission, 30 Headshots, 230 Total"
                                           : "Mission complete: 20 Mission, 30 Headshots, 50 Total");
        ASSERT_TRUE(IsInMenu());
        EXPECT_EQ(GetCash(), cash + (wins == 0 ? 230 + levelCash : 50));
        EXPECT_EQ(MissionManager::MissionUserStageData("mdeRifle", "1")->wins, wins + 1);
    }
}

TEST_F(MissionFlowTest, MissionsLeaveNothingBehind)
{
    struct Case {
        const char* mission;
        const char* region;
        const char* end;
    };
    constexpr Case cases[] = {
        {"mdeRifle", "RegionMDE", "won"},       {"mdeRifle", "RegionMDE", "lost"}, {"mdeRifle", "RegionMDE", "given up"},
        {"mdeRifle", "RegionMDE", "restarted"}, {"islRifle", "RegionISL", "lost"}, {"islRifle", "RegionISL", "won"},
    };
    // Seven rounds of six missions are up to 42 starts, more than the player's own energy allows.
    GiveEnergy();
    LoadIslands();
    // What the first ones load stays, and some lists grow now and then. What is left behind grows in each round.
    std::size_t objects = 0;
    std::int64_t pieces = 0;
    std::string growth;
    for (int round = 0; round < 7; ++round) {
        for (const Case& each : cases) {
            SCOPED_TRACE(each.end);
            ASSERT_TRUE(Play(each.mission, "1", each.region));
            End(each.end);
            ASSERT_TRUE(IsInMenu());
            Run(1);
        }
        // Messages and log lines pile up by themselves and hold memory, which would count as left
        // behind.
        DebugMessagerManager::Instance()->ClearMessageList();
        log.lines.clear(); // The test's own notes.
        // Exchange stores the new count and hands back that of the round before. The first round
        // compares with 0 and therefore can't pass.
        const std::size_t objectsBefore = std::exchange(objects, World::FindAllLoaded<Object>().size());
        const std::int64_t piecesBefore = std::exchange(pieces, CountHeldPieces());
        // One round without growth in either count is enough, as a real leak would add something
        // in every round.
        if (objects <= objectsBefore && pieces <= piecesBefore)
            return;
        growth += fmt::format(" {} objects, {} pieces of memory;", objects - objectsBefore, pieces - piecesBefore);
    }
    FAIL() << "Each round leaves something:" << growth;
}

TEST_F(MissionFlowTest, TheIslandsMissionsEndAsTheirTextsSay)
{
    LoadIslands();
    // The reason is copied before LeaveResult, which closes the dialog that holds it.
    const auto getEnd = [] {
        AwaitThat(&ModalDialog_MissionComplete::IsShowing);
        const std::string why = World::FindObject<ModalDialog_MissionComplete>()->uiTextBlockHeaderTitle2->GetText();
        return fmt::format("{} {}", LeaveResult(), why);
    };

    ASSERT_TRUE(Play("islRifle", "1", "RegionISL"));
    const std::int64_t cash = GetCash();
    ShootEnemies(5);
    EXPECT_EQ(LeaveResult(), "Mission complete: 400 Mission, 30 Headshots, 430 Total");
    ASSERT_TRUE(IsInMenu());
    EXPECT_EQ(GetCash(), cash + 430 + levelCash);

    ASSERT_TRUE(Play("islRifle", "1", "RegionISL"));
    // With this much health the player outlives his enemies, so that the mission ends by its time
    // and not by his death.
    const auto& brains = AIBrainManager::Instance()->BrainList();
    const auto player = std::ranges::find_if(brains, &AIBrain::IsPlayer);
    ASSERT_NE(player, brains.end());
    (*player)->SetFullHealth(1e6f, 1e6f);
    // Longer steps bring the mission's minute to its end in fewer frames. The timer may be off by
    // 2 seconds.
    constexpr float frame = 0.05f;
    AwaitThat([] { return GetMission().MissionEndRequested(); }, frame);
    EXPECT_NEAR(GetMission().missionTimer, 60, 2);
    EXPECT_EQ(getEnd(), "Mission failed: 40 Mission, 40 Total Time's up.");

    ASSERT_TRUE(Play("islRifle", "2", "RegionISL"));
    const Ref<AIBrain> islander = ScenarioManager::Instance()->FindSpawnByMarkupID("Islander 1")->GetBrain();
    AwaitThat([&] { // His first rifle doesn't kill with one shot there.
        if (!islander || islander->IsDead())
            return true;
        // One shot for each check, until he is dead or his brain is gone.
        Shoot(*islander);
        return false;
    });
    EXPECT_EQ(getEnd(), "Mission failed: 45 Mission, 45 Total You shot an islander.");
}

TEST_F(MissionFlowTest, TheArenaBringsOpponentsAndKeepsTheScore)
{
    ASSERT_TRUE(PlayArena());
    EXPECT_EQ(GetMission().scorecard.GetOpponentNames().size(), 3);
    EXPECT_EQ(GetMission().scorecard.GetMissionScorecard().size(), 4);
    // With no points he can't be the best. Ending the time by hand spares the test the whole
    // match.
    GetMission().missionScore = 0;
    GetMission().timeLimit.secondsLeft = 0;
    GetMission().OnMissionTimeout();
    const auto getLosses = [] {
        // There may be no data for this stage before its first result, which counts as no losses.
        const MetaUserStageData* results = MissionManager::MissionUserStageData("mdeArena", "1");
        return results ? results->losses : 0;
    };
    EXPECT_TRUE(AwaitThat([&] { return getLosses() == 1; })) << "Only the best one wins.";
    // The index begins at 0, so 3 is the last of the four: the player and his three opponents.
    EXPECT_EQ(GetMission().scorecard.GetPlayerScorecardIndex(), 3);
    EXPECT_TRUE(AwaitMode(MenuModes::arenaMission)) << "It shows the result.";
    Run(1);
    MenuController::TransitionToHome();
    EXPECT_TRUE(AwaitMode(MenuModes::map)) << "He can go on.";
    EXPECT_TRUE(Play()) << "With another mission, too.";
}

} // namespace
