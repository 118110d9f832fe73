// Mistakes that any data file may have: in how it is written, and in the conditions in it.
#include "engine/Files.h"
#include "standin/ContentCheck.h"

namespace
{

/// Whether "&&" or "||" has a comparison beside it without brackets around that. It binds tighter, so "a>=1&&b>=1" asks whether a is at
/// least "1&&b>=1".
bool LacksBrackets(std::string_view condition)
{
    struct Group {
        bool compares = false;
        bool joins = false;
    };
    std::vector<Group> groups(1);
    for (std::size_t i = 0; i < condition.size(); ++i) {
        const char character = condition[i];
        if (character == '(')
            groups.emplace_back();
        else if (character == ')' && groups.size() > 1)
            groups.pop_back();
        else if (character == '&' || character == '|')
            groups.back().joins = true;
        else if (character == '<' || character == '>' || character == '=')
            groups.back().compares = true;
        if (groups.back().joins && groups.back().compares)
            return true;
    }
    return false;
}

/// The conditions of buffs are another language, in which comparisons bind tighter.
bool HoldsExpressions(std::string_view file)
{
    return file.ends_with(".JSON") && !file.starts_with("LocalisedText_") && file != "BuffDefinitions.JSON";
}

const ContentCheck conditions([](ContentMistakes& mistakes) {
    for (const auto& entry : std::filesystem::directory_iterator(mistakes.folder)) {
        const std::string file = entry.path().filename();
        if (!file.ends_with(".JSON"))
            continue;
        const std::string text = Files::Read(entry.path()).value_or("");
        try {
            JsonValue::Parse(text, file);
        } catch (const JsonError& error) {
            mistakes.lines.emplace_back(error.what());
            continue;
        }
        std::size_t line = 1;
        for (std::size_t begin = 0; HoldsExpressions(file) && begin < text.size(); ++begin) {
            line += text[begin] == '\n';
            if (text[begin] != '"')
                continue;
            const std::size_t first = begin + 1;
            for (++begin; text[begin] != '"'; ++begin)
                begin += text[begin] == '\\';
            const std::string_view condition = std::string_view(text).substr(first, begin - first);
            if ((condition.find("&&") != condition.npos || condition.find("||") != condition.npos) && LacksBrackets(condition))
                mistakes.lines.push_back(fmt::format("{}:{}: the comparisons in {} need brackets", file, line, condition));
        }
    }
});

} // namespace
