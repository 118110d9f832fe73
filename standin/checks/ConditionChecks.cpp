// Mistakes that any data file may have: in how it is written, and in the conditions in it.
#include "engine/Files.h"
#include "standin/ContentCheck.h"
#include "standin/WrittenJson.h"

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

void CheckFile(ContentMistakes& mistakes, const std::filesystem::path& path, const std::string& name)
{
    const std::string text = Files::Read(path).value_or("");
    try {
        JsonValue::Parse(text, name);
    } catch (const JsonError& error) {
        mistakes.ReportUnreadable(error);
        return;
    }
    if (!HoldsExpressions(name))
        return;
    for (const WrittenValue& value : WrittenJson(text).values)
        if ((value.text.find("&&") != value.text.npos || value.text.find("||") != value.text.npos) && LacksBrackets(value.text))
            mistakes.lines.push_back(fmt::format("{}:{}: the comparisons in {} need brackets", name, value.line, value.text));
}

const ContentCheck conditions([](ContentMistakes& mistakes) {
    constexpr const char* sealed = "bwdata.json"; // Begins with its hash.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(mistakes.folder))
        if ((entry.path().extension() == ".JSON" || entry.path().extension() == ".json") && entry.path().filename() != sealed)
            CheckFile(mistakes, entry.path(), entry.path().lexically_relative(mistakes.folder));
});

} // namespace
