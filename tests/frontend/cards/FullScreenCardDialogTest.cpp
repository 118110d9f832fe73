/*
 * Opens the full-screen card dialog inside the running game and checks what it shows, how far the
 * card stands from the camera, and that Escape closes it. The fixture brings the game to the map
 * before each test. One test reaches the dialog through a thumbnail and a tap, another directly
 * through CardPreview::Show with one card after another, and the last looks at the tooltip of a
 * buff icon. Errors in the log fail any of them when the fixture is destroyed.
 */
#include "engine/Log.h"
#include "engine/graphics/Screen.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/ModalDialog_FullScreenCard.h"
#include "frontend/cards/XUIBuffedIcon.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "player/MetaCard.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"

namespace
{

using Flags = CardPreview::DisplayFlags;

class FullScreenCardDialogTest : public ProgramTest
{
protected:
    // The wait uses EXPECT because the ASSERT macros can't return from a constructor.
    FullScreenCardDialogTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    ~FullScreenCardDialogTest() override
    {
        Screen::width = 1280;
        Screen::height = 720;
        // The message is built only if the check fails, so there is at least one line for back()
        // to return.
        EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
    }

    static ModalDialog_FullScreenCard* FindDialog() { return World::FindObject<ModalDialog_FullScreenCard>(); }
    // Text in an inactive part counts as empty, because the text block may still hold words that
    // the player can't see.
    static std::string GetText(const UIElement& part, const UITextBlock& textBlock)
    {
        return part.GetSceneObject().IsActive() ? textBlock.GetText() : "";
    }

    const LogCapture log;
};

TEST_F(FullScreenCardDialogTest, ATapOnAThumbnailOpensIt)
{
    MenuController::TransitionToMode(MenuModes::sampleCards);
    ASSERT_TRUE(AwaitMode(MenuModes::sampleCards));
    Run(0.5f);
    const auto& thumbnail = *World::FindSceneObject("Stack Panel: Cards")->GetComponentInChildren<XUIMiniCardV>();
    Touch(thumbnail.GetSceneObject());
    const ModalDialog_FullScreenCard* dialog = FindDialog();
    ASSERT_TRUE(dialog);
    // The argument includes inactive objects; without it the card wouldn't be found yet, since it
    // is switched on only after the dialog has appeared.
    const auto* card = dialog->goCardParent->GetComponentInChildren<XUIFullScreenCard>(true);
    EXPECT_FALSE(card->GetSceneObject().IsActive()) << "The dialog comes first.";
    Run(0.5f);
    EXPECT_TRUE(card->GetSceneObject().IsActive());
    EXPECT_EQ(card->GetMetaCard(), thumbnail.GetMetaCard());

    // The frame lets the dialog react to the new window size first. The z of a viewport position
    // is the distance from the camera, here corrected by the offset to the card's visible centre.
    const auto getDistance = [&] {
        World::Frame(0.01f);
        return dialog->uiViewport3DCard->GetViewCamera()->WorldToViewport(dialog->goCardParent->GetTransform().GetPosition()).z -
               XUIFullScreenCard::offsetToVisibleCentre.z;
    };
    // The wider the window is for its height, the nearer the card comes, but less and less so: an
    // aspect of 1.33 gives 3, 1.78 gives 2.2, 2 gives 2.04 and 2.67 gives 2.
    for (const auto& [width, height, distance] :
         {std::tuple(800, 600, 3.f), std::tuple(1280, 720, 2.2f), std::tuple(1200, 600, 2.04f), std::tuple(1600, 600, 2.f)}) {
        Screen::width = width;
        Screen::height = height;
        EXPECT_NEAR(getDistance(), distance, 0.001f) << width;
    }
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_FALSE(FindDialog());
}

TEST_F(FullScreenCardDialogTest, TellsWhatBelongsToTheCard)
{
    // An empty string stands for a part that doesn't show.
    struct Case {
        const char* friendlyID;
        Flags flags;
        const char* rarity;
        const char* hint;
        const char* ratings;
        const char* description;
        const char* firstRow; ///< the name, like the last one; empty for no rows
        const char* lastRow;
        int rows;
    };
    // The first row asks for both hints but expects only the one for the arena. The last rows have
    // little or nothing to tell, and the dialog must still open and close for them.
    for (const Case& expected : std::initializer_list<Case>{
             {"weaponRifleHeavy", Flags(int(Flags::ShowHintArena) | int(Flags::ShowHintPvP)), "Weapon", "Helps in the arena.",
              "At its best", "", "Damage", "Reloads in", 10},
             {"weaponRifle", Flags::ShowHintPvP, "Weapon", "Helps in duels.", "At its best", "", "Damage", "Reloads in", 10},
             {"perkCalm_1_0", Flags::None, "Perk", "", "At its best", "", "", "", 0},
             {"wpnskinMeadow", Flags::None, "Common", "", "", "", "More weapon points", "More weapon points", 1},
             {"bltskinTracer", Flags::None, "Common", "", "At its best", "", "More weapon points", "More weapon points", 1},
             {"commodityScanner", Flags::None, "", "", "", "Shows who's hiding nearby.", "", "", 0},
             {"commodityCash", Flags::None, "", "", "", "", "", "", 0},
             {"weaponOfTomorrow", Flags::None, "", "", "", "", "", "", 0},
         }) {
        SCOPED_TRACE(expected.friendlyID);
        // The closing action holds a reference to this local, so the dialog has to be closed
        // before the round ends.
        bool isClosed = false;
        CardPreview::Show({.card = std::make_shared<const MetaCard>(MetaCard{.fID = expected.friendlyID, .value = 1}),
                           .displayFlags = expected.flags,
                           .closedAction = Bind([&isClosed] { isClosed = true; })});
        Run(0.3f);
        const ModalDialog_FullScreenCard* dialog = FindDialog();
        ASSERT_TRUE(dialog);
        EXPECT_EQ(GetText(*dialog->uiElementCardRarity, *dialog->uiTextBlockCardRarity), expected.rarity);
        EXPECT_EQ(GetText(*dialog->uiElementCardHint, *dialog->uiTextBlockCardHint), expected.hint);
        EXPECT_EQ(GetText(*dialog->uiElementRatingsType, *dialog->uiTextBlockRatingsType), expected.ratings);
        EXPECT_EQ(GetText(*dialog->uiElementCardDescription, *dialog->uiTextBlockCardDescription), expected.description);
        const auto rows = dialog->uiStackPanelCardGearDetails->GetSceneObject().GetComponentsInChildren<XUISalesInfoStat>();
        EXPECT_EQ(rows.size(), expected.rows);
        // Calling front() or back() on an empty vector is undefined, so cards without rows are
        // sorted out first.
        EXPECT_EQ(rows.empty() ? "" : rows.front()->uiTextBlockStatName->GetText(), expected.firstRow);
        EXPECT_EQ(rows.empty() ? "" : rows.back()->uiTextBlockStatName->GetText(), expected.lastRow);
        // Of these cards only perkCalm_1_0 has an id that starts with "perk", so the stats show
        // for it alone.
        EXPECT_EQ(dialog->uiElementCardStats->GetSceneObject().IsActive(), std::string_view(expected.friendlyID).starts_with("perk"));
        Press(KeyCode::Escape);
        Run(0.3f);
        EXPECT_TRUE(isClosed);
    }
}

TEST_F(FullScreenCardDialogTest, AMarkTellsWhyANumberIsHigher)
{
    // Made from the prefab as a sibling of the region bar, so it lies in the live menus, where it
    // can be touched.
    auto& icon = Widget::Make<XUIBuffedIcon>(
        *MenuController::uiPrefabs()->prefabBuffedIcon,
        World::FindSceneObject("Element: Region Bar")->GetTransform().GetParent()->GetSceneObject().GetTransform());
    // The same icon gets both texts in turn. If they added up, the second round would find two
    // texts in the tooltip instead of one.
    for (const char* text : {"Calm", "Needle"}) {
        icon.EnableToolTip(text, DialogLayout::RightItem);
        Run(0.1f);
        Touch(icon.GetSceneObject());
        Run(0.2f);
        const auto* tip = World::FindObject<ModalDialog_ToolTip>();
        ASSERT_TRUE(tip);
        EXPECT_EQ(tip->payload.texts, std::vector<std::string>{text});
        EXPECT_EQ(tip->payload.layout, DialogLayout::RightItem);
        Press(KeyCode::Escape);
        Run(0.3f);
    }
}

} // namespace
