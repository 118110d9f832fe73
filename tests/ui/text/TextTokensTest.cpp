/*
 * Checks the helpers that find, take out and replace tags such as <N2>, and those that cut fields
 * and indices out of strings. The functions for tags change the text passed to them and return
 * where the tag stood, or nullopt without one, so each step goes on from the text that the step
 * before has left. The world is reset only where texts or describeControl come in.
 */
#include "ui/text/TextTokens.h"

#include "engine/World.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

TEST(TextTokensTest, TakesTagsOut)
{
    std::string text = "1<X>2<X>3";
    EXPECT_EQ(ExtractToken("X", text), 1);
    EXPECT_EQ(text, "12<X>3");
    // The tag that is left begins at 2, so a search from 3 misses it.
    EXPECT_EQ(ExtractToken("X", text, 3), std::nullopt);

    std::int32_t number = 5;
    // <Vxy> is taken out although it holds no number, while <V7 lacks its > and is no tag.
    text = "<V12>a<Vxy>b<V7";
    EXPECT_EQ(ExtractToken("V", text, number), 0);
    EXPECT_EQ(number, 12);
    EXPECT_EQ(ExtractToken("V", text, number), 1);
    EXPECT_EQ(number, 12) << "Its value was no number.";
    std::string value = "old";
    EXPECT_EQ(ExtractToken("V", text, value), std::nullopt);
    EXPECT_EQ(text + value, "ab<V7old");

    text = "a<b>c<<d>e>f<g";
    RemoveToken("b", text);
    EXPECT_EQ(text, "ac<<d>e>f<g");
    // A tag runs from a < to the next >, so <<d> goes as one, and the lone > and the open <g stay.
    RemoveAllTokens(text);
    EXPECT_EQ(text, "ace>f<g");
}

TEST(TextTokensTest, ReplacesTags)
{
    std::string text = "<N2> <Nx> <N3>";
    const auto twice = [](std::int32_t number) { return std::to_string(2 * number); };
    // A call handles one tag: <N2> at 0 becomes 4, <Nx> at 2 has no number and leaves nothing, and
    // <N3>, by then at 3, is dropped for want of a function. Both spaces remain.
    EXPECT_EQ(ReplaceTokenUsingInteger("N", text, twice), 0);
    EXPECT_EQ(ReplaceTokenUsingInteger("N", text, twice), 2);
    EXPECT_EQ(ReplaceTokenUsingInteger("N", text, nullptr), 3);
    EXPECT_EQ(text, "4  ");

    World::Reset();
    text = "<Control:Fire><Control:Fly>!";
    std::string unassigned = text;
    ParseControlCodes(unassigned);
    EXPECT_EQ(unassigned, "!");
    // The answer holds the very tag that it replaces, so searching it again would never end.
    describeControl = Bind([](std::string_view control) { return std::string(control == "Fire" ? "[<Control:Fire>]" : ""); });
    ParseControlCodes(text);
    EXPECT_EQ(text, "[<Control:Fire>]!") << "A key's name is no tag.";

    TextManager::Load(R"({"en": {"TX_TAP_Steam": "CLICK", "TX_Tap_Steam": "Click"}})");
    EXPECT_EQ(ReplaceCommonTokens("<C:R><Tap> or <TAP>, <Tap>"), "<#A10606>Click or CLICK, Click");
    const std::string name = UITextBlock::EscapeTags("<C:R>x<TAP>", true);
    EXPECT_EQ(ReplaceCommonTokens(name + "<C:R>"), name + "<#A10606>") << "What a player wrote stays as it is.";
}

TEST(TextTokensTest, SplitsTextsAroundTokens)
{
    struct Case {
        const char* text;
        const char* before;
        const char* behind;
    };
    // With the token at either end the rest keeps its spaces. With text on both sides the spaces
    // next to the token go, and a second token ends the part behind it: a X b X c gives a and b.
    for (const Case& expected : {Case{"X", "", ""}, Case{"X a X ", "", " a X "}, Case{" a X", " a ", ""}, Case{"a , X , b", "a ,", ", b"},
                                 Case{"a X b X c", "a", "b"}})
        EXPECT_EQ(SplitTextsAroundToken(expected.text, "X"),
                  (std::pair<std::string_view, std::string_view>(expected.before, expected.behind)))
            << expected.text;
    EXPECT_EQ(SplitTextsAroundToken("abc", "X"), std::nullopt);
}

TEST(TextTokensTest, FindsFields)
{
    // Case doesn't count in names, and spaces around names and values are cut.
    EXPECT_EQ(GetCommaSeparatedProperty("Layout:Big, colour : red:1, Colour : red ", "COLOUR"), "red");
    EXPECT_EQ(GetCommaSeparatedProperty("colour", "colour"), "");

    EXPECT_EQ(ExtractField("a,,c", ',', 1), "");
    EXPECT_EQ(ExtractField("a,,c", ',', 3), std::nullopt);
    EXPECT_EQ(ExtractField("", ',', 0), std::nullopt);
    EXPECT_EQ(ExtractIntegerField("a, -7,", ',', 1), -7);
    EXPECT_EQ(ExtractIntegerField("a, -7,", ',', 2), std::nullopt);

    // The first run of digits counts, so 12 and not the 7. One too large for 32 bits gives the
    // default passed along, as does a name without digits.
    EXPECT_EQ(ExtractMajorIndexFromBaseFID("weaponAK12_b7", 1), 12);
    EXPECT_EQ(ExtractMajorIndexFromBaseFID("weapon99999999999", 1), 1);
    EXPECT_EQ(ExtractMajorIndexFromBaseFID("weapon", 1), 1);
}

TEST(TextTokensTest, ListsIndices)
{
    // x, -4 and the falling range 9-8 add nothing. 2147483647 is the largest 32-bit value, so a
    // 32-bit loop up to and including it would overflow.
    EXPECT_EQ(ExtractIndicesFromCommaSeparatedString("1-3, 7,x,-4,9-8,1-2-3,2147483647"), (Set<std::int32_t>{1, 2, 3, 7, 2147483647}));
    EXPECT_EQ(ExtractIndicesFromCommaSeparatedString("1-10000").size(), 10'000u);
    EXPECT_TRUE(ExtractIndicesFromCommaSeparatedString("1-2000000000").empty()) << "It would fill the memory.";
}
