/*
 * Opens the "Cards" page of the "Widgets" program and uses it as a player with one finger would.
 * One test drags a card into a slot and taps it out again; the other scrolls through a thousand
 * cards and counts the elements made for them. Touches are aimed at screen points worked out from
 * the elements, and each is followed by a frame.
 */
#include "exhibits/widgets/GalleryCards.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/widgets/options/XUITabBar.h"

namespace
{

/// A player with a finger, on the page of cards.
class GalleryCardsTest : public ProgramTest
{
protected:
    GalleryCardsTest()
    {
        Start("Widgets");
        AwaitThat([] { return World::FindObject<XUITabBar>() && World::FindObject<XUIPanelPageBase>(); });
        auto& tabs = World::FindSceneObject("Tab Bar: Pages")->RequireComponent<XUITabBar>();
        // SelectTab wants an index, so the name must be among the buttons; otherwise the index
        // would be one past the last.
        tabs.SelectTab(int(std::ranges::find(tabs.buttonNames, "Cards") - tabs.buttonNames.begin()), false);
        AwaitThat([] { return World::FindObject<GalleryPageCards>() != nullptr; });
        page = World::FindObject<GalleryPageCards>();
        Run(2);
    }

    static Vector2 GetPoint(const UIElement& element)
    {
        const Vector3 point = Camera::GetMain()->WorldToScreen(element.GetTransform().GetPosition());
        return {point.x, point.y};
    }
    static void Send(TouchPhase phase, Vector2 point)
    {
        // The same finger each time, so that the events join into one gesture.
        Input::Send(::Touch{.fingerId = 1, .position = point, .phase = phase});
        World::Frame(0.02f);
    }
    // Counts inactive cards too, so one that is merely hidden still weighs.
    std::size_t CountCards() const { return page->uiStackPanel->GetSceneObject().GetComponentsInChildren<GalleryCard>(true).size(); }

    Ref<GalleryPageCards> page;
};

TEST_F(GalleryCardsTest, ACardIsDraggedIntoASlotAndComesBack)
{
    const MetaID id("gallery3");
    const UIElement& card = *page->cards.FindCardElement(id);
    const Vector2 from = GetPoint(card);
    const Vector2 to = GetPoint(page->slots.at(1)->GetUIElement());
    Send(TouchPhase::Began, from);
    Send(TouchPhase::Moved, from); // The way to the first movement doesn't count.
    Run(0.5f);
    // Ten equal steps, the last of which lands on the slot; i = 5 is halfway there.
    for (int i = 1; i <= 10; ++i)
        Send(TouchPhase::Moved, from + (to - from) * (float(i) / 10));
    EXPECT_TRUE(page->ghost->GetSceneObject().IsActive());
    EXPECT_LT(Length(GetPoint(page->ghost->GetUIElement()) - to), 5);
    Send(TouchPhase::Ended, to);
    Run(1);
    EXPECT_FALSE(page->ghost->GetSceneObject().IsActive());
    ASSERT_TRUE(page->slots.at(1)->GetMetaCard());
    EXPECT_EQ(page->slots.at(1)->GetMetaCard()->iID, id);
    EXPECT_EQ(card.GetVisibility(), UIElement::VisibilityType::Collapsed);

    Send(TouchPhase::Began, to);
    Send(TouchPhase::Ended, to);
    Run(1);
    EXPECT_FALSE(page->slots.at(1)->GetMetaCard());
    EXPECT_EQ(card.GetVisibility(), UIElement::VisibilityType::Visible);
}

TEST_F(GalleryCardsTest, ScrollingLeavesNothingBehind)
{
    ASSERT_EQ(page->cards.GetCardCount(true, true, false), 1000);
    const auto scroll = [&](int lines) {
        for (int i = 0; i < lines; ++i) {
            // One line is 126 units and is given eight frames, 0.16 seconds.
            page->uiScrollViewer->SetTargetPosition(page->uiScrollViewer->GetScrollPosition() - Vector2{0, 126}, true);
            for (int frame = 0; frame < 8; ++frame)
                World::Frame(0.02f);
        }
    };
    scroll(14);
    const std::size_t afterHundred = CountCards();
    scroll(140);
    // After ten times as many lines there may be no more elements than before, so those that leave
    // the view have to be reused or removed.
    EXPECT_LE(CountCards(), afterHundred);
    const UICardGroup& missing = *page->cards.FindGroup("missing");
    EXPECT_TRUE(page->cards.GetIsVisibleOnScreen(missing.GetCardFIDs().back()->miniCard, true));
}

} // namespace
