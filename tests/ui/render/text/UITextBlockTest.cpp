#include "ui/render/text/UITextBlock.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/render/text/TextScreen.h"
#include "ui/framework/element/UIDecorator.h"
#include "ui/text/TextManager.h"

namespace
{

class UITextBlockTest : public TextScreen
{
};

} // namespace

TEST_F(UITextBlockTest, MarkupAlignmentAndWrapping)
{
    using Horizontal = UITextBlock::TextHorizontalAlignmentType;
    using Vertical = UITextBlock::TextVerticalAlignmentType;
    style.font.boldStyle = &CreateStyle("DejaVuSans-Bold");
    Add("Plain, <b>bold</>, <#FFC030>golden, <#8040FF40>half seen</></>, <s1.5>large</> and <<b>escaped>.", {8, 4, 552, 30});
    const std::string text = "The range opens at nine. Bring your own scope.<br>Last line";
    const std::array horizontals{Horizontal::Left, Horizontal::Center, Horizontal::Right};
    for (int i = 0; i < 3; ++i) {
        UITextBlock& block = Add(text, {8 + 184.f * i, 40, 176, 160});
        block.SetTextHorizontalAlignment(horizontals[i]);
        block.SetTextVerticalAlignment(std::array{Vertical::Top, Vertical::Center, Vertical::Bottom}[i]);
    }
    UITextBlock& outlined = Add("Outlined \U0001F600\U0001F1EF\U0001F1F5", {8, 210, 270, 40});
    outlined.SetFontScale(1.6f);
    outlined.SetMaterialOutline(true);
    outlined.SetFontSecondaryColour({0.6f, 0, 0, 1});

    auto& window = UIElement::Create<UIDecorator>(&canvas);
    window.SetOffsetXY({290, 210});
    window.SetWidth(120);
    window.SetHeight(20);
    window.SetClipContents(true);
    UITextBlock& clipped = Add("Seen through a narrow window", {0, 0, 300, 60});
    clipped.SetFontScale(1.6f);
    window.AddChild(&clipped);
    ExpectScreen("ui/render/text/pictures/MarkupAlignmentAndWrapping.png");
}

TEST_F(UITextBlockTest, ShowsItsKeyOrItsText)
{
    UITextBlock& block = Add("raw", {0, 0, 100, 30});
    block.SetTextManagerMessage("TX_TAP");
    EXPECT_EQ(block.GetRichTextStrippedText(), "raw") << "No language is loaded.";
    TextManager::Load(R"({"en": {"TX_TAP": "<b>Tap</> here"}})");
    EXPECT_EQ(block.GetRichTextStrippedText(), "Tap here");
    block.SetTextManagerMessage("TX_NEW");
    EXPECT_EQ(block.GetRichTextStrippedText(), "TX_NEW");
    block.SetText("raw");
    EXPECT_EQ(block.GetRichTextStrippedText(), "raw");
}

/// Texts that look alike are drawn together; one that changes its outline alone doesn't change the others.
TEST_F(UITextBlockTest, SharesItsMaterialWithTextsOfTheSameLook)
{
    UITextBlock& a = Add("a", {0, 0, 100, 30});
    UITextBlock& b = Add("b", {0, 40, 100, 30});
    World::Frame(0.1f);
    const auto materialOf = [](const UITextBlock& block) { return block.GetSceneObject().GetComponent<MeshRenderer>()->GetMaterial(); };
    ASSERT_TRUE(materialOf(a));
    EXPECT_EQ(materialOf(a), materialOf(b));
    constexpr Color red{1, 0, 0, 1};
    a.SetMaterialOutline(true);
    b.SetMaterialOutline(true);
    b.SetFontSecondaryColour(red);
    World::Frame(0.1f);
    EXPECT_NE(materialOf(a), materialOf(b));
    EXPECT_EQ(materialOf(a)->GetColor("_OutlineColor"), Color::black);
    EXPECT_EQ(materialOf(b)->GetColor("_OutlineColor"), red);
    b.SetFontSecondaryColour(Color::black);
    EXPECT_EQ(materialOf(a), materialOf(b));
}
