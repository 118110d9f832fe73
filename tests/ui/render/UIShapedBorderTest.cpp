/*
 * Checks the size, the radii and the look of UIShapedBorder. The first test reads the values back
 * from the element after a frame has laid it out, and the second compares three drawn borders with
 * a stored picture.
 */
#include "ui/render/UIShapedBorder.h"

#include "tests/ui/render/CanvasPictureTest.h"

TEST(UIShapedBorderTest, LeavesRoomForItsLine)
{
    const Interface ui;
    auto& border = UIElement::Create<UIShapedBorder>(ui.root);
    auto& child = UIElement::Create<UIElement>(&border);
    border.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    border.SetPadding({1, 1, 0, 0});
    child.SetWidth(20);
    // The child takes 20 and the padding 2. At a weight of 2.5 the line adds 2 on each side, which
    // makes 26; at 3.5 it adds 4 on each side, which makes 30. Halves thus go to the even
    // neighbour.
    for (const auto& [weight, width] : {std::pair{2.5f, 26.f}, {3.5f, 30.f}}) {
        border.SetLineWeight(weight);
        World::Frame(0.1f);
        EXPECT_EQ(border.GetRenderSize().width, width);
    }
    border.SetRadius({8, 2, 3, 4});
    EXPECT_EQ(border.GetRadius(), (Vector4{8, 2, 3, 4}));
    // With this shape all corners take the first radius, 8, in place of their own.
    border.SetShape(UIShapedBorder::ShapeType::RoundedRectangle);
    EXPECT_EQ(border.GetRadius(), (Vector4{8, 8, 8, 8}));
}

using UIShapedBorderPictureTest = CanvasPictureTest;

/// Outlined, filled, and cut by a window.
TEST_F(UIShapedBorderPictureTest, DrawsRoundCorners)
{
    for (int i = 0; i < 3; ++i) {
        auto& window = Add<UIDecorator>({float(5 + i * 52), 5, 46, 86});
        window.SetClipContents(i == 2);
        auto& border = UIElement::Create<UIShapedBorder>(&window);
        border.SetType(i == 1 ? UIShapedBorder::BorderType::Filled : UIShapedBorder::BorderType::Outline);
        border.SetRadius({4, 10, 20, 0});
        border.SetColour({1, 0.8f, 0.3f, 1});
        border.SetPivot({0, 1});
        // Pushes the third border out of its window to the left and the top, where it is cut.
        border.SetOffset(i == 2 ? Vector2{-10, -15} : Vector2{});
    }
    ExpectFrame("ui/render/ShapedBorders.png");
}
