/*
 * Plays the screens that present what a player receives: the new item dialog, the star bar with
 * its popup, the 3D reward viewers and the prize dialogs. The fixture writes free purchases and a
 * player with some progress, starts the game and waits for the map. Buy() runs a purchase and its
 * presentation as one task, so IsRunning() tells a test whether the dialogs are through, while it
 * drives them with touches, keys and passing frames. Refusals provoked with SetFaults are logged
 * as errors, so a test must enter them in refusals, which the destructor compares with the log.
 */
#include "cards/StarBarManager.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "content/AssetManager.h"
#include "content/AssetRef.h"
#include "engine/Files.h"
#include "engine/InBackground.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/web/WebRequest.h"
#include "flow/boot/GameFlow.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/ModalDialog_StarBarPopup.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIButtonStarBarReward.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_GachaChoosePrizes.h"
#include "frontend/rewards/ModalDialog_GachaPrizes.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/rewards/RotateObject.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/rewards/XUIPanelWeaponDuplicate.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/ScreenPictureTest.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/CardMotionSway.h"

namespace
{

/// He has completed two missions of the first region.
class NewItemTest : public ScreenPictureTest
{
protected:
    NewItemTest() : ScreenPictureTest(false)
    {
        SetScreen(1136, 640);
        // Each costs 0, so no purchase depends on how much cash the player has left.
        WriteDataFile("Purchase.JSON", R"([
            {"id": "heavy", "items": ["weaponRifleHeavy"], "costs": ["commodityCash:0"]},
            {"id": "pistol", "items": ["weaponPistol"], "costs": ["commodityCash:0"]},
            {"id": "rifles", "items": ["weaponRifle:2"], "costs": ["commodityCash:0"]},
            {"id": "skins", "items": ["bltskinTracer", "wpnskinMeadow", "wpnskinWalnut"], "costs": ["commodityCash:0"]},
            {"id": "frost", "items": ["bltskinFrost"], "costs": ["commodityCash:0"]},
            {"id": "more rifles", "items": ["weaponRifle:2", "commodityHard:1"], "costs": ["commodityCash:0"]},
            {"id": "more skins", "items": ["bltskinTracer", "wpnskinMeadow", "wpnskinWalnut", "commodityHard:1"], "costs": ["commodityCash:0"]},
            {"id": "more frost", "items": ["bltskinFrost", "commodityHard:1"], "costs": ["commodityCash:0"]},
            {"id": "lynx", "items": ["weaponRifleLynx"], "costs": ["commodityCash:0"]},
            {"id": "packs", "items": ["Supply", "Epic", "weaponRifle", "commodityHard:1"], "costs": ["commodityCash:0"]}])");
        const std::filesystem::path newPlayer = serverFolder.path / "content/server/NewPlayer.json";
        std::string player = Files::Read(newPlayer).value();
        // This goes right behind the first brace, and the object's own members follow, hence the
        // comma at its end. It has to be in place before Start(), which brings up the game with
        // this player.
        player.insert(player.find('{') + 1,
                      R"("missionStats": {"mdeRifle": {"Hash": "mdeRifle", "StageData": {"1": {"o": 1}, "2": {"o": 1}}}},)");
        Files::ReplaceInCache(newPlayer, player);
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(0.5f);
    }
    // An error that a test didn't announce fails it here, and so does an announced refusal that
    // never came.
    ~NewItemTest() override { EXPECT_EQ(log.Count(LogLevel::Error), refusals) << log.lines.back().second; }

    // The name is taken by value because the task outlives the call: a reference to a temporary
    // string would dangle after the first suspension. The task ends only when the rewards have
    // been shown. If the purchase is declined, it shows nothing and gives false.
    static Task<bool> Buy(std::string item)
    {
        const auto rewards = co_await Obtain({.request = Bind([item] { return RequestPurchaseItem(item); }), .tellsIfDeclined = false});
        if (rewards)
            co_await ShowRewards({.packs = *rewards});
        co_return rewards.has_value();
    }
    /// The packs before it open by themselves.
    static ModalDialog_NewItem* AwaitNewItem()
    {
        // The condition acts as well as asks: whenever it is tested, it moves an open pack on by a
        // card.
        AwaitThat([] {
            if (auto* packs = World::FindObject<ModalDialog_CardReward_V2>())
                packs->ForceNextCard();
            const auto* dialog = World::FindObject<ModalDialog_NewItem>();
            return dialog && !UIHelper::IsWaitingForServer();
        });
        Run(0.5f);
        // Looked up anew after the half second, and null if no dialog has come, so callers have to
        // check it.
        return World::FindObject<ModalDialog_NewItem>();
    }
    /// Of two fingers at most, in pixels.
    static void MoveFingers(TouchPhase phase, std::initializer_list<Vector2> positions)
    {
        // Ids follow the place in the list, from 1, so a finger has to keep its place from one
        // call to the next.
        std::int32_t finger = 0;
        for (const Vector2 position : positions)
            Input::Send(::Touch{.fingerId = ++finger, .position = position, .phase = phase});
        // Each call takes a frame of its own, so that a press and its release don't fall into the
        // same one.
        World::Frame(0.02f);
    }
    static void ExpectScreen(const std::string& name)
    {
        // What moves by itself has to stand still, or the picture would differ from run to run.
        // The sway is switched off as well as set straight, since it would otherwise turn the card
        // again in the two seconds below.
        for (CardMotionSway* sway : World::FindAllLoaded<CardMotionSway>()) {
            sway->SetEnabled(false);
            sway->GetTransform().SetLocalRotation(Quaternion::identity);
        }
        for (const XUIButtonStarBarReward* reward : World::FindAllLoaded<XUIButtonStarBarReward>())
            reward->timeline->GetSceneObject().SetActive(false); // What glows behind it.
        Run(2);
        ExpectPictures("frontend/cards/" + name);
        // Tests touch fixed pixels, which are right only at the size the fixture chose, so they go
        // on with that one.
        SetScreen(1136, 640);
        Run(0.1f);
    }

    int refusals = 0; ///< of the server, which are logged
    const LogCapture log;
};

TEST_F(NewItemTest, AWeaponIsTurnedEnlargedAndTakenAlong)
{
    const auto buying = World::StartTask(Buy("heavy"));
    auto* dialog = AwaitNewItem();
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->uiTextBlockInfoHeader->GetText(), "Thunderbird");

    const Camera& camera = *dialog->uiViewportCamera;
    // A copy, since the camera itself moves during the drag.
    const Vector3 before = camera.GetTransform().GetPosition();
    MoveFingers(TouchPhase::Began, {{400, 300}});
    // Ten steps, from 400 to 670; the finger then lifts at 700.
    for (float x = 400; x < 700; x += 30)
        MoveFingers(TouchPhase::Moved, {{x, 300}});
    MoveFingers(TouchPhase::Ended, {{700, 300}});
    Run(0.5f);
    // The drag leads the camera around the weapon: its place changes, but not its height.
    EXPECT_GT(Distance(before, camera.GetTransform().GetPosition()), 0.2f);
    EXPECT_NEAR(camera.GetTransform().GetPosition().y, before.y, 0.01f);
    const float usual = camera.fieldOfView;
    // The fingers spread from 100 to 200 pixels apart, and the field of view has to shrink to less
    // than 0.7 of what it was.
    MoveFingers(TouchPhase::Began, {{500, 300}, {600, 300}});
    MoveFingers(TouchPhase::Moved, {{500, 300}, {600, 300}});
    MoveFingers(TouchPhase::Moved, {{450, 300}, {650, 300}});
    Run(0.5f);
    EXPECT_LT(camera.fieldOfView, usual * 0.7f);
    MoveFingers(TouchPhase::Ended, {{450, 300}, {650, 300}});
    EXPECT_TRUE(buying.IsRunning()) << "Only a tap leads on.";

    // Only the first request is refused, so the button still says "Equip" after the first touch
    // and "Equipped" after the second.
    SetFaults(R"({"faults": [{"message": "AssignIIDs", "error": "GracefulFail:Later", "times": 1}]})");
    refusals = 1;
    for (const char* text : {"Equip", "Equipped"}) {
        Touch(dialog->buttonAction->GetSceneObject());
        ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
        Run(0.1f);
        EXPECT_EQ(dialog->buttonAction->GetUITextBlock()->GetText(), text);
    }
    EXPECT_EQ(GetEquippedProfileWeaponByType("story", "rifle", false), "weaponRifleHeavy");
    // Pressed and released on one spot, this is a tap, unlike the drag and the spreading before,
    // and so it ends the dialog.
    MoveFingers(TouchPhase::Began, {{300, 300}});
    MoveFingers(TouchPhase::Ended, {{300, 300}});
    Run(0.5f);
    EXPECT_FALSE(buying.IsRunning());
}

/// Of several copies at once, each brings something.
TEST_F(NewItemTest, FurtherCopiesCountUpHoweverFastThePlayerIs)
{
    const auto findDialog = [] { return World::FindObject<ModalDialog_NewItem>(); };
    const auto buying = World::StartTask(Buy("rifles"));
    auto* dialog = AwaitNewItem();
    ASSERT_TRUE(dialog);
    const XUIPanelWeaponDuplicate& panel = *dialog->weaponDuplicateProgressUI;
    EXPECT_EQ(panel.uiTextBlockLevel->GetText(), "+0");
    // Three popups follow one another and take the level from +0 to +3. Each round waits until its
    // popup has gone; otherwise the next one would find the old popup and count it twice.
    for (int boost = 0; boost < 3; ++boost) {
        ASSERT_TRUE(AwaitThat([&] { return ModalDialog_StarBarPopup::GetIsActive() && dialog->buttonAction->GetIsActive(); })) << boost;
        Run(0.3f);
        Touch(dialog->buttonAction->GetSceneObject());
        ASSERT_TRUE(AwaitThat([] { return !ModalDialog_StarBarPopup::GetIsActive(); }));
    }
    Run(2);
    EXPECT_EQ(panel.uiTextBlockLevel->GetText(), "+3");
    EXPECT_TRUE(panel.uiTextBlockProgress->GetText().ends_with("4%")) << panel.uiTextBlockProgress->GetText();
    EXPECT_FALSE(panel.uiImageProgressAnims.front()->GetSceneObject().IsActive()) << "It has arrived.";
    Touch(dialog->uiButtonDismiss->GetSceneObject());
    Run(0.5f);
    EXPECT_FALSE(buying.IsRunning());

    // The same purchase again, this time without waiting for a popup or a button.
    const auto hasty = World::StartTask(Buy("rifles"));
    ASSERT_TRUE(AwaitNewItem());
    int taps = 0;
    // A tap takes two frames of 0.02 seconds, so fewer than 60 taps mean that the dialog is gone
    // in under 2.4 seconds of play. The limit of 100 ends the loop if it stays open.
    for (; findDialog() && taps < 100; ++taps) {
        MoveFingers(TouchPhase::Began, {{100, 300}}); // Beside the reward that shows meanwhile.
        MoveFingers(TouchPhase::Ended, {{100, 300}});
    }
    EXPECT_LT(taps, 60);
    EXPECT_GT(taps, 4) << "Each tap hastens a step.";
    EXPECT_FALSE(hasty.IsRunning() || ModalDialog_StarBarPopup::GetIsActive());
}

TEST_F(NewItemTest, StarsBringWhatTheyPromiseOnce)
{
    MenuController::TransitionToMode(MenuModes::sampleCards);
    ASSERT_TRUE(AwaitMode(MenuModes::sampleCards));
    Run(0.5f);
    auto* bar = World::FindObject<XUIStarBar>();
    ASSERT_TRUE(bar);
    EXPECT_TRUE(bar->uiTextBlockProgressNumber->GetText().starts_with("2/"));
    // Exactly one reward can be had at this progress, and it is the one touched below.
    ASSERT_EQ(bar->CanCollectCount(), 1);
    const SceneObject& reward = bar->GetRewardUI()->GetSceneObject();
    SetFaults(R"({"faults": [{"message": "StarBarReward", "error": "GracefulFail:Later", "times": 1}]})");
    refusals = 1;
    const auto getCash = [] { return ProfileManager::Instance()->Commodity("commodityCash"); };
    const std::int64_t cash = getCash();
    // The first round meets the refusal, the second repeats the same steps without it. Both
    // compare with the cash from before the loop, so a reward paid in spite of the refusal would
    // show: first +0, then +200.
    for (const bool succeeds : {false, true}) {
        Touch(reward);
        Run(0.5f);
        auto* popup = World::FindObject<ModalDialog_StarBarPopup>();
        ASSERT_TRUE(popup);
        if (!succeeds)
            ExpectScreen("StarBarPopup");
        Touch(popup->buttonAction->GetSceneObject());
        Run(0.3f);
        ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
        EXPECT_EQ(getCash(), cash + (succeeds ? 200 : 0));
        EXPECT_EQ(ModalDialog_GenericConfirmation::IsActive(), !succeeds) << "He is told.";
        // The message has to be closed before the next round touches the reward again.
        if (!succeeds) {
            Run(0.5f);
            Press(KeyCode::Escape);
            Run(0.6f);
        }
    }
    // The collected reward opens packs, which are leafed through until none is left, so that the
    // last touch meets the bar alone.
    while (auto* packs = World::FindObject<ModalDialog_CardReward_V2>()) {
        packs->ForceNextCard();
        Run(0.1f);
    }
    Run(0.5f);
    // The reward is used up: touching it once more must not open the popup.
    EXPECT_FALSE(bar->CanCollect());
    Touch(reward);
    Run(0.5f);
    EXPECT_FALSE(ModalDialog_StarBarPopup::GetIsActive());
    EXPECT_TRUE(StarBarManager::GetHasRewardBeenCollected(StarBarManager::Usage::Missions, 0, 0));
}

/// They are asked for the next reward before they have the last one.
TEST_F(NewItemTest, ViewersShowTheirModelsSideBySide)
{
    OpenWindow(true);
    MenuController::TransitionToMode(MenuModes::sampleCards);
    ASSERT_TRUE(AwaitMode(MenuModes::sampleCards));
    const auto asset = AssetManager::LoadAsset("templates/cards/Reward3D.json", false);
    // Loading goes on over several frames, and the viewers below are made from this template, so
    // it has to be complete first. It is unloaded only when they are done with.
    ASSERT_TRUE(AwaitThat([&] { return asset->Loaded(); }));
    auto& grid = UIElement::Create<UIGrid>(World::FindSceneObject("UIRoot:Cards")->GetComponentInChildren<UIGrid>());
    grid.SetRowSpan(4);
    constexpr std::array rewards{"commodityCash:250", "perkCalm_1_0",  "squadMila_1_0", "weaponRifle",   "weaponPistol",
                                 "bltskinTracer",     "wpnskinMeadow", "wpnskinWalnut", "miscChest_1_0", "miscChest_2_0"};
    std::vector<XUIPanelReward3D*> viewers;
    for (std::size_t i = 0; i < rewards.size(); ++i)
        viewers.push_back(&Widget::Make<XUIPanelReward3D>(*asset->GetAsset<SceneObject>(), grid.GetTransform()));
    // Adds up all three holders, so a model left behind in one that the present reward doesn't use
    // counts too.
    const auto countModels = [](const XUIPanelReward3D& viewer) {
        std::size_t count = 0;
        for (const SceneObject* content :
             {viewer.goCardContentGeneric.Get(), viewer.goCardContentCharacter.Get(), viewer.goCardContentWeapon.Get()})
            count += content->GetTransform().GetChildren().size();
        return count;
    };

    // The filter is changed only after the first Populate(), so the first three still show as
    // cards here, and as models from the next call on.
    for (std::size_t i = 0; i < rewards.size(); ++i) { // Of these three kinds, they show cards at first.
        viewers[i]->Populate(rewards[i]);
        EXPECT_EQ(viewers[i]->fullScreenCardUI->GetSceneObject().IsActiveSelf(), i < 3);
        for (const char* kind : {"commodity", "perk", "squad"})
            viewers[i]->UpdateShowAsCardFilter(kind, false);
    }
    // Three orders follow at 0.05 seconds, each overtaking the one before. The last viewer, for
    // example, is asked for entry (9 + 2) % 10 = 1, then for 0, then for 9. The shift ends at 0,
    // so that viewer i has to end up with rewards[i].
    for (const std::size_t shift : {2, 1, 0}) {
        for (std::size_t i = 0; i < rewards.size(); ++i)
            viewers[i]->Populate(rewards[(i + shift) % rewards.size()]);
        Run(0.05f);
    }
    ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    Run(0.2f);
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        // The pistol, at 4, brings two models and the others one. A model from an overtaken order
        // would raise the count.
        EXPECT_EQ(countModels(*viewers[i]), i == 4 ? 2U : 1U) << rewards[i];
        // Compares each pair once, 45 in all; the stages have to lie more than 50 apart.
        for (std::size_t k = 0; k < i; ++k)
            EXPECT_GT(Distance(viewers[i]->goStage->GetTransform().GetPosition(), viewers[k]->goStage->GetTransform().GetPosition()), 50);
    }
    // An id that isn't known has to empty the viewer instead of leaving its last model there.
    for (XUIPanelReward3D* viewer : viewers)
        viewer->Populate("cardOfTomorrow");
    Run(0.1f);
    for (const XUIPanelReward3D* viewer : viewers)
        EXPECT_EQ(countModels(*viewer), 0U);
    asset->UnloadAsset();
}

TEST_F(NewItemTest, PrizesAreListedAndTurnedOverPlaceByPlace)
{
    // For a pack that isn't known, no dialog opens at all.
    ModalDialog_GachaPrizes::ShowPacks({.packs = {"Unknown"}});
    EXPECT_FALSE(World::FindObject<ModalDialog_GachaPrizes>());
    ModalDialog_GachaPrizes::ShowPacks({.packs = {"Supply"}, .highestRegion = 1});
    Run(0.5f);
    const auto* prizes = World::FindObject<ModalDialog_GachaPrizes>();
    ASSERT_TRUE(prizes);
    EXPECT_GE(prizes->uiStackPanelCards->GetChildren().size(), 3U);
    Press(KeyCode::Escape);
    Run(0.5f);

    // One more than there are places, and a token, which isn't shown.
    const std::vector<std::string> rewards{"commodityCash:1", "commodityHard:2", "commodityXP:3", "commodityGold:4",
                                           "commodityGem:5",  "perkCalm_1_0",    "squadMila_1_0", "commodityToken:1"};
    const auto choosing = World::StartTask(ModalDialog_GachaChoosePrizes::Present({.rewards = {{"1", rewards}}}));
    Run(0.5f);
    auto* dialog = World::FindObject<ModalDialog_GachaChoosePrizes>();
    ASSERT_TRUE(dialog);
    // The button is looked at before each touch, so it has to stay away while even one place is
    // still untouched, and come with the last.
    for (const Ref<UIButton>& place : dialog->buttonPlaces) {
        EXPECT_FALSE(dialog->buttonCollect->GetIsActive());
        Touch(place->GetSceneObject());
    }
    EXPECT_TRUE(dialog->buttonCollect->GetIsActive());
    Touch(dialog->buttonCollect->GetSceneObject());
    Run(1);
    EXPECT_FALSE(World::FindObject<ModalDialog_GachaChoosePrizes>()) << "It makes room for the rewards.";
    EXPECT_TRUE(World::FindObject<ModalDialog_CardReward_V2>());
    // At most 60 steps of 0.2 seconds, 12 seconds of play, for closing the packs one after
    // another.
    for (int i = 0; i < 60 && choosing.IsRunning(); ++i) {
        Press(KeyCode::Escape);
        Run(0.2f);
    }
    EXPECT_FALSE(choosing.IsRunning());
}

/// A hundred rewards, while every tenth request fails. Then the game restarts in the middle of one.
TEST_F(NewItemTest, NothingStaysBehindOfManyRewards)
{
    // A second passes first, so that what is on its way out doesn't count. Each transform stands
    // for one scene object.
    const auto countObjects = [] {
        Run(1);
        return std::size_t(std::ranges::count_if(World::FindAllLoaded<Transform>(), // Templates stay as long as their pack is open.
                                                 [](const Transform* each) { return !each->GetSceneObject().IsTemplate(); }));
    };
    std::size_t objects = 0;
    constexpr std::array items{"packs", "heavy", "more rifles", "more skins", "pistol", "more frost"};
    for (int round = 0; round < 20; ++round) {
        // These are rounds 9 and 19. The fault holds for one request, so the round after it works
        // again.
        const bool fails = round % 10 == 9;
        if (fails)
            SetFaults(R"({"faults": [{"message": "PurchaseItem", "error": "GracefulFail:Later", "times": 1}]})");
        refusals += fails;
        // Rounds 0 to 5 go through all six items, and round 6 starts over with the packs, so later
        // rounds also bring copies of what he already owns.
        const auto buying = World::StartTask(Buy(items[round % items.size()]));
        // At most 10000 frames of 0.02 seconds, 200 seconds of play. A purchase that hangs has no
        // result then and fails the check below.
        for (int frame = 0; buying.IsRunning() && frame < 10000; ++frame) {
            if (auto* packs = World::FindObject<ModalDialog_CardReward_V2>())
                packs->ForceNextCard();
            if (auto* dialog = World::FindObject<ModalDialog_NewItem>()) {
                // Dismissed in each frame, and in every seventh by the back button too, so that
                // both ways out meet in the same frame.
                dialog->uiButtonDismiss->ForceReleaseEvent();
                if (frame % 7 == 0)
                    dialog->DoAndroidBackButton();
            }
            World::Frame(0.02f);
        }
        // A refused purchase also finishes, with false; no result at all means that it is still
        // running.
        ASSERT_TRUE(buying.GetResult()) << round;
        EXPECT_EQ(*buying.GetResult(), !fails);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        // The 12 rounds after this one must not add a single object to the count.
        if (round == 7)
            objects = countObjects(); // All kinds have been there once, and have created their services.
    }
    EXPECT_EQ(countObjects(), objects);
    // The refused rounds take nothing from this list: 9 was for the skins and 19 for the heavy
    // rifle, both bought in earlier rounds.
    for (const char* id : {"weaponRifleHeavy", "weaponPistol", "bltskinTracer", "bltskinFrost", "wpnskinMeadow", "wpnskinWalnut"})
        EXPECT_TRUE(ProfileManager::Instance()->HasCard(id)) << id;

    const auto shown = World::StartTask(Buy("lynx"));
    ASSERT_TRUE(AwaitNewItem());
    // The purchase is still waiting for its dialog here. The restart has to end it too, and leave
    // neither the dialog nor a wait sign over the new map.
    MenuController::ForceRestart();
    ASSERT_TRUE(AwaitThat([] { return GameFlow::ShellCycleCount() == 1; }));
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    EXPECT_FALSE(shown.IsRunning() || World::FindObject<ModalDialog_NewItem>() || UIHelper::IsWaitingForServer());
}

TEST_F(NewItemTest, LooksRight)
{
    // The task runs on without its handle, and the dialog stays open for the picture.
    World::StartTask(Buy("heavy"));
    ASSERT_TRUE(AwaitNewItem());
    for (RotateObject* rays : World::FindAllLoaded<RotateObject>()) { // How far they have turned depends on how long loading took.
        rays->GetTransform().SetLocalRotation(Quaternion::Euler({90, 0, 0}));
        rays->SetEnabled(false);
    }
    ExpectScreen("NewItem");
}

} // namespace
