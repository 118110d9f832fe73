#include "ui/render/UIShapedBorder.h"

#include "engine/graphics/Camera.h"
#include "tests/support/PictureTest.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"

TEST(UIShapedBorderTest, LeavesRoomForItsLine)
{
    const Interface ui;
    auto& border = UIElement::Create<UIShapedBorder>(ui.root);
    auto& child = UIElement::Create<UIElement>(&border);
    border.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    border.SetPadding({1, 1, 0, 0});
    child.SetWidth(20);
    for (const auto& [weight, width] : {std::pair{2.5f, 26.f}, {3.5f, 30.f}}) {
        border.SetLineWeight(weight);
        World::Frame(0.1f);
        EXPECT_EQ(border.GetRenderSize().width, width);
    }
    border.SetRadius({8, 2, 3, 4});
    EXPECT_EQ(border.GetRadius(), (Vector4{8, 2, 3, 4}));
    border.SetShape(UIShapedBorder::ShapeType::RoundedRectangle);
    EXPECT_EQ(border.GetRadius(), (Vector4{8, 8, 8, 8}));
}

using UIShapedBorderPictureTest = PictureTest;

/// Outlined, filled, and cut by a window.
TEST_F(UIShapedBorderPictureTest, DrawsRoundCorners)
{
    UIManager::Create();
    auto& canvas = UIElement::Create<UICanvas>(&UIElement::Create<UIRoot>());
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = height / 2.0f;
    camera.GetTransform().SetLocalPosition({width / 2.0f, -height / 2.0f, -100});
    for (int i = 0; i < 3; ++i) {
        auto& window = UIElement::Create<UIDecorator>(&canvas);
        window.SetOffsetXY({float(5 + i * 52), 5});
        window.SetWidth(46);
        window.SetHeight(86);
        window.SetClipContents(i == 2);
        auto& border = UIElement::Create<UIShapedBorder>(&window);
        border.SetType(i == 1 ? UIShapedBorder::BorderType::Filled : UIShapedBorder::BorderType::Outline);
        border.SetRadius({4, 10, 20, 0});
        border.SetColour({1, 0.8f, 0.3f, 1});
        border.SetPivot({0, 1});
        border.SetOffset(i == 2 ? Vector2{-10, -15} : Vector2{});
    }
    ExpectFrame("ui/render/ShapedBorders.png");
}
