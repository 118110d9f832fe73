/*
 * Checks how text is prepared for drawing: the choice and order of glyphs, the script of each
 * character, and the levels, mirroring and joining of text that runs from right to left. Expected
 * values are written out character by character, in the order of the string. Some of the Bidi
 * functions change the string they are given, so a test that needs the old text must copy it
 * first.
 */
#include "engine/text/Shaping.h"

#include "engine/text/Bidi.h"
#include "engine/text/CharType.h"
#include "engine/text/FontFile.h"

TEST(ShapingTest, ArabicLettersAreJoined)
{
    const auto font = FontFile::FindInSystem("NotoNaskhArabic-Regular.ttf");
    const std::u32string text = U"\u0628\u0628\u0628"; // Each of the three has another form.
    const auto glyphs = Shaping::Shape(text, *font, 32, true, MakeScript("Arab"));
    std::set<std::uint32_t> forms;
    float width = 0;
    for (const ShapedGlyph& each : glyphs) {
        forms.insert(each.glyph);
        width += each.advance;
    }
    // The set counts different glyphs, so three equal letters only pass if the first, middle and
    // last forms were chosen.
    EXPECT_GE(forms.size(), 3);
    EXPECT_EQ(glyphs.front().cluster, 2) << "the last letter stands on the left";
    EXPECT_GT(width, 10);
    EXPECT_LT(width, 100);
}

TEST(ShapingTest, ScriptsOfCommonCharacters)
{
    const ScriptTag arabic = MakeScript("Arab"), common = MakeScript("Zyyy"), inherited = MakeScript("Zinh"), latin = MakeScript("Latn");
    const std::u32string text = U"!\u0628\u200C,a";
    const auto plain = Shaping::GetScripts(text, false);
    EXPECT_EQ(std::vector(plain.begin(), plain.end()), (std::vector{common, arabic, inherited, common, latin}));
    const auto resolved = Shaping::GetScripts(text, true);
    // A common character takes the script before it, so the comma becomes Arabic and not Latin;
    // the leading exclamation mark has none before it and takes the one that follows.
    EXPECT_EQ(std::vector(resolved.begin(), resolved.end()), (std::vector{arabic, arabic, arabic, arabic, latin}));
}

TEST(BidiTest, LevelsAndMirroredBrackets)
{
    std::u32string text = U"a (\u05D0 (1))";
    EXPECT_EQ(Bidi::GetDirection(text), ParagraphDirection::LeftToRight);
    // In a paragraph from right to left, the Latin letter and the digit get level 2 and the rest
    // level 1. The brackets at level 1 are mirrored in the string itself, as the check of text
    // shows.
    const BidiText found = Bidi::Resolve(text, ParagraphDirection::RightToLeft, true);
    EXPECT_EQ(found.direction, ParagraphDirection::RightToLeft);
    EXPECT_EQ(std::vector(found.levels.begin(), found.levels.end()), (std::vector<std::uint8_t>{2, 1, 1, 1, 1, 1, 2, 1, 1}));
    EXPECT_EQ(text, U"a )\u05D0 )1((");
    EXPECT_TRUE(Bidi::Resolve({}, ParagraphDirection::Neutral, true).levels.empty());
}

TEST(BidiTest, ArabicWithoutItsFont)
{
    std::u32string text = U"\u0644\u0627\u0628"; // Lam and alef become one letter.
    const BidiText joined = Bidi::Resolve(text, ParagraphDirection::Neutral, false);
    // The 1 stands at the alef, which is drawn together with the lam before it.
    EXPECT_EQ(std::vector(joined.joinsRight.begin(), joined.joinsRight.end()), (std::vector<std::uint8_t>{0, 1, 0}));
    // Copied before ShapeArabic overwrites text. The length stays 3: U+FEFF fills the place that
    // the joined letter leaves free, and the second call gives the same characters in reverse.
    std::u32string reordered = text;
    Bidi::ShapeArabic(text, ParagraphDirection::RightToLeft, false);
    EXPECT_EQ(text, U"\uFEFF\uFEFB\uFE8F");
    Bidi::ShapeArabic(reordered, ParagraphDirection::Neutral, true);
    EXPECT_EQ(reordered, U"\uFE8F\uFEFB\uFEFF");
}

TEST(BidiTest, CharTypes)
{
    const std::pair<char32_t, int> cases[] = {{'a', 0},
                                              {' ', CharType::WhiteSpace},
                                              {U'\u00A0', 0},
                                              {'7', CharType::Digit},
                                              {U'\u05D0', CharType::RightToLeft},
                                              {U'\u0301', CharType::Mark}};
    for (const auto& [codePoint, type] : cases)
        EXPECT_EQ(Bidi::GetCharType(codePoint), type) << std::hex << int(codePoint);
    EXPECT_EQ(Bidi::Mirror('('), U')');
    EXPECT_EQ(Bidi::Mirror('a'), U'a');
}
