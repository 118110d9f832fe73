/*
 * Checks when an interstitial is due on the way from one menu mode to another. The player's age,
 * the missions he owns and his count of PvP results are set up step by step, and each check
 * changes one condition from a state that was known to work.
 */
#include "flow/menus/Interstitials.h"

#include "core/MenuModes.h"
#include "player/MetaProfiles.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

using InterstitialsTest = CardsTest;

TEST_F(InterstitialsTest, ComeAfterEveryFewMissionsButNotForNewPlayers)
{
    using enum MenuModes;
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.interstitialsShowEveryN_PvP = 3;
    consts.interstitialsEnableAfterDays = 2;
    consts.interstitialsEnableAfterMission = {"missionBridge"};
    // One hour short of the two days that are asked for.
    ServerClock::SetServerTime(ProfileManager::Instance()->FirstLogin() + std::chrono::hours(47));
    Own("commodityWinPvP", 4);
    // Wins and quits are added up: 4 + 2 = 6, which 3 divides.
    Own("commodityQuitPvP", 2);
    EXPECT_FALSE(IsInterstitialDue(inGame, pvp1v1Lobby)) << "He is new.";
    Own("missionBridge", 1);
    EXPECT_TRUE(IsInterstitialDue(inGame, pvp1v1Lobby)) << "He has come far.";
    Lose("missionBridge");
    ServerClock::SetServerTime(ProfileManager::Instance()->FirstLogin() + std::chrono::hours(48));
    EXPECT_TRUE(IsInterstitialDue(inGame, pvp1v1Lobby));

    EXPECT_FALSE(IsInterstitialDue(map, pvp1v1Lobby)) << "He hasn't played.";
    EXPECT_FALSE(IsInterstitialDue(inGame, armory)) << "There are none after such missions.";
    // Losses count as well: 4 + 2 + 1 = 7 leaves a remainder of 1.
    Own("commodityLosePvP", 1);
    EXPECT_FALSE(IsInterstitialDue(inGame, pvp1v1Lobby)) << "It is the seventh.";
}
