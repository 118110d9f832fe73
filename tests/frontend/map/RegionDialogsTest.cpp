/*
 * Opens the two dialogs of the map that tell about a region, one offering a choice of two weapons
 * and one listing perks, and checks their looks, their answers and how they close. The weapon
 * dialog is a coroutine: Open() starts a task that awaits the choice and stores it in the shared
 * answer, while the test keeps the handle to see whether the task has ended. The perks dialog is
 * checked through the lists behind it first, and then by way of the locked region's panel.
 */
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "frontend/map/ModalDialog_NewWeaponRequired.h"
#include "frontend/map/ModalDialog_RegionCardUnlocks.h"
#include "frontend/map/XUIPanelMissionSelectRegionLocked.h"
#include "frontend/map/XUIPanelNewWeaponRequired.h"
#include "player/ProfileManager.h"
#include "tests/support/ScreenPictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using WeaponDialog = ModalDialog_NewWeaponRequired;
using PerksDialog = ModalDialog_RegionCardUnlocks;

class RegionDialogsTest : public ScreenPictureTest
{
protected:
    // The payload is moved into the coroutine's frame, as the task outlives this call. The dialog
    // is dereferenced after the short run, so it must have opened by then, and the reference holds
    // only while it exists.
    static WeaponDialog& Open(TaskHandle& asking, WeaponDialog::Payload payload)
    {
        asking = World::StartTask([](WeaponDialog::Payload asked, WeaponDialog::Answer& answer) -> Task<> {
            answer = co_await WeaponDialog::Ask(asked);
        }(std::move(payload), answer));
        Run(0.5f);
        return *World::FindObject<WeaponDialog>();
    }
    // Static, so that the reference held by a waiting task stays valid beyond a single test. It
    // isn't reset between questions.
    static inline WeaponDialog::Answer answer{};
};

TEST_F(RegionDialogsTest, LookRight)
{
    TaskHandle asking;
    Open(asking, {.weaponType = "rifle",
                  .statID = WeaponStatID::Damage,
                  .statValue = 250,
                  .left = {"weaponRifleSparrow"},
                  .right = {"weaponRifleHeavy", 1.3f}});
    // Pictures are compared only after the waiting is over, or they would show a dialog that is
    // still loading.
    ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    Run(0.5f);
    ExpectPictures("frontend/map/NewWeapon");
    // The first dialog has to go before the second one opens, or both would be in the next
    // picture.
    WeaponDialog::ForceRemove();
    PerksDialog::Show(0);
    Run(1);
    ExpectPictures("frontend/map/RegionPerks");
}

TEST_F(RegionDialogsTest, AWeaponIsChosenOnce)
{
    using enum WeaponDialog::Answer;
    TaskHandle asking;
    // Each expected answer differs from the one before, so a value left over from the last turn
    // can't pass for a new one.
    for (const auto expected : {Left, Right, None}) {
        const WeaponDialog& dialog =
            Open(asking, {.weaponType = "rifle", .statID = WeaponStatID::Damage, .left = {"weaponRifle"}, .right = {"weaponPistol"}});
        const XUIButtonHelper& button = *(expected == Left    ? dialog.weaponPanelLeft->buttonView
                                          : expected == Right ? dialog.weaponPanelRight->buttonView
                                                              : dialog.buttonCancel);
        ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
        Touch(button.GetSceneObject());
        // After Right or None, a second touch that still counted would turn the answer into Left.
        Touch(dialog.weaponPanelLeft->buttonView->GetSceneObject()); // It's already going.
        Run(0.5f);
        EXPECT_FALSE(asking.IsRunning());
        EXPECT_EQ(answer, expected);
    }

    const WeaponDialog& dialog = Open(asking, {.weaponType = "rifle",
                                               .customStatID = WeaponDialog::CustomStatID::Region,
                                               .statValue = 3.6f,
                                               .left = {"weaponOfTomorrow"},
                                               .right = {"weaponRifleHeavy"}});
    // Only the digit is looked for: a region of 3.6 that was cut down to 3, or printed as it is,
    // would fail.
    EXPECT_NE(dialog.uiTextBlockPrompt->GetText().find('4'), std::string::npos) << dialog.uiTextBlockPrompt->GetText();
    EXPECT_FALSE(dialog.weaponPanelLeft->uiElementContent->IsActive()) << "Nobody knows that weapon.";
    EXPECT_TRUE(dialog.weaponPanelRight->uiElementContent->IsActive());
    WeaponDialog::ForceRemove(); // While its weapon loads.
    Run(1);
    // Removal from outside must end the waiting task as well, and give back the wait for the
    // server that its loading had begun.
    EXPECT_FALSE(asking.IsRunning() || UIHelper::IsWaitingForServer() || WeaponDialog::IsActive());
}

TEST_F(RegionDialogsTest, ARegionTellsWhichPerksComeFromThere)
{
    const PerksDialog::RegionCards first = PerksDialog::GetRegionLockedCards(0);
    ASSERT_FALSE(first.ownedCards.empty());
    ASSERT_FALSE(first.lockedFIDs.empty());
    // One perk that was locked is now hidden, so the list must be shorter by exactly one. The
    // lists in first were taken before and don't change.
    MetaConstsManager::metaConsts->perkHiddenCards = {first.lockedFIDs.front()};
    EXPECT_EQ(PerksDialog::GetRegionLockedCards(0).lockedFIDs.size(), first.lockedFIDs.size() - 1);
    EXPECT_EQ(PerksDialog::GetRegionLockedCards(1).lockedFIDs, std::vector<std::string>{"perkNeedle_1_0"});
    MetaCard later;
    later.fID = "perkNeedle_2_0"; // A later step counts as that perk, too.
    later.iID = MetaID("needle");
    ProfileManager::Instance()->AddCard(later);
    // Region 1 lists perkNeedle_1_0, but the card just added is perkNeedle_2_0. It is found as
    // owned all the same, so steps aren't told apart here.
    EXPECT_EQ(PerksDialog::GetRegionLockedCards(1).ownedCards.size(), 1U);

    PerksDialog::Show(7);
    EXPECT_FALSE(World::FindObject<PerksDialog>()) << "Nothing comes from there.";
    Touch("Button: Mission Region Next");
    const XUIPanelMissionSelectRegionLocked* panel = nullptr; // Not before the details of a mission have made room.
    // The panel can be found while it or a parent is still hidden, so visibility is awaited too.
    // The lambda sets the pointer anew at each poll, and the last one found is used below.
    ASSERT_TRUE(AwaitThat([&] {
        panel = World::FindObject<XUIPanelMissionSelectRegionLocked>();
        return panel && panel->GetSceneObject().RequireComponent<UIElement>().GetIsVisibleInHierarchy();
    }));
    Run(1);
    Touch(panel->buttonPerks->GetSceneObject());
    Run(0.5f);
    ASSERT_TRUE(World::FindObject<PerksDialog>());
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(World::FindObject<PerksDialog>());
}

} // namespace
