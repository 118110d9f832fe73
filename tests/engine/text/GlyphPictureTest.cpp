/*
 * Draws single glyphs with real system fonts and checks the sizes, bearings and chosen pixels of
 * the pictures. A letter's picture has two bytes for each pixel, the letter and what lies behind
 * it, which GetLetter and GetBehind pick out and FindInk measures. Several cases draw the same
 * letter plain and changed and compare the two, so that few numbers depend on the font's own
 * shapes. The last case checks what is refused as a font.
 */
#include "engine/text/GlyphPicture.h"

#include "engine/text/FontFile.h"

namespace
{

// The static keeps the font for the whole run, so the pointers that the tests make from the
// reference stay valid.
const FontFile& GetFont()
{
    static const auto font = FontFile::FindInSystem("DejaVuSans.ttf");
    return *font;
}

int GetLetter(const GlyphPicture& picture, int x, int y)
{
    return picture.pixels[(y * picture.width + x) * 2];
}
int GetBehind(const GlyphPicture& picture, int x, int y)
{
    return picture.pixels[(y * picture.width + x) * 2 + 1];
}

/// The first and the last column or row that has any of the letter, or of what lies behind it.
struct Ink {
    int left, right, top, bottom;
};
Ink FindInk(const GlyphPicture& picture, int (*get)(const GlyphPicture&, int, int), int least = 1)
{
    // Starts inside out, so the first hit sets all four sides; without a hit, left stays at the
    // width and right at -1.
    Ink ink{picture.width, -1, picture.height, -1};
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (get(picture, x, y) >= least)
                ink = {std::min(ink.left, x), std::max(ink.right, x), std::min(ink.top, y), std::max(ink.bottom, y)};
    return ink;
}

} // namespace

TEST(GlyphPictureTest, OutlineAndShadowLieAroundTheLetter)
{
    const GlyphPicture plain = DrawGlyph(&GetFont(), {.codePoint = 'H'}, {.size = 32});
    const GlyphPicture picture = DrawGlyph(&GetFont(), {.codePoint = 'H'}, {.size = 32, .outline = 2, .shadow = 4});
    const Ink letter = FindInk(picture, GetLetter);
    // One empty pixel at the edge and two of outline make 3. The plain picture has that edge as
    // well, so the bearings differ by 2 only.
    EXPECT_EQ(letter.left, 3);
    EXPECT_EQ(letter.top, 3);
    EXPECT_EQ(picture.bearingX, plain.bearingX - 2);
    EXPECT_EQ(picture.bearingY, plain.bearingY + 2);
    EXPECT_EQ(picture.advance, plain.advance);

    // The shadow has 128 where the outline has 255: a limit of 200 finds the outline alone, and
    // 100 also finds the shadow, which ends 4 + 2 = 6 below the letter.
    const Ink outline = FindInk(picture, GetBehind, 200);
    EXPECT_NEAR(outline.left, letter.left - 2, 1);
    EXPECT_NEAR(outline.bottom, letter.bottom + 2, 1);
    const Ink shadow = FindInk(picture, GetBehind, 100);
    EXPECT_NEAR(shadow.bottom, letter.bottom + 6, 1);
    const int stem = letter.left + 2;
    EXPECT_EQ(GetBehind(picture, stem, letter.bottom), 255);
    EXPECT_EQ(GetBehind(picture, stem, letter.bottom + 4), 128);
    EXPECT_EQ(GetBehind(picture, 0, 0), 0);
}

TEST(GlyphPictureTest, WidthAndWeight)
{
    const GlyphPicture plain = DrawGlyph(&GetFont(), {.codePoint = 'H'}, {.size = 40});
    const GlyphPicture narrow = DrawGlyph(&GetFont(), {.codePoint = 'H'}, {.size = 40, .horizontalScale = 0.5f});
    EXPECT_FLOAT_EQ(narrow.advance, plain.advance / 2);
    // The empty column on either side isn't scaled, so both are taken off before the widths are
    // compared.
    EXPECT_NEAR(narrow.width - 2, (plain.width - 2) / 2., 2);
    EXPECT_EQ(narrow.height, plain.height);
    const GlyphPicture bold = DrawGlyph(&GetFont(), {.codePoint = 'H'}, {.size = 40, .weight = FontWeight::Bold});
    EXPECT_GT(bold.width, plain.width);
}

TEST(GlyphPictureTest, EmojiAreTwoPicturesWithPlainColors)
{
    const std::string_view family = "\U0001F468\u200D\U0001F469\u200D\U0001F467";
    for (const GlyphChoice& choice : {GlyphChoice{.codePoint = U'\U0001F600', .isEmoji = true}, {.cluster = family, .isEmoji = true}}) {
        const GlyphPicture picture = DrawGlyph(&GetFont(), choice, {.size = 32, .outline = 2});
        ASSERT_TRUE(picture.isColored);
        const std::size_t half = std::size_t(picture.width) * picture.height * 2;
        ASSERT_EQ(picture.pixels.size(), half * 2);
        EXPECT_NEAR(picture.width, 32 * 1.25, 2);
        EXPECT_EQ(picture.otherCapHeight, 0);
        // The second picture begins at half. If it were 40 by 40 pixels, half would be 3200 and
        // middle (20 * 40 + 20) * 2 = 1640, so byte 4841 would be read.
        const std::size_t middle = (std::size_t(picture.height / 2) * picture.width + picture.width / 2) * 2;
        EXPECT_EQ(picture.pixels[half + middle + 1], 255);
    }
    const GlyphPicture smile = DrawGlyph(&GetFont(), {.codePoint = U'\U0001F600', .isEmoji = true}, {.size = 32});
    const std::size_t cheek = (std::size_t(smile.height / 2) * smile.width + 4) * 2;
    // Yellow has much red and little blue: the same pixel is bright in the first picture and dark
    // in the second.
    EXPECT_GT(smile.pixels[cheek], 200) << "it is yellow";
    EXPECT_LT(smile.pixels[smile.pixels.size() / 2 + cheek], 120);
}

TEST(GlyphPictureTest, OtherFontsHelpOut)
{
    const GlyphPicture chinese = DrawGlyph(&GetFont(), {.codePoint = U'\u4E2D'}, {.size = 32});
    EXPECT_GT(chinese.width, 20);
    EXPECT_GT(chinese.otherCapHeight, 0);
    EXPECT_GT(DrawGlyph(nullptr, {.codePoint = 'a'}, {.size = 32}).width, 0);

    // A space has nothing to draw, and the outline must not give it a picture; it still moves the
    // pen on.
    const GlyphPicture space = DrawGlyph(&GetFont(), {.codePoint = ' '}, {.size = 32, .outline = 2});
    EXPECT_EQ(space.width, 0);
    EXPECT_GT(space.advance, 5);
    // This asks for a glyph by its number, beyond the 65536 that a TrueType font can have, so
    // there is neither a picture nor an advance.
    const GlyphPicture unknown = DrawGlyph(&GetFont(), {.glyph = 999'999}, {.size = 32});
    EXPECT_EQ(unknown.width, 0);
    EXPECT_EQ(unknown.advance, 0);
}

TEST(GlyphPictureTest, DistancesGrowInwards)
{
    const GlyphPicture picture = DrawGlyph(&GetFont(), {.codePoint = 'I'}, {.size = 64, .mode = GlyphMode::Distance, .outline = 4});
    const int middle = picture.height / 2;
    EXPECT_LT(GetLetter(picture, 0, middle), 16);
    EXPECT_GT(GetLetter(picture, picture.width / 2, middle), 192);
}

TEST(FontFileTest, RefusesWhatIsNoFont)
{
    EXPECT_FALSE(FontFile::FromBytes(""));
    EXPECT_FALSE(FontFile::FromBytes("This is a letter, but no font."));
    EXPECT_FALSE(FontFile::Open("no/such/font.ttf"));
    // The same file is found by its plain name above; the way out of the folder is what gets it
    // refused.
    EXPECT_FALSE(FontFile::FindInSystem("../DejaVuSans.ttf"));
}
