/*
 * Has the player upgrade parts of his weapon, buy a copy and turn away in between, and checks the
 * marks, the values, the celebrations and what stays behind. The fixture starts the program and
 * opens the armory in its constructor, so a test begins with the rifle on show. Open looks up the
 * details, the barrel's marker and the part options, and the tests touch and read these. After
 * leaving the screen or starting anew, a test must call Open again before it uses them, or they
 * belong to the former screen.
 */
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/web/WebRequest.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/WeaponPartMarker.h"
#include "frontend/armory/XUIMissionWeaponDuplicateMode.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV4.h"
#include "frontend/armory/XUIPanelWeaponStat.h"
#include "frontend/armory/XUIPartOptions.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/rewards/XUIPanelWeaponDuplicate.h"
#include "missions/play/MissionInstance.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUICountdown.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

namespace
{

/// The player upgrades the barrel of his rifle.
class ArmoryPartsTest : public ProgramTest
{
protected:
    // GoogleTest's ASSERTs can't be used in a constructor, so these are EXPECTs, and a failure
    // here doesn't keep the test's body from running.
    ArmoryPartsTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Open({.focusOnWeapon = "weaponRifle", .focusOnType = "rifle"});
    }

    void Open(const ArmoryRequest& request)
    {
        MenuController::TransitionToMode(MenuModes::armory, request);
        EXPECT_TRUE(AwaitMode(MenuModes::armory));
        details = World::FindObject<XUIMissionWeaponMode_DetailsV4>();
        barrel = details->GetMarker("barrel");
        options = details->partOptions;
        Run(0.1f);
    }

    // Empty while the weapon as a whole is shown.
    static const std::string& GetPart() { return MenuMode_Armory::GetInstance()->GetView().partType; }
    std::string GetValue() const { return barrel->xuiPanelWeaponStat->button->GetUITextBlock()->GetText(); }
    std::int32_t GetLevel() const { return barrel->GetStats().level; }
    bool AreOptionsShown() const { return options->GetSceneObject().IsActive(); }
    void Buy(const Ref<XUIPurchaseButton>& button) const
    {
        Touch(button->GetSceneObject());
        // Waits for the server's answer, not for the upgrade: one that takes time is still on its
        // way when Buy returns.
        EXPECT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
        Run(0.1f);
    }

    Ref<XUIMissionWeaponMode_DetailsV4> details;
    Ref<WeaponPartMarker> barrel;
    Ref<XUIPartOptions> options;
    const LogCapture log;
};

TEST_F(ArmoryPartsTest, AMarkFollowsItsPartAndTurnsTheWeaponToo)
{
    const auto getPlace = [&] { return MenuController::MainUICamera()->WorldToScreen(barrel->uiRootMark->GetTransform().GetPosition()); };
    const Vector3 before = getPlace();
    const auto move = [&](TouchPhase phase, float x) {
        // With :: it is the input event. Touch alone is the fixture's function that taps on
        // something.
        Input::Send(::Touch{.fingerId = 1, .position = {before.x + x, before.y}, .phase = phase});
        World::Frame(0.01f);
    };
    move(TouchPhase::Began, 0);
    for (const float x : {-50.f, -100.f, -150.f})
        move(TouchPhase::Moved, x);
    move(TouchPhase::Ended, -150);
    Run(0.5f);
    // The finger has gone 150 to the left. The mark needn't keep up with it, only more than 50 are
    // asked for, in whatever direction.
    EXPECT_GT(Length(getPlace() - before), 50);
    EXPECT_EQ(GetPart(), "") << "It was no click.";
    Touch(barrel->buttonRectAction->GetSceneObject());
    EXPECT_EQ(GetPart(), "barrel");
}

TEST_F(ArmoryPartsTest, EachNewLevelIsCelebratedOnceHoweverItComes)
{
    Touch(barrel->buttonRectAction->GetSceneObject());
    Run(0.1f);
    EXPECT_EQ(GetPart(), "barrel") << "He has touched it at the weapon itself.";
    EXPECT_EQ(GetValue(), "150m");
    ASSERT_TRUE(AreOptionsShown());
    Touch(options->uiTextBlockName->GetSceneObject());
    EXPECT_EQ(GetPart(), "barrel") << "Only a tap beside its options leads back to the weapon.";

    Buy(options->buttonPurchaseA); // Comes at once.
    EXPECT_TRUE(details->IsShowingUpgradeSequence());
    EXPECT_FALSE(AreOptionsShown());
    EXPECT_EQ(GetLevel(), 1);
    EXPECT_EQ(GetValue(), "200m");
    Run(2);
    EXPECT_FALSE(details->IsShowingUpgradeSequence()) << "It ends by itself.";
    EXPECT_TRUE(AreOptionsShown());

    Buy(options->buttonPurchaseA); // Takes 30 s.
    EXPECT_FALSE(details->IsShowingUpgradeSequence());
    EXPECT_EQ(GetLevel(), 1);
    EXPECT_TRUE(barrel->uiTextBlockTimer->IsRunning());
    EXPECT_FALSE(options->buttonPurchaseA->GetSceneObject().IsActive());
    int celebrations = 0;
    // Goes on in steps of a quarter second until level 2 is there and its celebration is over.
    // Only a change from false to true adds to the count, so a celebration that lasts for many
    // frames counts once, and a second one would be noticed if it came before the loop ends. If
    // the level rose without a celebration in the same frame, the loop would end with none
    // counted.
    for (bool before = false, now = false; GetLevel() == 1 || now; before = now) {
        AwaitThat([] { return !WebRequest::IsAnyOpen(); }); // Or the game would ask whether to try again, as no answer comes in time.
        World::Frame(0.25f);
        now = details->IsShowingUpgradeSequence();
        celebrations += now && !before;
    }
    EXPECT_EQ(celebrations, 1);
    EXPECT_EQ(GetLevel(), 2);
    EXPECT_FALSE(barrel->uiTextBlockTimer->IsRunning());

    Buy(options->buttonPurchaseA);
    // Read after the delivery has been started and before it is cut short, so the comparison is
    // about the price of buttonPurchaseB alone.
    const std::int64_t diamonds = ProfileManager::Instance()->Hard();
    Buy(options->buttonPurchaseB); // Ends the delivery.
    EXPECT_LT(ProfileManager::Instance()->Hard(), diamonds);
    EXPECT_EQ(GetLevel(), 3);
    EXPECT_TRUE(details->IsShowingUpgradeSequence());
    // Dismissed by a touch this time, where the first celebration ended by itself. Two seconds
    // later he must still be at the barrel with its options.
    Touch(details->buttonUpgradeSequenceDismiss->GetSceneObject());
    EXPECT_FALSE(details->IsShowingUpgradeSequence());
    Run(2);
    EXPECT_EQ(GetPart(), "barrel");
    EXPECT_TRUE(AreOptionsShown());
}

TEST_F(ArmoryPartsTest, ALackingPartIsMarkedAndItsUpgradeLeadsToTheNextOneAndThenToTheWeapon)
{
    // What squad and perks add counts, but doesn't suffice. His thermal sight can't be upgraded any further.
    WriteDataFile("RegionMDE.JSON", R"([{"UID": "mdeRifle", "missionID": "1", "missionScene": "Yard", "scenarioAsset": "sc_yard1",
        "objective1": "enemyKills>=5", "minWeaponSpec6": ["Type:rifle", "Damage:110", "Range:200", "Thermal:50"]}])");
    // The constructor has started the program with the former data, so the changed region needs a
    // new start, and the markers have to be fetched by Open once more.
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    const auto mission = std::make_shared<MissionInstance>("RegionMDE", "mdeRifle", "1");
    // Meets Thermal:50 before the screen opens, so the sights aren't marked, and just the ammo and
    // the barrel are left to upgrade.
    ProfileManager::Instance()->AddCard({.fID = "wpartRifleThermal_1", .iID = MetaID("thermal")});
    Open({.focusOnWeapon = "weaponRifle", .focusOnType = "rifle", .missionType = "rifle", .mission = mission});
    const auto isRequired = [&](std::string_view type) { return details->GetMarker(type)->xuiPanelWeaponStat->GetIsRequired(); };
    EXPECT_TRUE(isRequired("ammo") && isRequired("barrel"));
    EXPECT_FALSE(isRequired("sights"));

    // The touch that dismisses the celebration is also what leads on to the next part that lacks
    // something.
    const auto upgrade = [&] {
        Buy(options->buttonPurchaseA);
        Touch(details->buttonUpgradeSequenceDismiss->GetSceneObject());
        Run(0.1f);
    };
    Touch(barrel->xuiPanelWeaponStat->button->GetSceneObject());
    Run(0.1f);
    // The barrel's first level brings 200m instead of 150m, which meets Range:200. The ammo still
    // lacks damage, so he is led there, and after its upgrade nothing is lacking and the weapon as
    // a whole is shown.
    upgrade();
    EXPECT_EQ(GetPart(), "ammo");
    EXPECT_FALSE(isRequired("barrel"));
    upgrade();
    EXPECT_EQ(GetPart(), "");
    // Longer than a celebration takes to end by itself, so one that was dismissed but ran on
    // unseen would move him now.
    Run(3);
    EXPECT_EQ(GetPart(), "") << "No earlier sequence leads him anywhere.";
}

TEST_F(ArmoryPartsTest, WhoTurnsAwayFromACelebrationSeesHisExperienceGrow)
{
    MenuMode_Armory::GetInstance()->ShowPart("barrel");
    Run(0.1f);
    Buy(options->buttonPurchaseA);
    ASSERT_TRUE(details->IsShowingUpgradeSequence());
    // Turns away while the celebration is running, without dismissing it. The counter in the top
    // strip must move all the same when experience comes.
    MenuMode_Armory::GetInstance()->ShowAfterMission();
    Run(0.1f);
    EXPECT_FALSE(details->IsShowingUpgradeSequence());
    const XUIPanelPlayerInfo& counter = *MenuOverlay_TopStrip::GetInstance()->playerInfoUI;
    const float before = counter.GetProgressFill();
    // A copy of the card, so the profile learns of the 5 points only through AddCard.
    MetaCard experience = *ProfileManager::Instance()->FindCard("commodityXP");
    experience.value += 5;
    ProfileManager::Instance()->AddCard(experience);
    Run(1);
    EXPECT_GT(counter.GetProgressFill(), before);
}

TEST_F(ArmoryPartsTest, AnotherCopyShowsInTheBarAtOnce)
{
    MenuMode_Armory::GetInstance()->ShowPanel(ArmoryPanel::Copies);
    Run(0.1f);
    const auto* copies = World::FindObject<XUIMissionWeaponDuplicateMode>();
    // The ammo's mark shows the damage. It is looked up on each call, so it tells the value of
    // that moment.
    const auto getDamage = [&] { return details->GetMarker("ammo")->xuiPanelWeaponStat->button->GetUITextBlock()->GetText(); };
    EXPECT_EQ(getDamage(), "105");
    EXPECT_FALSE(barrel->IsShowing());
    EXPECT_EQ(copies->progress->uiTextBlockLevel->GetText(), "+0");
    // A touch on the panel's own title must not count as one beside it and close the panel.
    Touch(copies->progress->uiTextBlockTitle->GetSceneObject());
    EXPECT_EQ(MenuMode_Armory::GetInstance()->GetView().panel, ArmoryPanel::Copies);
    Buy(copies->buttonOptionPurchase);
    EXPECT_TRUE(AwaitThat([] { return ModalDialog_NewItem::IsActive(); }));
    EXPECT_EQ(copies->progress->uiTextBlockLevel->GetText(), "+1");
    // Takes the dialog away before the close button is touched. The level read +1 while the dialog
    // was still up.
    ModalDialog_NewItem::ForceRemove();
    Run(0.1f);
    Touch(copies->buttonClose->GetSceneObject());
    Run(0.1f);
    EXPECT_TRUE(barrel->IsShowing());
    // The one copy, from +0 to +1, raises the damage from 105 to 107.
    EXPECT_EQ(getDamage(), "107");
}

TEST_F(ArmoryPartsTest, WhatTheServerDeclinesIsNoNewLevel)
{
    MenuMode_Armory::GetInstance()->ShowPart("barrel");
    Run(0.1f);
    SetFaults(R"({"faults": [{"message": "StartLevelUp", "error": "GracefulFail:no"}]})");
    const std::int64_t cash = ProfileManager::Instance()->Cash();
    // Touched directly and followed by a fixed second, in which neither a celebration may start
    // nor a level or a price be booked.
    Touch(options->buttonPurchaseA->GetSceneObject());
    Run(1);
    EXPECT_FALSE(details->IsShowingUpgradeSequence());
    EXPECT_EQ(GetLevel(), 0);
    EXPECT_EQ(ProfileManager::Instance()->Cash(), cash);
}

TEST_F(ArmoryPartsTest, WhoLeavesDuringAnUpgradeLeavesNothingBehind)
{
    const auto leave = [] {
        MenuController::TransitionToMode(MenuModes::map);
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Run(0.2f);
    };
    const auto countObjects = [] { return World::FindAllLoaded<SceneObject>().size(); };
    // The constructor has opened the armory already, so what a first visit loads for good is part
    // of the count that the later visits are compared with.
    leave();
    const auto before = countObjects();
    for (const int frames : {0, 1, 2, 4, 8, 16, 60}) { // The server answers within some of them, and then there is the celebration.
        SCOPED_TRACE(frames);
        Open({.focusOnWeapon = "weaponRifle", .focusOnType = "rifle"});
        // Only 1 is odd in this list, so one visit takes the grip and the others the sights.
        MenuMode_Armory::GetInstance()->ShowPart(frames % 2 ? "grip" : "sights");
        Run(0.1f);
        // The visit of 4 frames is declined at both messages, the other six go through.
        const bool isDeclined = frames == 4;
        SetFaults(
            isDeclined
                ? R"({"faults": [{"message": "StartLevelUp", "error": "GracefulFail:no"}, {"message": "LevelUp", "error": "GracefulFail:no"}]})"
                : "{}");
        // Two touches in a row: the second may come while the first purchase is under way, and
        // mustn't leave anything behind either.
        Touch(options->buttonPurchaseA->GetSceneObject());
        Touch(options->buttonPurchaseA->GetSceneObject());
        // At 0.02 s a frame he leaves between 0 and 1.2 s after his touch.
        for (int i = 0; i < frames; ++i)
            World::Frame(0.02f);
        leave();
        // Taken back only when he is on the map, so that requests sent on his way out still meet
        // them.
        SetFaults("{}");
        EXPECT_EQ(countObjects(), before);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
    }
    Open({.focusOnWeapon = "weaponRifle", .focusOnType = "rifle"});
    Run(2.5f);
    EXPECT_EQ(GetPart(), "");
    EXPECT_FALSE(details->IsShowingUpgradeSequence()) << "It celebrates only what comes while he is there.";
    MenuMode_Armory::GetInstance()->ShowPanel(ArmoryPanel::Copies);
    Press(KeyCode::Escape);
    EXPECT_EQ(MenuMode_Armory::GetInstance()->GetView().panel, ArmoryPanel::None) << "The back key is the screen's.";
}

} // namespace
