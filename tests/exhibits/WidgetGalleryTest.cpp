/*
 * Goes through the gallery of widgets with touches, as a player would, and fails when a page can't
 * be opened or an error is logged. Touch() turns the position of an element into a point on the
 * screen and sends a finger there, so the input system decides what is hit. One test touches the
 * visible buttons of each page, the other checks that a change of an option is repeated as text.
 */
#include "core/Helper.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "exhibits/widgets/GalleryPages.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIOptionPanelCyclic.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"
#include "ui/widgets/options/XUITabBar.h"

namespace
{

/// A player who touches whatever the gallery shows.
class WidgetGalleryTest : public ProgramTest
{
protected:
    static void Touch(const UIElement& element)
    {
        const Vector3 point = Camera::GetMain()->WorldToScreen(element.GetTransform().GetPosition());
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            // The leading colons are needed: inside this class, plain Touch means the function.
            Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = phase});
            World::Frame(0.02f);
        }
    }

    // As a member it exists before the test calls Start(), so errors during loading count too.
    const LogCapture log;
};

TEST_F(WidgetGalleryTest, EveryPageCanBePlayed)
{
    Start("Widgets");
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<XUITabBar>() && World::FindObject<XUIPanelPageBase>(); }));
    const auto& tabs = World::FindSceneObject("Tab Bar: Pages")->RequireComponent<XUITabBar>();
    // Ends at the first number without a tab, so new pages are visited without a change here.
    for (int i = 0; const UIButton* tab = tabs.GetTabButtonUI(i); ++i) {
        Touch(*tab); // What the last page has enlarged may cover the tabs until it's touched.
        World::Frame(1);
        Touch(*tab);
        const SceneObject& pages = *World::FindSceneObject("Grid: Pages");
        ASSERT_TRUE(AwaitThat([&] { return pages.GetTransform().GetChildren()[std::size_t(i)]->GetSceneObject().IsActive(); }))
            << "page " << i;
        // The page before must be gone, or its buttons would be touched again.
        EXPECT_EQ(pages.GetComponentsInChildren<XUIPanelPageBase>().size(), 1u);
        World::Frame(0.02f);
        World::Frame(0.02f);
        const auto buttons = pages.GetComponentsInChildren<UIButton>();
        // A touch can destroy buttons that are still to come. The list is therefore copied into
        // Refs, which turn false when their object is gone.
        for (const Ref<UIButton>& button : std::vector<Ref<UIButton>>(buttons.begin(), buttons.end()))
            if (button && button->GetIsVisibleInHierarchy()) // Some end with the row that they stand in.
                Touch(*button);
        World::Frame(1);
    }
    // GoogleTest evaluates the message only after a failure, when at least one line has been
    // captured for back() to return.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(WidgetGalleryTest, ALineRepeatsWhatThePlayerChanges)
{
    Start("Widgets");
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<XUITabBar>() && World::FindObject<XUIPanelPageBase>(); }));
    World::FindSceneObject("Tab Bar: Pages")->RequireComponent<XUITabBar>().SelectTab(1, false);
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<GalleryPageOptions>() != nullptr; }));
    World::Frame(0.02f);
    const GalleryPageOptions& page = *World::FindObject<GalleryPageOptions>();
    Touch(*page.cyclic->buttonNext->GetUI());
    EXPECT_EQ(page.uiTextBlockChange->GetText(), "de");
    Touch(*page.toggles.at(0)->buttonToggle->GetUI());
    // The line shows just the latest change: "off" has replaced "de".
    EXPECT_EQ(page.uiTextBlockChange->GetText(), "off");
}

} // namespace
