/*
 * Checks that colour names in texts become hex tags and that colours are written and found.
 */
#include "ui/text/UIPalette.h"

TEST(UIPaletteTest, PutsTagsInPlaceOfNames)
{
    // Case counts: <C:y> vanishes as an unknown name does.
    for (const auto& [text, expanded] : {std::pair("Gain <C:Y>500<C:W> gold", "Gain <#FFB300>500<#FFFFFF> gold"),
                                         {"<C:Nope><C:G>x", "<#05BD4F>x"},
                                         {"<C:y>x<C:Y", "x<C:Y"}})
        EXPECT_EQ(UIPalette::Expand(text), expanded);
}

TEST(UIPaletteTest, WritesAndFindsColours)
{
    // Channels are limited to 0 to 1, then 0.5 rounds up to 80; alpha is left out.
    EXPECT_EQ(UIPalette::ToTextToken({2, 0.5f, -1, 0}), "<#FF8000>");
    EXPECT_EQ(UIPalette::ToHex(UIPalette::cBtnDesignBlue), "31D3FA");
    EXPECT_EQ(UIPalette::Fetch("TuH", Color::white), UIPalette::cTuH);
    EXPECT_EQ(UIPalette::Fetch("GyLL", Color::white), Color::white) << "It has no short name.";
}
