/*
 * Plays card rewards through the running game and checks what the player sees: packs that open
 * card by card, progress captions, a level-up, purchases and the finished picture. Each test
 * starts the game through the fixture, waits for the map, then starts ShowRewards or a task around
 * it and advances frames by hand. The dialog is mostly looked up anew in the world, since it comes
 * and goes with its rewards. The log is captured throughout, and the fixture's destructor compares
 * its errors with the refusals that the test has announced.
 */
#include "cards/HeroExperience.h"
#include "engine/Files.h"
#include "engine/InBackground.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "engine/web/WebRequest.h"
#include "flow/boot/GameFlow.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/LevelUpSequence.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUIPanelCardProgress.h"
#include "frontend/rewards/CardPack.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_LevelUp.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/rewards/XUICardRewardDetails.h"
#include "player/CardRequests.h"
#include "player/MetaCard.h"
#include "tests/support/PictureTest.h"
#include "tests/support/ProgramTest.h"
#include "timeline/TimelineController.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/CardMaterialManager.h"
#include "ui/widgets/pictures/CardMotionSway.h"

namespace
{

// The using declaration makes ExpectPicture public, so a test that derives from ProgramTest
// instead of PictureTest can call it.
struct StoredPictures : PictureTest {
    using PictureTest::ExpectPicture;
};

class CardRewardTest : public ProgramTest
{
protected:
    // Runs before the test calls Begin, so the game starts with a screen of 1136 by 640.
    CardRewardTest()
    {
        OpenWindow();
        Screen::width = 1136;
        Screen::height = 640;
    }
    // Returns void because ASSERT_TRUE leaves a function without a value.
    static void Begin()
    {
        Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Run(0.5f);
    }
    ~CardRewardTest() override
    {
        // Size and time scale are static and would carry over into whatever test runs next in the
        // same process.
        Screen::width = 1280;
        Screen::height = 720;
        Time::scale = 1;
        EXPECT_EQ(log.Count(LogLevel::Error), refusals) << log.lines.back().second;
    }

    /// With another card in place of one that new players have.
    void BeginWith(std::string_view card, std::string_view otherCard)
    {
        // Must come before the game starts. The text has to occur in the file letter for letter:
        // otherwise find gives npos, and replace throws out_of_range. Only the first occurrence is
        // replaced, and the change goes to the file cache.
        const std::filesystem::path newPlayer = serverFolder.path / "content/server/NewPlayer.json";
        std::string cards = Files::Read(newPlayer).value();
        cards.replace(cards.find(card), card.size(), otherCard);
        Files::ReplaceInCache(newPlayer, cards);
        Begin();
    }

    // Null while no rewards are showing, so tests assert it before they use GetShownName or
    // TouchCard, which dereference it.
    static ModalDialog_CardReward_V2* FindDialog() { return World::FindObject<ModalDialog_CardReward_V2>(); }
    static std::string GetShownName() { return FindDialog()->cardDetails->uiTextBlockCardName->GetText(); }
    static std::size_t CountObjects()
    {
        // Gives what has just ended a moment to go, so that counts taken before and after a dialog
        // can be compared.
        Run(0.1f);
        return std::size_t(std::ranges::count_if(World::FindAllLoaded<Transform>(), // Templates stay as long as their pack is open.
                                                 [](const Transform* each) { return !each->GetSceneObject().IsTemplate(); }));
    }
    /// In the middle of the card at that place of the pack.
    static void TouchCard(std::size_t place)
    {
        // The place is an index from 0 into the pack's cards. The card's position is projected
        // with the camera of the pack's own scene, because the cards stand in that scene and not
        // in the menus.
        const SceneObject& scene = FindDialog()->timelineChestSequence->GetSceneObject();
        const Vector3 point = scene.GetComponentInChildren<Camera>()->WorldToScreen(
            scene.RequireComponent<CardPack>().cards[place]->GetComponentInChildren<XUIFullScreenCard>()->GetTransform().GetPosition());
        // Began and Ended share finger and position but get a frame each, so that the pair arrives
        // as a tap.
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = phase});
            World::Frame(0.01f);
        }
        Run(0.3f);
    }

    int refusals = 0; ///< of the server, which are logged
    // As a member it captures from before the constructor's body until after the destructor's, so
    // the count there takes in everything the test did.
    const LogCapture log;
};

TEST_F(CardRewardTest, PacksOpenCardByCard)
{
    OpenWindow(true);
    Begin();
    CardMaterialManager::Instance(); // The first card would create it.
    // Objects and cameras are noted before the rewards start and compared once they have ended,
    // which shows whether anything was left behind or left switched off.
    const std::size_t objects = CountObjects();
    const std::vector<Camera*> cameras(Camera::GetEnabled().begin(), Camera::GetEnabled().end());
    int shown = 0;
    Time::scale = 0; // As in a mission.
    // Two packs in one call, of seven cards and of one, for which onVisible may be called only
    // once.
    const auto showing = World::StartTask(ShowRewards({.packs = {{"1",
                                                                  {"commodityCash:1", "commodityHard:2", "commodityScanner:3",
                                                                   "commodityXP:4", "commodityCash:5", "commodityCash:6", "perkCalm_1_0"}},
                                                                 {"2", {"commodityHard:1"}}},
                                                       .onVisible = Bind([&shown] { ++shown; })}));
    Run(0.5f);
    ASSERT_TRUE(FindDialog());
    EXPECT_EQ(shown, 1);
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_EQ(GetShownName(), "") << "The pack has only opened.";
    // The scanner is third in the list but stands at place 4, so places in the pack don't follow
    // the order of the list.
    TouchCard(4);
    EXPECT_EQ(GetShownName(), "Scanner");
    Press(KeyCode::Escape);
    Run(0.3f);
    EXPECT_EQ(GetShownName(), "Cash") << "The first one turns.";
    int taps = 0;
    // The limit of 100 ends the loop if the rewards never do, and the check after it then fails.
    // Rounds without a dialog count too, so fewer than 30 rounds of 0.1 seconds means that both
    // packs are through in under three seconds.
    while (showing.IsRunning() && ++taps < 100) {
        if (auto* dialog = FindDialog())
            dialog->ForceNextCard();
        Run(0.1f);
    }
    EXPECT_LT(taps, 30);
    Run(0.3f);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(CountObjects(), objects);
    EXPECT_TRUE(std::ranges::equal(Camera::GetEnabled(), cameras));

    // With nothing but cardOfTomorrow in the pack, the task is over as soon as StartTask returns.
    // It still calls onVisible, so a caller who waits for that isn't left hanging.
    EXPECT_FALSE(
        World::StartTask(ShowRewards({.packs = {{"1", {"cardOfTomorrow"}}}, .onVisible = Bind([&shown] { ++shown; })})).IsRunning());
    EXPECT_EQ(shown, 2);
}

TEST_F(CardRewardTest, ASingleCardTurnsByItself)
{
    Begin();
    World::StartTask(ShowRewards({.packs = {{"1", {"commodityHard:1"}}}, .pack = {.fastTrackEnabled = true}}));
    // No touch is sent, so the card has to turn within these 2.5 seconds on its own. As it is also
    // the last one, a single Escape then closes the dialog.
    Run(2.5f);
    ASSERT_TRUE(FindDialog());
    EXPECT_EQ(GetShownName(), "Diamonds");
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(FindDialog());
}

TEST_F(CardRewardTest, EachCopyTellsHowFarItBringsItsCard)
{
    BeginWith(R"("perkCalm_1_0", "value": 1)", R"("perkCalm_1_0", "value": 2)");
    World::StartTask(ShowRewards({.packs = {{"1", {"perkCalm_1_0", "perkCalm_1_0"}}}}));
    Run(4);
    ASSERT_TRUE(FindDialog());
    const XUICardRewardDetails& details = *FindDialog()->cardDetails;
    // Both copies are the same card, so the captions differ only because each tells the progress
    // up to itself: 1/2 at place 0, then 2/2 at place 1, where the prompt appears as well. A total
    // for the whole pack would read the same twice.
    for (const auto& [place, count, prompt] : {std::tuple(0, "1/2", ""), {1, "2/2", "Ready to upgrade"}}) {
        TouchCard(place);
        Run(2);
        EXPECT_EQ(details.levelProgressUI->barUI->uiTextBlockProgress->GetText(), count);
        EXPECT_EQ(details.uiTextBlockCardPrompt->GetText(), prompt);
    }
}

TEST_F(CardRewardTest, ANewLevelBringsWhatItPromises)
{
    // The server declines LevelUp once, so the first touch on the button fails and the second
    // succeeds. The refusal is logged as an error, which is why one is announced to the
    // destructor.
    SetFaults(R"({"faults": [{"message": "LevelUp", "error": "GracefulFail:Later", "times": 1}]})");
    refusals = 1;
    BeginWith(R"("commodityXP", "value": 40)", R"("commodityXP", "value": 60)");
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_LevelUp::IsShowing(); })) << "The menus offer it.";
    Run(0.5f);
    // The pointer is used again after the refusal, so the dialog has to survive that. It goes only
    // when the rewards appear.
    auto* level = World::FindObject<ModalDialog_LevelUp>();
    ASSERT_TRUE(level);
    EXPECT_EQ(level->uiTextBlockLevel->GetText(), "2");
    EXPECT_EQ(level->uiTextBlockRewards->GetText(), "<?MET_commodityCash> 100    <?MET_commodityHard> 1");
    const auto isAsked = [] { return !UIHelper::IsWaitingForServer(); };
    Touch(level->buttonCollect->GetSceneObject());
    // Before the answer the hero would still be heroHero_1_1 in any case, so the check below means
    // something only after the wait.
    ASSERT_TRUE(AwaitThat(isAsked));
    EXPECT_EQ(GetHeroCard()->fID, "heroHero_1_1") << "The server has declined.";
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); })) << "He is told.";
    Run(0.5f);
    // Goes to the confirmation on top; the level-up dialog beneath it stays open.
    Press(KeyCode::Escape);
    Run(0.6f);
    EXPECT_EQ(level->uiButtonHeaderClose->GetVisibility(), UIElement::VisibilityType::Visible) << "He can do without, for now.";
    Touch(level->buttonCollect->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return FindDialog() != nullptr; }));
    Run(0.6f);
    EXPECT_FALSE(World::FindObject<ModalDialog_LevelUp>()) << "It makes room for the rewards.";
    EXPECT_EQ(GetHeroCard()->fID, "heroHero_1_2");
    while (auto* dialog = FindDialog()) {
        dialog->ForceNextCard();
        Run(0.1f);
    }

    const auto nothing = World::StartTask(ShowLevelUpSequence());
    Run(0.5f);
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(nothing.IsRunning()) << "No other level is due, so the server isn't asked.";
}

/// Also if requests fail, and if the game restarts in the middle.
TEST_F(CardRewardTest, NothingStaysBehindHoweverFastThePlayerIs)
{
    // The price of 0 lets the same player buy it again in each round.
    WriteDataFile("Purchase.JSON", R"([{"id": "packs", "items": ["Supply", "Epic", "weaponPistol"], "costs": ["commodityCash:0"]}])");
    Begin();
    // Gives true if the purchase brought rewards and they have been shown, false if it was
    // declined. Declined purchases stay silent here, so the loop below has no confirmation to
    // close.
    const auto buy = []() -> Task<bool> {
        const auto rewards = co_await Obtain({.request = Bind([] { return RequestPurchaseItem("packs"); }), .tellsIfDeclined = false});
        if (rewards)
            co_await ShowRewards({.packs = *rewards});
        co_return rewards.has_value();
    };
    std::size_t objects = 0;
    for (int round = 0; round < 9; ++round) {
        // Rounds 2, 5 and 8 fail. Each fault applies once, so it is used up in its own round, and
        // refusals ends at 3.
        const bool fails = round % 3 == 2;
        if (fails)
            SetFaults(R"({"faults": [{"message": "PurchaseItem", "error": "GracefulFail:Later", "times": 1}]})");
        refusals += fails;
        const auto buying = World::StartTask(buy());
        // Back and next are sent in each frame without waiting for any animation, so they also
        // arrive in the middle of transitions. The limit of 10000 frames, 200 seconds of game,
        // ends a purchase that hangs.
        for (int frame = 0; buying.IsRunning() && frame < 10000; ++frame) {
            if (auto* dialog = FindDialog()) {
                dialog->DoAndroidBackButton();
                dialog->ForceNextCard();
            }
            if (auto* newItem = World::FindObject<ModalDialog_NewItem>())
                newItem->DoAndroidBackButton();
            World::Frame(0.02f);
        }
        // There is no result while the task is unfinished, so this also catches a loop that ran
        // into its limit.
        ASSERT_TRUE(buying.GetResult());
        EXPECT_EQ(*buying.GetResult(), !fails);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        const std::size_t now = CountObjects();
        objects = round == 0 ? now : objects; // The first one also creates services.
        EXPECT_EQ(now, objects);
    }

    // One purchase is showing its rewards and another has just been started when the restart
    // comes, so tasks are cut off at two different stages.
    const auto shown = World::StartTask(buy());
    ASSERT_TRUE(AwaitThat([] { return FindDialog() != nullptr; }));
    const auto asked = World::StartTask(buy());
    MenuController::ForceRestart();
    // The old menus are already in map mode, so waiting for the map alone could succeed before the
    // restart has happened.
    ASSERT_TRUE(AwaitThat([] { return GameFlow::ShellCycleCount() == 1; }));
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    EXPECT_FALSE(shown.IsRunning() || asked.IsRunning() || FindDialog() || UIHelper::IsWaitingForServer());
}

TEST_F(CardRewardTest, LooksRight)
{
    Begin();
    World::StartTask(ShowRewards(
        {.packs = {
             {"1", {"commodityCash:200", "perkCalm_1_0:1", "squadMila_1_0", "squadOtto_1_0", "commodityHard:5", "commodityScanner:3"}}}}));
    Run(3);
    ASSERT_TRUE(FindDialog());
    // The sway would tilt the cards differently from run to run, and the pictures would not match.
    // Inactive cards are included, as they may show up later.
    for (CardMotionSway* sway : FindDialog()->GetSceneObject().GetComponentsInChildren<CardMotionSway>(true)) {
        sway->SetEnabled(false);
        sway->GetTransform().SetLocalRotation(Quaternion::identity);
    }
    // Turns three of the six cards, so the picture has both sides. Waiting for downloads and
    // background work keeps half-loaded cards out of it.
    for (const std::size_t place : {0, 1, 3}) {
        TouchCard(place);
        ASSERT_TRUE(AwaitThat([] { return !WebRequest::IsAnyOpen() && !IsWorkInBackground(); }));
    }
    // Pictures are named by height alone, so each size needs a height of its own.
    for (const auto& [width, height] : {std::pair(1136, 640), std::pair(1920, 1080), std::pair(1024, 768)}) {
        Screen::width = width; // The window may change its size meanwhile.
        Screen::height = height;
        Run(2);
        auto& target = World::CreateAsset<RenderTexture>(width / 2, height / 2);
        // The cameras draw into a target of half the size, 568 by 320 for the first window, and
        // are given back to the window before the next round makes its own target.
        for (Camera* camera : Camera::GetEnabled())
            camera->target = &target;
        DrawFrame();
        StoredPictures::ExpectPicture(target.ReadPixels(), fmt::format("frontend/cards/CardReward{}.png", height));
        for (Camera* camera : Camera::GetEnabled())
            camera->target = nullptr;
    }
}

} // namespace
