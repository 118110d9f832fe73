/*
 * Reads marked-up strings through TextMarkup and compares the outcome as plain strings. Read
 * collects the characters and, where the number of the format changes, lets Describe write in
 * braces what differs from a plain format. One string thus shows both what is left of the text and
 * how it is set. The formats and images found stay in the fixture until the next Read, for tests
 * that look closer. The last test also goes the other way: what UITextBlock::EscapeTags returns
 * must read as the text that went in.
 */
#include "ui/render/text/TextMarkup.h"

#include "engine/Utf8.h"
#include "engine/World.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

class TextMarkupTest : public testing::Test
{
protected:
    TextMarkupTest()
    {
        World::Reset();
        own = &CreateStyle("own");
        other = &CreateStyle("other");
        // Bold within f1 leads to this style, so that case shows "bold" behind the letter b.
        other->font.boldStyle = &CreateStyle("bold");
    }

    static UIFontStyle& CreateStyle(std::string name)
    {
        auto& style = World::CreateAsset<UIFontStyle>();
        style.SetName(std::move(name));
        return style;
    }

    /// The characters, and between them in braces how the format changes.
    std::string Read(std::string_view text)
    {
        // Format 0 is the plain one and has to be there first. The reader adds its own behind it,
        // and they are looked up by number.
        formats = {{.fontStyle = own}};
        images.clear();
        const std::array<Ref<UIFontStyle>, 2> styles{other, nullptr};
        TextMarkup markup(text, true, {.fontStyles = styles, .formats = formats, .tokens = images});
        std::string found;
        std::uint16_t format = 0;
        while (!markup.IsAtEnd()) {
            // The character has to come before the format, as the tags in front of it are read on
            // the way. It is 0 when only tags were left: "a</></>b<b>" ends in {b} without a
            // letter.
            const std::int32_t codePoint = markup.GetCharacter().codePoint;
            if (markup.GetFormat() != format)
                found += "{" + Describe(formats[markup.GetFormat()]) + "}";
            format = markup.GetFormat();
            if (codePoint != 0)
                AppendCodePoint(found, char32_t(codePoint));
        }
        return found;
    }

    // Plain values are left out, so a return to the plain format reads as {}.
    std::string Describe(const TextFormat& format) const
    {
        std::string text;
        for (const auto& [flag, letter] : {std::pair{FormatFlags::Bold, 'b'}, {FormatFlags::Italic, 'i'}, {FormatFlags::NoBreak, '!'}})
            if (format.formatFlags & flag)
                text += letter;
        const auto [r, g, b, a] = format.color * 255;
        if (format.color != Color::white)
            text += fmt::format("#{:.0f},{:.0f},{:.0f},{:.0f}", r, g, b, a);
        if (format.scale != 1)
            text += fmt::format("s{}", format.scale);
        if (format.maxNoBr != 10000)
            text += fmt::format("w{}", format.maxNoBr);
        if (format.fontStyle != own)
            text += format.fontStyle->GetName();
        return text;
    }

    std::vector<TextFormat> formats;
    std::vector<TextTokenInfo> images;
    Ref<UIFontStyle> own, other;
};

} // namespace

TEST_F(TextMarkupTest, ReadsTags)
{
    // A colour of eight digits begins with its alpha (80 is 128), and the full-width number sign
    // works like the usual one. Neither f2, an empty entry, nor f9, beyond the list, changes the
    // style; the braces before u are empty because the format has a new number but looks plain.
    // Without a usable width, as in <!abc>, only the ban on breaks is left. A doubled < writes out
    // a tag, but stays double where no tag follows.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"a<b>b</>c", "a{b}b{}c"},
        {"<i><s1.5>x</>y</>z", "{is1.5}x{i}y{}z"},
        {"<#FF0000>r</><\uFF0380ff0000>t", "{#255,0,0,255}r{#255,0,0,128}t"},
        {"<f1>x<b>y</></><f2>z<f9>u<f>v", "{other}x{bbold}y{}z{}u<f>v"},
        {"<!50>x</><!abc>y<!12345>z", "{!w50}x{!}yz"},
        {"a<br>b<br>", "a\nb\n"},
        // No tags, or such that don't count.
        {"<#FF00GG>a<s0.875>b<sNaN>c<u>d<", "<#FF00GG>a<s0.875>b<sNaN>c<u>d<"},
        {"1 < 2 <s2 <#FF\u200B0000>", "1 < 2 <s2 <#FF\u200B0000>"},
        {"<<b>x<<#FF0000>y<<u>", "<b>x<#FF0000>y<<u>"},
        {"a</></>b<b>", "ab{b}"},
        {"<!x", "!x"},
        {"<b", "<b"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Read(text), expected) << text;
}

TEST_F(TextMarkupTest, ReadsImages)
{
    EXPECT_EQ(Read("x\x11y"), "xy") << "No image made that.";
    // The literals are split because b and c are hex digits and would be taken into the escape
    // before them. The image with e begins a format that lasts until its end tag, where the reader
    // adds U+2069, the end of an isolate.
    EXPECT_EQ(Read("a<?Star:s1.5:x2:y-3:cn>b<?Plate:e4>c</>d"), "a\x11"
                                                                "b{!}\x11"
                                                                "c{}\u2069"
                                                                "d");
    ASSERT_EQ(images.size(), 2);
    EXPECT_EQ(images[0].token, "Star");
    EXPECT_EQ(images[0].scale, 1.5f);
    EXPECT_EQ(images[0].offset, Vector2(2, -3));
    EXPECT_TRUE(images[0].isColourised && images[0].isNineSlice);
    // An e4 moves the image 4 to the left.
    EXPECT_EQ(images[1].offset, Vector2(-4, 0));
    EXPECT_TRUE(formats[1].formatFlags & FormatFlags::Encapsulates);
}

/// What a player writes must look the same within markup, whatever it is.
TEST_F(TextMarkupTest, EscapedTextsReadAsTheyWereWritten)
{
    // These marks have no width, so a text looks the same without them.
    const auto withoutMarks = [](std::string text) {
        for (const std::string_view mark : {"\u2060", "\u200B", "\u2068", "\u2069"})
            for (std::size_t place = 0; (place = text.find(mark)) != text.npos;)
                text.erase(place, mark.size());
        return text;
    };
    for (const std::string text : {"<b>hi</>", "<", "<<i>", "<?Star>", "<\uFF03FF0000>", "x<#FF", "<s", "a<!"}) {
        // The end would complete a tag that was cut off: "x<#FF" and "0000>" make a colour. The
        // bold in front must last to the end, so an escaped end tag must not close it.
        const std::string whole = "<b>" + UITextBlock::EscapeTags(text, true) + "0000>";
        EXPECT_EQ(withoutMarks(Read(whole)), "{b}" + text + "0000>") << text;
    }
    EXPECT_EQ(UITextBlock::EscapeTags("<b>hi", true), "\u2068<\u2060b>hi\u200B\u2069");
    EXPECT_EQ(UITextBlock::EscapeTags("", true), "");
    // Signs that would stand for images, or switch markup on; and the tag that shows when one of them is gone.
    EXPECT_EQ(withoutMarks(Read(UITextBlock::EscapeTags("\x11\x12<\x11"
                                                        "b>x",
                                                        false))),
              "<b>x");
}
