/*
 * Works on story texts by plain searches for brackets: pages are cut first, then a named tag can
 * be taken out of one, or all tags dropped, and nothing is kept between calls.
 */
#include "frontend/missionflow/StoryText.h"

#include <algorithm>

#include <fmt/core.h>

std::vector<std::string> StoryText::SplitPages(std::string_view text)
{
    constexpr std::string_view cut = "<BR>", sameCut = "<br>";

    std::vector<std::string> pages;
    while (!text.empty()) {
        // npos is the largest value, so the minimum is the nearer break, or npos when neither
        // spelling is left.
        const std::size_t end = std::min(text.find(cut), text.find(sameCut));
        if (end > 0)
            pages.emplace_back(text.substr(0, end));
        text = end == text.npos ? "" : text.substr(end + cut.size());
    }
    if (pages.empty())
        pages.emplace_back();
    return pages;
}

std::optional<std::string> StoryText::TakeTag(std::string& page, std::string_view name)
{
    const std::string opening = fmt::format("<{}:", name);
    const std::size_t start = page.find(opening);
    const std::size_t end = start == page.npos ? page.npos : page.find('>', start);
    if (end == page.npos)
        return {};
    const std::size_t valueStart = start + opening.size();
    // For RANK, "<RANK:TX_A>Hi" gives "TX_A" and leaves "Hi".
    std::string value = page.substr(valueStart, end - valueStart);
    page.erase(start, end + 1 - start);
    return value;
}

std::string StoryText::RemoveTags(std::string text)
{
    for (std::size_t start = text.find('<'); start != text.npos; start = text.find('<', start)) {
        const std::size_t end = text.find('>', start);
        if (end == text.npos)
            break;
        // The search goes on at start, where the rest has moved up to.
        text.erase(start, end + 1 - start);
    }
    return text;
}
