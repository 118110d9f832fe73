/*
 * Checks the pointing finger of the lessons: which element it chooses, when its message follows,
 * what may be touched meanwhile, and how it looks. Most tests hand a prompt to LessonPrompts
 * through Show, let some frames run and then ask the overlay for the element it tracks; others
 * start a lesson and let that supply the target. The finger and the list of allowed elements
 * belong together: when the finger has nowhere to point, the list must be empty, or the player
 * would be stuck.
 */
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/loadout/MenuMode_Squad.h"
#include "frontend/map/ModalDialog_NewWeaponRequired.h"
#include "frontend/map/XUIMapPin.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/MenuOverlay_Tutorial.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tests/support/ScreenPictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/motion/UIMotions.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

class FingerTest : public ScreenPictureTest
{
protected:
    // Passing false leaves the start to the derived class, which can then write data files before
    // the program reads them.
    explicit FingerTest(bool isStarted = true) : ScreenPictureTest(isStarted) {}

    static void Show(TutorialPrompt prompt) { LessonPrompts::Instance()->SetMissionPrompt(std::move(prompt)); }
    // Lets a few frames pass first, so that the overlay can react to what the test has just done.
    // For an element inside a map pin it gives the name of the pin, as the inner element's name
    // wouldn't tell one mission from another. Without a target it gives an empty string.
    static std::string GetTarget()
    {
        Run(0.1f);
        const UIElement* target = MenuOverlay_Tutorial::GetInstance()->GetTrackingElement();
        if (target && target->GetSceneObject().GetComponentInParent<XUIMapPin>())
            return target->GetSceneObject().GetComponentInParent<XUIMapPin>()->GetName();
        return target ? target->GetName() : "";
    }
    static std::vector<XUIMapPin*> GetPins() { return World::FindSceneObject("Pin Canvas")->GetComponentsInChildren<XUIMapPin>(); }
    // An empty list means no restriction, not that nothing may be touched.
    static bool IsAllAllowed() { return UIRoot::GetAllowedElements().empty(); }
    static bool IsMessageShown() { return MenuOverlay_Tutorial::GetInstance()->IsMessageShown(); }
};

TEST_F(FingerTest, OnlyItsTargetCanBeTouchedWhileItShows)
{
    // The targets are alternatives. No restart button shows on the map, so the finger goes to the
    // mission; once the details are open, the same mission target leads to their continue button.
    const TutorialPrompt prompt{.message = "Play!", .targets = {"restart", "mission:mdeRifle:1"}};
    Touch("Button: Ground");
    Run(1);
    Show(prompt);
    EXPECT_EQ(GetTarget(), "Pin: Mission Type 1");
    EXPECT_FALSE(IsMessageShown()) << "First he sees the finger.";
    Run(2.5f);
    EXPECT_TRUE(IsMessageShown());
    // Though the region is changed, the finger must come back to the same pin.
    Touch("Button: Mission Region Next");
    Run(0.5f);
    EXPECT_EQ(GetTarget(), "Pin: Mission Type 1");
    Touch(MenuOverlay_Tutorial::GetInstance()->GetTrackingElement()->GetSceneObject());
    Run(0.5f);
    ASSERT_EQ(GetTarget(), "Button: Continue") << "Then the details show.";

    // Whatever keeps him from touching it gives him everything else.
    World::StartTask(ModalDialog_GenericConfirmation::Tell("TX_MAP_Missing_Title", "TX_MAP_Missing_Body"));
    Run(0.5f);
    EXPECT_EQ(GetTarget(), "");
    EXPECT_TRUE(IsAllAllowed() && !IsMessageShown());
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_EQ(GetTarget(), "Button: Continue");
    // Kept as a reference, because while the button is disabled the overlay tracks nothing and
    // couldn't be asked for it again.
    auto& button = MenuOverlay_Tutorial::GetInstance()->GetTrackingElement()->GetSceneObject().RequireComponent<XUIButtonHelper>();
    button.DisableButton();
    EXPECT_EQ(GetTarget(), "");
    EXPECT_TRUE(IsAllAllowed());
    button.EnableButton();
    EXPECT_EQ(GetTarget(), "Button: Continue");
    EXPECT_FALSE(IsAllAllowed());

    // The same targets, but with the lock lifted: the finger stays where it was while the rest of
    // the screen can be used, as the touch on another button below shows.
    TutorialPrompt hint = prompt;
    hint.allowsEverything = true;
    Show(hint);
    EXPECT_EQ(GetTarget(), "Button: Continue");
    EXPECT_TRUE(IsAllAllowed());
    Touch("Button: Ground");
    Run(0.5f);
    EXPECT_EQ(GetTarget(), "Pin: Mission Type 1");
}

TEST_F(FingerTest, LetsGoWhoLacksTheEnergyForItsMission)
{
    Touch("Button: Ground");
    TutorialManager::enableTutorial = true;
    TutorialData step;
    step.friendlyID = step.profileID = "strict";
    step.data2 = {"mission=mdeRifle:1"};
    // Replaces the lessons with this single one, so that no other can supply a target in its
    // place.
    TutorialManager::Instance()->SetData({step});
    TutorialManager::Instance()->StartTutorial("strict");
    // The lock has to be seen first, or the check at the end would pass even if the lesson had
    // never begun.
    ASSERT_TRUE(AwaitThat([] { return !IsAllAllowed(); }));
    // Asks for far more energy than a player has. The lambda is destroyed at the end of this
    // statement while its coroutine may still run, so it must not capture anything.
    World::StartTask([]() -> Task<> { co_await ShopServices::getEnergy("story", {"commodityEnergy:9999"}); }());
    Run(0.5f);
    Press(KeyCode::Escape);
    Run(1);
    EXPECT_FALSE(UIRoot::IsModalActive());
    EXPECT_EQ(GetTarget(), "");
    EXPECT_TRUE(IsAllAllowed());
}

// The finger has to find a button inside the dialog, and the dialog has to drop its own prompt
// when a lesson already speaks.
TEST_F(FingerTest, ShowsTheWeaponThatAMissionAsksFor)
{
    using Dialog = ModalDialog_NewWeaponRequired;
    TutorialManager::enableTutorial = true;
    TutorialManager::Instance()->StartTutorial("playRifle2");
    Run(0.1f);
    const TaskHandle asking = World::StartTask(
        []() -> Task<> { co_await Dialog::Ask({.weaponType = "rifle", .left = {"weaponRifleSparrow"}, .right = {"weaponRifleHeavy"}}); }());
    EXPECT_TRUE(AwaitThat([] {
        const UIElement* target = MenuOverlay_Tutorial::GetInstance()->GetTrackingElement();
        return target && target == Dialog::GetShowButton();
    }));
    // Takes the first dialog away, so that FindObject further down can't come upon it instead of
    // the second.
    Dialog::ForceRemove();

    MetaConstsManager::metaConsts->newWeaponPremiumFirst = true;
    TutorialManager::Instance()->StartTutorial("buyWeapon");
    // No weapon is given for the left side here, unlike in the first dialog. The finger's side is
    // therefore checked again for this arrangement.
    const TaskHandle buying =
        World::StartTask([]() -> Task<> { co_await Dialog::Ask({.weaponType = "rifle", .right = {"weaponRifleHeavy"}}); }());
    Run(0.5f);
    EXPECT_EQ(TutorialTarget::Find("showWeapon").side, FocusOrientation::BottomLeft);
    EXPECT_FALSE(World::FindObject<Dialog>()->uiTextBlockPrompt->GetIsVisibleInHierarchy()) << "The lesson says it.";
}

TEST_F(FingerTest, TextsHaveColoursAndTheirFingerMayDrag)
{
    MenuController::TransitionToMode(MenuModes::squad);
    ASSERT_TRUE(AwaitMode(MenuModes::squad));
    // Defines a target of the test's own that borrows the element of "back" and passes on the side
    // the prompt asks for, here the one that makes the finger drag.
    const TutorialTarget source("source", [](const TutorialTarget::Request& request) -> TutorialPlace {
        return {TutorialTarget::Find("back").element, request.side};
    });
    Show(TutorialPrompt::Read("<Element:source><Side:middledrag>Drag <C:TuH>him."));
    const MenuOverlay_Tutorial& overlay = *MenuOverlay_Tutorial::GetInstance();
    ASSERT_TRUE(AwaitThat(&IsMessageShown));
    // The named colour has become a hex colour, and the text before it begins with an explicit
    // black.
    EXPECT_EQ(overlay.uiTextBlockMessage->GetText(), "<#000000>Drag <#276DA4>him.");
    // Two rectangles that overlap count as being there. Both must be on the screen, since the
    // optionals are dereferenced unchecked.
    const auto isAt = [&](const UIElement* element) {
        return UIHelper::GetScreenRect(*overlay.uiGridPointer)->Overlaps(*UIHelper::GetScreenRect(*element));
    };
    const UIElement *from = overlay.GetTrackingElement(), *to = MenuMode_Squad::GetPlayerCardElement();
    ASSERT_TRUE(from && to);
    // First the finger must have left its source and reached the player card, then be back at the
    // source, which shows that the drag repeats.
    EXPECT_TRUE(AwaitThat([&] { return isAt(to) && !isAt(from); }));
    EXPECT_TRUE(AwaitThat([&] { return isAt(from); }));
}

/// With so many events, the tiles below theirs reach down to where messages stand.
class FingerAmongEventsTest : public FingerTest
{
protected:
    FingerAmongEventsTest() : FingerTest(false)
    {
        std::string events;
        // Builds the entries of a JSON array; the comma goes before every entry but the first.
        // Doubled braces are how fmt writes a single one, so "hunt{}" becomes "hunt1" while the
        // outer pair stays as the object's braces.
        for (int i = 1; i <= 4; ++i)
            events += fmt::format(R"({}{{"Code": "hunt{}", "Type": "KillCount", "Cat": "Personal", "pinIndex": {}, "Date": "<date-1d>",
                                         "StartHour": "<hour-1d>", "Days": 3, "FID": "commodityZombKills", "localTextID": "FoxHunt",
                                         "RewardTable": "marketWeek", "toastSetup": ["bg:2B6CB8"]}})",
                                  i > 1 ? ", " : "", i, i);
        // Must come before Start, so that the events are there when the program loads its data.
        WriteDataFile("LBEvents.JSON", "[" + events + "]");
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
};

TEST_F(FingerAmongEventsTest, TheMessageHidesNoTileThatItIsAbout)
{
    SetScreen(1280, 720);
    const MenuOverlay_Tutorial& overlay = *MenuOverlay_Tutorial::GetInstance();
    for (const char* target : {"arena", "pvp"}) {
        Show({.message = "The arena is open: land as many hits as you can against the clock. Your first matches pay extra.",
              .targets = {target},
              .onContinue = Bind([] {})});
        // Waits for both, since the message comes later than the finger. For the second target the
        // overlay may still be showing the first prompt, hence the short run that follows.
        ASSERT_TRUE(AwaitThat([&] { return overlay.GetTrackingElement() && IsMessageShown(); })) << target;
        Run(0.1f);
        const Rect message = *UIHelper::GetScreenRect(*overlay.uiGridMessage);
        EXPECT_FALSE(message.Overlaps(*UIHelper::GetScreenRect(*overlay.GetTrackingElement()))) << target;
    }
}

// Compares whole screens with stored pictures, so whatever moves on its own has to be stopped
// first.
TEST_F(FingerTest, LooksRight)
{
    Touch("Button: Ground");
    for (const XUIMapPin* pin : GetPins())
        pin->uiRotate3D->GetSceneObject().SetActive(false); // It never stands still.
    Show({.message = "There are more of them in the yard. Go and look.", .targets = {"mission:mdeRifle:1"}});
    // Long enough for the message too, which in the first test has appeared about two and a half
    // seconds after the finger.
    Run(5);
    ExpectPictures("frontend/tutorial/FingerMap");

    MenuController::TransitionToMode(MenuModes::armory);
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    // Opens the part that the prompt below points at, so that its tile is on the screen.
    MenuMode_Armory::GetInstance()->ShowPart("barrel");
    Show({.message = "Every part of it can be upgraded. Start with one.", .portrait = 1, .targets = {"wpart:wpartRifleBarrel_0:9"}});
    Run(5);
    ExpectPictures("frontend/tutorial/FingerArmory");
}

} // namespace
