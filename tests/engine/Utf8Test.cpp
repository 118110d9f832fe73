#include "engine/Utf8.h"

TEST(Utf8Test, TextsConvertBothWays)
{
    struct {
        std::string_view utf8;
        std::u16string_view utf16;
    } const cases[] = {
        {"", u""},
        {"az", u"az"},
        {"\xC3\xA9\xE2\x82\xAC", u"\u00E9\u20AC"},
        {"a\xF0\x9F\x98\x80", u"a\U0001F600"},
        {"\xF4\x8F\xBF\xBF", u"\U0010FFFF"},
        {"\xED\xA0\xBDx\xED\xB8\x80", {u"\xD83Dx\xDE00", 3}}, // Halves of a pair that belong to no other.
    };
    for (const auto& [utf8, utf16] : cases) {
        EXPECT_EQ(ToUtf16(utf8), utf16) << utf8;
        EXPECT_EQ(ToUtf8(utf16), utf8);
        EXPECT_EQ(Utf16Length(utf8), utf16.size());
    }
}

TEST(Utf8Test, EachWrongByteIsReplaced)
{
    constexpr std::u16string_view four = u"\uFFFD\uFFFD\uFFFD\uFFFD";
    struct {
        std::string_view utf8;
        std::u16string_view utf16;
    } const cases[] = {
        {"a\x80", u"a\uFFFD"},        // a continuation without a beginning
        {"\xE2\x82", four.substr(2)}, // cut off
        {"\xC3z", u"\uFFFDz"},        //
        {"\xC0\xAF", four.substr(2)}, // "/" in two bytes
        {"\xF4\x90\x80\x80", four},   // beyond the last code point
        {"\xF8\x88\x80\x80", four},   // a sequence of five
    };
    for (const auto& [utf8, utf16] : cases)
        EXPECT_EQ(ToUtf16(utf8), utf16);
}
