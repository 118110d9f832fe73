/*
 * Checks the helpers for UTF-8 text: splitting into clusters that are drawn as one, the number
 * that identifies each cluster, and plain work such as case, prefixes, parts and repair. Positions
 * and lengths count bytes, not characters. Invisible joiners and style marks are spelled as
 * escapes so that they can be seen in the source.
 */
#include "core/StringHelper.h"
#include "core/TextClusters.h"

using namespace StringHelper;

namespace
{

/// Each cluster's code points as text, with a bar between clusters.
std::string Split(std::string_view text)
{
    std::string clusters;
    for (std::size_t i = 0; i < text.size();) {
        const std::size_t start = i;
        // Moves i past the cluster by reference. The loop ends only because each call takes at
        // least one byte.
        const TextCluster cluster = SplitMultiCodePointString(text, i);
        clusters += (start == 0 ? "" : "|") + std::string(text.substr(start, i - start));
        // Code points end at 0x10FFFF, so a key from 0x40000000 up can't be one, and such a
        // cluster brings its text along.
        if (cluster.charCP < 0x40000000)
            EXPECT_EQ(cluster.text, "");
        else
            EXPECT_EQ(cluster.text, text.substr(start, i - start));
    }
    return clusters;
}

} // namespace

// Macros and not constants, because only adjacent literals are joined into one string by the
// compiler.
#define MAN "\U0001F468"
#define WOMAN "\U0001F469"
#define JOIN "\u200D"
#define EMOJI_STYLE "\uFE0F"
#define DARK "\U0001F3FF"
#define TAG "\U000E0067"

TEST(TextTest, ClustersAreDrawnAsOne)
{
    // The bars show where clusters end. They are removed from the input, and Split must put them
    // back in the same places. A joined group holds at most four emoji, so the joiner after the
    // fourth stands alone. A flag takes at most seven tags, so the eighth stands alone too.
    const std::string_view cases[] = {
        "a|b|\u00E9",
        "a" EMOJI_STYLE "|b",
        "#" EMOJI_STYLE "\u20E3|#|#" EMOJI_STYLE "|x",
        "\u00A9" EMOJI_STYLE "|\u00A9",
        "\U0001F1EB\U0001F1F7|\U0001F1E9|x",
        MAN DARK "|" MAN,
        MAN JOIN WOMAN JOIN MAN JOIN WOMAN "|" JOIN "|" MAN,
        MAN DARK JOIN "\u2764" EMOJI_STYLE JOIN MAN "|x",
        "\u26F9" DARK EMOJI_STYLE JOIN "\u2642" EMOJI_STYLE "|\u26F9" JOIN "|a", // A symbol joins no letter.
        "\U0001F3F4" TAG TAG TAG TAG TAG TAG "|x|\U0001F3F4" TAG TAG TAG TAG TAG TAG TAG "|" TAG,
        "\U0001F3F4" JOIN "\u2620" EMOJI_STYLE,
    };
    for (const std::string_view expected : cases) {
        std::string text(expected);
        std::erase(text, '|');
        EXPECT_EQ(Split(text), expected);
    }
}

TEST(TextTest, ClustersHaveKeys)
{
    // cpCount is not the number of code points: a keycap of three counts 1, and a family of four
    // emoji with three joiners counts 4. Half of a surrogate pair is read as U+FFFD.
    struct {
        std::string_view text;
        std::int32_t charCP;
        int cpCount;
    } const cases[] = {
        {"", 0, 1},
        {"A", 'A', 1},
        {MAN "x", 0x1F468, 1},
        {"#" EMOJI_STYLE "\u20E3", 0x42F1FEE5, 1},
        {MAN JOIN WOMAN JOIN "\U0001F467" JOIN "\U0001F466", 0x4F576958, 4},
        {"\xED\xA0\xBD", 0xFFFD, 1},
    };
    for (const auto& [text, charCP, cpCount] : cases) {
        std::size_t index = 0;
        const TextCluster cluster = SplitMultiCodePointString(text, index);
        EXPECT_EQ(cluster.charCP, charCP) << text;
        EXPECT_EQ(cluster.cpCount, cpCount) << text;
    }
}

TEST(TextTest, EmojiAreRecognised)
{
    EXPECT_TRUE(IsEmojiCodepoint(0x1F600));
    EXPECT_TRUE(IsEmojiCodepoint(0x203C));
    EXPECT_FALSE(IsEmojiCodepoint('A'));
    EXPECT_FALSE(IsEmojiCodepoint('7', "7" EMOJI_STYLE));
    EXPECT_TRUE(IsEmojiCodepoint('7', "7" EMOJI_STYLE "\u20E3"));
    EXPECT_TRUE(IsEmojiCharCP(0x4F576958, MAN JOIN WOMAN));
    // The same key gets another answer with another text, so for such keys the text decides.
    EXPECT_FALSE(IsEmojiCharCP(0x4F576958, "a" EMOJI_STYLE));
}

TEST(TextTest, MarksBelongToTheirLetter)
{
    constexpr std::string_view text = "e\u0301\u0323x" MAN "\u0301";
    // One byte for the letter and two for each mark. Starting at a mark takes that mark alone, and
    // an emoji doesn't take the mark after it: 4 bytes, not 6.
    EXPECT_EQ(GetNextTextElementLength(text, 0), 5);
    EXPECT_EQ(GetNextTextElementLength(text, 1), 2);
    EXPECT_EQ(GetNextTextElementLength(text, 5), 1);
    EXPECT_EQ(GetNextTextElementLength(text, 6), 4);
}

TEST(TextTest, CaseCanBeIgnored)
{
    // The sharp s has no single capital letter in this mapping and stays as it is.
    EXPECT_EQ(ToUpper("stra\u00DFe \u00E9"), "STRA\u00DFE \u00C9");
    EXPECT_EQ(ToLower("\u00C9A"), "\u00E9a");
    EXPECT_TRUE(EqualsIgnoreCase("\u00C9a", "\u00E9A"));
    EXPECT_FALSE(EqualsIgnoreCase("\u0131", "I")); // The dotless i of Turkish.
    EXPECT_FALSE(EqualsIgnoreCase("ab", "a"));
    EXPECT_FALSE(EqualsIgnoreCase("a", "ab"));

    using enum StringComparison;
    EXPECT_TRUE(Contains("TheBoss", "boss", OrdinalIgnoreCase));
    EXPECT_FALSE(Contains("TheBoss", "boss", Ordinal));
    EXPECT_TRUE(Contains("", "", OrdinalIgnoreCase));
    EXPECT_EQ(RemovePrefix("Assets/a", "assets/"), "Assets/a");
    EXPECT_EQ(RemovePrefix("Assets/a", "assets/", OrdinalIgnoreCase), "a");
    EXPECT_EQ(RemoveSuffix("a.PNG", ".png", OrdinalIgnoreCase), "a");
    EXPECT_EQ(RemoveSuffix("a.png.x", ".png"), "a.png.x");
}

TEST(TextTest, TextsHaveParts)
{
    using Parts = std::vector<std::string_view>;
    // Two separators in a row leave an empty part between them, and a lone & is no separator.
    EXPECT_EQ(StringHelper::Split("a&&&&b&", "&&"), (Parts{"a", "", "b&"}));
    EXPECT_EQ(StringHelper::Split("a&&", "&&"), (Parts{"a", ""}));
    EXPECT_EQ(StringHelper::Split("", "&&"), Parts{""});
    // Here each character of the second text separates by itself, and empty parts are dropped.
    EXPECT_EQ(SplitParts("\na\r\nbc\n", "\r\n"), (Parts{"a", "bc"}));
    EXPECT_EQ(SplitParts("", ","), Parts());
    EXPECT_EQ(Trim(" \ta b\n"), "a b");
    EXPECT_EQ(Trim(" "), "");

    std::string text = "a//b///";
    ReplaceAll(text, "//", "/");
    EXPECT_EQ(text, "a/b//");
    // Inserted text isn't searched again, or this replacement would never end.
    ReplaceAll(text, "/", "//");
    EXPECT_EQ(text, "a//b////");
}

TEST(TextTest, HalvesOfPairsAreStripped)
{
    // The literal is cut in two because b is a hex digit and would be read as part of the escape
    // before it.
    EXPECT_EQ(StripInvalidUnicodeCharacters("a\xED\xA0\xBD"
                                            "b\xED\xB8\x80"),
              "ab");
    // Two halves that meet form a character: 0x10000 + 0x3D * 0x400 + 0x200 = 0x1F600.
    EXPECT_EQ(StripInvalidUnicodeCharacters("a\xED\xA0\xBD\xED\xB8\x80"), "a\U0001F600");
    EXPECT_EQ(ConvertToUtf32("a\U0001F600"), U"a\U0001F600");
}
