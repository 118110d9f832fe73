/*
 * Plays through the top strip in the running program by touches and keys as well as by direct
 * calls. Each test begins with Open, which waits for the map and keeps the strip in a member.
 * Actions made by Note add their text to a shared string, so a test can compare which of them ran
 * and in what order; std::exchange empties it for the next step. Errors logged meanwhile are
 * counted when the fixture goes.
 */
#include "engine/Log.h"
#include "engine/input/Input.h"
#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUICommodityTotal.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

namespace
{

using enum MenuOverlay_TopStrip::View;
using enum UIElement::VisibilityType;

class TopStripTest : public ProgramTest
{
protected:
    // Has to come before anything that uses strip. What the program needs at its start, such as
    // another screen for a mode, must be registered earlier.
    void Open()
    {
        Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Run(0.1f);
        strip = MenuOverlay_TopStrip::GetInstance();
        ASSERT_TRUE(strip && strip->IsOverlayEnabled());
    }
    // Runs after the test body, so it counts whatever that logged. A test that provokes an error
    // has to raise expectedErrors.
    ~TopStripTest() override { EXPECT_EQ(log.Count(LogLevel::Error), expectedErrors) << log.lines.back().second; }

    static const std::string& GetText(const XUIButtonHelper& button) { return button.GetUITextBlock()->GetText(); }
    static bool IsShown(const SceneObject& object)
    {
        // Both are needed: the object may be active while its element, or one above it, is hidden.
        return object.IsActive() && object.RequireComponent<UIElement>().GetIsVisibleInHierarchy();
    }
    /// What a press of the back button leads to.
    MenuOverlay_TopStrip::Action Note(std::string text)
    {
        // The text is copied, as the action is called long after Note has returned.
        return Bind([this, text](UIControl&) { heard += text; });
    }

    // Exists before the test body calls Start, so errors during the start count as well.
    const LogCapture log;
    Ref<MenuOverlay_TopStrip> strip;
    std::string heard;
    int expectedErrors = 0;
};

TEST_F(TopStripTest, LeadsThroughTheMenusAndBack)
{
    Open();
    EXPECT_FALSE(IsShown(strip->buttonBack->GetSceneObject())) << "Here the way begins.";
    Touch("Button: Ground"); // A mission's details lie over the next one.
    Run(0.5f);
    Touch("Button: Customise");
    ASSERT_TRUE(AwaitMode(MenuModes::loadout));
    EXPECT_TRUE(strip->IsOverlayEnabled());
    Touch("Button: Back");
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    const IMenuOverlay& shop = **MenuController::shopFoldout;
    Touch("Button: Cash");
    // The foldout can be enabled while an answer from the server is still due, so the test waits
    // for both before it touches anything.
    ASSERT_TRUE(AwaitThat([&] { return shop.IsOverlayEnabled() && !UIHelper::IsWaitingForServer(); }));
    Run(0.3f);
    Touch("Button: Back");
    Run(0.3f);
    EXPECT_FALSE(shop.IsOverlayEnabled());

    // Where there is no way back, the key leads out of the game.
    Press(KeyCode::Escape);
    Run(0.3f);
    ASSERT_TRUE(ModalDialog_GenericConfirmation::IsActive());
    // The second press closes the question without agreeing to it, so the game stays on the map.
    Press(KeyCode::Escape);
    Run(0.3f);
    EXPECT_FALSE(ModalDialog_GenericConfirmation::IsActive());
    EXPECT_EQ(MenuController::GetMode(), MenuModes::map);
}

TEST_F(TopStripTest, GivesBackWhatWasThereInWhateverOrderItsHoldersGo)
{
    Open();
    // Once the holders end like a stack, inner before outer, and once the other way round.
    for (const bool isInnerFirst : {true, false}) {
        SCOPED_TRACE(isInnerFirst);
        strip->buttonSettings->SetVisibility(Visible);
        strip->ShowBackButton("Base", Note("base "));
        strip->SetupView(Title);
        strip->SetupTitle("base", {.text = "Below", .usesState = true});

        // From here on the strip has two layers: what the base set up, and what this holder puts
        // over it until its End.
        auto outer = strip->PushState("Outer", Note("outer "));
        strip->PopulateTitle("base", "Changed"); // It's still the owner.
        strip->SetupView(Shop);
        strip->SetupTitle("outer", {.text = "Shop"});
        auto inner = strip->PushState("Inner", Note("inner "));
        strip->SetupView(Friends);
        strip->SetupTitle("inner", {.text = "Friends"});
        // The title belongs to "inner" by now, so this text is dropped. At the end the title reads
        // "Changed", which the base set while it still owned it.
        strip->PopulateTitle("base", "Too late");
        Run(0.1f);
        // The newest holder's action is the one that answers.
        Touch("Button: Back");
        EXPECT_EQ(std::exchange(heard, ""), "inner ");

        (isInnerFirst ? inner : outer).End();
        // If the inner one went first, the outer one's action and title are back. If the outer one
        // went first, nothing changes to the eye, as the inner one still holds the strip.
        Press(KeyCode::Escape);
        EXPECT_EQ(std::exchange(heard, ""), isInnerFirst ? "outer " : "inner ");
        EXPECT_EQ(GetText(*strip->buttonTitle), isInnerFirst ? "Shop" : "Friends");
        EXPECT_EQ(strip->buttonSettings->GetVisibility(), Hidden);

        (isInnerFirst ? outer : inner).End();
        // With both gone the base is back in either order. When the inner one goes last it must
        // skip the outer one's state, which has already ended.
        Press(KeyCode::Escape);
        EXPECT_EQ(std::exchange(heard, ""), "base ");
        EXPECT_EQ(GetText(*strip->buttonTitle), "Changed");
        // End gives back the action, the title and the settings button, but the back button keeps
        // the text of the last push.
        EXPECT_EQ(GetText(*strip->buttonBack), "Inner") << "The label stays.";
        EXPECT_EQ(strip->buttonSettings->GetVisibility(), Visible);
    }

    // Another screen comes below a panel, which then has nothing to give back.
    auto panel = strip->PushState("Panel", Note("panel "));
    // This replaces what the panel would have restored: its End must leave the action of "Next" in
    // place.
    strip->ShowBackButton("Next", Note("next "));
    EXPECT_EQ(strip->buttonSettings->GetVisibility(), Visible);
    panel.End();
    // While disabled, the key does nothing at all; enabling the button brings back the same
    // action, without setting it again.
    strip->DisableBackButton(true);
    Press(KeyCode::Escape);
    EXPECT_EQ(heard, "");
    strip->DisableBackButton(false);
    Press(KeyCode::Escape);
    EXPECT_EQ(heard, "next ");
}

TEST_F(TopStripTest, LiesWhereTheNewestHolderWantsIt)
{
    Open();
    const auto& root = strip->GetSceneObject().RequireComponent<UIRoot>();
    // The layer is checked on the back button too, as it has to reach the objects below the root
    // and not just the root.
    const auto expect = [&](int depth, int content, Layers layer) {
        EXPECT_EQ(root.GetChild()->GetZIndex(), depth);
        EXPECT_EQ(strip->zDepthAdjustForwards.at(0)->GetZIndex(), content);
        EXPECT_EQ(root.GetLayer(), static_cast<int>(layer));
        EXPECT_EQ(strip->buttonBack->GetSceneObject().GetLayer(), static_cast<int>(layer));
    };
    expect(-250, 300, Layers::ZubUI);
    auto first = strip->PromoteDepth(60, 0, Layers::ZubUI_Overlay);
    // Gives no layer, so the one that first asked for stays in force.
    strip->PromoteDepth(205);
    strip->PromoteDepth(210); // The change of screens has raised it already.
    expect(205, 0, Layers::ZubUI_Overlay);
    auto second = strip->PromoteDepth(70, 10);
    // Takes back the promotion to 205, though it isn't the newest. The one to 210 had no effect,
    // so a single call is enough.
    strip->RevertDepth();
    expect(70, 10, Layers::ZubUI_Overlay);
    first.End();
    // Depth and content come from second, but the layer was first's wish and goes with it.
    expect(70, 10, Layers::ZubUI);
    second.End();
    strip->RevertDepth(); // Once too often.
    expect(-250, 300, Layers::ZubUI);
}

TEST_F(TopStripTest, EachViewHasItsCounters)
{
    Open();
    // A counter in use is a child of the base grid and has a column there; one that isn't in use
    // has another parent and gives 0. In the table below, 0 therefore means absent.
    const auto getColumn = [&](const SceneObject& part) {
        return part.GetTransform().GetParent() == &strip->uiGridLayoutBase->GetTransform() ? part.RequireComponent<UIElement>().GetColumn()
                                                                                           : 0;
    };
    struct Case {
        MenuOverlay_TopStrip::View view;
        int cash, crystals, trophies, scanner;
    };
    // In PvP, for example, cash stands in column 7 and the trophies in column 6, while the other
    // two are out of the grid.
    for (const Case& each :
         {Case{Overview, 7, 0, 0, 0}, {Campaign, 0, 0, 0, 6}, {Friends, 0, 7, 0, 0}, {PvP, 7, 0, 6, 0}, {Shop, 7, 6, 0, 0}}) {
        SCOPED_TRACE(static_cast<int>(each.view));
        strip->SetupView(each.view);
        EXPECT_EQ(getColumn(*strip->goVisibility_CashAndHard), each.cash);
        EXPECT_EQ(getColumn(*strip->goVisibility_CrystalAndEpicChests), each.crystals);
        EXPECT_EQ(getColumn(*strip->goVisibility_Trophies), each.trophies);
        EXPECT_EQ(getColumn(*strip->goVisibility_Scanner), each.scanner);
        // Lets the layout settle, which clears the flags. Setting up the same view again must then
        // leave them clear, or an unchanged view would cost a new layout.
        Run(0.1f);
        strip->SetupView(each.view);
        EXPECT_FALSE(strip->uiGridLayoutBase->ReadFlag(UIElement::CoreFlags::MeasureDirty) ||
                     strip->uiGridLayoutBase->ReadFlag(UIElement::CoreFlags::ArrangeDirty));
    }
    LessonServices::isLessonDone = Bind([](std::string_view) { return false; });
    // The flag alone isn't enough: the button stays away until the lesson value "challengeUnlock"
    // is there, and then takes column 2.
    strip->SetupView(Shop, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
    EXPECT_EQ(getColumn(*strip->goVisibility_Consumables), 0);
    LessonServices::lessonValue = Bind([](std::string_view key) { return std::string(key == "challengeUnlock" ? "1" : ""); });
    strip->SetupView(Shop, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
    EXPECT_EQ(getColumn(*strip->goVisibility_Consumables), 2);

    strip->SetupView(PvP);
    Run(0.1f);
    Touch("Button: Trophies");
    Run(0.3f);
    EXPECT_TRUE(World::FindObject<ModalDialog_ToolTip>()) << "A touch explains a counter.";
}

TEST_F(TopStripTest, ItsPartsFollowAtOnceWhatTheyDependOn)
{
    Open();
    // The type of part depends on the lambda's argument, so the compiler needs the word template
    // here. It works for plain pointers and for Ref alike.
    const auto getVisibility = [](const auto& part) { return part->template RequireComponent<UIElement>().GetVisibility(); };
    const auto setLesson = [](const char* key) {
        // Just the pointer is captured, which is fine for the literals passed here, as they live
        // as long as the program.
        LessonServices::lessonValue = Bind([key](std::string_view asked) { return std::string(asked == key ? "1" : ""); });
        // Swapping the function doesn't show by itself that the answers have changed; the version
        // does.
        ++*LessonServices::version;
    };
    const SceneObject* player = &strip->playerInfoUI->GetSceneObject();
    for (const bool isHidden : {true, false}) {
        SCOPED_TRACE(isHidden);
        setLesson(isHidden ? "hideTopStrip" : "");
        Run(0.1f);
        EXPECT_EQ(getVisibility(strip->goVisibility_Back), isHidden ? Collapsed : Visible);
        EXPECT_EQ(getVisibility(strip->goVisibility_Trophies), isHidden ? Collapsed : Visible);
        EXPECT_EQ(strip->buttonLeaderboards->IsEnabled(), !isHidden);
        // This lesson leaves the player's panel alone. It takes "hideAllButCampaign" to hide it,
        // and then it is Hidden, not Collapsed like the other parts.
        EXPECT_EQ(getVisibility(player), Visible);
    }
    setLesson("hideAllButCampaign");
    Run(0.1f);
    EXPECT_EQ(getVisibility(player), Hidden);
    setLesson("");
    // No frame has run since the lesson changed.
    EXPECT_EQ(getVisibility(strip->goVisibility_Settings), Visible);
    *MissionServices::openOptions = {};
    auto& cash = strip->goVisibility_CashAndHard->RequireComponent<UIElement>();
    // Kept so that the counter can shrink back to its real width in the second lap.
    const float width = cash.GetWidth();
    for (const MenuOverlay_TopStrip::View view : {Title, Overview})
        for (const bool isWide : {true, false}) {
            SCOPED_TRACE(fmt::format("{} {}", int(view), isWide));
            strip->SetupView(view);
            // At 2000 the counter leaves no room for the player's panel, which must give way and
            // return once there is room again.
            cash.SetWidth(isWide ? 2000 : width);
            Run(0.1f);
            EXPECT_EQ(getVisibility(player), isWide ? Collapsed : Visible);
        }
    // The options have no handler since it was emptied above, so the button for them gives up its
    // place.
    EXPECT_EQ(getVisibility(strip->goVisibility_Settings), Collapsed);
}

TEST_F(TopStripTest, ACarouselStopsAtItsEndsUnlessItCycles)
{
    Open();
    for (const bool cycles : {false, true}) {
        SCOPED_TRACE(cycles);
        const auto note = Bind([&](UIControl&) { heard += fmt::format("{} ", strip->GetCarouselSelectedUID()); });
        // The first UID is 1099511627776, which doesn't fit into 32 bits, so it shows whether UIDs
        // keep their full width on the way.
        strip->SetupCarousel("test", {.items = {{1LL << 40, "A"}, {2, "B"}, {3, "C"}},
                                      .itemsCycle = cycles,
                                      .selectedIndex = 1,
                                      .actionPrevious = note,
                                      .actionNext = note});
        Run(0.1f);
        // The items lie 296 apart and the first one is at -148, so index 1 gives -148 - 296 =
        // -444.
        EXPECT_FLOAT_EQ(strip->uiStackPanelCarousel->GetOffset().x, -444);
        for (int i = 0; i < 2; ++i) {
            Touch("Button: Carousel Next");
            Run(0.3f);
        }
        // Two steps from index 1: the first reaches C and notes 3. The second does nothing at the
        // end of a plain carousel, while a cycling one goes on to A, at offset -148.
        EXPECT_EQ(std::exchange(heard, ""), cycles ? fmt::format("3 {} ", 1LL << 40) : "3 ");
        EXPECT_FLOAT_EQ(strip->uiStackPanelCarousel->GetOffset().x, cycles ? -148 : -740);
    }
    strip->PopulateCarouselText("test", 1LL << 40, "New");
    // The carousel belongs to "test", so a text from another owner is ignored.
    strip->PopulateCarouselText("other", 2, "Ignored");
    EXPECT_EQ(GetText(*World::FindSceneObject("StackPanel: Carousel")->GetComponentsInChildren<XUIButtonHelper>().at(0)), "New");
    auto state = strip->PushState("", {});
    strip->SetupView(Title);
    EXPECT_FALSE(IsShown(strip->uiGridLayout_Carousel->GetSceneObject()));
    state.End();
    EXPECT_TRUE(IsShown(strip->uiGridLayout_Carousel->GetSceneObject()));

    // The next screen has none.
    strip->SetupView(Overview);
    // A push that ends at once restores what was there just before, which is a strip without the
    // carousel and not the one set up earlier.
    strip->PushState("", {}).End();
    EXPECT_FALSE(IsShown(strip->uiGridLayout_Carousel->GetSceneObject()));
}

/// Asks the player about its download.
class DownloadingScreen final : public MenuMode
{
public:
    // Stays suspended until the test sets the answer. If the answer fails, the exception comes out
    // of the first line and no value is returned.
    Task<bool> TryCancelDownload() override
    {
        co_await answer;
        co_return mayOpen;
    }
    // Static, as the registration names just the type and the test holds no pointer to the screen.
    static inline TaskSource<> answer;
    static inline bool mayOpen = false;
};

TEST_F(TopStripTest, NothingReactsWhileAScreenIsAskedWhetherTheOptionsMayOpen)
{
    // Must come before Open, so that the program finds this screen when it goes to the map.
    const MenuModeRegistration<DownloadingScreen> screen(MenuModes::map);
    Open();
    MissionServices::openOptions = Bind([this](bool) -> Task<> {
        heard += "options ";
        co_return;
    });
    strip->ShowBackButton("Back", Note("back "));
    Run(0.1f);
    // Of the three answers just "failed" logs an error.
    expectedErrors = 1;
    for (const char* answer : {"no", "yes", "failed"}) {
        SCOPED_TRACE(answer);
        // Each lap needs a new source, as the one of the lap before has already been answered.
        DownloadingScreen::answer = {};
        DownloadingScreen::mayOpen = answer == std::string("yes");
        // The first touch asks the screen. The other three inputs arrive while the question is
        // open and must be dropped, not kept for later.
        Touch("Button: Settings");
        Touch("Button: Settings");
        Touch("Button: Back");
        Press(KeyCode::Escape);
        EXPECT_EQ(heard, "");
        if (answer == std::string("failed"))
            DownloadingScreen::answer.Fail(std::make_exception_ptr(std::runtime_error("The download is gone.")));
        else
            DownloadingScreen::answer.Set();
        Run(0.1f);
        // Whatever the answer was, the strip has to react again. After "yes" the options have
        // opened once, despite two touches.
        Touch("Button: Back");
        EXPECT_EQ(std::exchange(heard, ""), answer == std::string("yes") ? "options back " : "back ");
    }
}

} // namespace
