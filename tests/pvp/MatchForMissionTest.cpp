// A mission that some players play as a match against a bot.
#include "engine/platform/Preferences.h"
#include "flow/LessonServices.h"
#include "flow/sessions/GameSession.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/ModalDialog_WeaponCriteria.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/missionflow/XUIMissionAdvert.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/store/AdManager.h"
#include "frontend/tutorial/MissionAliases.h"
#include "missions/MatchServices.h"
#include "missions/data/MetaMissionData.h"
#include "pvp/replicas/ReplicaManager.h"
#include "pvp/taunts/XUITauntPanel.h"
#include "tests/pvp/MatchVisit.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/RCHit.h"

namespace
{

// The steps below return false when a wait runs out. Tests chain them with && inside ASSERT_TRUE,
// so that a step that has failed keeps the next ones from running.
class MatchForMissionTest : public MatchVisit
{
protected:
    /// The player wins the mission before it, and comes to the map.
    bool ComeToIt()
    {
        // The data is changed before the server restarts, and the mission is played after that.
        Change("data/TweakG_WW500061.JSON", R"("pvpEnabled": true)", R"("pvpEnabled": true, "exp11Data": "new")");
        RestartServer();
        if (!Play("mdeRifle", "1"))
            return false;
        ShootEnemies(5);
        return LeaveResult().starts_with("Mission complete") && AwaitMode(MenuModes::map);
    }
    // The second stage of the mission whose first stage ComeToIt() wins.
    static MissionInstance GetAliased() { return {"RegionMDE", "mdeRifle", "2"}; }
    static bool IsWon() { return GetAliased().GetMissionData()->GetObjectiveState(0); }

    /// Through the map's loading screen, behind which the level is loaded before there is a match.
    bool Enter() { return Begin() && AwaitRound(1); }
    bool Begin()
    {
        Run(1);
        // The session has to be set before StartLoading(), as it says which mission is to be
        // played.
        MenuController::Instance()->gamePlayGameSession = MakeMissionSession(GetAliased());
        MenuMode_Map::GetInstance()->StartLoading();
        const XUIButtonHelper& begin = *World::FindObject<XUIPanelMissionLoadingScreen>()->buttonOverlayContinue;
        // Loading takes as long as it takes, so the step waits for the button instead of a fixed
        // time. A touch before it is enabled would be lost.
        if (!AwaitThat([&] { return begin.IsEnabled(); }))
            return false;
        Run(0.5f);
        Touch(begin.GetSceneObject());
        return true;
    }
    /// Until the result shows.
    bool Decide(bool win)
    {
        // Two rounds won by the same side decide the match, so the loop needs no third one.
        for (int round = 1; round <= 2; ++round) {
            if (!AwaitRound(round))
                return false;
            // ReplicateShot() takes the shooter first and then the target, so a lost round is the
            // same call with the keys swapped. The shot goes straight into the match, and nobody
            // has to aim.
            const ReplicaKey me = GetMatch()->MyKey(), bot = GetMatch()->OpponentKey();
            for (const ReplicaKey& player : {me, bot})
                EXPECT_TRUE(ReplicaManager::Instance()->ReplicaInterface(player)) << "Both stand in the level.";
            GetMatch()->ReplicateShot(win ? me : bot, win ? bot : me, MetaPvPShotType::Kill, {.damage = 255});
        }
        return Wait(&ModalDialog_MissionComplete::IsShowing, 60);
    }
};

TEST_F(MatchForMissionTest, ItIsLostAndWonAsTheMissionAndEndsWithIt)
{
    Change("data/TweakG_WW500061.JSON", "hideEmotes=1", "hideAds=1");
    ASSERT_TRUE(ComeToIt() && Enter());
    EXPECT_EQ(GetMatch()->ClientName(GetMatch()->OpponentKey()), "Bruno");
    EXPECT_EQ(LessonServices::lessonValue("hideAds"), "1");
    const auto* taunts = World::FindObject<XUITauntPanel>();
    // The change above has removed hideEmotes, so that value isn't what hides the taunts here. It
    // also passes if there is no panel at all.
    EXPECT_FALSE(taunts && taunts->uiElementButtonRoot->GetIsVisibleInHierarchy());

    ASSERT_TRUE(Decide(false));
    const auto& result = *World::FindObject<ModalDialog_MissionComplete>();
    EXPECT_EQ(result.uiTextBlockHeaderTitle2->GetText(), "A sniper got you.");
    EXPECT_FALSE(IsWon());
    Pass(3);
    // Counted after the defeat, so that the difference below is what the victory alone has paid.
    const std::int64_t cash = Count("commodityCash");
    Touch(result.buttonRestart->GetSceneObject());
    ASSERT_TRUE(Wait([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_WeaponCriteria>() != nullptr; }, 10));
    Pass(1);
    Touch("Button: Secondary"); // His rifle will do.
    ASSERT_TRUE(Decide(true));
    EXPECT_TRUE(IsWon());
    const std::int64_t paid = Count("commodityCash") - cash;
    EXPECT_GT(paid, 0);
    // The mission's pay and the total are the same number, so nothing else may have been added.
    EXPECT_EQ(LeaveResult(), fmt::format("Mission complete: {0} Mission, {0} Total", paid));
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    EXPECT_FALSE(GetMatch());
    ASSERT_TRUE(Play("mdeRifle", "1"));
    // The condition is static and can outlast a match. If the match's own were still in place,
    // this hit in an ordinary mission could come back with another tag.
    constexpr int armour = 64;
    RCHit hit;
    hit.collisionTag = armour;
    (*MatchServices::conditionHit)(hit);
    EXPECT_EQ(hit.collisionTag, armour) << "Armour stops bullets in missions.";
}

TEST_F(MatchForMissionTest, WithoutItsBotThereIsNoMatch)
{
    ASSERT_TRUE(ComeToIt());
    // The fault is set after the mission before has been won, and strikes the joining of the
    // match.
    SetFaults(R"({"faults": [{"message": "PvPJoin", "error": "GracefulFail:No seat is free"}]})");
    // Enter() would wait for a first round that doesn't come, so only its first half is used.
    ASSERT_TRUE(Begin());
    EXPECT_TRUE(Wait(&ModalDialog_GenericConfirmation::IsActive, 20));
    EXPECT_FALSE(GetMatch());
}

TEST_F(MatchForMissionTest, AdvertsPayForAnotherTryAndDoubleTheVictory)
{
    // Checks which advert is offered before touching its button, as both offers share the same
    // one.
    const auto watch = [](XUIMissionAdvert::AdWatchType offered) {
        const XUIMissionAdvert& advert = *World::FindObject<ModalDialog_MissionComplete>()->missionAdvert;
        EXPECT_EQ(advert.GetType(), offered);
        Touch(advert.buttonAdAction->GetSceneObject());
    };
    OpenWindow();
    Preferences::SetInt("ADS_CONSENT_GRANTED", 1);
    Change("data/RegionMDE.JSON", "Damage:110", "Damage:40"); // His rifle will do.
    ASSERT_TRUE(ComeToIt());
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    // With both thresholds at 1, a single defeat and a single victory are enough for the offers.
    consts.uiMissionsCompletedBeforeDoubleRewardsAd = consts.uiMissionsFailedBeforeFreeRetryAd = 1;
    ASSERT_TRUE(Enter() && Decide(false));
    Pass(3);
    const std::int64_t cash = Count("commodityCash");
    watch(XUIMissionAdvert::AdWatchType::FreeRetry);
    ASSERT_TRUE(Wait([] { return !ModalDialog_MissionComplete::IsShowing(); }, 60) && Decide(true));
    Pass(3);
    watch(XUIMissionAdvert::AdWatchType::DoubleRewards);
    ASSERT_TRUE(Wait([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_CardReward_V2>() != nullptr; }, 60));
    // The victory pays 250 and the advert the same again, which makes 500. The second try has cost
    // nothing, or the sum would be lower.
    EXPECT_EQ(Count("commodityCash"), cash + 2 * 250);
}

/// A match has no pause, so he gives it up by closing the game.
TEST_F(MatchForMissionTest, WhoGivesItUpCanPlayItAgain)
{
    ASSERT_TRUE(ComeToIt() && Enter());
    Pass(1);
    // The game ends in the middle of the round and starts anew, without any step that leaves the
    // match properly.
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    EXPECT_FALSE(GetMatch());
    EXPECT_FALSE(IsWon());
    // Closing the game here doesn't count as quitting a match against a player.
    EXPECT_EQ(Count("commodityQuitPvP"), 0);
    ASSERT_TRUE(Enter() && Decide(false));
    EXPECT_EQ(LeaveResult(), "Mission failed: 0 Total");
    // The lobby has to open at its beginning, with nothing left of the match against the bot.
    ASSERT_TRUE(AwaitMode(MenuModes::map) && OpenLobby());
    EXPECT_EQ(GetLobby().GetInterfaceMode(), InterfaceMode::Intro);
}

} // namespace
