/*
 * Checks where a text block ends its lines, how it scales or shortens a text to fit, and how high
 * its lines become. Break gives the shared block a text and a width, runs a frame and returns the
 * resulting lines as one string, which the tests compare. Measure uses Break in a very wide block
 * to learn how wide a text is in the font at hand, and the room for most cases is derived from
 * that. Wrapping, fit, packing and height stay on the block from one Break to the next, so a test
 * has to set them before it calls Break and to put them back where later steps need another value.
 */
#include "engine/Utf8.h"
#include "tests/ui/render/text/TextScreen.h"
#include "ui/render/text/LineBreakRules.h"

namespace
{

using Wrapping = UITextBlock::WrappingModeType;
using Fit = UITextBlock::ScaleToFitType;

class UITextBlockLinesTest : public TextScreen
{
protected:
    /// The lines as they show, between bars.
    std::string Break(const std::string& text, float width)
    {
        block.SetText(text);
        block.SetWidth(width);
        // No time passes in this frame. It is there so that the lines read below belong to the new
        // text and width.
        World::Frame(0);
        std::string lines;
        // endIndex is the last letter itself, not the one behind it. An empty line has its end
        // before its start, so it adds nothing but its bar: "a\n\nb\n" gives "a||b||".
        for (const TextLineInfo& line : block.GetLineInfoDisplay()) {
            for (int i = line.startIndex; i <= line.endIndex; ++i)
                AppendCodePoint(lines, char32_t(block.GetTextCodepointsDisplay()[i].character));
            lines += '|';
        }
        return lines;
    }

    float Measure(const std::string& text)
    {
        Break(text, 10000);
        return block.GetLineInfoDisplay()[0].width;
    }

    // Break replaces the text and the width; the height of 300 holds until a test sets another.
    UITextBlock& block = Add("", {0, 0, 500, 300});
};

} // namespace

TEST_F(UITextBlockLinesTest, EndBetweenWords)
{
    // The room is eight signs wide, space included. The cases get half a unit more, so that
    // rounding doesn't push a text that just fits onto the next line.
    const float width = Measure("aaaa bbb");
    struct Case {
        const char* text;
        const char* lines;
        Wrapping wrapping = Wrapping::WordBreaks;
    };
    // "aaaa bbb" just fits, so the first case breaks before ccc and loses the space there; one
    // more b in the second moves that word down. A word wider than the line stays whole with
    // WordBreaks, but WordWrap cuts it: seven a's fit, and the other five share the next line with
    // b. The part within <!1000> moves as a whole. A line break at the end opens one more empty
    // line, while an empty text has no line at all.
    const Case cases[] = {
        {"aaaa bbb ccc", "aaaa bbb|ccc|"},
        {"aaaa bbbb ccc", "aaaa|bbbb ccc|"},
        {"aaaa  bbbb", "aaaa |bbbb|"}, // One of two spaces stays.
        {"aaaaaaaaaaaa b", "aaaaaaaaaaaa|b|"},
        {"aaaaaaaaaaaa b", "aaaaaaa|aaaaa b|", Wrapping::WordWrap},
        {"a bbbbbbbbbbbb", "a|bbbbbbb|bbbbb|", Wrapping::WordWrap},
        {"aaaa bbb ccc", "aaaa bbb ccc|", Wrapping::None},
        {"aaaa <!1000>bbb ccc</>", "aaaa|bbb ccc|"},
        {"a\n\nb\n", "a||b||"},
        {"", ""},
        {"aaaa שלוםשלום bbb", "aaaa|םולשםולש|bbb|"},
        {"aaaa bbb\U0001F600 c", "aaaa bbb|\U0001F600 c|"},
        {"ชาวโลก\u200Bชาวโลก", "ชาวโลก\u200B|ชาวโลก|"},
    };
    for (const Case& each : cases) {
        block.SetWrappingMode(each.wrapping);
        EXPECT_EQ(Break(each.text, width + 0.5f), each.lines);
    }
    block.SetWrappingMode(Wrapping::WordBreaks);
    Break("aaaa bbb ccc ddd", width);
    const std::span<const TextLineInfo> lines = block.GetLineInfoDisplay();
    // lineBreak tells that the line ended for want of room. The last line ends with the text, so
    // it isn't set there.
    EXPECT_TRUE(lines[0].lineBreak && !lines[1].lineBreak);
    // Checks both counts at once: two words in each line give 2 + 10 * 2 = 22.
    EXPECT_EQ(lines[0].words + 10 * lines[1].words, 22);
    EXPECT_FLOAT_EQ(lines[0].width, width) << "The space behind it doesn't count.";
}

TEST_F(UITextBlockLinesTest, StayWhenSomebodyAsksForAnotherSpace)
{
    const std::string lines = Break("aaaa bbb ccc", 50);
    // The answer is wider than 50, so this question is measured without the width of the block. It
    // must not leave its own lines behind in the block.
    EXPECT_GT(block.CalculateTextBoundsSize(block.GetText(), false).width, 50);
    // Text and width are the same as before, so nothing here asks for a new layout; lines left
    // over from the question would show.
    EXPECT_EQ(Break("aaaa bbb ccc", 50), lines);
}

TEST_F(UITextBlockLinesTest, FollowTheRulesOfEastAsia)
{
    const float width = Measure("漢漢漢漢") + 0.5f;
    // Four signs fit. A full stop may not begin a line, so the sign before it moves down too, and
    // the small kana of the last case does the same. An opening bracket stays with what follows it
    // and here takes the sign before it along. The marks of an isolated part are invisible and
    // must not hide the bracket from these rules.
    for (const auto& [text, lines] : {std::pair("漢字漢字漢字", "漢字漢字|漢字|"),
                                      {"漢字漢字。漢", "漢字漢|字。漢|"},
                                      {"漢字漢「字」", "漢字|漢「字」|"},
                                      {"漢字漢「abc」", "漢字|漢「abc」|"},
                                      {"漢字漢「\u2068字\u2069」", "漢字|漢「\u2068字\u2069」|"},
                                      {"かなかなっか", "かなか|なっか|"}})
        EXPECT_EQ(Break(text, width), lines);

    using enum UITextBlock::GameLanguage;
    // The array of five takes just the four letters of a script and their closing zero, so a name
    // of another length doesn't compile.
    const auto canBreak = [](const char(&script)[5], char32_t before, char32_t after, UITextBlock::GameLanguage language) {
        // The first letter goes into the highest byte: "Hani" becomes 0x48616E69.
        const ScriptTag tag = ScriptTag(script[0]) << 24 | ScriptTag(script[1]) << 16 | ScriptTag(script[2]) << 8 | ScriptTag(script[3]);
        return LineBreakRules::CanLineBreak(tag, std::int32_t(before), std::int32_t(after), language);
    };
    // Script and signs are the same in both checks of a pair. The language alone decides whether
    // the dash may begin a line, and below, whether the quotation mark may end one.
    EXPECT_TRUE(canBreak("Hani", U'漢', U'—', Japanese));
    EXPECT_FALSE(canBreak("Hani", U'漢', U'—', ChineseSimplified));
    EXPECT_TRUE(canBreak("Hani", U'〝', U'漢', ChineseSimplified));
    EXPECT_FALSE(canBreak("Hani", U'〝', U'漢', ChineseTraditional));
    // A Korean line may break before an opening bracket, but not behind it, nor before a closing
    // one.
    EXPECT_TRUE(canBreak("Hang", U'한', U'《', Default));
    EXPECT_FALSE(canBreak("Hang", U'《', U'한', Default));
    EXPECT_FALSE(canBreak("Hang", U'한', U'》', Default));
    EXPECT_FALSE(canBreak("Kana", U'カ', U'ｯ', Default));
    EXPECT_FALSE(canBreak("Latn", U'a', U'b', Default));
}

TEST_F(UITextBlockLinesTest, AreScaledToFit)
{
    // Width, line height and scale are taken before a fit is set. They are the units for the room
    // and the scales in the cases.
    const float word = Measure("wide");
    const float height = block.GetLineInfoDisplay()[0].height;
    const float whole = block.GetCalculatedScale();
    struct Case {
        Fit fit;
        Wrapping wrapping;
        float width, height; ///< of the space, in words and lines
        float scale;
    };
    // The narrower side decides: with Both, 3 words by 2 lines gives a scale of 2, not 3. Down
    // doesn't enlarge and Up doesn't shrink, so they stay at 1 where the other would be needed.
    // Autofit enlarges a text without wrapping, but with WordBreaks it stays at 1 though there is
    // room for 2.
    const Case cases[] = {
        {Fit::Down, Wrapping::None, 0.5f, 1, 0.5f},
        {Fit::Down, Wrapping::None, 2, 2, 1},
        {Fit::Up, Wrapping::None, 2, 3, 2},
        {Fit::Up, Wrapping::None, 0.5f, 1, 1},
        {Fit::Both, Wrapping::None, 3, 2, 2},
        {Fit::Autofit, Wrapping::None, 3, 2, 2},
        {Fit::Down, Wrapping::WordBreaks, 0.5f, 9, 0.5f},
        {Fit::Down, Wrapping::WordBreaks, 0.1f, 9, 0.25f},
        {Fit::Up, Wrapping::WordBreaks, 2, 9, 2},
        {Fit::Autofit, Wrapping::WordBreaks, 2, 0.5f, 0.5f},
        {Fit::Autofit, Wrapping::WordBreaks, 2, 2, 1},
    };
    // Stops the case that has a tenth of a word: it ends at 0.25, not at 0.1.
    block.SetMinAutoScale(0.25f);
    for (const Case& each : cases) {
        block.SetScaleToFit(each.fit);
        block.SetWrappingMode(each.wrapping);
        // Has to come before Break, whose frame lays out the text with this height.
        block.SetHeight(each.height * height);
        Break("wide", each.width * word);
        EXPECT_NEAR(block.GetCalculatedScale() / whole, each.scale, 0.01f) << int(each.fit) << ' ' << each.width << ' ' << each.height;
    }

    // Without a limit there is nothing to fit into.
    for (const Fit fit : {Fit::None, Fit::Down, Fit::Up, Fit::Both, Fit::Autofit})
        for (const Wrapping wrapping : {Wrapping::WordBreaks, Wrapping::None}) {
            block.SetScaleToFit(fit);
            block.SetWrappingMode(wrapping);
            // The block still has room for two words and two lines from the last case. If the
            // question used it, Both without wrapping would double the word.
            EXPECT_FLOAT_EQ(block.CalculateTextBoundsSize("wide", false).width, word);
        }
    block.SetWrappingMode(Wrapping::WordBreaks);

    // As large as all of it may be.
    block.SetScaleToFit(Fit::Autofit);
    // At full size two words fit a line at most, so twelve words need six lines or more where
    // there is room for three. The text has to shrink.
    block.SetHeight(3 * height);
    Break("wide wide wide wide wide wide wide wide wide wide wide wide", 2.5f * word);
    float needed = 0;
    for (const TextLineInfo& line : block.GetLineInfoDisplay()) {
        EXPECT_LE(line.width, 2.5f * word);
        needed += line.height;
    }
    EXPECT_LE(needed, 3 * height);
    // The other bound: a scale that is needlessly small would pass the check above, but leave more
    // than half a line empty.
    EXPECT_GT(needed, 2.5f * height);
}

TEST_F(UITextBlockLinesTest, EndWithDotsIfTheyAreTooWide)
{
    // Room for four letters and the dots, with a little more against rounding.
    const float width = Measure("aaaa…") + 0.5f;
    const float scale = block.GetCalculatedScale();
    block.SetScaleToFit(Fit::Shorten);
    struct Case {
        const char* text;
        const char* lines;
        Wrapping wrapping = Wrapping::None;
    };
    // Eight letters don't fit, so four stay and the dots take the rest. Tags between letters take
    // no room. Lines are shortened one by one, so a short line among long ones keeps its text, and
    // with WordBreaks the word behind a shortened one still gets its own line.
    const Case cases[] = {
        {"aaaa", "aaaa|"},
        {"aaaaaaaa", "aaaa…|"},
        {"ääääääää", "ääää…|"},
        {"aaa bbbbb", "aaa…|"}, // There is no space before the dots.
        {"aaa<b>a</>aaaa", "aaaa…|"},
        {"aaa<#FF8000>aaaaaa</>", "aaaa…|"},
        {"aaaa\u0302\u0302aaaa", "aaaaa…|"}, // The marks stay. They are one more letter here.
        {"aaaaaaaa\naaa\naaaaaaa", "aaaa…|aaa|aaaa…|"},
        {"aaaaaaaa bbb", "aaaa…|bbb|", Wrapping::WordBreaks},
        {"ששששששששששששש", "…ששש|"}, // It ends at the left.
    };
    for (const Case& each : cases) {
        block.SetWrappingMode(each.wrapping);
        EXPECT_EQ(Break(each.text, width), each.lines);
        for (const TextLineInfo& line : block.GetLineInfoDisplay())
            EXPECT_LE(line.width, width);
        // Shortening takes letters away instead of making them smaller.
        EXPECT_EQ(block.GetCalculatedScale(), scale);
    }
    Break("aa\U0001F468\u200D\U0001F469\u200D\U0001F467aaaa", width);
    // The two a's have the indices 0 and 1, the whole family is 2 and the dots are 3. The cut may
    // not go through the signs the family is joined from.
    EXPECT_EQ(block.GetLineInfoDisplay()[0].endIndex, 3) << "A family is one letter.";
    // Not even the dots fit into a width of 1, but they stay, so that the line isn't empty.
    EXPECT_EQ(Break("aaaaaaaa", 1), "…|");

    // With more space, and without shortening, the letters are back.
    EXPECT_EQ(Break("aaaaaaaa", width), "aaaa…|");
    EXPECT_EQ(Break("aaaaaaaa", 3 * width), "aaaaaaaa|");
    Break("aaaaaaaa", width);
    // Text and width don't change after this, so the change of the fit alone has to bring the
    // letters back.
    block.SetScaleToFit(Fit::None);
    EXPECT_EQ(Break("aaaaaaaa", width), "aaaaaaaa|");
}

TEST_F(UITextBlockLinesTest, ArePackedByTheirLetters)
{
    using Packing = UITextBlock::PackingModeType;
    // Gives the height of the first line only; 500 is wide enough to keep these texts from
    // wrapping.
    const auto measure = [&](Packing packing, const char* text) {
        block.SetVerticalPack(packing);
        Break(text, 500);
        return block.GetLineInfoDisplay()[0].height;
    };
    const float height = measure(Packing::LineHeight, "x");
    EXPECT_EQ(measure(Packing::LineHeight, "Ag"), height);
    // VerticalPack goes by the letters that are there: a lone x is lower than a line, and lower
    // than "Ag" with its capital and descender.
    EXPECT_LT(measure(Packing::VerticalPack, "x"), 0.8f * height);
    EXPECT_LT(measure(Packing::VerticalPack, "x"), measure(Packing::VerticalPack, "Ag"));
    EXPECT_EQ(measure(Packing::LineFit, "x"), height);
    EXPECT_EQ(measure(Packing::LinePack, "x"), height);
    // Four marks piled on a capital reach above a usual line, which is where LineFit and LinePack
    // can differ.
    const char* tall = "A\u0302\u0302\u0302\u0302";
    EXPECT_GE(measure(Packing::LineFit, tall), measure(Packing::LinePack, tall));

    block.SetVerticalPackSpacing(5);
    EXPECT_EQ(measure(Packing::LineHeight, "x"), height) << "It's only between lines.";
    // The first of two lines takes the space of 5 into its height. A single line, above and below,
    // doesn't.
    EXPECT_EQ(measure(Packing::LineHeight, "x\nx"), height + 5);
    // The largest letter sets the height of the line, though the second x has the usual size.
    EXPECT_EQ(measure(Packing::LineHeight, "<s2>x</> x"), 2 * height);
}
