/*
 * Checks how a text block turns what it is given into what is shown: markup, keys of the text
 * manager, direction of writing, images among letters, and the material it shares with others.
 * Most tests make a block, change it, let a frame pass and then read its display letters, which
 * Display joins into one string from left to right. Others compare the screen with a stored
 * picture or with an earlier one of the same test. What a block shows also depends on things it
 * shares, such as the loaded language, the sprite atlases and the font atlas, and several tests
 * change those while the block itself is left alone.
 */
#include "ui/render/text/UITextBlock.h"

#include "engine/Utf8.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/render/text/TextScreen.h"
#include "ui/framework/element/UIDecorator.h"
#include "ui/render/text/UIFontManager.h"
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
    // The tag <b> takes its letters from this style, so it has to be set before the first text is
    // laid out.
    style.font.boldStyle = &CreateStyle("DejaVuSans-Bold");
    // Tags can stand within each other, and </> closes the innermost: behind "half seen" the text
    // is golden until the next one. A doubled < shows the sign itself and opens no tag.
    Add("Plain, <b>bold</>, <#FFC030>golden, <#8040FF40>half seen</></>, <s1.5>large</> and <<b>escaped>.", {8, 4, 552, 30});
    const std::string text = "The range opens at nine. Bring your own scope.<br>Last line";
    const std::array horizontals{Horizontal::Left, Horizontal::Center, Horizontal::Right};
    for (int i = 0; i < 3; ++i) {
        UITextBlock& block = Add(text, {8 + 184.f * i, 40, 176, 160});
        block.SetTextHorizontalAlignment(horizontals[i]);
        // The same i picks both alignments, so three blocks show left with top, centre with
        // centre, and right with bottom.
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
    // The text has 300 by 60 and the window 120 by 20, so most of it has to be cut off. The place
    // is counted from the window once the text is its child.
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
    // The block isn't touched here. It has to find the text of its key by itself when a language
    // arrives.
    TextManager::Load(R"({"en": {"TX_TAP": "<b>Tap</> here"}})");
    EXPECT_EQ(block.GetRichTextStrippedText(), "Tap here");
    // A language is loaded now but doesn't have this key, so the key itself is shown, unlike
    // above, where the old text stayed.
    block.SetTextManagerMessage("TX_NEW");
    EXPECT_EQ(block.GetRichTextStrippedText(), "TX_NEW");
    // A text set directly ends the use of the key, though the language is still loaded.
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
    // Without this, two blocks that have no material at all would count as equal below.
    ASSERT_TRUE(materialOf(a));
    EXPECT_EQ(materialOf(a), materialOf(b));
    constexpr Color red{1, 0, 0, 1};
    a.SetMaterialOutline(true);
    b.SetMaterialOutline(true);
    // Both have an outline, but only b gets another colour. If b changed the shared material
    // instead of taking another one, a would turn red as well, which the check of a's colour would
    // show.
    b.SetFontSecondaryColour(red);
    World::Frame(0.1f);
    EXPECT_NE(materialOf(a), materialOf(b));
    EXPECT_EQ(materialOf(a)->GetColor("_OutlineColor"), Color::black);
    EXPECT_EQ(materialOf(b)->GetColor("_OutlineColor"), red);
    b.SetFontSecondaryColour(Color::black);
    // No frame has passed since the colour was set back: the block has to return to the shared
    // material at once.
    EXPECT_EQ(materialOf(a), materialOf(b));
}

TEST_F(UITextBlockTest, Languages)
{
    float y = 4;
    // Each text asks something else of the shaping: several alphabets in one line, signs without
    // spaces, joined letters from right to left with numbers and brackets among them, marks above
    // and below, and emoji made of several code points.
    for (const char* text : {"“Schütze” — Ελληνικά, Русский", "日本語の文字と한국어", "مرحبا بالعالم (12) Tolvo", "שלום [עולם] 123 abc",
                             "สวัสดีชาวโลก ที่นี่", "नमस्ते दुनिया की किताब", "👨‍👩‍👧‍👦 👍🏽 é ﷺ"}) {
        UITextBlock& block = Add(text, {8, y, 552, 40});
        block.SetFontScale(1.5f);
        y += 44;
    }
    ExpectScreen("ui/render/text/pictures/Languages.png");
}

namespace
{

/// The letters as they stand from left to right.
std::string Display(const UITextBlock& block)
{
    std::string display;
    // Takes the letters that aren't drawn as well, so line breaks and the marks of isolated parts
    // appear in the string. An image appears as the sign U+0011.
    for (const TextCodepoint& letter : block.GetTextCodepointsDisplay())
        AppendCodePoint(display, char32_t(letter.character));
    return display;
}

} // namespace

TEST_F(UITextBlockTest, KeepsWhatIsToBeSeenOfItsLines)
{
    UITextBlock& block = Add("", {0, 0, 500, 300});
    // Spaces at the end of a line go, but a text of nothing but spaces keeps one. A "\n" at the
    // end stays while a <br> there goes. Tabs and other control signs are dropped. The last text
    // is written in two pieces because "\x1Fb" would be read as a single number.
    const std::pair<std::string_view, std::string_view> cases[] = {{"a   \nb  ", "a\nb"},
                                                                   {"a\n", "a\n"},
                                                                   {"a<br>", "a"},
                                                                   {"a<br>b\n\nc", "a\nb\n\nc"},
                                                                   {"   ", " "},
                                                                   {"\ta\r\x1\x1F"
                                                                    "b",
                                                                    "ab"}};
    for (const auto& [text, expected] : cases) {
        block.SetText(std::string(text));
        World::Frame(0);
        EXPECT_EQ(Display(block), expected) << text;
    }
    block.SetTextWithCaretCursor("a  ", 2, 2, Color::white);
    World::Frame(0);
    EXPECT_EQ(Display(block), "a  ") << "Who types sees the caret behind his spaces.";
    // The caret has to go first, since trailing spaces are kept as long as it is there.
    block.RemoveCaretCursor();
    block.SetText("a   \nb");
    // Spaces at the end of a line are dropped for the sake of wrapping; without wrapping they
    // stay.
    block.SetWrappingMode(UITextBlock::WrappingModeType::None);
    World::Frame(0);
    EXPECT_EQ(Display(block), "a   \nb");
    block.SetRichTextFormat(false);
    // With the format off, the first <b> is shown as plain text. The sign U+0012 isn't shown
    // itself and switches markup on, so the second <b> is a tag again.
    block.SetText("<b>x\x12<b>y");
    World::Frame(0);
    EXPECT_EQ(Display(block), "<b>xy") << "Markup counts from the sign on.";
}

TEST_F(UITextBlockTest, RunsAsItsLettersDo)
{
    using Direction = UITextBlock::TextDirectionType;
    UITextBlock& block = Add("", {0, 0, 500, 300});
    struct Case {
        std::string text;
        Direction direction;
        std::string display;
        bool baseRTL;
    };
    // With Auto, the first letter that has a direction decides for the whole text: the Hebrew one
    // in front puts the exclamation mark at the left end, while a given direction overrules it.
    // Display goes from left to right, so Hebrew words appear reversed in the expected strings,
    // and the sign U+001F doesn't appear at all.
    const Case cases[] = {
        {"abc (1)", Direction::Auto, "abc (1)", false},    {"abc!", Direction::RightToLeft, "!abc", true},
        {"אב ab!", Direction::Auto, "!ab בא", true},       {"אב ab!", Direction::LeftToRight, "בא ab!", false},
        {"אב\n12!", Direction::Auto, "בא\n!12", true}, // The second line has no direction of its own.
        {"אב\x1F: 12!", Direction::Auto, "!12 :בא", true},
    };
    for (const Case& each : cases) {
        block.SetTextDirection(each.direction);
        block.SetText(each.text);
        World::Frame(0);
        EXPECT_EQ(Display(block), each.display) << each.text;
        EXPECT_EQ(block.GetBaseRTL(), each.baseRTL) << each.text;
    }
    // EscapeTags puts the name between isolating marks. By the usual Unicode rule such a part has
    // no say in the direction of the text, and ": 12!" has none of its own, so the text would run
    // from left to right. The answer is read without a frame in between.
    block.SetText(UITextBlock::EscapeTags("אב", true) + "\x1F: 12!");
    EXPECT_TRUE(block.GetBaseRTL()) << "The name counts also if it's isolated.";
}

TEST_F(UITextBlockTest, NamesDontTurnWhatFollows)
{
    // The names carry signs that steer the direction: one closes the isolation and then turns the
    // text, one just turns it, and one opens a part of its own. Left in, they would reach the
    // words behind the name.
    for (const char* name : {"\u2069\u202Eevil", "\u202Eevil", "\u2067evil"}) {
        const UITextBlock& block = Add("[" + UITextBlock::EscapeTags(name, true) + "] wins 12", {0, 0, 500, 40});
        World::Frame(0);
        // The same for all three: the signs are gone, the name stands within its own pair of
        // marks, and "wins 12" keeps its order.
        EXPECT_EQ(Display(block), "[\u2068evil\u200B\u2069] wins 12");
    }
}

/// The font puts the dots on the digit, which is shown as it is: so that all digits look alike.
TEST_F(UITextBlockTest, MarksOnDigits)
{
    const UITextBlock& block = Add("Ж1\u0308", {0, 0, 100, 30});
    World::Frame(0);
    const std::span<const TextCodepoint> letters = block.GetTextCodepointsDisplay();
    // Letter, digit and mark stay three entries, which the indices below count on.
    ASSERT_EQ(letters.size(), 3);
    EXPECT_TRUE(letters[1].Has(CharType::Digit) && !letters[1].Has(CharType::Shaped));
    EXPECT_TRUE(letters[2].Has(CharType::Mark) && letters[2].IsDrawn());
    // The mark has a glyph of its own and isn't a part of the digit's.
    EXPECT_NE(letters[2].characterInfo.charID, letters[1].characterInfo.charID);
}

TEST_F(UITextBlockTest, SqueezesPartsWithoutLineBreaks)
{
    // The limit of 1000 is far more than the words need, so this gives their natural width.
    UITextBlock& block = Add("<!1000>wide as it is</>", {0, 0, 500, 300});
    World::Frame(0);
    const float width = block.GetLineInfoDisplay()[0].width;
    // Half of the natural width gives a scale of 0.5, also for the slanted word within. The x
    // behind the part keeps its scale of 1. The limit is cut to a whole number, so the scale is
    // only near 0.5.
    block.SetText(fmt::format("<!{}>wide <i>as</> it is</>x", int(width / 2)));
    World::Frame(0);
    for (const TextCodepoint& letter : block.GetTextCodepointsDisplay())
        EXPECT_NEAR(block.GetFormat(letter).scale, letter.character == 'x' ? 1 : 0.5f, 0.03f);
}

TEST_F(UITextBlockTest, ImagesStandAmongLetters)
{
    auto& atlas = World::CreateAsset<UIAtlas>();
    atlas.AddNewSprite("Star");
    auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    // Twice as wide as high, which is where the factor of 2 for the width of the star comes from.
    material.SetTexture("_MainTex", &World::CreateAsset<Texture2D>(32, 16, Texture2D::Format::RedGreen));
    atlas.GetActiveLOD().material = &material;
    UITextBlock& block = Add("a<?Star>b<?Missing>c", {0, 0, 500, 300});
    World::Frame(0);
    // A sprite that isn't found leaves U+FFFD in its place, so the gap can be seen. The string is
    // written in pieces because the letter behind "\x11" would be read as a part of the number.
    EXPECT_EQ(Display(block), "a\x11"
                              "b\uFFFD"
                              "c");
    const CharInformation& star = block.GetTextCodepointsDisplay()[1].characterInfo;
    const float capHeight = style.font.GetFontInfo()->tmCapHeight;
    // A little higher than the capitals, and centred on them. With a capital height of 20 the star
    // is 25 high and starts at -22.5, so its middle is at -22.5 + 12.5 = -10; heights above the
    // base line are negative.
    EXPECT_FLOAT_EQ(star.h, capHeight * 1.25f);
    EXPECT_FLOAT_EQ(star.w, star.h * 2);
    EXPECT_FLOAT_EQ(star.offsetY + star.h / 2, -capHeight / 2);

    // Behind a word, it is as wide as that.
    block.SetText("<?Star:e2>word</>");
    World::Frame(0);
    const std::span<const TextCodepoint> letters = block.GetTextCodepointsDisplay();
    float width = 0;
    for (const TextCodepoint& letter : letters)
        width += letter.characterInfo.advanceX;
    // The 2 of the tag is added on both sides: the image starts 2 before the word and is 4 wider
    // than it.
    EXPECT_NEAR(letters[0].characterInfo.w, width + 4, 0.5f);
    EXPECT_EQ(letters[0].characterInfo.offsetX, -2);
}

TEST_F(UITextBlockTest, ImagesComeWithTheirAtlas)
{
    // There is no atlas yet. The text isn't set again in this test, so the block has to notice by
    // itself what arrives later.
    UITextBlock& block = Add("a<?Star>b", {0, 0, 500, 300});
    World::Frame(0);
    EXPECT_EQ(Display(block), "a\uFFFDb");
    auto& atlas = World::CreateAsset<UIAtlas>();
    atlas.AddNewSprite("Star");
    World::Frame(0);
    const auto hasPicture = [&] { return block.GetTextCodepointsDisplay()[1].characterInfo.HasGlyph(); };
    // The sprite is known by now, but without a material it has no picture.
    EXPECT_FALSE(hasPicture());
    auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    material.SetTexture("_MainTex", &World::CreateAsset<Texture2D>(32, 16, Texture2D::Format::RedGreen));
    atlas.GetActiveLOD().material = &material;
    // The text was laid out before the material came, so the atlas has to be told to take it up.
    // Where the atlas is complete before the text is made, as in the test above, this isn't
    // needed.
    atlas.ForceLoadMaterial();
    World::Frame(0);
    EXPECT_TRUE(hasPicture());
}

/// The atlas is full, or the screen has another size: the letters come again from other places.
TEST_F(UITextBlockTest, LooksTheSameAfterTheAtlasWasEmptied)
{
    Add("Later letters come first now", {8, 8, 400, 30});
    // The letters of the first text enter the font atlas before the others are asked for. Once it
    // is emptied, all texts ask together, and the letters get other places in it.
    World::Frame(0);
    Add("Ζωή", {8, 40, 400, 30}).SetFontScale(2);
    Add("👍 emoji", {8, 80, 400, 30});
    World::Frame(0);
    World::Frame(0);
    const Image before = camera.target->ReadPixels();
    UIFontManager::Instance()->ForceDelayedFontChange();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
    // Gives the texts some frames to ask for their letters again and to be drawn anew.
    for (int i = 0; i < 3; ++i)
        World::Frame(0);
    // Compared without tolerance: a letter shifted by a part of a pixel would already show.
    EXPECT_EQ(camera.target->ReadPixels().pixels, before.pixels);
}
