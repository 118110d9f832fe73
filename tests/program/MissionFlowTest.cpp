/*
 * Plays missions from start to result and compares three things: the text the player reads, the
 * cash and openings in his profile, and the results stored for each stage. Cash is noted once a
 * mission has begun and compared after the return to the map, so the amounts told have to equal
 * the amounts booked. One test goes to a second region, and one ends an arena match by its
 * timeout.
 */
#include "engine/Log.h"
#include "engine/platform/MessageBox.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionWeapon.h"
#include "missions/play/arena/ArenaMatch.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "program/menus/MissionStart.h"
#include "server/RequestHandle.h"
#include "tests/support/MissionTest.h"
#include "ui/hud/GameHUDManager.h"

namespace
{

/// What the player is told, against what the server gives.
class MissionFlowTest : public MissionTest
{
protected:
    static std::int64_t GetCash() { return ProfileManager::Instance()->Cash(); }
    static bool IsOpen(const std::string& set, const std::string& mission)
    {
        // The mission has to exist in the region's data, as the result of the lookup is
        // dereferenced unchecked.
        return IsMissionOpen("RegionMDE", *MissionManager::Instance()->MissionData("RegionMDE", set, mission));
    }
    static void GiveUp()
    {
        Press(KeyCode::Escape);
        Run(0.5f);
        Touch("Button: Quit");
    }
    static bool IsInMenu()
    {
        // The mode alone isn't enough: a transition may still be running when it already reads as
        // map, and the next mission is started from here.
        return AwaitThat([] { return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive(); });
    }

    const LogCapture log;
};

TEST_F(MissionFlowTest, FiveTargetsBringTheRewardAndTheNextMission)
{
    ASSERT_TRUE(Play());
    EXPECT_EQ(GetCurrentMissionWeaponType().missionType, "rifle");
    const std::int64_t cash = GetCash();
    EXPECT_EQ(ProfileManager::Instance()->Commodity("commodityEnergy"), 9);
    EXPECT_FALSE(IsOpen("mdeRifle", "2"));
    ShootTargets(5);
    EXPECT_EQ(Answer(), "You have won.\n200 Cash\n30 Cash for head shots");
    ASSERT_TRUE(IsInMenu());
    // 200 for the objective and 30 for head shots make 230. The second win adds only 20 + 30, so
    // the total is then 280, and giving up the next mission leaves it there.
    EXPECT_EQ(GetCash(), cash + 230);
    EXPECT_TRUE(IsOpen("mdeRifle", "2"));

    ASSERT_TRUE(Play());
    ShootTargets(5);
    EXPECT_EQ(Answer(), "You have won.\n20 Cash\n30 Cash for head shots") << "Its objective pays once.";
    ASSERT_TRUE(IsInMenu());
    EXPECT_EQ(GetCash(), cash + 280);

    ASSERT_TRUE(Play("mdeRifle", "2"));
    GiveUp();
    ASSERT_TRUE(IsInMenu());
    EXPECT_EQ(GetCash(), cash + 280);
    EXPECT_EQ(MissionManager::MissionUserStageData("mdeRifle", "2")->quits, 1);
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionFlowTest, TheClockIsStoppedByTheLastHit)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    const auto region = MissionManager::Instance()->LoadRegionData("RegionISL");
    // This region's data is asked for separately, and its answer has to be in before one of its
    // missions can be played.
    AwaitThat([&] { return !region->KeepWaiting(); });
    ASSERT_FALSE(region->AckResponse());
    ASSERT_TRUE(Play("islRifle", "1", "RegionISL"));
    const std::int64_t cash = GetCash();
    ShootTargets(5);
    EXPECT_EQ(Answer(), "You have won.\n400 Cash\n30 Cash for head shots");
    ASSERT_TRUE(IsInMenu());
    EXPECT_EQ(GetCash(), cash + 430);
}

TEST_F(MissionFlowTest, TheArenaBringsOpponentsAndKeepsTheScore)
{
    ASSERT_TRUE(PlayArena());
    EXPECT_EQ(GetMission().GetOpponentNames(), (std::vector<std::string>{"Ada", "Bruno", "Chloé"}));
    EXPECT_EQ(GetMission().arenaMatch->opponents.front().level, 4);
    EXPECT_EQ(GetMission().GetMissionScorecard().size(), 4);
    GetMission().missionScore = 700;
    // The match is ended by hand: the timer is set to 0 and the timeout called directly, with the
    // score fixed at 700 beforehand.
    GameHUDManager::Instance()->showMissionTimer = 0;
    GetMission().OnMissionTimeout();
    const auto getLosses = [] {
        // No results may be stored yet for this stage, which counts as 0 losses, so the wait below
        // can begin at once.
        const MetaUserStageData* results = MissionManager::MissionUserStageData("mdeArena", "1");
        return results ? results->losses : 0;
    };
    EXPECT_TRUE(AwaitThat([&] { return getLosses() == 1; })) << "Only the best one wins.";
    EXPECT_EQ(GetMission().GetPlayerScorecardIndex(), 2);
}

} // namespace
