/*
 * Collects checks that static objects register and runs them over the content's data files. RunAll
 * hands one ContentMistakes to the checks, through which they read records and state what must
 * exist; whatever doesn't becomes a line. A check sets file and id before it reports, because
 * Report and NoteLine take them from there. GetAll puts the lines in order and adds the line
 * numbers that NoteLine has remembered.
 */
#include "standin/ContentCheck.h"

#include "ai/brain/BehaviourText.h"
#include "cards/buffs/BuffDefinition.h"
#include "data/DataFileManager.h"
#include "data/DataTable.h"
#include "engine/Files.h"
#include "engine/NearNames.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "player/CardAmount.h"
#include "player/MetaMissions.h"
#include "standin/DataTimes.h"
#include "standin/WrittenJson.h"

namespace
{

// A plain global might be constructed only after the checks of another source file had registered;
// a local static exists from the first call on.
std::vector<ContentCheck::Check>& GetChecks()
{
    static std::vector<ContentCheck::Check> checks; // Made by the first of them, before main() begins.
    return checks;
}

/// The lines, counted from 1, in which the elements of a list of objects begin.
std::vector<std::size_t> FindRecords(std::string_view text)
{
    std::vector<std::size_t> lines;
    std::size_t line = 1;
    int depth = 0;
    bool inString = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char character = text[i];
        line += character == '\n';
        // Skips the escaped character, so that \" doesn't end the string and the braces after it
        // aren't counted.
        if (inString && character == '\\')
            ++i;
        else if (character == '"')
            inString = !inString;
        else if (!inString && (character == '{' || character == '[') && ++depth == 2)
            lines.push_back(line);
        else if (!inString && (character == '}' || character == ']'))
            --depth;
    }
    return lines;
}

} // namespace

ContentCheck::ContentCheck(Check check)
{
    GetChecks().push_back(std::move(check));
}

void ContentCheck::RunAll(ContentMistakes& mistakes)
{
    for (const Check& check : GetChecks()) {
        try {
            check(mistakes);
        } catch (const JsonError& error) {
            mistakes.ReportUnreadable(error);
        }
    }
}

ContentMistakes::ContentMistakes(const CardContent& content, std::filesystem::path folder) : content(content), folder(std::move(folder))
{
    constexpr const char* english = "LocalisedText_en.JSON";
    try {
        // The parameter has been moved from, hence this->folder. A missing file counts as one
        // without texts, so keys are reported; an unreadable one makes HasText accept every key,
        // and only the file itself is reported.
        texts = FromJson<Map<std::string, std::string>>(Files::Read(this->folder / english).value_or("{}"), {.file = english});
    } catch (const JsonError& error) {
        areTextsKnown = false;
        ReportUnreadable(error);
    }
}

std::string ContentMistakes::ReadFile(const std::string& name) const
{
    // One moment serves as start and now, so a repeated time is in its first turn. The values put
    // in contain no line breaks, so the lines of the text still fit those of the file.
    const auto now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
    return WorkOutTimes(Files::Read(folder / name).value_or("[]"), now, now);
}

void ContentMistakes::Report(const char* field, std::string_view what)
{
    lines.push_back(fmt::format("{}: {}: {}: {}", file, id, field, what));
}

void ContentMistakes::ReportUnreadable(const JsonError& error)
{
    std::string line = error.what();
    for (const std::filesystem::path& parent : {folder, folder.parent_path()})
        if (line.starts_with(parent.string() + "/"))
            line.erase(0, parent.string().size() + 1);
    // Keeps the colon, so that "VIP.JSON:3:" isn't taken for the beginning of "VIP.JSON:31: ...".
    const std::string_view place = std::string_view(line).substr(0, line.find(": ") + 1);
    if (std::ranges::none_of(unreadable, [place](const std::string& each) { return each.starts_with(place); }))
        unreadable.push_back(std::move(line));
}

std::shared_ptr<const RegionMissions> ContentMistakes::ReadMissions(const MetaCampaignData& region)
{
    const std::string name = region.regionID + ".JSON";
    if (const auto* known = missions.TryGet(region.regionID))
        return *known;
    const std::optional<std::string> json = Files::Read(folder / name);
    if (!json)
        return nullptr;
    Read<MetaMissionData>(name); // It tells the line of a mistake.
    try {
        // The right side is evaluated first, so a failed reading leaves no null among the known
        // missions.
        return missions[region.regionID] = std::make_shared<const RegionMissions>(
                   RegionMissions::Read(DataFileManager::TopTailJsonData(*json), &region, content.catalogue));
    } catch (const JsonError& error) {
        throw JsonError(fmt::format("{}: {}", name, error.what()));
    }
}

void ContentMistakes::NoteLine(std::size_t record)
{
    // A file is searched only the first time. The check must have set the id by now, which is why
    // RecordCheck calls this after it.
    const auto [begins, isNew] = recordLines.try_emplace(file);
    if (isNew)
        begins->second = FindRecords(Files::Read(folder / file).value_or(""));
    if (record < begins->second.size())
        NoteLine(file, id, begins->second[record]);
}

void ContentMistakes::NoteLine(std::string_view inFile, std::string_view ofId, std::size_t line)
{
    lineOf.try_emplace(fmt::format("{}: {}", inFile, ofId), line);
}

std::vector<std::string> ContentMistakes::GetAll() const
{
    std::vector<std::string> all = lines;
    std::ranges::copy(unreadable, std::back_inserter(all));
    // Sorted before the numbers go in, as "VIP.JSON:10" would come before "VIP.JSON:9".
    std::ranges::sort(all);
    for (std::string& mistake : all) {
        const std::size_t endOfFile = mistake.find(": ");
        if (const std::size_t* line = lineOf.TryGet(mistake.substr(0, mistake.find(": ", endOfFile + 1))))
            mistake.insert(endOfFile, fmt::format(":{}", *line));
    }
    return all;
}

void ContentMistakes::Expect(bool exists, const char* field, const char* kind, std::string_view name)
{
    if (!exists && !name.empty())
        Report(field, fmt::format("there is no {} {}", kind, name));
}

void ContentMistakes::ExpectText(const std::string& key, const char* field)
{
    if (!HasText(key))
        Expect(std::views::keys(texts), field, "text", key);
}

void ContentMistakes::ExpectCards(const char* field, const std::vector<std::string>& cards, bool needsAmount)
{
    for (const std::string& card : cards) {
        const std::size_t colon = card.find(':');
        // "commodityCash:50" must be readable as an amount, and then "commodityCash" must be a
        // card. Without a colon the whole text is the name, or a mistake if an amount is needed.
        if (colon == card.npos ? needsAmount : !CardAmount::Read(card))
            Report(field, fmt::format("{} is no amount", card));
        else if (const std::string name = card.substr(0, colon); !content.catalogue.Find(name))
            ExpectCard(field, "card", name);
    }
}

void ContentMistakes::ExpectPurchase(const char* field, std::string_view name)
{
    Expect(content.purchases, field, "purchase item", name, &PurchaseItem::id);
}

void ContentMistakes::ExpectGacha(const char* field, std::string_view name)
{
    Expect(content.gachas, field, "pack", name, &GachaManager::SSGachaInfo::name);
}

void ContentMistakes::ExpectAsset(const char* field, const std::string& path)
{
    const std::filesystem::path package = folder / "..";
    if (std::filesystem::exists(package / path))
        return;
    std::vector<std::string> beside;
    std::error_code noFolder;
    // With the error code a missing folder yields no entries instead of an exception, and the
    // asset is still reported.
    for (const auto& entry : std::filesystem::directory_iterator((package / path).parent_path(), noFolder))
        beside.push_back(entry.path().lexically_relative(package).string());
    Expect(beside, field, "asset", path);
}

void ContentMistakes::ExpectNameIn(const char* path, const char* field, const char* kind, std::string_view name)
{
    const std::string json = name.empty() ? "" : Files::Read(folder / ".." / path).value_or("");
    // A shortcut for names written with just this spacing. Otherwise the values are collected, and
    // Expect still accepts the name if it is among them.
    if (json.find(fmt::format(R"("name": "{}")", name)) != json.npos)
        return;
    std::vector<std::string> names;
    for (const WrittenValue& value : WrittenJson(json).values)
        if (value.key == "name")
            names.push_back(value.text);
    Expect(names, field, kind, name);
}

void ContentMistakes::ExpectBuffs(const char* field, const std::vector<std::string>& names)
{
    const auto& buffs = Read<BuffDefinition>("BuffDefinitions.JSON");
    for (const std::string& name : names)
        Expect(buffs, field, "buff", std::string_view(name).substr(0, name.find(':')), &BuffDefinition::friendlyID);
}

void ContentMistakes::ExpectBehaviour(const char* field, std::string_view text)
{
    const auto& presets = Read<AIBehaviourData>("AIBehaviour.JSON");
    // Read comes before the exchange because it may throw. The shared presets are those of the
    // file only until the text is worked out; then the previous ones return.
    std::vector<AIBehaviourData> previous = AIBehaviourData::presets.GetAll();
    AIBehaviourData::presets.Set(presets);
    std::vector<std::string> found;
    for (const std::string& choice : Behaviour::Expand(text, found))
        std::ranges::move(Behaviour(choice).mistakes, std::back_inserter(found));
    AIBehaviourData::presets.Set(std::move(previous));
    for (const std::string& mistake : found)
        Report(field, mistake);
}
