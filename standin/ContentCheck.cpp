#include "standin/ContentCheck.h"

#include "cards/buffs/BuffDefinition.h"
#include "engine/Files.h"
#include "player/CardAmount.h"
#include "standin/DataTimes.h"

namespace
{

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
    for (const Check& check : GetChecks())
        check(mistakes);
}

ContentMistakes::ContentMistakes(const CardContent& content, std::filesystem::path folder) : content(content), folder(std::move(folder))
{
    const std::filesystem::path english = this->folder / "LocalisedText_en.JSON";
    if (std::filesystem::exists(english))
        texts = FromJsonFile<Map<std::string, std::string>>(english, {.handWritten = true});
}

std::string ContentMistakes::ReadFile(const std::string& name) const
{
    const auto now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
    return WorkOutTimes(Files::Read(folder / name).value_or("[]"), now, now);
}

void ContentMistakes::Report(const char* field, std::string_view what)
{
    lines.push_back(fmt::format("{}: {}: {}: {}", file, id, field, what));
}

void ContentMistakes::NoteLine(std::size_t record)
{
    const auto [begins, isNew] = recordLines.try_emplace(file);
    if (isNew)
        begins->second = FindRecords(Files::Read(folder / file).value_or(""));
    if (record < begins->second.size())
        lineOf.try_emplace(fmt::format("{}: {}", file, id), begins->second[record]);
}

std::vector<std::string> ContentMistakes::GetAll() const
{
    std::vector<std::string> all = lines;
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

void ContentMistakes::ExpectText(const std::string& key)
{
    Expect(texts.contains(key), "name", "text", key);
}

void ContentMistakes::ExpectCards(const char* field, const std::vector<std::string>& cards, bool needsAmount)
{
    for (const std::string& card : cards) {
        const std::size_t colon = card.find(':');
        if (colon == card.npos ? needsAmount : !CardAmount::Read(card))
            Report(field, fmt::format("{} is no amount", card));
        else
            Expect(content.catalogue.Find(std::string_view(card).substr(0, colon)), field, "card", card);
    }
}

void ContentMistakes::ExpectPurchase(const char* field, std::string_view name)
{
    Expect(std::ranges::count(content.purchases, name, &PurchaseItem::id) > 0, field, "purchase item", name);
}

void ContentMistakes::ExpectGacha(const char* field, std::string_view name)
{
    Expect(std::ranges::count(content.gachas, name, &GachaManager::SSGachaInfo::name) > 0, field, "pack", name);
}

void ContentMistakes::ExpectAsset(const char* field, const std::string& path)
{
    Expect(std::filesystem::exists(folder / ".." / path), field, "asset", path);
}

void ContentMistakes::ExpectSound(const char* field, std::string_view name)
{
    const std::optional<std::string> bank = name.empty() ? std::nullopt : Files::Read(folder / "../sounds/Sounds.json");
    Expect(bank && bank->find(fmt::format(R"("name": "{}")", name)) != bank->npos, field, "sound", name);
}

void ContentMistakes::ExpectBuffs(const char* field, const std::vector<std::string>& names)
{
    const auto& buffs = Read<BuffDefinition>("BuffDefinitions.JSON");
    for (const std::string& name : names)
        Expect(std::ranges::count(buffs, std::string_view(name).substr(0, name.find(':')), &BuffDefinition::friendlyID) > 0, field, "buff",
               name);
}
