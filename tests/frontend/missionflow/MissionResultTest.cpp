/*
 * Drives the dialog that shows a mission's result: its sums, its buttons and the advert it may
 * offer, and the ways out of it. The tests play a real mission, end it by shots or by a reported
 * death, and wait for the dialog before they touch it. GetResult and what builds on it need the
 * dialog to exist, so they come after such a wait. Several tests change the live tuning or the
 * server's content first, to decide whether an advert is offered or what the new player owns.
 * ExpectPeace then checks that sound, time and input are as they were before the result.
 */
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EventManager.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/platform/Preferences.h"
#include "engine/sound/Sound.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/transitions/TransitionManager.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/missionflow/XUIMissionAdvert.h"
#include "frontend/missionflow/XUIMissionTally.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_LevelUp.h"
#include "frontend/store/AdManager.h"
#include "frontend/store/ModalDialog_MissingEnergy.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionSelection.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "tests/support/PictureTest.h"
#include "timeline/GameTimeManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

// Makes ExpectPicture public, so that the tests here can compare pictures although their own base
// is MissionTest.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

class MissionResultTest : public MissionTest
{
protected:
    // The size of the screen is global and would stay for the next test, also when a check for
    // pictures ends early.
    ~MissionResultTest() override { SetScreen(1280, 720); }

    /// The new player has more than the sample's.
    void GivePlayer(std::string_view card) const
    {
        const auto file = serverFolder.path / "content/server/NewPlayer.json";
        // Call this before Play, since the content is read when the new player is made. The text
        // looked for must match the file to the letter. The card goes in front of the others,
        // hence the comma after it.
        std::string text = Files::Read(file).value();
        const std::string_view before = R"("cards": [)";
        text.insert(text.find(before) + before.size(), fmt::format("{}, ", card));
        Files::ReplaceInCache(file, text);
    }
    static void Lose()
    {
        GetMission().objectives.AddToCriteria(std::array{MissionCriteria::Entry{.state = MissionCriteria::criteriaState_playerDeaths}});
    }
    /// The buttons work.
    static bool AwaitResult()
    {
        const bool isShowing = AwaitThat(&ModalDialog_MissionComplete::IsShowing);
        Run(1);
        return isShowing;
    }
    /// Into the first mission, whose result will offer an advert.
    static bool PlayWithAdverts()
    {
        OpenWindow();
        Preferences::SetInt("ADS_CONSENT_GRANTED", 1);
        if (!Play())
            return false;
        // With 1, the first win or the first loss already offers an advert; the tests that set the
        // limit to 0 get none. The limits are set once the mission runs and are read when it ends.
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        consts.uiMissionsCompletedBeforeDoubleRewardsAd = consts.uiMissionsFailedBeforeFreeRetryAd = 1;
        // Waits for both zones, as the caller may win or lose.
        return AwaitThat([] {
            using enum AdManager::Zone;
            return AdManager::Instance()->AreViewCriteriaMet(DoubleMissionRewards) &&
                   AdManager::Instance()->AreViewCriteriaMet(MissionRetry);
        });
    }
    static UIElement& GetAdvertButton()
    {
        return GetResult().missionAdvert->buttonAdAction->GetSceneObject().RequireComponent<UIElement>();
    }
    static ModalDialog_MissionComplete& GetResult() { return *World::FindObject<ModalDialog_MissionComplete>(); }
    static std::string GetTotal() { return GetResult().missionTally->uiTextBlockTotalCash->GetText(); }
    static std::int64_t GetAmount(const char* commodity) { return ProfileManager::Instance()->Commodity(commodity); }
    static void SetScreen(int width, int height)
    {
        Screen::width = width;
        Screen::height = height;
    }
    static void ExpectPictures(const std::string& name)
    {
        Camera& camera = *MenuController::MainUICamera();
        // The line under the title differs from time to time, so a fixed text takes its place in
        // the pictures.
        GetResult().uiTextBlockHeaderTitle2->SetText("Any of several texts.");
        Run(2);
        for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080)}) {
            SCOPED_TRACE(fmt::format("{} {}", name, width));
            SetScreen(width, height);
            Run(0.1f);
            // Half the size is enough to compare: "Lost" at 1136 by 640 is drawn into 568 by 320
            // and kept as Lost640.png. The short run before it lets the layout follow the new
            // screen.
            camera.target = &World::CreateAsset<RenderTexture>(width / 2, height / 2);
            DrawFrame();
            StoredPictures::ExpectPicture(camera.target->ReadPixels(), fmt::format("frontend/missionflow/{}{}.png", name, height));
        }
        // The camera draws to the screen again and lets go of the last texture.
        camera.target = nullptr;
    }
    /// Nothing of the result is left.
    static void ExpectPeace()
    {
        EXPECT_FALSE(ModalDialog_MissionComplete::IsShowing() || UIHelper::IsWaitingForServer());
        EXPECT_FALSE(Sound::IsPresetActive("Mute_Sfx") || Sound::IsActive("Music/MissionCompleteScreenSuccess"));
        EXPECT_EQ(GameTimeManager::Instance()->TimeScale(GameTimeManager::globalTimeContextID), 1);
        EXPECT_EQ(TransitionManager::Instance()->TimeScale(), 1);
    }

    const LogCapture log;
};

// Both boosts double what the mission brings. The rows still name 200 and 30, while the total is
// (200 + 30) * 2 = 460.
TEST_F(MissionResultTest, TheTotalGrowsByRowsToWhatTheServerPays)
{
    for (const char* boost : {"miscCrown_CashBst", "miscXPBst"})
        GivePlayer(fmt::format(R"({{"fID": "{}", "timeStamps": [4102444800]}})", boost));
    ASSERT_TRUE(Play());
    const std::int64_t cash = GetAmount("commodityCash"), experience = GetAmount("commodityXP");
    ShootEnemies(5);
    // AwaitResult would run on for a second, and the 0 from before the first row would be missed.
    ASSERT_TRUE(AwaitThat(&ModalDialog_MissionComplete::IsShowing));
    EXPECT_EQ(GetTotal(), "0");
    ASSERT_TRUE(AwaitThat([] { return GetTotal() != "0"; }));
    // The first total that isn't 0 is the whole first row, 200 * 2. The headshots' 60 follow
    // later.
    EXPECT_EQ(GetTotal(), "400");
    EXPECT_TRUE(GetResult().missionTally->rewardBonuses[0]->uiTextBlockOthers->GetText().ends_with(" 40")) << "The mission brings 20.";
    EXPECT_EQ(LeaveResult(), "Mission complete: 200 Mission, 30 Headshots, 460 Total") << "The boost doubles it.";
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(GetAmount("commodityXP"), experience + 40 - 50) << "The new level takes 50.";
    EXPECT_EQ(GetAmount("commodityCash"), cash + 460 + 100) << "The new level brings 100.";
    ExpectPeace();
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionResultTest, WhoLosesTriesAgainAsLongAsHeHasEnergy)
{
    ASSERT_TRUE(Play());
    // Without an advert the button for another try takes energy, which is what this test is about.
    MetaConstsManager::metaConsts->uiMissionsFailedBeforeFreeRetryAd = 0;
    const std::int64_t energy = GetAmount("commodityEnergy");
    Lose();
    ASSERT_TRUE(AwaitResult());
    EXPECT_TRUE(PlatformInputManager::Instance()->GetMousePointerVisible());
    const auto* lost = &GetMission();
    // A second touch and Escape come while the first touch is at work. They must neither take more
    // energy nor lead out of the new mission.
    Touch(GetResult().buttonRestart->GetSceneObject());
    Touch(GetResult().buttonRestart->GetSceneObject());
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([&] { return &GetMission() != lost && GetMission().missionStarted; }) && AwaitMode(MenuModes::inGame));
    EXPECT_EQ(GetAmount("commodityEnergy"), energy - 1);
    EXPECT_LE(MenuController::GetModeStack().size(), 1);
    ExpectPeace();

    Run(1);
    Lose();
    ASSERT_TRUE(AwaitResult());
    // Changes a copy and puts it back, so that the profile holds a card with the value 0.
    MetaCard none = *ProfileManager::Instance()->FindCard("commodityEnergy");
    none.value = 0;
    ProfileManager::Instance()->AddCard(none);
    Touch(GetResult().buttonRestart->GetSceneObject());
    ASSERT_TRUE(AwaitThat(&ModalDialog_MissingEnergy::IsShowing));
    Run(0.5f);
    // The first Escape closes only the dialog about the energy. The result beneath must be there
    // still and take input again, for the next Escape to leave it.
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_TRUE(ModalDialog_MissionComplete::IsShowing());
    EXPECT_FALSE(GetResult().GetSceneObject().RequireComponent<UIRoot>().GetBlockInput());
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    ExpectPeace();
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionResultTest, WhoLeavesAFirstVictoryIsRemindedOfTheAdvertThatDoublesIt)
{
    ASSERT_TRUE(PlayWithAdverts());
    ShootEnemies(5); // The last one with the kill camera.
    ASSERT_TRUE(AwaitResult());
    const std::int64_t cash = GetAmount("commodityCash");
    // The listeners share the text, as they may live longer than this test's own variables.
    const auto told = std::make_shared<std::string>();
    for (const std::string name : {"In", "Complete"})
        EventManager::AddListener("MissionCompleteWatchAdTransition" + name,
                                  Bind([told, name](Component*, EventArguments*) { *told += name; }));
    const UIRoot& root = GetResult().GetSceneObject().RequireComponent<UIRoot>();
    // Continue doesn't leave yet but brings the reminder. Input is blocked from "In" to
    // "Complete", so that no touch hits a button that is still moving.
    Touch(GetResult().buttonContinue->GetSceneObject());
    EXPECT_EQ(*told, "In");
    EXPECT_TRUE(root.GetBlockInput());
    ASSERT_TRUE(AwaitThat([&] { return *told == "InComplete"; }));
    EXPECT_FALSE(root.GetBlockInput());
    EXPECT_TRUE(GetResult().missionAdvert->uiTextBlockAds_CashTotalAfter->GetText().ends_with(" 460"));
    ExpectPictures("Reminder");

    Touch(GetAdvertButton().GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_CardReward_V2>() != nullptr; }, 0.1f));
    // Cash was read while the result was showing, so this is the advert's share alone: another
    // 230, which makes the 460 that were announced.
    EXPECT_EQ(GetAmount("commodityCash"), cash + 230);
}

TEST_F(MissionResultTest, HeMayDoWithoutTheAdvert)
{
    GivePlayer(R"({"fID": "miscCrown_CashBst", "timeStamps": [4102444800]})");
    ASSERT_TRUE(PlayWithAdverts());
    ShootEnemies(5);
    ASSERT_TRUE(AwaitResult());
    // Escape does the same as Continue and brings the reminder first.
    Press(KeyCode::Escape);
    Run(1);
    const std::string& doubled = GetResult().missionAdvert->uiTextBlockAds_CashTotalAfter->GetText();
    // The boost makes 460 of 230, and the advert would make 920 of that.
    EXPECT_TRUE(doubled.ends_with(" 920")) << doubled << ": a boost has doubled his 230 before.";
    // Who declines goes straight on to his new level.
    Touch(GetResult().buttonMissOut->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_LevelUp>() != nullptr; }));
}

TEST_F(MissionResultTest, AnAdvertPaysForAnotherTryWithAWeaponThatCanWin)
{
    const auto isVisible = [](const UIElement* element) { return element->GetIsVisibleInHierarchy(); };
    const auto tryAgain = [] {
        const auto* lost = &GetMission();
        // The target stands for whichever button begins anew, be it the one that takes energy or
        // the advert's. A fixed button would fail in one of the two cases below.
        Touch(TutorialTarget::Find("restart").element->GetSceneObject());
        return AwaitThat([&] { return &GetMission() != lost && GetMission().missionStarted; }, 0.1f) && AwaitMode(MenuModes::inGame);
    };
    ASSERT_TRUE(PlayWithAdverts());
    const std::int64_t energy = GetAmount("commodityEnergy");
    // With this in place of a rifle no advert is offered. The rifle comes back while the result is
    // showing, and that try still costs energy.
    EquipWeaponLocal("story", "rifle", "weaponGadgetScanner");
    Lose();
    ASSERT_TRUE(AwaitResult());
    EXPECT_FALSE(isVisible(&GetAdvertButton()));
    EquipWeaponLocal("story", "rifle", "weaponRifle");
    ASSERT_TRUE(tryAgain());
    EXPECT_EQ(GetAmount("commodityEnergy"), energy - 1);

    Lose();
    ASSERT_TRUE(AwaitResult());
    // The advert takes the place of the usual button, and the energy stays where the first try
    // left it.
    EXPECT_FALSE(isVisible(GetResult().buttonRestart->GetUI()));
    ASSERT_TRUE(tryAgain());
    EXPECT_EQ(GetAmount("commodityEnergy"), energy - 1);

    // No advert is due now, but the lesson's key shows its button all the same, next to the usual
    // one. Its type None means that there is nothing to watch.
    MetaConstsManager::metaConsts->uiMissionsFailedBeforeFreeRetryAd = 0;
    TutorialManager::Instance()->RegisterAliasedKeys("hideAds=1");
    Lose();
    ASSERT_TRUE(AwaitResult());
    EXPECT_TRUE(isVisible(&GetAdvertButton()) && isVisible(GetResult().buttonRestart->GetUI()));
    EXPECT_EQ(GetResult().missionAdvert->GetType(), XUIMissionAdvert::AdWatchType::None) << "It's only there to be seen.";
}

TEST_F(MissionResultTest, NothingPilesUpForWhoTriesAgainAndAgain)
{
    ASSERT_TRUE(Play());
    MetaConstsManager::metaConsts->uiMissionsFailedBeforeFreeRetryAd = 0; // It shows now and then, and takes memory.
    std::size_t before = 0;
    for (int i = 0; i < 9; ++i) { // As long as he has energy.
        Run(1);
        const auto* lost = &GetMission();
        Lose();
        ASSERT_TRUE(AwaitResult());
        const std::size_t count = World::FindAllLoaded<Object>().size();
        // The first two rounds may still load things that stay. From the third on, the count may
        // not exceed that of the round before. Each count is taken at the same point, with the
        // result showing, or the rounds couldn't be compared.
        EXPECT_TRUE(i < 2 || count <= before) << count - before;
        before = count;
        Touch(GetResult().buttonRestart->GetSceneObject());
        ASSERT_TRUE(AwaitThat([&] { return &GetMission() != lost && GetMission().missionStarted; }) && AwaitMode(MenuModes::inGame));
    }
}

TEST_F(MissionResultTest, AlsoAfterAMissionForCashTheArmouryAsksWhereToGo)
{
    ASSERT_TRUE(Play("mdeCash", "1"));
    Lose();
    ASSERT_TRUE(AwaitResult());
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    // The armory has to know that he comes from a mission, also from one outside the story.
    EXPECT_TRUE(MenuMode_Armory::GetInstance()->GetView().isAfterMission);
}

TEST_F(MissionResultTest, TheWayOutLeadsWhereSomebodyElseWants)
{
    ASSERT_TRUE(Play());
    Lose();
    ASSERT_TRUE(AwaitResult());
    MenuController::TransitionToMode(MenuModes::missionComplete); // There is no such screen.
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    ASSERT_TRUE(Play());
    Lose();
    ASSERT_TRUE(AwaitResult());
    // Leaving has begun when somebody asks for another mode. The later request wins, and the
    // result still has to clean up after itself.
    Touch(GetResult().buttonContinue->GetSceneObject());
    MenuController::TransitionToMode(MenuModes::perks);
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    ExpectPeace();
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionResultTest, AlsoAfterAStoryTheNextMissionIsChosen)
{
    const auto file = serverFolder.path / "content/data/RegionMDE.JSON";
    // Gives the boss a story to tell when it is unlocked. The text looked for must match the file
    // exactly, and the content has to change before the first Play.
    std::string text = Files::Read(file).value();
    const std::string_view boss = R"({"UID": "mdeBoss", "missionID": "1", )";
    text.insert(text.find(boss) + boss.size(), R"("storyUnlock": "The guard is awake.", )");
    Files::ReplaceInCache(file, text);
    for (const auto& [mission, enemies] : {std::pair("1", 5), {"2", 3}}) {
        ASSERT_TRUE(Play("mdeRifle", mission));
        ShootEnemies(enemies);
        EXPECT_NE(LeaveResult(), "");
    }
    // The story comes after the second win and takes the place of the map. The third mission is
    // chosen nevertheless.
    ASSERT_TRUE(AwaitMode(MenuModes::storyBoard));
    EXPECT_EQ(MissionSelection::GetSetup().setID + ":" + MissionSelection::GetSetup().missionID, "mdeRifle:3");
}

TEST_F(MissionResultTest, TheGameMayBootAnewMeanwhile)
{
    for (const float seconds : {0.3f, 2.f, 3.2f}) { // While it counts, before the player goes on, and as he leaves.
        SCOPED_TRACE(seconds);
        ASSERT_TRUE(Play());
        ShootEnemies(5);
        ASSERT_TRUE(AwaitThat(&ModalDialog_MissionComplete::IsShowing));
        // For 3.2 seconds the dialog runs 2.5, then Escape begins the way out, and the restart
        // comes 0.7 later. The shorter times stop before Escape.
        Run(std::min(seconds, 2.5f));
        const std::int64_t cash = GetAmount("commodityCash");
        if (seconds > 2.5f) {
            Press(KeyCode::Escape);
            Run(seconds - 2.5f);
        }
        MenuController::ForceRestart();
        // The old menu has to end first. He may be on his way to the map already, and that map
        // would be taken for the new one.
        ASSERT_TRUE(AwaitThat([] { return !MenuController::MenuRunning(); }));
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        // The reward was paid when the result came up. Booting anew may neither lose it nor pay it
        // again.
        EXPECT_EQ(GetAmount("commodityCash"), cash);
        ExpectPeace();
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionResultTest, LooksRight)
{
    OpenWindow();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1); // Until the map has loaded its region, which takes longer with a window.
    ASSERT_TRUE(Play());
    // Goes through a copy, since switching a camera on or off changes the list of enabled ones.
    for (Camera* camera : std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()))
        camera->SetEnabled(camera == MenuController::MainUICamera()); // Drawing takes long.
    Lose();
    ASSERT_TRUE(AwaitResult());
    ExpectPictures("Lost");

    // Holds the lost mission while its dialog closes. It is then turned into a won one and shown
    // again, which saves playing a second mission for the other picture. The values must be set
    // before showResult, which reads them.
    const auto mission = GetMission().shared_from_this();
    ModalDialogPrefabBase::OnExitUI();
    mission->missionSuccess = true;
    mission->headShotBase = 30;
    mission->headShotBonus = 3;
    mission->vipCashBonus = 50;
    MissionServices::showResult(mission);
    ExpectPictures("Won");
}

} // namespace
