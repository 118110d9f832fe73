/*
 * Checks what a text block draws. Some tests compare the screen with a stored picture, some read
 * corners or texture coordinates from the mesh, and the last compares the pixels with and without
 * a clipping window. Those that read the mesh or the pixels themselves run a frame first, since
 * the block is built or changed just before. They count on four corners for each drawn letter, in
 * the order of the display letters, with none for spaces and line breaks.
 */
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/render/text/TextScreen.h"
#include "ui/framework/element/UIDecorator.h"

namespace
{

using Horizontal = UITextBlock::TextHorizontalAlignmentType;
using Vertical = UITextBlock::TextVerticalAlignmentType;
using Orientation = UITextBlock::TextOrientationType;

// Provides what the texts of these tests need besides letters: sprites to stand in a line, and a
// small texture that also serves as the pattern within letters.
class UITextBlockMeshTest : public TextScreen
{
protected:
    /// A picture with another colour in each corner.
    static Texture2D& CreateTexture()
    {
        auto& texture = World::CreateAsset<Texture2D>(2, 2, Texture2D::Format::Color);
        // Four bytes for each of the 2 * 2 pixels make 16. Another size of the texture needs
        // another length here.
        constexpr std::array<std::uint8_t, 16> pixels{255, 80, 80, 255, 80, 255, 80, 255, 90, 120, 255, 255, 255, 255, 80, 255};
        texture.SetPixels(0, 0, 2, 2, pixels);
        return texture;
    }

    static UIAtlas& CreateAtlas()
    {
        auto& atlas = World::CreateAsset<UIAtlas>();
        // Sprites are numbered in the order they are added, so the 1 and 2 below mean the second
        // and third name. A change of the order has to be made there too.
        for (const char* name : {"Plain", "Mirrored", "Framed"})
            atlas.AddNewSprite(name);
        // The info replaces the whole entry, so it has to bring the name again; the tags in the
        // texts find a sprite by it.
        atlas.SetSpriteInfo(1, {.name = "Mirrored", .mirrorHorizontally = true});
        atlas.SetSpriteInfo(2, {.name = "Framed", .borderLeft = 0.5f, .borderRight = 0.5f});
        auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
        material.SetTexture("_MainTex", &CreateTexture());
        // Without a material the sprites have names but no picture to draw.
        atlas.GetActiveLOD().material = &material;
        return atlas;
    }
};

} // namespace

TEST_F(UITextBlockMeshTest, Orientations)
{
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) {
            // Columns are 142 apart and blocks 134 wide, which leaves 8 between them; rows are 106
            // apart with a height of 100. So turned texts of neighbours stay apart in the picture.
            const Rect place{4 + 142.f * column, 4 + 106.f * row, 134, 100};
            UITextBlock& block = Add("The <i>range</> opens at <#FFC030>nine</>", place);
            // Column and row are used as the values of the enums. The stored picture therefore
            // depends on their order: another order changes what stands where.
            block.SetTextOrientation(Orientation(column));
            block.SetTextHorizontalAlignment(Horizontal(row));
            block.SetTextVerticalAlignment(Vertical(row));
        }
    ExpectScreen("ui/render/text/pictures/Orientations.png");
}

TEST_F(UITextBlockMeshTest, ImagesCaretAndAlignment)
{
    // The returned atlas isn't needed, because the tags name just the sprites.
    CreateAtlas();
    Add("Plain <?Plain>, mirrored <?Mirrored>, <#40FF40>tinted <?Plain:c></> and framed <?Framed:e4:n>word</>", {8, 4, 552, 60})
        .SetFontScale(1.2f);
    UITextBlock& justified = Add("All these words are spread from the left side to the right one, except the last", {8, 70, 200, 100});
    justified.SetTextHorizontalAlignment(Horizontal::Justify);
    // The same digits stand twice side by side, and the spacing is set on this block alone. The
    // picture shows the difference between 1 and 8 with it and without it.
    UITextBlock& digits = Add("111.111\n888.888", {230, 70, 120, 60});
    digits.SetFontSpacing(UIFont::FontSpacing::ForcedProportionalNumericOnly);
    Add("111.111\n888.888", {360, 70, 120, 60});

    UITextBlock& typed = Add("", {8, 180, 200, 30});
    typed.SetTextWithCaretCursor("Name", 2, 2, {1, 0.2f, 0.2f, 1});
    // An empty text has no letter beside which the caret could stand. It has to show all the same,
    // at the place the alignment gives.
    UITextBlock& empty = Add("", {220, 180, 100, 30});
    empty.SetTextHorizontalAlignment(Horizontal::Center);
    empty.SetTextWithCaretCursor("", 2, 2, {1, 0.2f, 0.2f, 1});
    // Here the letters run from right to left, and the caret has to be placed among them
    // accordingly.
    UITextBlock& hebrew = Add("", {330, 180, 100, 30});
    hebrew.SetTextWithCaretCursor("שלום", 2, 2, {1, 0.2f, 0.2f, 1});

    // A style of its own, so that size, outline and shadow don't touch the other texts in the
    // picture.
    UIFontStyle& large = CreateStyle("NotoNaskhArabic-Regular");
    large.font.dynamicFontSizeSD = 48;
    large.font.outlineSize = 3;
    large.font.dropShadowSize = 0;
    UITextBlock& arabic = Add("السلام عليكم بسم", {8, 220, 400, 90});
    arabic.SetFontStyle(&large);
    arabic.SetMaterialOutline(true); // It must show no seams between joined letters.
    arabic.SetFontSecondaryColour({0.7f, 0, 0, 1});
    ExpectScreen("ui/render/text/pictures/ImagesCaretAndAlignment.png");
}

TEST_F(UITextBlockMeshTest, JustifiedLinesFillTheirWidth)
{
    constexpr float lineWidth = 140;
    // One space, two spaces, a part that may not be broken or is squeezed to 90, and a text that
    // runs from right to left: in each of them the spare width is spread in another way.
    for (const char* text : {"one two three four five six seven", "one  two  three  four  five  six  seven",
                             "one <!90>two three</> four five six", "אחת  שתיים  שלוש  ארבע  חמש  שש  שבע"}) {
        UITextBlock& block = Add(text, {0, 0, lineWidth, 300});
        block.SetTextHorizontalAlignment(Horizontal::Justify);
        World::Frame(0);
        // The corners are relative to the middle of the block, so with a width of 140 its sides
        // are at -70 and 70.
        const std::span<const Vector3> vertices = block.GetSceneObject().GetComponent<MeshFilter>()->mesh->GetVertices();
        // Runs on through all lines. It moves by four for each drawn letter and must pass the
        // letters of the last line as well, or the next line would read the corners of another.
        std::size_t vertex = 0;
        for (const TextLineInfo& line : block.GetLineInfoDisplay()) {
            // Both start beyond the opposite side, 140 and -140 against 70 and -70, so the first
            // corner replaces them.
            float left = lineWidth, right = -lineWidth;
            for (int i = line.startIndex; i <= line.endIndex; ++i)
                if (block.GetTextCodepointsDisplay()[i].IsDrawn())
                    for (const std::size_t end = vertex + 4; vertex < end; ++vertex) {
                        left = std::min(left, vertices[vertex].x);
                        right = std::max(right, vertices[vertex].x);
                    }
            // A line that ends with the text isn't spread and keeps its own width, so there is
            // nothing to check on it.
            if (line.lineBreak) {
                EXPECT_NEAR(left, -lineWidth / 2, 0.1f) << text;
                EXPECT_NEAR(right, lineWidth / 2, 0.1f) << text;
            }
        }
        // Makes sure that the text wraps. If it fitted one line, the checks in the loop would be
        // skipped and the test would pass without having tested anything.
        EXPECT_TRUE(block.GetLineInfoDisplay()[0].lineBreak);
    }
}

TEST_F(UITextBlockMeshTest, Patterns)
{
    using enum UITextBlock::TextureMappingType;
    auto& patterned = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/PatternedText"));
    patterned.SetTexture("_MainTex2", &CreateTexture());
    patterned.SetKeywords({"MULTICOLOUR_TEXT"});
    float y = 4;
    // The texture has another colour in each corner, so the picture shows how far the pattern
    // reaches: over one letter, one line or the whole text. Lines of unequal length make the last
    // two differ.
    for (const auto mapping : {Character, Line, Paragraph}) {
        UITextBlock& block = Add("WWWWW WW\nWWW", {8, y, 400, 90});
        block.SetFontScale(2);
        block.SetOverrideMaterial(&patterned);
        block.SetHorizontalMapping(mapping);
        block.SetVerticalMapping(mapping);
        y += 104;
    }
    ExpectScreen("ui/render/text/pictures/Patterns.png");
}

TEST_F(UITextBlockMeshTest, LinesHaveAPatternEachAlsoWhereTheyAreJustified)
{
    auto& patterned = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/PatternedText"));
    patterned.SetTexture("_MainTex2", &CreateTexture());
    // Neither line is broken for want of room, so neither is spread, though the block is
    // justified.
    UITextBlock& block = Add("W\nW", {8, 4, 400, 90});
    block.SetOverrideMaterial(&patterned);
    block.SetTextHorizontalAlignment(Horizontal::Justify);
    block.SetVerticalMapping(UITextBlock::TextureMappingType::Line);
    World::Frame(0);
    const auto places = block.GetSceneObject().GetComponent<MeshFilter>()->mesh->GetUvs2();
    // Two letters with four corners each; the line break between them has none. The test stops
    // here if that isn't so, because index 4 is read next.
    ASSERT_EQ(places.size(), 8);
    // The first corner of each W. Were the pattern laid over the whole text, the second line would
    // begin at another height in it.
    EXPECT_EQ(places[0], places[4]);
}

TEST_F(UITextBlockMeshTest, DigitsOfACounterStayInPlaceOnTheGrid)
{
    // Set on the style before the blocks are made, so that they are laid out on the grid from the
    // start.
    style.font.gridAlign = UIFont::GridAlignType::Round;
    std::set<float> distances;
    for (const char digit : std::string_view("0123456789")) {
        UITextBlock& block = Add(std::string(3, digit), {8, 4, 400, 90});
        block.SetFontSpacing(UIFont::FontSpacing::ForcedProportionalNumericOnly);
        World::Frame(0);
        const auto vertices = block.GetSceneObject().GetComponent<MeshFilter>()->mesh->GetVertices();
        // Corners 4 and 8 belong to the second and third digit. As both are the same digit, its
        // own place within its width cancels out, and the distance between digits remains.
        // Rounding to hundredths keeps tiny differences apart from real ones: 12.001 and 12.004
        // both give 1200.
        distances.insert(std::round((vertices[8].x - vertices[4].x) * 100));
    }
    // A set keeps equal values once, so one entry means that the ten digits are equally far apart.
    EXPECT_EQ(distances.size(), 1);
}

/// What a window shows of a text is the same that can be seen without the window.
TEST_F(UITextBlockMeshTest, ClippedTextEqualsThatPartOfTheWhole)
{
    CreateAtlas();
    auto& window = UIElement::Create<UIDecorator>(&canvas);
    const Rect area{100, 60, 300, 170};
    window.SetOffsetXY({area.x, area.y});
    window.SetWidth(area.width);
    window.SetHeight(area.height);
    float y = -20;
    for (const Orientation orientation : {Orientation::Normal, Orientation::Left, Orientation::UpsideDown}) {
        // The block reaches from -60 to 320 in a window 300 wide, and the first one starts 20
        // above it, so letters and images are cut at its sides and not just left out. Slanted
        // letters, images, an emoji and Hebrew have to be cut right in each orientation.
        UITextBlock& block = Add("<i>Slanted</> and <?Mirrored> <?Plain> \U0001F600 שלום 12 ab", {-60, y, 380, 90});
        block.SetFontScale(1.7f);
        block.SetTextOrientation(orientation);
        window.AddChild(&block);
        y += 70;
    }
    World::Frame(0);
    // Taken while the window doesn't clip yet. Nothing but the clipping changes between the two
    // pictures.
    const Image whole = camera.target->ReadPixels();
    window.SetClipContents(true);
    World::Frame(0);
    const Image clipped = camera.target->ReadPixels();
    // The left and upper sides belong to the window, the right and lower ones don't: x from 100 to
    // 399 and rows from 60 to 229.
    const auto isInside = [&](int x, int row) {
        return x >= area.x && x < area.x + area.width && row >= area.y && row < area.y + area.height;
    };
    int different = 0, seen = 0;
    for (int row = 0; row < height; ++row)
        for (int x = 0; x < width; ++x)
            for (int part = 0; part < 3; ++part) {
                // A pixel has four bytes. The loop takes the three of its colour and leaves out
                // the fourth.
                const std::size_t index = std::size_t((row * width + x) * 4 + part);
                // Outside the window nothing may be seen, so the background is expected there. The
                // first pixel of the picture shows it, since that corner is outside the window.
                const int expected = isInside(x, row) ? whole.pixels[index] : clipped.pixels[0 + part];
                // Differences of up to 2 are let through, as cut letters may be blended a little
                // differently.
                different += std::abs(expected - clipped.pixels[index]) > 2;
                seen += clipped.pixels[index] != clipped.pixels[part];
            }
    EXPECT_EQ(different, 0);
    // If nothing were drawn in either picture, the comparison would find no difference. This makes
    // sure that there is something to see.
    EXPECT_GT(seen, 10'000);
}
