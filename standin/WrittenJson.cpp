/*
 * Walks a text once, character by character, and notes each string and number with its key, line,
 * enclosing name and depth. A stack of levels follows the brackets, and its lowest entry stands
 * for the text outside them. Nothing is validated: true, false and null leave no value, and wrong
 * brackets are tolerated.
 */
#include "standin/WrittenJson.h"

#include <set>

namespace
{

struct Level {
    bool isObject = false;
    std::string key;
    std::string name;
    std::set<std::string, std::less<>> keys;
};

/// Where the string ends that begins there with its quote: at the other one, or with the text.
std::size_t FindEnd(std::string_view text, std::size_t begin)
{
    std::size_t end = begin + 1;
    // An escape is skipped as a pair, so \" doesn't end the string. A backslash as the last
    // character takes end one past the text, which the minimum below corrects.
    while (end < text.size() && text[end] != '"')
        end += text[end] == '\\' ? 2 : 1;
    return std::min(end, text.size());
}

bool IsKey(std::string_view text, std::size_t endOfString)
{
    const std::size_t next = text.find_first_not_of(" \t\r\n", endOfString + 1);
    return next != text.npos && text[next] == ':';
}

} // namespace

WrittenJson::WrittenJson(std::string_view text)
{
    std::vector<Level> levels{{.isObject = true, .key = {}, .name = {}, .keys = {}}};
    std::string missionSet; // Missions don't repeat that of the one before.
    std::size_t line = 1;
    const auto add = [&](std::string_view value) {
        Level& level = levels.back();
        // True for an object directly inside a list. Its first value becomes its name until a
        // "name" or "missionID" replaces it.
        const bool isInList = levels.size() > 1 && !levels[levels.size() - 2].isObject;
        if (level.key == "UID")
            missionSet = value;
        // After the UID "mdeRifle", missionID 2 gives "mdeRifle 2".
        if (level.key == "missionID")
            level.name = fmt::format("{} {}", missionSet, value);
        else if (level.isObject && (level.key == "name" || (isInList && level.name.empty())))
            level.name = value;
        const auto named = std::ranges::find_if(levels.rbegin(), levels.rend(), [](const Level& each) { return !each.name.empty(); });
        // The lowest level isn't counted: in [{"id":"a"}] the value has depth 2.
        values.push_back({level.key, std::string(value), line, named == levels.rend() ? "" : named->name, levels.size() - 1});
    };
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char character = text[i];
        if (character == '\n') {
            ++line;
        } else if (character == '{' || character == '[') {
            // A list takes over the key before it, so both texts in "cost":["a","b"] get the key
            // "cost".
            levels.push_back({.isObject = character == '{', .key = character == '{' ? "" : levels.back().key, .name = {}, .keys = {}});
        } else if (character == '}' || character == ']') {
            if (levels.size() > 1)
                levels.pop_back();
        } else if (character == '"') {
            const std::size_t end = FindEnd(text, i);
            const std::string_view string = text.substr(i + 1, end - i - 1);
            if (!IsKey(text, end)) {
                add(string);
            } else {
                levels.back().key = string;
                if (!levels.back().keys.emplace(string).second)
                    repeatedKeys.push_back({levels.back().key, "", line, levels.back().name, levels.size() - 1});
            }
            i = end;
        } else if (character == '-' || (character >= '0' && character <= '9')) {
            const std::size_t end = std::min(text.find_first_of(",]} \t\r\n", i), text.size());
            add(text.substr(i, end - i));
            // Steps back by one so that the loop still sees the delimiter, which may be a line
            // break to count or a bracket to close.
            i = end - 1;
        }
    }
}
