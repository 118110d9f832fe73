/*
 * Plays through the perks screen by touch, from the map and back, and compares the slots on the
 * screen with those in the player's loadout card. Tests set the points that each slot needs, open
 * the screen with a request, choose perks by button or by drag, and leave. A choice shows on the
 * screen at once, while the loadout card is checked after the way back. Some tests make the server
 * refuse requests, and one counts objects to see that nothing stays behind.
 */
#include "cards/CardUIStateManager.h"
#include "cards/buffs/BuffManager.h"
#include "content/AssetManager.h"
#include "content/AssetRef.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardLook.h"
#include "frontend/loadout/MenuMode_Perks.h"
#include "frontend/rewards/ModalDialog_CardLevelUp.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_LevelUp.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "missions/ArmoryRequest.h"
#include "player/CardRequests.h"
#include "tests/frontend/loadout/LoadoutScreenTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/CardMaterialManager.h"

namespace
{

/// The player goes to his perks, and back to the map.
class PerksScreenTest : public LoadoutScreenTest
{
protected:
    static MenuMode_Perks& GetScreen() { return *MenuController::RawLogicMode<MenuMode_Perks>(); }
    static bool Open(ArmoryRequest request = {.missionType = "story"})
    {
        MenuController::TransitionToMode(MenuModes::perks, std::move(request));
        return AwaitMode(MenuModes::perks);
    }
    static bool Leave()
    {
        // From the list, this leads to the map. With the details open, the same button just closes
        // them.
        Touch("Button: Back");
        // Dialogs may come up at some point on the way and would hold it up, so each poll closes
        // what it finds. The map counts as reached when its transition has ended too.
        return AwaitThat([] {
            if (auto* level = World::FindObject<ModalDialog_LevelUp>())
                level->DoAndroidBackButton();
            SkipRewards();
            return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive();
        });
    }
    static void SkipRewards()
    {
        if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
            rewards->ForceNextCard();
    }

    using LoadoutScreenTest::DescribeSlots;
    // What the screen shows now, which may differ from the loadout card until he leaves. The
    // using-declaration keeps the overload with a parameter visible, which this one would hide
    // otherwise.
    static std::string DescribeSlots() { return DescribeSlots(GetScreen().GetSlots().GetIDs()); }
    static std::string DescribeServersSlots() { return DescribeSlots(GetLoadoutCard("story", "perk")->assignedIIDs); }

    /// The numbers in the details.
    static std::string GetFirstStat() { return GetElements().details->statSlider->detailsStats.front()->uiTextBlockValue->GetText(); }
};

// First the perk goes into slot 3 while that is open, then the slot is closed with the perk still
// in it.
TEST_F(PerksScreenTest, APerkOfAClosedSlotCanBePutIntoAnOpenOne)
{
    MetaConstsManager::metaConsts->perkSlotUnlockGearRatings = {0, 0, 0, 0};
    // As the request names a slot, equipping a perk fills it and leads back to the map without a
    // touch on Back.
    ASSERT_TRUE(Open({.missionType = "story", .slot = 3}));
    Run(0.5f);
    Touch(GetThumbnail("perkCalm").buttonEquip->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    MetaConstsManager::metaConsts->perkSlotUnlockGearRatings = {0, 0, 0, 1000};
    ASSERT_TRUE(Open());
    Run(0.5f);
    Drag("perkCalm", 0);
    // The perk has moved: it is in slot 0 and no longer in the closed slot 3.
    EXPECT_EQ(DescribeSlots(), "Calm, -, -, -");
}

} // namespace

// One long way through the screen: a new perk is bought, another gets a copy and rises a rank,
// both are equipped, and the order must outlast a restart.
TEST_F(PerksScreenTest, APerkIsBoughtUpgradedAndEquippedAndStaysSo)
{
    ASSERT_TRUE(Open());
    Run(1);

    Tap("perkBounty");
    ASSERT_TRUE(GetElements().details->IsShown());
    Touch(GetElements().details->buttonBuy->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_NewItem::IsActive(); }));
    Run(1);
    Press(KeyCode::Escape);
    // The dialog must be gone before the next touches, which are meant for the screen below it.
    ASSERT_TRUE(AwaitThat([] { return !ModalDialog_NewItem::IsActive(); }));
    Run(0.1f);
    // The details showed a perk he didn't own. After the purchase they must hold the card from his
    // profile.
    EXPECT_EQ(GetElements().details->GetCard(), ProfileManager::Instance()->FindCard("perkBounty_1_0"));
    Touch("Button: Back");

    Run(1);
    Tap("perkCalm");
    ASSERT_TRUE(GetElements().details->IsShown());
    // He has too few copies for the upgrade at first. The purchase below brings the value to 2,
    // and then the button works.
    EXPECT_FALSE(GetElements().details->buttonUpgrade->GetSceneObject().RequireComponent<XUIButtonHelper>().IsEnabled());
    Touch(GetElements().details->buttonBuy->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return GetElements().details->GetCard()->value == 2; }));
    EXPECT_EQ(GetFirstStat(), "5%");
    Run(0.5f);
    Touch(GetElements().details->buttonUpgrade->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_CardLevelUp>() != nullptr; }));
    EXPECT_EQ(GetFirstStat(), "5%") << "He sees it grow when the dialog is gone.";
    Run(0.5f);
    Press(KeyCode::Escape);
    // Rewards may follow the upgrade, so they are skipped at each poll until the card of rank 2 is
    // in the details.
    ASSERT_TRUE(AwaitThat([] {
        SkipRewards();
        return GetElements().details->GetCard()->fID == "perkCalm_2_0";
    }));
    EXPECT_EQ(GetFirstStat(), "9%");
    Run(0.5f);
    Touch("Button: Back");
    Run(1);

    Drag("perkBounty", 0);
    EXPECT_EQ(DescribeSlots(), "Bounty, -, -, -");
    // The request named no slot, so this button just begins the choice, and the touch on slot 1
    // ends it. Sorting the list in between must not cancel it.
    Touch(GetThumbnail("perkCalm").buttonEquip->GetSceneObject());
    Run(0.1f);
    Touch("Button: Sort");
    Touch(GetSlot(1).buttonEquip->GetSceneObject());
    EXPECT_EQ(DescribeSlots(), "Bounty, Calm, -, -");
    // Dropping one filled slot on another swaps the two perks.
    Drag(GetSlot(0).GetUIElement(), GetSlot(1).GetUIElement());
    EXPECT_EQ(DescribeSlots(), "Calm, Bounty, -, -");
    // A refused drop must also leave the perk where it was, in slot 1.
    Drag("perkBounty", 2);
    EXPECT_EQ(DescribeSlots(), "Calm, Bounty, -, -") << "It's closed.";

    ASSERT_TRUE(Leave());
    EXPECT_EQ(DescribeServersSlots(), "Calm, Bounty, -, -");
    // The same order must come back after the server's restart and a new start of the program.
    RestartServer();
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(DescribeServersSlots(), "Calm, Bounty, -, -");
    // The message is evaluated only when the check fails, so back() isn't called on an empty log
    // after a run without errors.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(PerksScreenTest, CopiesAreOnlySoldWhileTheyBringSomething)
{
    ASSERT_TRUE(Open());
    XUILoadoutDetails& details = *GetElements().details;
    // The first entry sets the tuple type, which the second one's braces then take. A
    // perkFocus_2_0 with value 3 can still use copies, a perkHunter_2_0 with value 4 can't.
    for (const auto& [id, value, isSold] : {std::tuple("perkFocus_2_0", 3, true), {"perkHunter_2_0", 4, false}}) {
        ProfileManager::Instance()->AddCard({.fID = id, .iID = MetaID(id), .value = value});
        ASSERT_TRUE(details.Show(ProfileManager::Instance()->FindCard(id), -1));
        EXPECT_EQ(details.uiElementBuy->GetSceneObject().IsActive(), isSold) << id;
    }
    // The details still show the last card of the loop, perkHunter_2_0.
    EXPECT_EQ(details.uiTextBlockDescription->GetText(), "Does 16% more damage.");
}

TEST_F(PerksScreenTest, WhatHeSeesDependsOnTheMissions)
{
    // The mission type decides how many cards the list has and whether there are slots. Without a
    // type, the list is at its longest, with 13 cards, and no loadout belongs to it.
    const struct {
        const char* missionType;
        int count;
        bool hasSlots;
    } cases[]{{"", 13, false}, {"rifle", 8, true}, {"pvp", 4, true}, {"arena", 2, true}, {"zombie", 2, true}, {"robot", 1, true}};
    for (const auto& [missionType, count, hasSlots] : cases) {
        SCOPED_TRACE(missionType);
        // Each round starts with an empty registered type, so the one from the round before can't
        // decide what he sees.
        BuffManager::Instance()->RegisterMissionType("", false);
        ASSERT_TRUE(Open({.missionType = missionType}));
        EXPECT_EQ(GetElements().cards->GetCards().GetCardCount(true, true, true), count);
        EXPECT_EQ(GetScreen().GetSlots().HasLoadout(), hasSlots);
        ASSERT_TRUE(Leave());
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(PerksScreenTest, APerkForOtherMissionsIsThereAndTellsWhereItHelps)
{
    ProfileManager::Instance()->AddCard({.fID = "perkAlert_1_0", .iID = MetaID("alert")});
    // Three missions are left until "pvpUnlock" and none until other lessons, which is where the
    // "3 more missions" below come from. The plus turns the lambda into a function pointer for
    // Bind.
    LessonServices::missionsUntilLesson = Bind(+[](std::string_view lesson) { return lesson == "pvpUnlock" ? 3 : 0; });
    ASSERT_TRUE(Open());
    Run(1);
    EXPECT_EQ(GetScreen().FindCardToEquip()->fID, "perkCalm_1_0") << "Lessons point at what he can use.";
    EXPECT_EQ(GetThumbnail("perkAlert").buttonEquip->GetSceneObject().GetComponentInChildren<UITextBlock>()->GetText(), "Duels");
    // A perk that doesn't help in this kind of mission can't be dropped into a slot, though it is
    // in the list.
    Drag("perkAlert", 0);
    EXPECT_EQ(DescribeSlots(), "-, -, -, -");

    // On such a perk the button explains instead of equipping.
    Touch(GetThumbnail("perkAlert").buttonEquip->GetSceneObject());
    Run(0.5f);
    const auto* toolTip = ModalDialogPrefabBase::FindOpen<ModalDialog_ToolTip>();
    ASSERT_TRUE(toolTip);
    EXPECT_EQ(toolTip->payload.texts, (std::vector<std::string>{"Helps in duels.", "Duels: 3 more missions"}));
    Press(KeyCode::Escape);
    Run(0.5f);
    Tap("perkAlert");
    EXPECT_EQ(static_cast<XUISelectedPerk&>(*GetElements().details).uiTextBlockMode->GetText(), "Duels: 3 more missions");
}

TEST_F(PerksScreenTest, AClosedSlotKeepsItsPerkAndARefusedChoiceIsTold)
{
    // Opens the screen for slot 1 and equips the perk, but doesn't wait for what follows: the
    // screen closes by itself if that slot could be filled, and stays otherwise.
    const auto leaveWith = [](std::vector<std::int32_t> neededPoints, const char* name) {
        MetaConstsManager::metaConsts->perkSlotUnlockGearRatings = std::move(neededPoints);
        ASSERT_TRUE(Open({.missionType = "story", .slot = 1}));
        Run(0.5f);
        Touch(GetThumbnail(name).buttonEquip->GetSceneObject());
    };
    // The lambda captures nothing, so its coroutine may outlive it. Nobody awaits the task here,
    // so the next line polls the profile for the result.
    World::StartTask([]() -> Task<> { co_await RequestPurchaseItem("perkBounty"); }());
    ASSERT_TRUE(AwaitThat([] { return ProfileManager::Instance()->HasCard("perkBounty_1_0"); }));
    // Only slot 1, the one in the request, is open.
    leaveWith({1000, 0, 1000, 1000}, "perkCalm");
    ASSERT_TRUE(AwaitMode(MenuModes::map)) << "He came to fill that slot.";
    EXPECT_EQ(DescribeServersSlots(), "-, Calm, -, -");

    leaveWith({0}, "perkBounty"); // The others are closed now, and the only open one is meant.
    // The IDs still hold the perk of the closed slot 1, while the slot itself shows no card. So
    // saving a choice for slot 0 doesn't throw Calm away.
    EXPECT_EQ(DescribeSlots(), "Bounty, Calm, -, -");
    EXPECT_FALSE(GetSlot(1).GetCard());
    // Leaving sends the slots, and this fault refuses that message. He still gets to the map, is
    // told, and the loadout card has its former perks.
    SetFaults(R"({"faults": [{"message": "AssignIIDs", "error": "GracefulFail:no"}]})");
    ASSERT_TRUE(Leave());
    EXPECT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    EXPECT_EQ(DescribeServersSlots(), "-, Calm, -, -");
    Run(1);
    Press(KeyCode::Escape);
    SetFaults("{}");

    // The same choice again, now without a fault, must get through.
    leaveWith({0}, "perkBounty");
    ASSERT_TRUE(Leave());
    EXPECT_EQ(DescribeServersSlots(), "Bounty, Calm, -, -");
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
}

// Ten hasty visits with drags, purchases, a refusal and a finger left on the screen. Afterwards
// the number of objects must be what it was before, and no wait, restriction of touches or loaded
// picture may remain.
TEST_F(PerksScreenTest, ARestlessPlayerLeavesNothingBehind)
{
    MetaConstsManager::metaConsts->perkSlotUnlockGearRatings = {0, 0, 0, 0};
    World::StartTask([]() -> Task<> { co_await RequestPurchaseItem("perkHunter"); }());
    ASSERT_TRUE(AwaitThat([] { return ProfileManager::Instance()->HasCard("perkHunter_1_0"); }));
    const auto goHome = [] {
        MenuController::TransitionToHome();
        ASSERT_TRUE(AwaitThat([] {
            if (ModalDialog_GenericConfirmation::IsActive() || ModalDialog_NewItem::IsActive())
                Press(KeyCode::Escape);
            return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive();
        }));
        Run(1);
        // A refusal may arrive only after the map is there, so a dialog is looked for once more.
        if (ModalDialog_GenericConfirmation::IsActive())
            Press(KeyCode::Escape);
        Run(1);
        // Loaded pictures are dropped before the count, and one more frame runs without time
        // passing.
        CardMaterialManager::Instance()->UnloadAllAssets();
        World::Frame(0);
    };
    const auto countObjects = [] { return World::FindAllLoaded<SceneObject>().size(); };
    CardUIStateManager::Instance(); // The first purchase would make it.
    // One quiet visit comes first, so that what the screen makes once and keeps is already in the
    // count.
    ASSERT_TRUE(Open());
    Run(2);
    goHome();
    const auto before = countObjects();

    std::string seen;
    for (int round = 0; round < 10; ++round) {
        SCOPED_TRACE(round);
        // Among the ten rounds only round 4 is refused. This fault names no message.
        SetFaults(round % 10 == 4 ? R"({"faults": [{"error": "GracefulFail:no"}]})" : "{}");
        ASSERT_TRUE(Open());
        Run(0.1f);
        const char* name = round % 2 ? "perkCalm" : "perkHunter";
        // Round 0 puts Hunter into slot 0, round 1 Calm into slot 1, round 2 Hunter into slot 2,
        // and round 5 Calm into slot 1 again.
        Drag(name, std::size_t(round) % 4);
        Tap("perkBounty");
        // Rounds 0, 3, 6 and 9 go home right after the touch on the buy button. The others close
        // the details, by Back or by Escape, and go on with the list.
        if (round % 3 == 0)
            Touch(GetElements().details->buttonBuy->GetSceneObject());
        if (round % 3 == 1)
            Touch("Button: Back");
        if (round % 3 == 2)
            Press(KeyCode::Escape);
        if (round % 3 != 0) {
            World::Frame(0.02f);
            Touch(GetThumbnail(name).buttonEquip->GetSceneObject());
            Drag(GetSlot(0).GetUIElement(), GetSlot(3).GetUIElement());
        }
        seen = DescribeSlots();
        std::optional<Vector2> finger;
        // In rounds 2, 5 and 8 he leaves in the middle of a drag, and the finger is lifted when
        // the screen is already gone. The slots were read before, so this drag must not count.
        if (round % 3 == 2)
            finger = BeginDrag(GetSlot(3).GetUIElement(), GetSlot(1).GetUIElement());
        goHome();
        if (finger)
            Lift(*finger);
    }
    // Compares with round 9, the last one, so the refusal in round 4 must have left no trace
    // either.
    EXPECT_EQ(DescribeServersSlots(), seen);
    EXPECT_EQ(countObjects(), before);
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    EXPECT_TRUE(UIRoot::GetAllowedElements().empty());
    for (const SharedCard& card : ProfileManager::Instance()->PerkCards()) {
        // A picture passes if its asset isn't found or if nothing is loaded in it.
        const auto picture = AssetManager::FindAsset(CardLook::Of(card).picture + ".json");
        EXPECT_FALSE(picture && picture->Asset()) << card->fID;
    }
}
