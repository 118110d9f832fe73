// ContentCheck.h: finds mistakes in the data files that people write. Each feature checks its own, by static variables in a file of its
// own in standin/checks/:
//
//     const RecordCheck<VIPManager::SSVIPData> vip("VIP.JSON", [](ContentMistakes& mistakes, const VIPManager::SSVIPData& group) {
//         mistakes.id = group.vipID;
//         mistakes.ExpectCards("signUpRewards", group.signUpRewards, false);
//     });
#pragma once

#include <filesystem>
#include <map>
#include <ranges>

#include "core/EnumHelper.h"
#include "engine/Json.h"
#include "engine/NearNames.h"
#include "standin/CardContent.h"

struct MetaCampaignData;
struct RegionMissions;

/// What the checks have found, and what they can look into.
class ContentMistakes
{
public:
    /// The folder is that of the content.
    ContentMistakes(const CardContent& content, std::filesystem::path folder);

    /// "Gacha.JSON:12: Supply: override: there is no deck Standart", for the present file and id.
    void Report(const char* field, std::string_view what);
    /// What can't be read at all, once for each place.
    void ReportUnreadable(const JsonError& error);
    /// Remembers where the present id stands: it is the record of that number in the present file.
    void NoteLine(std::size_t record);
    /// The same of any id. The first line counts.
    void NoteLine(std::string_view inFile, std::string_view ofId, std::size_t line);
    /// In alphabetical order, with the numbers of lines, as far as they are known.
    std::vector<std::string> GetAll() const;
    /// Reports that there is no such thing, unless its name is empty.
    void Expect(bool exists, const char* field, const char* kind, std::string_view name);
    /// The same unless one of the others has the name: Expect(decks, "override", "deck", gacha.deckOverride, &GachaDeck::name). It also
    /// names those that are nearly called so.
    template<std::ranges::input_range Others, class Projection = std::identity>
    void Expect(const Others& others, const char* field, const char* kind, std::string_view name, Projection nameOf = {})
    {
        if (name.empty() || std::ranges::find(others, name, nameOf) != std::ranges::end(others))
            return;
        std::vector<std::string> names;
        for (const auto& other : others)
            names.emplace_back(std::invoke(nameOf, other));
        Report(field, fmt::format("there is no {} {}{}", kind, name, ListNearNames(name, std::move(names))));
    }
    /// Of that class, or any if it's CardDefinition.
    template<class Card = CardDefinition>
    void ExpectCard(const char* field, const char* kind, std::string_view name)
    {
        if constexpr (std::is_same_v<Card, CardDefinition>)
            Expect(content.catalogue.GetAll(), field, kind, name, &Card::friendlyID);
        else
            Expect(content.catalogue.GetAll<Card>(), field, kind, name, &Card::friendlyID);
    }
    template<class Enum>
    void ExpectValueOf(const char* field, const char* kind, std::string_view name)
    {
        Expect(EnumHelper::EnumNames(*reflect::TypeOf<Enum>()), field, kind, name);
    }
    /// In English, by their keys.
    const Map<std::string, std::string>& GetTexts() const { return texts; }
    /// Also if nobody can read them.
    bool HasText(const std::string& key) const { return !areTextsKnown || texts.contains(key); }
    /// The key of a text, which the field asks for.
    void ExpectText(const std::string& key, const char* field = "name");
    /// "commodityCash:50", or also without an amount.
    void ExpectCards(const char* field, const std::vector<std::string>& cards, bool needsAmount);
    void ExpectPurchase(const char* field, std::string_view name);
    void ExpectGacha(const char* field, std::string_view name);
    /// The path of something in the content packs.
    void ExpectAsset(const char* field, const std::string& path);
    /// One of the mixer's names.
    void ExpectSound(const char* field, std::string_view name) { ExpectNameIn("sounds/Sounds.json", field, "sound", name); }
    /// One of the interface's pictures.
    void ExpectSprite(const char* field, std::string_view name) { ExpectNameIn("sprites/Interface.json", field, "sprite", name); }
    /// Perhaps with values: "buffCalm:5".
    void ExpectBuffs(const char* field, const std::vector<std::string>& names);
    /// What a brain does. See BehaviourText.h.
    void ExpectBehaviour(const char* field, std::string_view text);

    /// The records of a file, none if there is no such file. Throws JsonError at the first mistake in how it is written.
    template<class Record>
    const std::vector<Record>& Read(const std::string& name)
    {
        std::shared_ptr<const void>& records = read[{name, reflect::TypeOf<Record>()}];
        if (!records)
            records = std::make_shared<const std::vector<Record>>(
                FromJson<std::vector<Record>>(ReadFile(name), {.file = name, .handWritten = true}));
        return *static_cast<const std::vector<Record>*>(records.get());
    }

    /// Those of a region, null if it has no file. Throws JsonError.
    std::shared_ptr<const RegionMissions> ReadMissions(const MetaCampaignData& region);

    const CardContent& content;
    const std::filesystem::path folder;
    std::string file; ///< that is being checked
    std::string id;   ///< of its record
    std::vector<std::string> lines;

private:
    std::vector<std::string> unreadable;
    /// An empty list if there is none.
    std::string ReadFile(const std::string& name) const;
    /// Of something in that file of the content.
    void ExpectNameIn(const char* path, const char* field, const char* kind, std::string_view name);

    Map<std::string, std::vector<std::size_t>> recordLines;                                   ///< by file, where its records begin
    Map<std::string, std::size_t> lineOf;                                                     ///< "Gacha.JSON: Supply"
    std::map<std::pair<std::string, const reflect::Type*>, std::shared_ptr<const void>> read; ///< by file and type of record
    Map<std::string, std::string> texts;
    bool areTextsKnown = true;
    Map<std::string, std::shared_ptr<const RegionMissions>> missions; ///< by region
};

class ContentCheck
{
public:
    using Check = std::function<void(ContentMistakes& mistakes)>;

    explicit ContentCheck(Check check);
    /// In any order. One that needs a file that can't be read ends there, and the others go on.
    static void RunAll(ContentMistakes& mistakes);
};

/// Calls a function with each record of a file.
template<class Record>
class RecordCheck : ContentCheck
{
public:
    RecordCheck(const char* file, void (*check)(ContentMistakes& mistakes, const Record& record))
        : ContentCheck([file, check](ContentMistakes& mistakes) {
              const std::vector<Record>& records = mistakes.Read<Record>(file);
              mistakes.file = file;
              for (std::size_t i = 0; i < records.size(); ++i) {
                  check(mistakes, records[i]);
                  mistakes.NoteLine(i);
              }
          })
    {
    }
};
