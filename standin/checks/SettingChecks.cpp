// The files by which the server tunes the game. It takes settings that it doesn't know, as a newer server may send them, so a misspelt one
// would be without effect, and nobody would know why.
#include "engine/Files.h"
#include "engine/NearNames.h"
#include "server/BootTweaks.h"
#include "server/GlobalVersion.h"
#include "standin/ContentCheck.h"
#include "tuning/LiveTweakItem.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaExperiments.h"
#include "tuning/MetaHotConsts.h"

namespace
{

/// Of the classes that read a file.
std::vector<std::string> ListSettings(std::initializer_list<const reflect::Type*> readers)
{
    // A setting goes by the key of its field, or by the name of the field if the key is empty.
    // Fields that aren't serialized are left out, so their names count as unknown.
    std::vector<std::string> names;
    for (const reflect::Type* reader : readers)
        for (const reflect::Field* field : reader->AllFields())
            if (field->serialized)
                names.emplace_back(field->key.empty() ? field->name : field->key);
    return names;
}

void CheckNames(ContentMistakes& mistakes, const std::string& file, const std::vector<std::string>& known)
{
    // A file that can't be read is taken as one without settings, so it brings no report.
    const std::string json = Files::Read(mistakes.folder / file).value_or("{}");
    for (const auto& [name, value] : FromJson<JsonMembers>(json, {.file = file})) {
        if (std::ranges::count(known, name) > 0)
            continue;
        const auto line = std::ranges::count(json.substr(0, json.find(fmt::format(R"("{}")", name))), '\n') + 1;
        mistakes.lines.push_back(fmt::format("{}:{}: there is no setting {}{}", file, line, name, SuggestNames(name, known)));
    }
}

// The first file is read by two classes, so a name is known if either of them has it.
const ContentCheck settings([](ContentMistakes& mistakes) {
    CheckNames(mistakes, GlobalVersion::TweakFileName(), ListSettings({reflect::TypeOf<MetaConsts>(), reflect::TypeOf<BootTweak>()}));
    CheckNames(mistakes, GlobalVersion::HotTweakFileName(), ListSettings({reflect::TypeOf<MetaHotConsts>()}));
});

const RecordCheck<MetaExperiments> experiments("Experiments.JSON", [](ContentMistakes& mistakes, const MetaExperiments& experiment) {
    mistakes.id = experiment.experimentName;
    // An experiment may vary settings of either class, so both lists are joined for the search.
    for (const std::string& name : experiment.testVariables)
        mistakes.Expect(ListSettings({reflect::TypeOf<MetaConsts>(), reflect::TypeOf<MetaHotConsts>()}), "testVariables", "setting", name);
});

const RecordCheck<SSLiveTweakInfo> changes("LiveTweaks.JSON", [](ContentMistakes& mistakes, const SSLiveTweakInfo& change) {
    mistakes.id = change.name;
    try {
        // Building the item is the whole test: its constructor throws if it can't use the values,
        // and the item itself isn't needed.
        const LiveTweakItem item(change);
    } catch (const std::invalid_argument& error) {
        mistakes.Report("StartDate, EndDate or Type", error.what());
    }
});

} // namespace
