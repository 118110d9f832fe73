/*
 * Checks that StoryText cuts a text into pages at its line breaks and takes or removes tags in
 * angle brackets.
 */
#include "frontend/missionflow/StoryText.h"

using Pages = std::vector<std::string>;

TEST(StoryTextTest, CutsPages)
{
    const struct {
        std::string_view text;
        Pages pages;
    } cases[] = {{"one<BR>two<br>three", {"one", "two", "three"}},
                 {"<BR>one<BR><br>", {"one"}},
                 {"one<Br>two", {"one<Br>two"}},
                 {"", {""}},
                 {"<BR>", {""}}};
    // Breaks at either end leave no empty page, yet a text with nothing else still gives one. The
    // mixed "<Br>" is no break.
    for (const auto& [text, pages] : cases)
        EXPECT_EQ(StoryText::SplitPages(text), pages) << text;
}

TEST(StoryTextTest, TakesTags)
{
    const struct {
        std::string_view page;
        std::optional<std::string> value;
        std::string_view rest;
    } cases[] = {{"Hello, <NAME:Orlo>friend", "Orlo", "Hello, friend"},
                 {"<NAME:Orlo><NAME:Mila>", "Orlo", "<NAME:Mila>"}, // The other one stays.
                 {"<NAME:>", "", ""},
                 {"a <NAME:Orlo", std::nullopt, "a <NAME:Orlo"},
                 {"<C:Y>a <NAMES:b>", std::nullopt, "<C:Y>a <NAMES:b>"}};
    // The tag is taken out of the text itself, so the rest counts as much as the value. An empty
    // value differs from no tag.
    for (const auto& [page, value, rest] : cases) {
        std::string text(page);
        EXPECT_EQ(StoryText::TakeTag(text, "NAME"), value) << page;
        EXPECT_EQ(text, rest);
    }
    EXPECT_EQ(StoryText::RemoveTags("<A:1>one<BR> two > three <"), "one two > three <");
}
