/*
 * Checks matches in the arena from the scorecard to the rewards: how opponents' scores grow with
 * time, which recording they follow, what a kill is worth, what a match pays and what made-up
 * score curves look like. The fixture puts small data files into the cache, loads them through
 * MissionManager and fixes the constants that would make results vary. Begin then starts a mission
 * with a given match, and the tests move its clock or report kills to it. The rewards are mostly
 * asked for directly from the match, and at the end through a finished mission.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "cards/buffs/BuffManager.h"
#include "data/PackageFileProvider.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/arena/ArenaMatch.h"
#include "missions/play/arena/ArenaRewards.h"
#include "missions/play/arena/MissionScoringFaker.h"
#include "missions/play/arena/MissionScoringProfile.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/MetaConsts.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

// Returns a reference, so an assignment changes the constants that the arena code reads and not a
// copy of them.
MetaConsts& Consts()
{
    return *MetaConstsManager::metaConsts;
}

/// A mission of 120 seconds in the arena, without a session.
class ArenaTest : public testing::Test
{
protected:
    ArenaTest()
    {
        World::Reset();
        // The three files have to be in the cache before the manager loads its data further down.
        // The deck names and the spree of 3 kills in them are what the test of kill scores counts
        // with.
        Files::ReplaceInCache(package.path / "data/Campaign.JSON", R"([{"regionID": "Coast", "arenaMissions": "pit"}])");
        Files::ReplaceInCache(package.path / "data/EnemyScoring.JSON",
                              R"([{"deckName": "guard", "killScore": 100}, {"deckName": "civilian", "killScore": -500}])");
        Files::ReplaceInCache(package.path / "data/ArenaKillingSpree.JSON",
                              R"([{"textName": "TX_Spree", "kills": 3, "scoreMultiplier": 1.5}])");
        PackageFileProvider provider("Boot");
        MissionManager::Instance()->LoadDataBoot(provider);
        MissionManager::Instance()->LoadDataPostBoot(provider);
        const auto request = provider.Finalize();
        World::Frame(0);
        EXPECT_FALSE(request->AckResponse());
        // The time limit of 120 is what the seconds left are measured against: with 65 left, 55
        // have passed.
        MissionManager::Instance()->OnRegionDataLoaded("Coast", R"({"data": [{"UID": "pit", "missionID": "1", "challengeTimer": 120}]})");
        // Without a random shift, the scores at a given second are the same in each run. With the
        // period of 10, opponents have their final scores once 10 seconds are left, so they have
        // 110 seconds to get there.
        Consts().arenaModeOpponentRandScoreTimeAdjust = 0;
        Consts().arenaModeOpponentFinaliseScoresPeriod = 10;
    }

    // The match is set before the scorecard is made, because the card takes its opponents from it.
    // The mission gets its own copy, so callers can pass a temporary.
    static std::shared_ptr<MissionInstance> Begin(const ArenaMatch& match)
    {
        auto mission = std::make_shared<MissionInstance>("Coast", "pit", "1");
        mission->arenaMatch = std::make_shared<ArenaMatch>(match);
        mission->RequestStartMission();
        mission->scorecard.CreateMissionScorecard();
        return mission;
    }
    /// "Ada 100, ..." once so many seconds are left.
    static std::string DescribeScores(MissionInstance& mission, float secondsLeft)
    {
        // The clock is set by hand and no frames run, so a test can jump straight to the moment it
        // asks about.
        mission.timeLimit.secondsLeft = secondsLeft;
        mission.UpdateMissionScorecard();
        std::string text;
        for (const MissionScorecardEntry& entry : mission.scorecard.GetMissionScorecard())
            text += fmt::format("{}{} {}", text.empty() ? "" : ", ", entry.name, entry.score);
        return text;
    }
    /// The brain stands at a point that has that deck.
    static AIBrain& MakeBrain(const std::string& deck, bool isEnemy)
    {
        // The deck's name is what links a brain to its score in EnemyScoring.JSON; an empty name
        // matches no entry there.
        const auto spawn = std::make_shared<SMk_Spawn>();
        spawn->spawnCardID = deck;
        AIBrain& brain = *AIBrainManager::Instance()->CreateBrain(spawn, SceneObject::Create("Somebody"), "PRESET: sethealth");
        brain.isEnemy = isEnemy;
        return brain;
    }

private:
    const TemporaryPackageFolder package;
};

TEST_F(ArenaTest, OpponentsReachTheirScoresAsTheMatchRuns)
{
    // Scores are shown in steps of 50, which is why Ada's 1234 ends as 1200.
    Consts().arenaModeOpponentScoreMinIncrement = 50;
    const auto opponent = [](const char* name, int score, int kills) {
        return MetaArenaScores{.name = {name}, .score = score, .kills = kills};
    };
    const auto mission =
        Begin({.opponents = {opponent("Ada", 1234, 10), opponent("Bob", 600, 4), opponent("", 600, 6), opponent("Eve", 9, 9)}});
    // The player has no name here either, so he too is shown as question marks; his 700 tells him
    // from the opponent without a name.
    mission->missionScore = 700;
    mission->numKills = 1;
    EXPECT_EQ(DescribeScores(*mission, 120), "???????? 700, Ada 0, Bob 0, ???????? 0") << "Only three take part.";
    // The player leads, so the next opponent is the one right behind him. Later, when Ada has
    // passed him, it is the one ahead.
    EXPECT_EQ(mission->scorecard.GetNextOpponent()->name, "Ada");
    // 55 of 110 seconds are half the way: 1234 / 2 = 617, shown as 600, and 600 / 2 = 300 for the
    // others. At 300 each, the nameless one has 3 of his 6 kills and Bob 2 of his 4, so Bob comes
    // last.
    EXPECT_EQ(DescribeScores(*mission, 65), "???????? 700, Ada 600, ???????? 300, Bob 300") << "More kills count more.";
    // By time alone, Ada would have 1234 * 58 / 110, about 650, and so a step more. But 10 * 58 /
    // 110 is still only 5 whole kills, as before, so her score waits for the sixth.
    EXPECT_EQ(DescribeScores(*mission, 62), "???????? 700, Ada 600, ???????? 300, Bob 300") << "Nobody scores without a kill.";
    EXPECT_EQ(DescribeScores(*mission, 10), "Ada 1200, ???????? 700, ???????? 600, Bob 600");
    EXPECT_EQ(mission->scorecard.GetPlayerScorecardIndex(), 1);
    // The UID is the opponent's position in the match, counted from 0: "1" is Bob, who stands in
    // the last of the four rows.
    EXPECT_EQ(mission->scorecard.GetMissionScorecardIndexByUID("1"), 3);
    EXPECT_EQ(mission->scorecard.GetNextOpponent()->name, "Ada");

    // The card has to be made again for the change to show. Without a match it holds the player
    // alone.
    mission->arenaMatch = nullptr;
    mission->scorecard.CreateMissionScorecard();
    EXPECT_EQ(mission->scorecard.GetMissionScorecard().size(), 1);
    EXPECT_FALSE(mission->scorecard.GetNextOpponent());
}

TEST_F(ArenaTest, OpponentsFollowTheRecordingThatIsNearestToThem)
{
    const TemporaryFolder recordings;
    for (const int score : {1000, 2000, 4000}) {
        auto profile = MissionScoringProfile::Initialise("Coast", "pit", "1");
        profile.dateTime = std::to_string(score); // They would all be of the same minute.
        // The four logs and the end leave three entries, so not each call adds one: the log at 30
        // seconds, for one, repeats the score and kills of the log before it.
        profile.LogScore(0, 0, 0, 0);
        profile.LogScore(10, score / 8, 1, 0);
        profile.LogScore(10.6f, score / 4, 2, 0);
        profile.LogScore(30, score / 4, 2, 0);
        profile.Finalise(100.004f, score, 4, 1); // The file has no thousandths.
        EXPECT_EQ(profile.scoringEntries.size(), 3);
        profile.WriteToFile(recordings.path / "recordings");
    }
    // A file that can't be parsed must not keep the others in the folder from being gathered.
    Files::Replace(recordings.path / "recordings/Broken.json", "{");
    const auto file = MissionScoringProfileManager::BuildConcatenatedScoreProfilesJSON(recordings.path / "recordings", recordings.path);
    const auto profiles = std::make_shared<MissionScoringProfileManager>(MissionScoringProfileManager::Read(*Files::Read(file)));
    // 1500 lies midway between 1000 and 2000 and goes to the lower; one point more goes to the
    // higher. 3001 is just past the middle of 2000 and 4000. Scores beyond the ends take the last
    // recording, however far away, but a negative score gets none.
    for (const auto& [score, nearest] : {std::pair(0, 1000), {1500, 1000}, {1501, 2000}, {3001, 4000}, {2'000'000'000, 4000}})
        EXPECT_EQ(profiles->GetScoringProfile("Coast_pit_1", score)->finalScore, nearest) << score;
    EXPECT_FALSE(profiles->GetScoringProfile("Coast_pit_1", -5));
    EXPECT_FALSE(profiles->GetScoringProfile("Coast_pit_2", 5));

    // Ada's 800 is nearest to the recording of 1000, which is scaled to her result. After 20
    // seconds it holds 250 of 1000 points and 2 of 4 kills, so she has a quarter of 800, 200, and
    // half of 8 kills, 4. The rest comes with the last 10 seconds.
    const auto mission = Begin({.opponents = {{.name = {"Ada"}, .score = 800, .kills = 8, .deaths = 2}}, .scoringProfiles = profiles});
    for (const auto& [secondsLeft, score, kills] : {std::tuple(120, 0, 0), {100, 200, 4}, {11, 200, 4}, {10, 800, 8}}) {
        DescribeScores(*mission, static_cast<float>(secondsLeft));
        const MissionScorecardEntry& ada = mission->scorecard.GetMissionScorecard().front();
        EXPECT_EQ(std::pair(ada.score, ada.kills), std::pair(score, kills)) << secondsLeft;
        EXPECT_EQ(ada.deaths == 2, secondsLeft == 10) << "In the end, all that he has told counts.";
    }
}

TEST_F(ArenaTest, KillsScoreByHowTheyWereMade)
{
    Consts().arenaModeScoreBonusHeadshot = 50;
    Consts().arenaModeScoreBonusFastKill = 20;
    Consts().arenaMultiKillInterval = 3;
    // The index is the number of kills in the chain: nothing for the first, 50 for the second and
    // 100 for the third.
    Consts().arenaMultiKillBonuses = {0, 0, 50, 100};
    // The booster is in percent and comes last, with the result rounded: 105 * 1.1 = 115.5 gives
    // 116.
    const auto mission = Begin({.pointBooster = 10});
    const struct {
        float seconds; ///< since the last
        int part;
        int bonus;
        int spree; ///< kills until now
        int score;
    } kills[] = {
        {4, 4, 0, 1, 116},                    // 105, and the booster
        {0.5f, 8, HitInfo::HeadShot, 1, 220}, // 100 + 50 + 50
        {1, 0, HitInfo::FastKill, 1, 242},    // 100 + 20 + 100
        {2, 8, HitInfo::HeadShot, 3, 248},    // 225: a new chain, with half as much again
        {0.5f, 16, 0, 1, 171},                // 105 + 50
    };
    for (const auto& [seconds, part, bonus, spree, score] : kills) {
        // An eighth of a second is exact in binary, so the steps add up without error: 2 seconds
        // are 16 frames. The chain's interval runs from its first kill. The kills fall at 4, 4.5,
        // 5.5 and 7.5 seconds, and the last of these is 3.5 after the first, so it begins a new
        // chain although only 2 seconds have passed since the one before.
        for (float time = 0; time < seconds; time += 0.125f) {
            World::Frame(0.125f);
            mission->UpdateMission();
        }
        const int before = mission->missionScore;
        // The spree is set by hand, so that the multiplier of 1.5 applies to the fourth kill
        // alone: (100 + 50) * 1.5 * 1.1 = 247.5, which gives 248.
        mission->killingSpree = spree;
        HitInfo hit;
        hit.drcCollisionTag = part;
        hit.hitBonus = bonus;
        mission->killScore.AddBrainKillScore(MakeBrain("guard", true), hit);
        EXPECT_EQ(mission->missionScore - before, score) << "part " << part;
    }
    // The bonuses of the two chains, 50 + 100 + 50, counted before the booster.
    EXPECT_EQ(mission->missionScoreMultiKill, 200);

    // The civilian costs 500, but the score stops at 0. The part for kills goes down by the 200
    // really taken, so the parts still agree with the total.
    mission->missionScore = 200;
    const int kill = mission->missionScoreKill;
    mission->killScore.AddBrainKillScore(MakeBrain("civilian", false), HitInfo());
    EXPECT_EQ(mission->missionScore, 0);
    EXPECT_EQ(mission->missionScoreKill, kill - 200);
    mission->killScore.AddBrainKillScore(MakeBrain("", true), HitInfo());
    EXPECT_EQ(mission->missionScore, 0) << "Nobody knows what he is worth.";
}

TEST_F(ArenaTest, RewardsAreThoseThatTheMatchIncludes)
{
    // The index is the place, with 0 for the winner. In the lists for streaks it is the length of
    // the streak, and the last entry serves for all longer ones.
    Consts().arenaRankRewards2 = {"commodityCash:100", "commodityCash:45"};
    Consts().arenaWinningStreakReward = {"commodityCash:0", "commodityCash:30"};
    Consts().arenaKillingSpreeReward = {"commodityCash:10", "commodityCash:20"};
    Consts().arenaNoDeathReward = "commodityCash:15";
    Consts().arenaHeadShotReward = "commodityHard:5";
    Consts().arenaRankClanRewardBase = {"commodityClanPoints:20", "commodityClanPoints:10"};
    Consts().arenaFirstPlaceReward = {"commodityClanPoints:0", "commodityClanPoints:6"};
    Consts().arenaHeroRewards = {"commodityArenaHero:15"};
    Consts().arenaHeroRewardsStreakBonus = {"commodityArenaHero:3"};
    BuffManager& buffs = *BuffManager::Instance();
    // Both buffs add 10 percent, one to the cash for the first place and the other to the hero
    // points.
    buffs.SetBuffList({{.friendlyID = "first", .modifyStats = {"ArenaFirstPlaceCash"}, .defaultValues = {10}, .effects = {"[0]%"}},
                       {.friendlyID = "hero", .modifyStats = {"HeroPointsPercent"}, .defaultValues = {10}, .effects = {"[0]"}}});
    const ArenaMatch match{
        .includeRewards = "RANK+WINSTREAK+HEADSHOTS", .pot = 1000, .rewardFactor = 1.5f, .clanPointsFactor = 2, .winStreak = 7};

    // Asked before any buff is equipped, as the base to compare with later: 15 for the place and 3
    // for the streak.
    EXPECT_EQ(GetArenaRewardArenaHero(match, 0), 18);
    buffs.EquipBuff("first", {.sourceType = EquippedBuff::perk});
    buffs.EquipBuff("hero", {.sourceType = EquippedBuff::perk});
    // The perk's share is kept apart from the reward for the rank: 100 * 1.5 = 150 here, and 10
    // percent of that, 15, in the next line.
    EXPECT_EQ(GetArenaRewardRank(match, 0, false), 150);
    EXPECT_EQ(GetArenaRewardPerk(match, 0), 15);
    // 45 * 1.5 = 67.5 is rounded up.
    EXPECT_EQ(GetArenaRewardRank(match, 1, true), 68);
    // Unlike the streaks, a place outside the list pays no cash, neither beyond its end nor before
    // its beginning.
    EXPECT_EQ(GetArenaRewardRank(match, 2, true) + GetArenaRewardRank(match, -1, true), 0);
    EXPECT_EQ(GetArenaRewardWinStreak(match), 45) << "Beyond the last entry.";
    EXPECT_EQ(GetArenaRewardKillingSpree(match, 1) + GetArenaRewardZeroDeaths(match), 0) << "They aren't included.";
    EXPECT_EQ(GetArenaRewardHeadshots(match, 4), 0) << "That is no cash.";
    EXPECT_EQ(GetArenaRewardKillingSpree({.includeRewards = "KILLINGSPREE"}, 9), 20);
    EXPECT_EQ(GetArenaRewardPickups({.includeRewards = "PICKUPS"}, 9), 0);
    // Both parts are doubled by the factor: 20 * 2 for the place and 6 * 2 for the streak. The
    // place 3 below falls back on the last entry, 10 * 2, and gets nothing for the streak.
    EXPECT_EQ(GetArenaRewardClanPoints(match, 0), 52);
    EXPECT_EQ(GetArenaRewardCPWinStreak(match), 12);
    EXPECT_EQ(GetArenaRewardClanPoints(match, 3), 20);
    // Each part of the buff is rounded up by itself: 10 percent of 15 gives 2, and of 3 gives 1.
    // One sum, 10 percent of 18, would have given only 2.
    EXPECT_EQ(GetArenaRewardArenaHero(match, 0), 18 + 2 + 1);
    EXPECT_EQ(GetArenaRewardHPWinStreak(match), 4);

    const auto mission = Begin(match);
    mission->numDeaths = 1;
    mission->RequestEndMission(true);
    // The winner's 150 with the 15 of the perk, and 30 * 1.5 for the streak.
    EXPECT_EQ(mission->extraCashBonus, 165 + 45);
}

TEST_F(ArenaTest, MadeUpScoresNeverLoseTime)
{
    MissionScoringFaker faker;
    for (const auto method :
         {MissionScoringFaker::Method::RandRand, MissionScoringFaker::Method::MidMid, MissionScoringFaker::Method::RandPow}) {
        faker.method = method;
        faker.power = 2;
        // The faker is used again for each method, so Generate has to replace the curve of the
        // method before, or the size would go beyond its limit.
        faker.preBakeCount = 0;
        faker.Generate();
        EXPECT_GE(faker.scoring.size(), 11);
        EXPECT_LE(faker.scoring.size(), 18);
        EXPECT_TRUE(std::ranges::is_sorted(faker.scoring, {}, &MissionScoringFaker::TimeScorePair::time));
        // The scores are shares of the final one: nothing before the curve begins and the whole
        // after its end. Both times lie outside the curve on purpose, as what is between them is
        // random.
        EXPECT_EQ(faker.GetScoreAtTime(-1), 0);
        EXPECT_EQ(faker.GetScoreAtTime(2), 1);
    }
}

} // namespace
