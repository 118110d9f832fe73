#include "tests/ui/framework/Probe.h"

TEST(UIElementTest, IsPlacedInItsParent)
{
    struct Case {
        const char* name;
        UIElement::HorizontalAlignmentType alignment;
        float width, content;
        RectOffset margin;
        float wantedOffset, wantedWidth;
    };
    using enum UIElement::HorizontalAlignmentType;
    // The root is 1136 wide.
    for (const Case& each :
         {Case{"left", Left, NAN, 100, {10, 6, 0, 0}, 10, 100}, Case{"right", Right, NAN, 100, {10, 6, 0, 0}, 1030, 100},
          Case{"centre", Center, 300, 100, {}, 418, 300}, Case{"stretched", Stretch, NAN, 100, {10, 6, 0, 0}, 10, 1120},
          Case{"stretched with a width", Stretch, 136, 0, {}, 500, 136}, Case{"too wide", Stretch, 2000, 0, {}, 0, 2000}}) {
        SCOPED_TRACE(each.name);
        const Interface ui;
        auto& probe = UIElement::Create<Probe>(ui.root);
        probe.content = {each.content, 20};
        probe.SetHorizontalAlignment(each.alignment);
        probe.SetWidth(each.width);
        probe.SetMargin(each.margin);
        World::Frame(0.1f);
        EXPECT_FLOAT_EQ(probe.GetRenderOffset().x, each.wantedOffset);
        EXPECT_FLOAT_EQ(probe.GetRenderSize().width, each.wantedWidth);
        const float middle = each.wantedOffset + each.wantedWidth / 2 - 568;
        EXPECT_FLOAT_EQ(probe.GetTransform().GetLocalPosition().x, middle);
    }
}
