/*
 * Checks known texts in both directions and the refusal of malformed ones. Four bytes become five
 * digits, lowest first: 255 is 0 + 3 * 85, hence "!)". In a shorter last group the pads count the
 * bytes it lacks, so one byte ends in three pads.
 */
#include "data/Base85.h"

TEST(Base85Test, KnownTexts)
{
    using namespace std::string_literals;
    // The texts are python's base64.b85encode, with each group's digits reversed and in this alphabet; the tails are worked out by hand.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"\0"s, "!>>>"},
        {"\xFF", "!)>>>"},
        {"\1\2", "))>>"},
        {"\0\x19\xAA"s, "Cw>"},
        {"abc", "QGK1>"},
        {"\0\0\0\0"s, "!!!!!"},
        {"\xFF\xFF\xFF\xFF", "!3`A|"},
        {"Hello", "[^l@AD$>>>"},
        {"\x15\x81\xE9\x7D\xF4\x10\x22\x11", "}^Yw-b8WOx"},
        {"abcdefghi", "`hNCIp[2<J=$>>>"},
    };
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(Base85V2::Encode(bytes), text);
        EXPECT_EQ(Base85V2::Decode(text), bytes) << text;
    }
}

TEST(Base85Test, OtherTextsAreRefused)
{
    // The largest group of digits is 85^5 - 1 = 4437053124, above the 4294967295 that four bytes
    // can hold.
    const std::pair<std::string, std::string> cases[] = {
        {"QG#1>", "a character without a value"},
        {"\xE9!!!!", "a character beyond ASCII"},
        {"!!!!", "the last group has no pad"},
        {"!!!!!>", "a pad without a group"},
        {"!>>>>", "a pad too many"},
        {"!>!!!", "a pad within the text"},
        {"~~~~~", "85^5 - 1 takes more than four bytes"},
        {"$)>>>", "256 takes more than one byte"},
    };
    for (const auto& [text, reason] : cases)
        EXPECT_EQ(Base85V2::Decode(text), std::nullopt) << reason;
    // Base85 throws where Base85V2 returns no value.
    EXPECT_THROW(Base85::Decode("QG#1>"), std::invalid_argument);
    EXPECT_EQ(Base85::Decode(Base85::Encode("abc")), "abc");
}
