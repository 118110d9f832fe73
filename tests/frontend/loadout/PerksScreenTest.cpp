#include "cards/loadouts/LoadoutCards.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/loadout/MenuMode_Perks.h"
#include "frontend/loadout/XUILoadoutSlot.h"
#include "frontend/rewards/ModalDialog_CardLevelUp.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_LevelUp.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "missions/ArmoryRequest.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// The player goes to his perks, and back to the map.
class PerksScreenTest : public ProgramTest
{
protected:
    PerksScreenTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    static MenuMode_Perks& GetScreen() { return *MenuController::RawLogicMode<MenuMode_Perks>(); }
    static UIElementCollection_Loadout& GetElements() { return static_cast<UIElementCollection_Loadout&>(*GetScreen().GetElements()); }
    static bool Open(ArmoryRequest request = {.missionType = "story"})
    {
        nextArmoryRequest = std::move(request);
        MenuController::TransitionToMode(MenuModes::perks);
        return AwaitMode(MenuModes::perks);
    }
    static bool Leave()
    {
        Touch("Button: Back");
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

    /// "Calm, -, Bounty": the perks in the slots.
    static std::string DescribeSlots(const std::vector<MetaID>& ids)
    {
        std::string text;
        for (const MetaID& id : ids) {
            const SharedCard card = ProfileManager::Instance()->FindCard(id);
            text += (text.empty() ? "" : ", ") + (card ? card->fID.substr(4, card->fID.find('_') - 4) : std::string("-"));
        }
        return text;
    }
    static std::string DescribeSlots() { return DescribeSlots(GetScreen().GetSlots().GetIDs()); }
    static std::string DescribeServersSlots() { return DescribeSlots(GetLoadoutCard("story", "perk")->assignedIIDs); }

    static XUILoadoutSlot& GetSlot(std::size_t slot)
    {
        return *GetElements().uiElementActive->GetSceneObject().GetComponentsInChildren<XUILoadoutSlot>(true)[slot];
    }
    /// In the list, where it must be in view.
    static XUIMiniCardV& GetThumbnail(const char* name)
    {
        return GetElements().cards->GetCards().FindCardElementByBaseID(name, false)->GetSceneObject().RequireComponent<XUIMiniCardV>();
    }
    /// Beside its button.
    static void Tap(const char* name) { Touch(GetThumbnail(name).uiTextBlockName->GetSceneObject()); }
    /// The finger rests there for so long, in seconds, and goes to the other one.
    static void Drag(const char* name, std::size_t slot) { Drag(*GetThumbnail(name).uiTextBlockName, GetSlot(slot).GetUIElement()); }
    static void Drag(const UIElement& from, const UIElement& to, float rest = 0.4f)
    {
        const auto locate = [](const UIElement& element) {
            const Vector3 point = element.GetRoot()->GetActiveCamera()->WorldToScreen(element.GetTransform().GetPosition());
            return Vector2{point.x, point.y};
        };
        const Vector2 start = locate(from);
        const Vector2 way = locate(to) - start;
        Input::Send(::Touch{.fingerId = 1, .position = start, .phase = TouchPhase::Began});
        Run(rest);
        for (int step = 1; step <= 10; ++step) {
            Input::Send(::Touch{.fingerId = 1, .position = start + way * (float(step) / 10), .phase = TouchPhase::Moved});
            World::Frame(0.02f);
        }
        Input::Send(::Touch{.fingerId = 1, .position = start + way, .phase = TouchPhase::Ended});
        Run(0.1f);
    }
    /// The numbers in the details.
    static std::string GetFirstStat() { return GetElements().details->statSlider->detailsStats.front()->uiTextBlockValue->GetText(); }

    const LogCapture log;
};

} // namespace

TEST_F(PerksScreenTest, APerkIsBoughtUpgradedAndEquippedAndStaysSo)
{
    Touch("Button: Perks");
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    Run(1);

    Tap("perkBounty");
    ASSERT_TRUE(GetElements().details->IsShown());
    Touch(GetElements().details->buttonBuy->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_NewItem::IsActive(); }));
    Run(1);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([] { return !ModalDialog_NewItem::IsActive(); }));
    Run(0.1f);
    EXPECT_EQ(GetElements().details->GetCard(), ProfileManager::Instance()->FindCard("perkBounty_1_0"));
    Touch("Button: Back");

    Run(1);
    Tap("perkCalm");
    ASSERT_TRUE(GetElements().details->IsShown());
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
    Touch(GetThumbnail("perkCalm").buttonEquip->GetSceneObject());
    Run(0.1f);
    Touch("Button: Sort");
    Touch(GetSlot(1).buttonEquip->GetSceneObject());
    EXPECT_EQ(DescribeSlots(), "Bounty, Calm, -, -");
    Drag(GetSlot(0).GetUIElement(), GetSlot(1).GetUIElement());
    EXPECT_EQ(DescribeSlots(), "Calm, Bounty, -, -");
    Drag("perkBounty", 2);
    EXPECT_EQ(DescribeSlots(), "Calm, Bounty, -, -") << "It's closed.";

    ASSERT_TRUE(Leave());
    EXPECT_EQ(DescribeServersSlots(), "Calm, Bounty, -, -");
    RestartServer();
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(DescribeServersSlots(), "Calm, Bounty, -, -");
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}
