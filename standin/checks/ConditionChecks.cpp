// Mistakes that any data file may have: in how it is written, in the conditions in it, in its numbers, and names that two records have.
#include <limits>
#include <set>

#include "engine/Files.h"
#include "engine/NumberText.h"
#include "server/ServerTime.h"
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

bool HoldsRecords(std::string_view file)
{
    return file.ends_with(".JSON") && !file.starts_with("LocalisedText_");
}

struct Range {
    std::string_view field; ///< or how its name begins, with "*"
    double least;
    double most;
};

/// All other numbers are from 0 on, whether they stand alone or as in "commodityCash:50".
constexpr double any = std::numeric_limits<double>::infinity();
constexpr Range ranges[] = {
    {"accuracy", 0, 1},       {"cutsceneMapCoordinates", -any, any},
    {"factionID", -1, any},   {"ik*", -any, any},
    {"killScore", -any, any}, {"pinIndex", -any, any},
    {"Places", -1, any},      {"promotion", -1, any},
    {"svrUrlInd", -any, any}, {"time", -1, any},
    {"uiGPS", -any, any},     {"winningIndex", -1, any},
};

void CheckNumber(ContentMistakes& mistakes, const std::string& name, const WrittenValue& value)
{
    const std::string_view text = value.text;
    const std::size_t colon = text.find(':');
    const std::optional<double> number = FromText<double>(text.substr(colon == text.npos ? 0 : colon + 1));
    const auto* range = std::ranges::find_if(ranges, [&](const Range& each) {
        return each.field.ends_with('*') ? value.key.starts_with(each.field.substr(0, each.field.size() - 1)) : value.key == each.field;
    });
    const double least = range == std::end(ranges) ? 0 : range->least, most = range == std::end(ranges) ? any : range->most;
    if (number && (*number < least || *number > most))
        mistakes.lines.push_back(fmt::format("{}:{}: {}: {}: {} is {}", name, value.line, value.record, value.key, text,
                                             *number < least ? fmt::format("below {}", least) : fmt::format("above {}", most)));
}

/// By which the game finds a record, and only one of them. Schedules name the same thing again and again.
constexpr std::string_view names[] = {"aiKey", "code", "controlID", "deckName", "deckSetID", "factionID", "friendlyID",  "groupID",
                                      "id",    "ID",   "loadoutID", "name",     "regionID",  "tauntID",   "weaponBuffID"};

bool NamesRecord(std::string_view file, const WrittenValue& value)
{
    constexpr std::size_t inListOfRecords = 2;
    return value.depth == inListOfRecords && !file.ends_with("Schedule.JSON") && std::ranges::count(names, value.key) > 0;
}

/// "2024-03-01". Days that follow from the present one are written otherwise, and so are those of settings.
void CheckDay(ContentMistakes& mistakes, const std::string& name, const WrittenValue& value)
{
    constexpr std::size_t lengthOfYear = 4;
    const bool isDay = value.key.ends_with("Date") && value.text.find_first_not_of("0123456789") == lengthOfYear;
    if (isDay && !SafeExtractServerTime(value.text, 0))
        mistakes.lines.push_back(fmt::format("{}:{}: {}: {}: there is no day {}", name, value.line, value.record, value.key, value.text));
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
    if (!HoldsRecords(name))
        return;
    const bool areBuffs = name == "BuffDefinitions.JSON"; // They may take something away, and in their conditions comparisons bind tighter.
    std::set<std::pair<std::string, std::string>> taken;
    for (const WrittenValue& value : WrittenJson(text).values) {
        if (NamesRecord(name, value) && !taken.emplace(value.key, value.text).second)
            mistakes.lines.push_back(
                fmt::format("{}:{}: {}: {}: a record above has that name, too", name, value.line, value.text, value.key));
        if (areBuffs)
            continue;
        CheckNumber(mistakes, name, value);
        CheckDay(mistakes, name, value);
        if ((value.text.find("&&") != value.text.npos || value.text.find("||") != value.text.npos) && LacksBrackets(value.text))
            mistakes.lines.push_back(fmt::format("{}:{}: the comparisons in {} need brackets", name, value.line, value.text));
    }
}

const ContentCheck conditions([](ContentMistakes& mistakes) {
    constexpr const char* sealed = "bwdata.json"; // Begins with its hash.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(mistakes.folder))
        if ((entry.path().extension() == ".JSON" || entry.path().extension() == ".json") && entry.path().filename() != sealed)
            CheckFile(mistakes, entry.path(), entry.path().lexically_relative(mistakes.folder));
});

} // namespace
