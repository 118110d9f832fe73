// StoryText.h: the texts of stories. They are cut into pages by "<BR>", and tags such as "<NAME:TX_STORY_Orlo>" say who speaks.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Who speaks in stories. Others are bosses, who present themselves.
inline constexpr std::string_view narratorTag = "<NAME:TX_STORY_Orlo>";

struct StoryText {
    /// Without empty pages, but there's always one.
    static std::vector<std::string> SplitPages(std::string_view text);
    /// Takes the first "<NAME:...>" out of the page, and returns what stands in it. Nothing if there is none that is closed.
    static std::optional<std::string> TakeTag(std::string& page, std::string_view name);
    /// All that stands in brackets, also what cuts pages.
    static std::string RemoveTags(std::string text);
};
