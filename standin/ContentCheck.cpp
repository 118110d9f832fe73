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
    return WorkOutTimes(Files::Read(folder / name).value_or("[]"), now);
}

void ContentMistakes::Report(const char* field, std::string_view what)
{
    lines.push_back(fmt::format("{}: {}: {}: {}", file, id, field, what));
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

void ContentMistakes::ExpectBuffs(const char* field, const std::vector<std::string>& names)
{
    const auto& buffs = Read<BuffDefinition>("BuffDefinitions.JSON");
    for (const std::string& name : names)
        Expect(std::ranges::count(buffs, std::string_view(name).substr(0, name.find(':')), &BuffDefinition::friendlyID) > 0, field, "buff",
               name);
}
