/*
 * Plays a challenge season through the game's own screens: the player wins missions, opens the
 * road and the list and touches buttons, while the tests check scores, cash and what is shown.
 * SeasonPlayer writes the season, rewards and player data, and a test that needs other data
 * replaces it before its first Open(). Win() then earns progress, opening the road collects the
 * day's points, and Claim() takes the rewards. Time is kept twice, by the server through
 * SetFaults() and by the client through ServerClock, so a test that lets time pass moves both.
 */
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "frontend/challenges/ChallengeClaims.h"
#include "frontend/challenges/ChallengeManager.h"
#include "frontend/challenges/ModalDialog_GetGoldPass.h"
#include "frontend/challenges/XUIChallengePanel.h"
#include "frontend/challenges/XUIChallengeRewardPanel.h"
#include "frontend/challenges/XUIChallengeRewardsPanel.h"
#include "frontend/challenges/XUIPanelChallengeMini.h"
#include "player/CardRequests.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// A season with a single pool, whose first rewards are easy to get.
class SeasonPlayer : public ScreenPictureTest
{
protected:
    // The amounts are different powers of ten, so a sum of cash tells which rewards came: a gain
    // of 11 means the first two free ones.
    SeasonPlayer() : ScreenPictureTest(false)
    {
        WriteDataFile("ChallengeSeason.JSON", R"([{"Date": "<date-1d>", "Name": "short", "Days": 4, "Daily": ["dayOfHeads"],
                                                   "Season": ["weekOne"], "SeasonOffset": [0], "Rewards": "short"}])");
        WriteDataFile(
            "ChallengeRewards.JSON",
            R"([{"ID": "short", "Points": [20, 40, 50, 500], "Rewards": ["commodityCash:1", "commodityCash:10", "commodityCash:100", "commodityHard:9"],
                           "VIPPoints": [20, 40, 50], "VIPRewards": ["commodityCash:1000", "commodityCash:10000", "commodityCash:100000"]}])");
        SetPlayer("");
    }

    /// Without experience, so that no new level comes between.
    void SetPlayer(std::string_view cards) const
    {
        // The text in cards is pasted in front of the three fixed cards, so unless it is empty it
        // has to end with a comma. Its braces are written singly, because fmt reads doubled ones
        // just in the format string and not in what is inserted.
        Files::ReplaceInCache(serverFolder.path / "content/server/NewPlayer.json",
                              fmt::format(R"({{"profile": {{"Name": "Mila"}}, "cards": [{} {{"fID": "commodityEnergy", "value": 9}},
                                               {{"fID": "weaponRifle"}}, {{"fID": "heroHero_1_1"}}]}})",
                                          cards));
    }
    // Without a menu controller this starts the program and waits for the mode, but doesn't ask
    // for it. The first call in a test therefore keeps the default, the map, and later calls
    // switch.
    static bool Open(MenuModes mode = MenuModes::map)
    {
        if (!World::FindObject<MenuController>())
            Start();
        else
            MenuController::TransitionToMode(mode);
        return AwaitMode(mode);
    }
    // A failed ASSERT in a helper like this one returns from the helper, and the test that called
    // it goes on.
    static void Win(std::int32_t headShots = 0)
    {
        ASSERT_TRUE(Await(*RequestStartMission("mdeRifle", "1", "", "", 0)));
        ASSERT_TRUE(Await(*RequestEndMission2({.win = true, .objectives = std::vector{true}, .headShots = headShots}, "", "")));
    }
    // The server is told the whole distance from the start, while the client's clock moves on by
    // one day. The second call sends 2 * 86400 = 172800 seconds; sending 86400 again would leave
    // the two a day apart.
    void LetDayPass()
    {
        ++daysAhead;
        SetFaults(fmt::format(R"({{"secondsAhead": {}}})", daysAhead * 86400));
        ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(1));
    }
    static ChallengeManager& Challenges() { return *ChallengeManager::Instance(); }
    static std::int64_t Cash() { return ProfileManager::Instance()->Cash(); }
    static std::string GetText(const char* name) { return World::FindSceneObject(name)->RequireComponent<UITextBlock>().GetText(); }
    // Waits for the dialog to come and then to go, so it fails if none opens. The same dialog
    // answers a new rank and a touch on a reward of the pass, and the tests close both with this.
    static void CloseRankUp()
    {
        ASSERT_TRUE(AwaitThat([] { return ModalDialog_GetGoldPass::IsOpen(); })) << "The vehicle has reached another reward.";
        Run(0.5f);
        Press(KeyCode::Escape);
        ASSERT_TRUE(AwaitThat([] { return !ModalDialog_GetGoldPass::IsOpen(); }));
    }
    // Returns the first row with that id, or null. The id doesn't say which set a row belongs to,
    // so a test that means the daily one checks its place too.
    static XUIChallengePanel* FindRow(std::string_view id)
    {
        for (XUIChallengePanel* panel : World::FindSceneObject("Challenges Panel")->GetComponentsInChildren<XUIChallengePanel>(true))
            if (panel->GetChallenge().challenge.id == id)
                return panel;
        return nullptr;
    }
    /// Those that the player could touch.
    static std::vector<XUIChallengeRewardPanel*> FindClaimable()
    {
        std::vector<XUIChallengeRewardPanel*> found;
        // Without a road on screen the list stays empty. A reward of the pass also has an active
        // button for a player without the pass, so what is found here needn't pay out when
        // touched.
        if (const auto* road = World::FindObject<XUIChallengeRewardsPanel>())
            for (XUIChallengeRewardPanel* panel : road->GetSceneObject().GetComponentsInChildren<XUIChallengeRewardPanel>(true))
                if (panel->buttonClaim->GetIsActive())
                    found.push_back(panel);
        return found;
    }
    /// And skips what tells of it.
    static void Claim(const XUIChallengeRewardPanel& panel)
    {
        Touch(panel.buttonClaim->GetSceneObject());
        // The claim is over once no request is running, whether it was granted or refused, so
        // callers compare the cash or the number of buttons left.
        ASSERT_TRUE(AwaitThat(
            [] {
                ModalDialogPrefabBase::OnExitUI();
                return !IsClaimingChallenges();
            },
            0.1f));
    }

    int daysAhead = 0;
};

TEST_F(SeasonPlayer, ComesFromTheMapToHisRewards)
{
    // Installed before the program starts, so that reports from its very beginning are recorded
    // too.
    const auto reports = AnalyticsRecorder::Install();
    ASSERT_TRUE(Open());
    const auto& panel = *World::FindObject<XUIPanelChallengeMini>();
    ASSERT_TRUE(panel.IsAvailable());
    EXPECT_EQ(panel.uiTextBlockProgress->GetText(), "0/20");
    Win(2);
    Touch(panel.GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::challenge_B));
    EXPECT_EQ(Challenges().GetCurrent().score, 20) << "What the day brings is collected by itself.";
    ASSERT_TRUE(reports->Find("challenge_complete"));
    CloseRankUp();

    Touch("Button: Challenge List");
    Run(0.5f);
    XUIChallengePanel& wins = *FindRow("wins:E");
    // One request is refused, so the first touch ends in a dialog with the button enabled again,
    // and the second one goes through.
    SetFaults(R"({"faults": [{"message": "ClngePoints", "error": "GracefulFail:Later", "times": 1}]})");
    Touch(wins.buttonAction->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return !IsClaimingChallenges(); }));
    Run(0.5f);
    EXPECT_TRUE(ModalDialog_GenericConfirmation::IsActive()) << "He is told.";
    Press(KeyCode::Escape);
    Run(0.6f);
    ASSERT_TRUE(wins.buttonAction->IsEnabled()) << "He can try again.";
    Touch(wins.buttonAction->GetSceneObject());
    EXPECT_TRUE(
        AwaitThat([&] { return wins.RewardCollected() && wins.GetUIElement().GetVisibility() == UIElement::VisibilityType::Collapsed; }));
    Touch("Button: Close List");
    CloseRankUp();
    EXPECT_EQ(GetText("TextBlock: Progress"), "40");

    const std::int64_t cash = Cash();
    // With 40 points the stops at 20 and 40 are reached on both lines, which makes 2 * 2 = 4
    // buttons.
    ASSERT_EQ(FindClaimable().size(), 4u) << "The second line offers the pass.";
    // The two free rewards give 1 + 10 = 11. The buttons are looked up anew in each round because
    // a claimed one drops out, and the assertion stops the test before the end iterator could be
    // dereferenced.
    while (Cash() < cash + 11) {
        const auto claimable = FindClaimable();
        const auto free = std::ranges::find_if(claimable, [](const auto* each) { return each->uiGridLocked == nullptr; });
        ASSERT_NE(free, claimable.end());
        Claim(**free);
    }
    // The free rewards are gone by now, so the front button belongs to the pass. It opens the
    // dialog that offers the pass and pays nothing.
    Touch(FindClaimable().front()->buttonClaim->GetSceneObject());
    CloseRankUp();
    EXPECT_EQ(Cash(), cash + 11);

    // The season ends while he looks at it.
    SetFaults(R"({"secondsAhead": 864000})");
    // Ten days are the 864000 seconds given to the server, and more than is left of a four-day
    // season. Nothing here asks for the map, so the screen has to leave by itself.
    ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(10));
    EXPECT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_FALSE(panel.IsAvailable());
    EXPECT_FALSE(Sound::IsActive("Hud/Challenge_Slider_Start"));
}

TEST_F(SeasonPlayer, IsNotSoldThePassTwice)
{
    SetPlayer(R"({"fID": "commodityHard", "value": 60},)");
    ASSERT_TRUE(Open());
    // The && keeps the order: the purchase is sent after the offer has been answered.
    ASSERT_TRUE(Await(*RequestOffer("GoldPass", {})) && Await(*RequestOfferBuy("goldPass")));
    Win();
    MenuController::TransitionToMode(MenuModes::challenge_B);
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GetGoldPass::IsOpen(); })) << "For his new rank.";
    Run(1);
    // Both checks below expect something to be hidden, which could also be so while an answer is
    // still on its way. Waiting for the server keeps them from passing too early.
    ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    const auto& dialog = *World::FindObject<ModalDialog_GetGoldPass>();
    EXPECT_FALSE(dialog.buttonGoldPass->GetSceneObject().RequireComponent<UIElement>().GetIsVisibleInHierarchy());
    EXPECT_FALSE(dialog.uiTextBlockOffers->GetIsVisibleInHierarchy());
}

TEST_F(SeasonPlayer, GetsEachRewardOnceWhateverFails)
{
    // With 60 points the player is past the last stop, at 55. Three rewards on each line make the
    // six buttons expected below, as the fourth free reward is empty and gets none.
    SetPlayer(R"({"fID": "commodityHard", "value": 30}, {"fID": "commodityChallenge", "value": 60},
                 {"fID": "miscChallengeData", "genericStringA": ["{\"season\": \"short\"}"]},)");
    WriteDataFile("ChallengeSeason.JSON", R"([{"Date": "<date-1d>", "Name": "short", "Days": 4, "Daily": ["dayOfHeads"],
                                               "Season": ["weekOne", "weekTwo"], "SeasonOffset": [0, 2], "Rewards": "short"}])");
    WriteDataFile(
        "ChallengeRewards.JSON",
        R"([{"ID": "short", "Points": [20, 40, 50, 55], "Rewards": ["commodityCash:1", "commodityCash:10", "commodityCash:100", ""],
                       "VIPPoints": [20, 40, 50], "VIPRewards": ["commodityCash:1000", "commodityCash:10000", "commodityCash:100000"]}])");
    ASSERT_TRUE(Open());
    ASSERT_TRUE(Await(*RequestOffer("GoldPass", {})));
    ASSERT_TRUE(Await(*RequestOfferBuy("goldPass")));
    EXPECT_TRUE(ChallengeManager::HasGoldPass());
    ASSERT_TRUE(Open(MenuModes::challenge_B));
    ASSERT_TRUE(AwaitThat([] { return FindClaimable().size() == 6; }));
    const std::int64_t cash = Cash();
    Claim(*FindClaimable().front());
    const std::int64_t first = Cash();
    EXPECT_GT(first, cash);
    EXPECT_EQ(FindClaimable().size(), 5u);
    SetFaults(R"({"faults": [{"message": "ClngeReward", "error": "GracefulFail:Later", "times": 1}]})");
    Claim(*FindClaimable().front());
    ASSERT_TRUE(AwaitThat(
        [] {
            ModalDialogPrefabBase::OnExitUI();
            return !ModalDialog_GenericConfirmation::IsActive();
        },
        0.1f));
    EXPECT_EQ(FindClaimable().size(), 5u) << "He can try again.";
    // Unlike a refusal, a lost reply doesn't tell the client whether the server has paid, so
    // trying again must not pay a second time.
    SetFaults(R"({"faults": [{"message": "ClngeReward", "failure": "ReplyLost", "times": 1}]})");
    while (FindClaimable().size() > 1)
        Claim(*FindClaimable().front());
    EXPECT_EQ(Challenges().CountRewardsWaiting(true), 1) << "The last stop has none.";

    // A pool opens while he looks at the list.
    Touch("Button: Challenge List");
    Run(0.5f);
    // The season began a day ago and the second pool has an offset of 2, so it opens after one
    // more day. The row is kept by reference, because the same panel has to unlock while the list
    // stays open.
    const XUIChallengePanel& later = *FindRow("wins:M");
    EXPECT_FALSE(later.buttonAction->IsEnabled());
    SetFaults(R"({"secondsAhead": 86400})");
    ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(1));
    Run(0.1f);
    EXPECT_TRUE(later.buttonAction->IsEnabled());
    EXPECT_EQ(later.GetUIElement().GetVisibility(), UIElement::VisibilityType::Visible);
    Touch("Button: Close List");
    Run(0.5f);

    // The season ends while the last one is on its way.
    SetFaults(R"({"secondsAhead": 864000})");
    const std::int64_t before = Cash();
    // The order matters here. The server is already past the end of the season when the claim
    // arrives, while the client's clock still allows the touch and moves on with the request under
    // way.
    Touch(FindClaimable().front()->buttonClaim->GetSceneObject());
    ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(10));
    EXPECT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(Cash(), before) << "The server has declined.";
    // The six rewards add up to 111 + 111000 = 111111. One of them was declined, so the gain has
    // to stay below that.
    EXPECT_LT(Cash(), cash + 111'111) << "None came twice.";
    EXPECT_FALSE(IsClaimingChallenges());
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    EXPECT_FALSE(Sound::IsActive("Hud/Challenge_Slider_Start"));
}

/// From its first day into the next one.
TEST_F(SeasonPlayer, FindsNewChallengesEachDay)
{
    // The second season starts on the day after the first one's third and last day, with no gap
    // between them.
    WriteDataFile("ChallengeSeason.JSON",
                  R"([{"Date": "<date>", "Name": "short", "Days": 3, "Daily": ["dayOfHeads"],
                       "Season": ["weekOne", "weekTwo"], "SeasonOffset": [0, 2], "Rewards": "short"},
                      {"Date": "<date+3d>", "Name": "next", "Days": 4, "Daily": ["dayOfHeads"],
                       "Season": ["weekOne"], "SeasonOffset": [0], "Rewards": "short"}])");
    ASSERT_TRUE(Open());
    const auto& panel = *World::FindObject<XUIPanelChallengeMini>();
    // Looks up the season and its daily challenges at each call, so after midnight it tells of the
    // new day's challenge and not of the one just collected.
    const auto getDaily = [] {
        const auto daily = ChallengeManager::GetDailyChallenges(*ChallengeManager::GetSeason());
        return GetPoints(Challenges().GetProfileChallengeData(), daily.back().challenge, daily.back().place);
    };
    for (const std::int32_t score : {20, 40}) { // What each day brings, and what opens on the third.
        Win();
        EXPECT_EQ(getDaily(), ChallengePoints::Waiting);
        ASSERT_TRUE(Open(MenuModes::challenge_B));
        EXPECT_EQ(Challenges().GetCurrent().score, score);
        EXPECT_EQ(getDaily(), ChallengePoints::Collected);
        CloseRankUp();
        // At midnight he looks at them.
        ASSERT_TRUE(Open(MenuModes::challenge));
        Run(0.5f);
        XUIChallengePanel* done = FindRow("wins:E");
        ASSERT_TRUE(done && done->GetChallenge().place.IsDaily());
        EXPECT_TRUE(done->RewardCollected());
        LetDayPass();
        // The row is looked up anew on each try and not through done, so this also holds if the
        // new day brings new rows.
        EXPECT_TRUE(AwaitThat([&] { return getDaily() == ChallengePoints::None && FindRow("wins:E")->IsInProgress(); }));
        ASSERT_TRUE(Open());
    }
    // This claim gives the change of season something that could wrongly be carried over: the stop
    // at 20 exists in both seasons and has to be unclaimed in the next.
    ASSERT_TRUE(Await(*RequestChallengeReward(0, 20)));
    EXPECT_FALSE(ChallengeManager::GetSeasonChallenges(*ChallengeManager::GetSeason()).back().IsLocked());

    LetDayPass();
    EXPECT_TRUE(AwaitThat([&] { return panel.uiTextBlockProgress->GetText() == "0/20"; }));
    EXPECT_EQ(ChallengeManager::GetSeason()->name, "next");
    const std::int64_t day = std::chrono::floor<std::chrono::days>(ServerClock::GetServerTime()).time_since_epoch().count();
    // The check below reads the manager's data, so it waits until that data is of the new day.
    // Before that, it could still see the claim from the old season.
    ASSERT_TRUE(AwaitThat([&] { return Challenges().GetDay() == day; }));
    EXPECT_FALSE(Challenges().GetProfileChallengeData().RewardClaimed(ChallengeLine::Free, 20));
    Win();
    EXPECT_EQ(getDaily(), ChallengePoints::Waiting);
}

TEST_F(SeasonPlayer, ClaimsAsFastAsHeCanWhileRequestsFail)
{
    std::string points, rewards, passRewards;
    std::int64_t cash = 1; // Powers of 3, so that the sum tells what came twice.
    for (int i = 1; i <= 8; ++i) {
        points += fmt::format("{}{}", i > 1 ? "," : "", i);
        rewards += fmt::format(R"({}"commodityCash:{}")", i > 1 ? "," : "", cash);
        // Stop i gives 9^(i-1) on the free line and three times that on the pass line, so the
        // eight stops use each power from 3^0 to 3^15 once.
        passRewards += fmt::format(R"({}"commodityCash:{}")", i > 1 ? "," : "", 3 * cash);
        cash *= 9;
    }
    WriteDataFile("ChallengeRewards.JSON", fmt::format(R"([{{"ID": "short", "Points": [{0}], "Rewards": [{1}],
                                                            "VIPPoints": [{0}], "VIPRewards": [{2}]}}])",
                                                       points, rewards, passRewards));
    SetPlayer(R"({"fID": "commodityHard", "value": 30}, {"fID": "commodityChallenge", "value": 60},
                 {"fID": "miscChallengeData", "genericStringA": ["{\"season\": \"short\"}"]},)");
    ASSERT_TRUE(Open());
    ASSERT_TRUE(Await(*RequestOffer("GoldPass", {})) && Await(*RequestOfferBuy("goldPass")));
    ASSERT_TRUE(Open(MenuModes::challenge_B));
    ASSERT_TRUE(AwaitThat([] { return FindClaimable().size() == 16; }));
    const std::int64_t before = Cash();
    SetFaults(R"({"faults": [{"every": 10, "error": "GracefulFail:Later"}, {"every": 7, "failure": "ReplyLost"}]})");
    bool isOver = false;
    EXPECT_TRUE(AwaitThat(
        [&] {
            // Unlike Claim(), this doesn't wait for a running request, so touches also fall into
            // claims that are still on their way.
            if (const auto claimable = FindClaimable(); !claimable.empty())
                Touch(claimable.front()->buttonClaim->GetSceneObject());
            ModalDialogPrefabBase::OnExitUI();
            // Going from 16 buttons to 6 means that ten rewards were taken, the number expected at
            // the end. isOver keeps the clock from being moved again in later rounds.
            if (!isOver && FindClaimable().size() <= 6) {
                isOver = true;
                // The refusals are given again together with the new time, but the lost replies
                // are not.
                SetFaults(R"({"secondsAhead": 864000, "faults": [{"every": 10, "error": "GracefulFail:Later"}]})");
                ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(10));
            }
            return MenuController::GetMode() == MenuModes::map;
        },
        0.1f));
    Run(1);
    int claimed = 0;
    // Reads the gain in base 3, with one digit for each reward: 0 if it wasn't paid, 1 if it was
    // paid once, 2 if twice. The rewards 1 and 3 paid once give 4, with the digits 1 and 1; if the
    // 1 came twice, the gain of 5 would end in the digit 2.
    for (std::int64_t gained = Cash() - before; gained > 0; gained /= 3) {
        EXPECT_LT(gained % 3, 2) << "One came twice.";
        claimed += gained % 3 > 0;
    }
    EXPECT_GE(claimed, 10);
    EXPECT_FALSE(IsClaimingChallenges() || UIHelper::IsWaitingForServer());
    EXPECT_FALSE(Sound::IsActive("Hud/Challenge_Slider_Start"));
}

TEST_F(SeasonPlayer, SeesWhatHeCanDo)
{
    ASSERT_TRUE(Open());
    Win(3);
    const auto hide = [](const char* name) { // Times differ.
        World::FindSceneObject(name)->RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Hidden);
    };
    ASSERT_TRUE(Open(MenuModes::challenge_B));
    hide("TextBlock: Season Remain");
    hide("TextBlock: Time Remaining");
    // The dialog may not exist yet, so the pointer is checked on each try. The picture has to wait
    // for the offer, or it would depend on how fast the answer comes.
    ASSERT_TRUE(AwaitThat([] {
        const auto* dialog = World::FindObject<ModalDialog_GetGoldPass>();
        return dialog && dialog->uiTextBlockOffers->GetVisibility() == UIElement::VisibilityType::Collapsed;
    })) << "The pass is for sale.";
    Run(1);
    // The dialog shows a remaining time of its own, which can be hidden no sooner than the dialog
    // is there.
    World::FindObject<ModalDialog_GetGoldPass>()->uiTextBlockSeasonRemain->SetVisibility(UIElement::VisibilityType::Hidden);
    ExpectPictures("frontend/challenges/Pass");
    CloseRankUp();
    Run(0.5f);
    ExpectPictures("frontend/challenges/Road");
    Touch("Button: Challenge List");
    Run(1);
    ExpectPictures("frontend/challenges/List");
    Touch("Button: Close List");
    Run(0.5f);

    ASSERT_TRUE(Open(MenuModes::challenge));
    // The hiding above was done in the other mode, so it is repeated for the texts of this one.
    hide("TextBlock: Season Remain");
    hide("TextBlock: Time Remaining");
    Run(3);
    ExpectPictures("frontend/challenges/Tabs");
    ASSERT_TRUE(Open());
    World::FindObject<XUIPanelChallengeMini>()->uiTextBlockTime->SetVisibility(UIElement::VisibilityType::Hidden);
    Touch("Button: Ground");
    Run(1);
    ExpectPictures("frontend/challenges/Map");
}

} // namespace
