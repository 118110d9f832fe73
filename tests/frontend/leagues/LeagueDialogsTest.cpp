/*
 * Checks the league ladder, the promotion, the lobby's strip and the wheel of raid bosses, by
 * pictures and by their texts and states. Most steps start a dialog or a change as a task, run the
 * world for a fixed time, look, and close it by a key or a touch; whether the task still runs then
 * tells if it waits for the player. The trophies are set in the profile directly, or earned
 * through the server where it has to pay for them.
 */
#include "cards/LeagueManager.h"
#include "content/AssetManager.h"
#include "content/AssetRef.h"
#include "devtools/DebugRequests.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/leagues/LeagueRows.h"
#include "frontend/leagues/ModalDialog_League.h"
#include "frontend/leagues/ModalDialog_Promotion.h"
#include "frontend/leagues/XUIPanelPlayerLeague.h"
#include "frontend/raids/ModalDialog_RaidBossSpinner.h"
#include "frontend/raids/RaidFound.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tests/support/ScreenPictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

class LeagueDialogsTest : public ScreenPictureTest
{
protected:
    // Writes the card in the client's profile without asking the server. The league's index is
    // worked out from the same count, so the two can't disagree. The card has to exist already,
    // because its ID is taken over.
    static void SetTrophies(std::int64_t trophies, std::vector<std::string> rewards = {})
    {
        ProfileManager::Instance()->AddCard({.fID = "miscLeagueLevel",
                                             .iID = ProfileManager::Instance()->FindCard("miscLeagueLevel")->iID,
                                             .value = LeagueManager::GetFromTrophyCount(trophies)->index,
                                             .rewards = std::move(rewards),
                                             .genericI = trophies});
    }
    /// Without the map behind it, which others change.
    static void ExpectDialog(const std::string& path, MenuController::UICameraID shown = MenuController::UICameraID::Confirmation)
    {
        // A copy, since switching cameras off changes the list of enabled ones. It holds
        // references, so that a camera which is destroyed meanwhile reads as null and is skipped
        // when they are switched on again.
        const std::vector<Ref<Camera>> cameras(Camera::GetEnabled().begin(), Camera::GetEnabled().end());
        const Camera* dialogs = MenuController::GetUICamera(shown);
        for (const Ref<Camera>& camera : cameras)
            camera->SetEnabled(camera == dialogs);
        ExpectPictures(path);
        for (const Ref<Camera>& camera : cameras)
            if (camera)
                camera->SetEnabled(true);
        // The pictures can leave the screen in another size. Later touches and pictures start
        // again from this one, after a moment for the layout.
        SetScreen(1280, 720);
        Run(0.1f);
    }
    /// As the lobby has it.
    static XUIPanelPlayerLeague& MakeStrip()
    {
        const auto asset = AssetManager::LoadAsset("templates/leagues/Strip.json", false);
        // The strip can't be made before its asset is loaded, which takes some frames.
        EXPECT_TRUE(AwaitThat([&] { return asset->Loaded(); }));
        return Widget::Make<XUIPanelPlayerLeague>(*asset->GetAsset<SceneObject>(), World::FindSceneObject("UIRoot:Map")->GetTransform());
    }
    // The event began an hour ago and lasts a day, so it's on whenever the test runs. The chances
    // decide whether there is a wheel; an empty list means none.
    static LiveEvent MakeRaid(std::vector<float> chances)
    {
        const auto event = std::make_shared<EventItem>();
        event->type = LeaderboardEventType::RaidBoss;
        event->cat = LeaderboardCategory::Cartel;
        event->localTextID = "MarketWeek";
        event->date = ServerTime(ServerClock::GetServerTime() - std::chrono::hours(1));
        event->durationDays = 1;
        event->bosses = {"bellows"};
        event->bossChances = std::move(chances);
        return event;
    }
};

} // namespace

TEST_F(LeagueDialogsTest, TheLadderShowsWhereThePlayerStands)
{
    SetTrophies(340);
    ModalDialog_League::Open();
    Run(1);
    // The ladder is drawn by the overlay's camera, not by the one for confirmations that the other
    // dialogs here use.
    ExpectDialog("frontend/leagues/Ladder", MenuController::UICameraID::Overlay);
    const auto rows = World::FindObject<ModalDialog_League>()->GetSceneObject().GetComponentsInChildren<XUIPanelLeagueItem>();
    ASSERT_EQ(rows.size(), 6U) << "Those without rewards aren't there.";
    EXPECT_EQ(rows.front()->uiTextBlockName->GetText(), "Masters");
    EXPECT_EQ(World::FindObject<ModalDialog_League>()->GetSceneObject().GetComponentsInChildren<XUIPanelLeagueResetItem>().size(), 1U);
    ProgramTest::Press(KeyCode::Escape);
    Run(0.5f);
    ASSERT_FALSE(World::FindObject<ModalDialog_League>());

    // From league 2 to league 3. The task lasts until the dialog is closed, which the end of the
    // test relies on.
    const auto promotion = World::StartTask(ModalDialog_Promotion::Present(2, 3));
    Run(3);
    ExpectDialog("frontend/leagues/Promotion");
    ProgramTest::Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(promotion.IsRunning());
}

TEST_F(LeagueDialogsTest, TheLadderPaysTheLastMonthOnce)
{
    // Earned before the clock is set ahead, so that these trophies belong to the month that is
    // then over.
    ASSERT_TRUE(Await(*DebugRequestAddReward({"commodityTrophy:2100"})));
    // 32 days are longer than the longest month, so the server is in a later month whatever today
    // is.
    constexpr int month = 32 * 86'400;
    const auto getCash = [] { return ProfileManager::Instance()->Cash(); };
    // It's declined at first, and he sees the ladder all the same.
    SetFaults(fmt::format(
        R"({{"secondsAhead": {}, "faults": [{{"message": "CollectRewards", "error": "GracefulFail:Later", "times": 1}}]}})", month));
    ASSERT_TRUE(Await(*DebugRequestAddReward({"commodityHard:1"}))); // The first message of the month.
    ASSERT_TRUE(LeagueManager::GetHasLeagueRewardsToCollect());
    // Read after the debug rewards, so that the differences below come from the ladder alone.
    const std::int64_t before = getCash();
    // Three openings: the first is declined and brings 0, the second brings 4,000, and the third
    // nothing more, so the sum stays at 4,000.
    for (const std::int64_t gained : {0, 4000, 4000}) {
        ModalDialog_League::Open();
        Run(1);
        // Turns the cards of the reward over as often as needed. It ends once the server is quiet
        // and the reward is gone, as either may come after the other.
        EXPECT_TRUE(AwaitThat([] {
            if (auto* packs = World::FindObject<ModalDialog_CardReward_V2>())
                packs->ForceNextCard();
            return !UIHelper::IsWaitingForServer() && !World::FindObject<ModalDialog_CardReward_V2>();
        }));
        EXPECT_EQ(getCash(), before + gained);
        ASSERT_TRUE(World::FindObject<ModalDialog_League>());
        ProgramTest::Press(KeyCode::Escape);
        Run(0.5f);
        EXPECT_FALSE(World::FindObject<ModalDialog_League>());
    }
}

TEST_F(LeagueDialogsTest, AStripCountsAndTellsOfAnotherLeague)
{
    XUIPanelPlayerLeague& strip = MakeStrip();
    SetTrophies(95);
    strip.ShowTrophies(95);
    // The first league begins at 100, so 95 leaves 5. With 5,000 there is no next league to count
    // towards.
    EXPECT_EQ(strip.uiTextBlockNext->GetText(), "First league: 5 to go");
    strip.ShowTrophies(5000);
    EXPECT_EQ(strip.uiTextBlockNext->GetText(), "The top league");

    SetTrophies(305);
    // Counts from 290 up to the 305 in the profile and passes into another league on the way.
    // Setting the profile first is needed, because the call gets just the old number.
    const auto rise = World::StartTask(strip.ShowChange(290));
    Run(0.5f);
    // The button is off while the strip counts, and on again once the promotion is shown.
    EXPECT_FALSE(strip.buttonAction->IsEnabled());
    Run(2); // Twice a tenth of a second for each.
    EXPECT_EQ(strip.uiTextBlockNext->GetText(), "Promoted!");
    Run(1);
    EXPECT_TRUE(strip.buttonAction->IsEnabled());
    ASSERT_TRUE(World::FindObject<ModalDialog_Promotion>());
    // The change isn't over with the counting; it waits for the promotion to be closed.
    EXPECT_TRUE(rise.IsRunning());
    ProgramTest::Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(rise.IsRunning());

    const auto hidden = World::StartTask(strip.ShowChange(290));
    Run(0.5f);
    // Hidden in the middle of counting, the strip gives up the rest: the task ends, no promotion
    // follows, and the button is switched on again.
    strip.Hide();
    Run(3);
    EXPECT_FALSE(hidden.IsRunning());
    EXPECT_FALSE(World::FindObject<ModalDialog_Promotion>());
    EXPECT_TRUE(strip.buttonAction->IsEnabled()) << "It would stay so.";

    const auto left = World::StartTask(strip.ShowChange(290));
    Run(0.5f);
    // Here the strip itself goes away under its task, which must end quietly and not with an
    // error.
    World::Destroy(&strip.GetSceneObject());
    Run(0.5f);
    EXPECT_FALSE(left.IsRunning());
    EXPECT_FALSE(left.GetError()) << "The player has left the screen.";
}

TEST_F(LeagueDialogsTest, AWheelTellsWhetherABossWasFound)
{
    using State = ModalDialog_RaidBossSpinner::State;

    std::vector<std::string> news;
    raidBossNews->Add(Bind([&](const RaidBossNews& told) { news.push_back(told.key + " " + told.value); }));
    const std::vector<float> chances{20, 5, 10, 5, 10, 5};
    // The number spun decides: 20 is below the total of 30 + 10 = 40, so the boss is found.
    const MetaRBFound found{.rbPack = "bellows:2:0:1900000000", .chanceBase = 30, .chanceVIP = 10, .chanceTotal = 40, .spun = 20};
    // Without an event there is nothing to show, and the task ends at once.
    EXPECT_FALSE(World::StartTask(ShowFoundRaidBoss(found, nullptr, {})).IsRunning());
    EXPECT_FALSE(World::StartTask(ShowFoundRaidBoss(found, MakeRaid(chances), {})).IsRunning()) << "He doesn't know of bosses yet.";
    // Takes the news and empties the list in one step. The two calls together have told of the
    // boss once.
    EXPECT_EQ(std::exchange(news, {}), std::vector<std::string>{"TX_CARTELMESSAGE_RaidBossDiscovered_V2_rifle 3"});
    // From here on the player knows of bosses, so the same call shows the wheel.
    LeaderboardManager::SetPlayerIsRaidBossAware();
    MetaConstsManager::metaConsts->raidBossRespinCycle = 0;

    const auto turning = World::StartTask(ShowFoundRaidBoss(found, MakeRaid(chances), RaidBossDiscoveryLocation::campaign));
    Run(8);
    const auto* wheel = World::FindObject<ModalDialog_RaidBossSpinner>();
    ASSERT_TRUE(wheel);
    EXPECT_EQ(wheel->GetState(), State::Discovered);
    // A hundredth of the wheel is 360 / 100 = 3.6 degrees, counted backwards from 90. For 20 that
    // is 90 - 72 = 18.
    EXPECT_NEAR(wheel->uiElementSpinnerSpin->GetAngle(), 90 - 3.6f * 20, 0.1f);
    ExpectDialog("frontend/raids/Found");
    Touch(wheel->buttonActionRight->GetSceneObject());
    Run(0.5f);
    ASSERT_TRUE(turning.GetResult());
    // True means that the boss was found, and it's known once the player has closed the wheel.
    EXPECT_TRUE(*turning.GetResult());

    MetaRBFound missed = found;
    // 40 of 40 is a miss, so the number has to be below the total and not equal to it.
    missed.spun = missed.chanceTotal; // It's just not enough.
    const auto missing = World::StartTask(ShowFoundRaidBoss(missed, MakeRaid(chances), RaidBossDiscoveryLocation::campaign));
    Run(8);
    wheel = World::FindObject<ModalDialog_RaidBossSpinner>();
    ASSERT_TRUE(wheel);
    EXPECT_EQ(wheel->GetState(), State::Escaped);
    Run(4);
    // Read four seconds after the miss, when the shown value has gone from the total of 40 to 45.
    EXPECT_EQ(wheel->uiTextBlockChanceValue->GetText(), "45.00%");
    EXPECT_EQ(wheel->buttonActionLeft->GetVisibility(), UIElement::VisibilityType::Hidden) << "There is no other try.";
    Touch(wheel->buttonActionRight->GetSceneObject());
    Run(0.5f);
    ASSERT_TRUE(missing.GetResult());
    EXPECT_FALSE(*missing.GetResult());

    const auto hurried = World::StartTask(ShowFoundRaidBoss(missed, MakeRaid(chances), RaidBossDiscoveryLocation::campaign));
    // Still within the turning, which takes less than the eight seconds given to it above.
    Run(2);
    Touch(World::FindObject<ModalDialog_RaidBossSpinner>()->uiTextBlockSearching->GetSceneObject());
    Run(0.5f);
    EXPECT_FALSE(hurried.IsRunning()) << "A touch ends a miss at once.";

    const auto told = World::StartTask(ShowFoundRaidBoss(found, MakeRaid({}), RaidBossDiscoveryLocation::arena));
    Run(0.5f);
    EXPECT_TRUE(told.IsRunning()) << "An event without chances has no wheel, but tells of the boss.";
    ProgramTest::Press(KeyCode::Escape);
    Run(0.5f);
    // Without a wheel the result is false, though the same numbers gave true with one.
    EXPECT_FALSE(*told.GetResult());
}
