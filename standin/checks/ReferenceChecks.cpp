// Words by which content refers to something else of it, and which no other check reads: those within texts, and those of screens and
// scripts.
#include <regex>
#include <set>

#include "ai/brain/BehaviourText.h"
#include "cards/CardCatalogue.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/EnumHelper.h"
#include "core/StringHelper.h"
#include "engine/Files.h"
#include "engine/NearNames.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/messages/MessagerAction.h"
#include "scripting/miniscript/Intrinsic.h"
#include "scripting/miniscript/ScriptLexer.h"
#include "standin/ContentCheck.h"
#include "standin/WrittenJson.h"
#include "ui/text/UIPalette.h"
#include "world/characters/CharacterSkinDefinition.h"

namespace
{

using Names = std::set<std::string, std::less<>>;

/// What words can mean, as far as no table of records has it.
struct Content {
    explicit Content(ContentMistakes& mistakes) : mistakes(mistakes) {}

    void Note(std::string_view file, const WrittenValue& value);

    ContentMistakes& mistakes;
    Names sprites, sounds, germanTexts, counts, mapPlaces, objects, factions, missionSets, heardEvents;
    /// What criteria over the player's profile know beside cards.
    Names progress{"TRUE",
                   "true",
                   "FALSE",
                   "false",
                   "heroLevel",
                   "version",
                   "build",
                   "CartelRank",
                   "CartelJoin",
                   "ProfSec",
                   "GameLang",
                   "daysSinceFirstLogin",
                   "hoursSinceFirstLogin",
                   "minsSinceFirstLogin",
                   "RegionALL_Total"};
    Names scriptWords{"globals", "locals", "self", "super", "prevMode", "nextMode", "region", "missionType"};
};

struct Kind {
    const char* name;
    bool (*exists)(const Content& content, const std::string& word);
    /// All that there are, for who has misspelt one.
    Names (*list)(const Content& content) = nullptr;
};

template<Names Content::* names>
constexpr Kind OneOf(const char* name)
{
    return {name, [](const Content& content, const std::string& word) { return (content.*names).contains(word); },
            [](const Content& content) { return content.*names; }};
}

template<const auto& words>
constexpr Kind OneOfThese(const char* name)
{
    return {name, [](const Content&, const std::string& word) { return std::ranges::count(words, word) > 0; },
            [](const Content&) { return Names(std::begin(words), std::end(words)); }};
}

template<std::ranges::input_range Records, class Projection>
Names ListNames(const Records& records, Projection nameOf)
{
    Names names;
    for (const auto& record : records)
        names.emplace(std::invoke(nameOf, record));
    return names;
}

Names ListCards(const Content& content)
{
    return ListNames(content.mistakes.content.catalogue.GetAll(), &CardDefinition::friendlyID);
}

/// What a word may be.
namespace kinds
{

constexpr Kind sprite = OneOf<&Content::sprites>("sprite");
constexpr Kind file{"file", [](const Content& content, const std::string& word) {
                        return std::filesystem::exists(content.mistakes.folder.parent_path() / word);
                    }};
constexpr Kind sound = OneOf<&Content::sounds>("sound");
constexpr Kind text{"text", [](const Content& content, const std::string& word) { return content.mistakes.HasText(word); },
                    [](const Content& content) { return ListNames(std::views::keys(content.mistakes.GetTexts()), std::identity()); }};
constexpr Kind germanText{"German text", [](const Content& content, const std::string& word) {
                              return content.germanTexts.empty() || content.germanTexts.contains(word);
                          }};
constexpr Kind count = OneOf<&Content::counts>("count");
constexpr Kind progress{"card or mission",
                        [](const Content& content, const std::string& word) {
                            return content.progress.contains(word) || content.mistakes.content.catalogue.Find(word);
                        },
                        [](const Content& content) {
                            Names all = ListCards(content);
                            all.insert(content.progress.begin(), content.progress.end());
                            return all;
                        }};
constexpr Kind mapPlace = OneOf<&Content::mapPlaces>("place on the map");
constexpr Kind object = OneOf<&Content::objects>("object");
constexpr Kind faction = OneOf<&Content::factions>("faction");
constexpr Kind function = OneOf<&Content::scriptWords>("function or variable");
constexpr Kind missionSet = OneOf<&Content::missionSets>("set of missions");
constexpr Kind buttonEvent = OneOf<&Content::heardEvents>("graph that hears");
/// Any, where there are none at all, as in some tests.
constexpr Kind card{"card",
                    [](const Content& content, const std::string& word) {
                        const CardCatalogue& cards = content.mistakes.content.catalogue;
                        return cards.GetAll().empty() || cards.Find(word);
                    },
                    &ListCards};
constexpr Kind rarity{"rarity",
                      [](const Content&, const std::string& word) { return ReadRarity(word, CardRarity::Unknown) != CardRarity::Unknown; },
                      [](const Content&) { return Names{"common", "rare", "epic", "legendary", "mythical"}; }};
constexpr Kind weapon{"weapon",
                      [](const Content& content, const std::string& word) {
                          return content.mistakes.content.catalogue.Find<WeaponCardDefinition>(word) != nullptr;
                      },
                      [](const Content& content) {
                          return ListNames(content.mistakes.content.catalogue.GetAll<WeaponCardDefinition>(), &CardDefinition::friendlyID);
                      }};
constexpr Kind command{"command", [](const Content&, const std::string& word) { return Messager::IsCommand(word); },
                       [](const Content&) {
                           const std::vector<std::string> commands = MessagerActionType::ListCommands();
                           return Names(commands.begin(), commands.end());
                       }};
/// That an event of a clip can call. Which components are beside the animator is only known in a scene.
constexpr Kind method{
    "method",
    [](const Content&, const std::string& word) {
        return std::ranges::any_of(reflect::Type::GetAll(), [&](const reflect::Type* type) { return type->FindMethod(word) != nullptr; });
    },
    [](const Content&) {
        Names all;
        for (const reflect::Type* type : reflect::Type::GetAll())
            for (const reflect::Method& each : type->members ? type->members->methods : std::initializer_list<reflect::Method>())
                all.emplace(each.name);
        return all;
    }};
constexpr Kind colour{"colour", [](const Content&, const std::string& word) { return ConvertHexToColour(word).has_value(); }};
constexpr Kind demand{"demand",
                      [](const Content&, const std::string& word) {
                          return word == "Type" || word == "Recoil" || word == "Accuracy" || EnumHelper::EnumValue<WeaponStatID>(word);
                      },
                      [](const Content&) {
                          Names all = ListNames(EnumHelper::EnumNames(*reflect::TypeOf<WeaponStatID>()), std::identity());
                          all.insert({"Type", "Recoil", "Accuracy"});
                          return all;
                      }};
constexpr Kind weaponType{"type of weapon",
                          [](const Content& content, const std::string& word) {
                              return std::ranges::count(content.mistakes.content.catalogue.GetAll<WeaponCardDefinition>(), word,
                                                        &WeaponCardDefinition::weaponType) > 0;
                          },
                          [](const Content& content) {
                              return ListNames(content.mistakes.content.catalogue.GetAll<WeaponCardDefinition>(),
                                               &WeaponCardDefinition::weaponType);
                          }};
constexpr Kind behaviour{
    "behaviour",
    [](const Content& content, const std::string& word) {
        const auto& presets = content.mistakes.Read<AIBehaviourData>("AIBehaviour.JSON");
        return std::ranges::count(presets, StringHelper::ToLower(word), &AIBehaviourData::aiKey) > 0;
    },
    [](const Content& content) { return ListNames(content.mistakes.Read<AIBehaviourData>("AIBehaviour.JSON"), &AIBehaviourData::aiKey); }};
constexpr std::array<std::string_view, 17> enemyTraits{"AGG", "SC", "FRQ",   "DPS",  "DPS2", "H",   "ARM", "EQP", "DMG",
                                                       "AUD", "AI", "AIMOD", "DFDK", "CSC",  "CNS", "LVL", "WEP"};
constexpr Kind enemyTrait = OneOfThese<enemyTraits>("trait");
constexpr std::array<std::string_view, 3> toastTraits{"bg", "fg", "icon"};
constexpr Kind toastTrait = OneOfThese<toastTraits>("trait");
constexpr std::array<std::string_view, 10> storyTags{"NAME", "RANK", "ENEMY", "SPAWN", "SKIN", "WEAPON", "WEAPONSKIN", "ANIM", "BR", "br"};
constexpr Kind storyTag = OneOfThese<storyTags>("tag");

} // namespace kinds

struct Reference {
    std::string_view file;  ///< a part of its path
    std::string_view field; ///< or how its name begins, with "*"
    const char* words;      ///< the group is one
    const Kind& kind;
    bool isKey = false; ///< the words are in the field's name
};

// In a criterion all between operators is a name, so that a wrong bracket is part of one.
constexpr const char* names = R"(([^\s()<>=!&|+*/%,0-9-][^\s()<>=!&|+*/%,-]*))";
constexpr const char* whole = "^(.+)$";

constexpr const char* identifiers = R"(([A-Za-z]\w*))";

/// What content refers to by words within texts. A new such word needs a line here, and perhaps a kind.
const Reference references[] = {
    {"data/Campaign.JSON", "unlockCriteria*", identifiers, kinds::progress},
    {"data/Region", "showCriteria*", identifiers, kinds::progress},
    {"data/TutorialData.JSON", "criteria*", identifiers, kinds::progress},
    {"data/TutorialData.JSON", "skipCriteria*", identifiers, kinds::progress},
    {"data/Region", "objective1", names, kinds::count},
    {"data/Region", "objective1Fail", names, kinds::count},
    {"data/Region", "objective1Text", "^([^:|]+):", kinds::count},
    {"data/Region", "objective1FailText", R"((?:^|\|)([^:|]+):)", kinds::count},
    {"data/Region", "minWeaponSpec6", "^([^:]*)", kinds::demand},
    {"data/Region", "recWeaponSpec6", "^([^:]*)", kinds::demand},
    {"data/Region", "minWeaponSpec6", "^Type:(.*)", kinds::weaponType},
    {"data/Region", "recWeaponSpec6", "^Type:(.*)", kinds::weaponType},
    {"data/Missions/", "messageParams", "(?:^|[ |>])([A-Za-z][\\w@]*)", kinds::command},
    {"data/Missions/", "messageParams", "VEHICLE_(?:PARENT|PARENTPVP|DRIVER|WEAPON|ABSEILER):([^ |,]+)", kinds::object},
    {"data/Missions/", "messageParams", R"((TX_\w+))", kinds::text},
    {"data/EnemyDecks.JSON", "decks", R"(\|([^:|]*))", kinds::enemyTrait},
    {"data/EnemyDecks.JSON", "decks", R"(\|AI:([^:|]+))", kinds::behaviour},
    {"data/EnemyDefsNew.JSON", "aiString", R"(PRESET:(\w+))", kinds::behaviour},
    {"data/LBEvents.JSON", "pinIndex", "^-?(.+)$", kinds::mapPlace},
    {"data/LBEvents.JSON", "toastSetup", "^([^:]*)", kinds::toastTrait},
    {"data/LBEvents.JSON", "toastSetup", "^[bf]g:(.*)", kinds::colour},
    {"data/LBEvents.JSON", "toastSetup", "^icon:([^/]*)$", kinds::sprite},
    {"data/LBEvents.JSON", "commodityImage", whole, kinds::sprite},
    {"data/LocalisedText_", "TX_STORY_*", R"(<(\w+))", kinds::storyTag},
    {"data/LocalisedText_", "TX_STORY_*", "<(?:NAME|RANK):([^>]*)", kinds::text},
    {"data/LocalisedText_", "TX_STORY_*", "<ENEMY:([^>]*)", kinds::faction},
    {"data/LocalisedText_", "TX_STORY_*", "<WEAPON:([^>]*)", kinds::weapon},
    {"data/LocalisedText_en.JSON", "*", whole, kinds::germanText, true},
    {"data/", "rarity", whole, kinds::rarity},
    // "commodityHard:5", or a card alone. Offers begin with a capital letter, and points for cartels need no card.
    {"data/Tweak", "*", R"(^(?!commodityClanPoints:)([a-z]\w*):-?\d+$)", kinds::card},
    {"data/Tweak", "dailyLoginRewards", R"(^(\w+)$)", kinds::card},
    {"data/Tweak", "day*", R"(^(\w+)$)", kinds::card},
    {"data/DailyEvents.JSON", "bkgndColour", whole, kinds::colour},
    {"data/HeroCards.JSON", "levelColour", "^#?(.+)$", kinds::colour},
    {"data/Leagues.JSON", "colour*", whole, kinds::colour},
    {"data/WeaponLevelBuffs.JSON", "buffIconColour", whole, kinds::colour},
    {"server/NewPlayer.json", "fID", whole, kinds::card},
    {"animations/", "clip", whole, kinds::file},
    {"animations/", "original", whole, kinds::file},
    {"animations/", "replacement", whole, kinds::file},
    {"animations/", "bone", "([^/]+)$", kinds::object},
    {"characters/", "boneName", whole, kinds::object},
    {"animations/", "method", whole, kinds::method},
    {"animations/", "text", "^(.+/.+)$", kinds::sound},
    {"", "sound", whole, kinds::sound},
    {"sounds/Sounds.json", "clips", whole, kinds::file},
    {"", "missionHash", whole, kinds::missionSet},
    {"", "event", whole, kinds::buttonEvent},
    {"", "atlasSprite", whole, kinds::sprite},
    {"", "textManagerMessage", R"((TX_\w+))", kinds::text},
    {".mini", "word", whole, kinds::function},
};

void Content::Note(std::string_view file, const WrittenValue& value)
{
    const std::string& key = value.key;
    if (key == "name" && (file.starts_with("sprites/") || file.starts_with("data/Common/UI/Skins/"))) // Or the style of a skin.
        sprites.insert(value.text);
    else if (key == "name" && file == "sounds/Sounds.json")
        sounds.insert(value.text);
    else if (key == "name" && (file.starts_with("templates/") || file.starts_with("characters/")))
        objects.insert(value.text);
    else if (file == "data/LocalisedText_de.JSON")
        germanTexts.insert(key);
    else if (key == "pinIndex" && file.starts_with("menus/"))
        mapPlaces.insert(value.text.substr(value.text.starts_with('-')));
    else if (key == "v" && file.starts_with("graphs/"))
        heardEvents.insert(value.text);
    else if (key == "factionID")
        factions.insert(value.text);
    else if (key == "regionID")
        progress.insert(value.text + "_Total");
    else if (key == "missionID") { // The record is "mdeRifle 2".
        const std::string set = value.record.substr(0, value.record.find(' '));
        missionSets.insert(set);
        progress.insert(fmt::format("mission{}_{}", set, value.text));
        progress.insert(fmt::format("mission{}_Total", set));
    } else if (key == "instanceID" || key == "classID")
        for (const std::string_view state : MissionCriteria::criteriaStates)
            counts.insert(fmt::format("{}_{}", value.text, state));
    else if (constexpr std::string_view set = "LEVEL_SETCRITERIA:"; key == "messageParams" && value.text.find(set) != value.text.npos) {
        const std::string_view rest = std::string_view(value.text).substr(value.text.find(set) + set.size());
        counts.emplace(rest.substr(0, rest.find_first_of(" |,")));
    }
}

/// Its words, except for those of the language and the names of members. Those to which it gives a value are noted.
std::vector<WrittenValue> ReadScript(const std::string& text, Content& content)
{
    std::vector<WrittenValue> words;
    std::vector<ScriptToken> tokens;
    try {
        tokens = CutScript(text);
    } catch (const ScriptError&) { // Whoever compiles it is told.
    }
    bool areParameters = false;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const ScriptToken& token = tokens[i];
        areParameters = token.Is("function") || (areParameters && !token.Is(")") && token.kind != ScriptToken::Kind::EndOfLine);
        if (token.kind != ScriptToken::Kind::Identifier || (i > 0 && tokens[i - 1].Is(".")))
            continue;
        if (areParameters || tokens[i + 1].Is("=") || (i > 0 && tokens[i - 1].Is("for")))
            content.scriptWords.insert(token.text);
        words.push_back({"word", token.text, static_cast<std::size_t>(token.line), ""});
    }
    return words;
}

bool Concerns(const Reference& reference, std::string_view file, std::string_view field)
{
    const bool isPart = reference.field.ends_with('*');
    const std::string_view name = reference.field.substr(0, reference.field.size() - isPart);
    return (isPart ? field.starts_with(name) : field == name) && file.find(reference.file) != file.npos;
}

/// By their paths in the content. The build has made the scripts' other form.
std::vector<std::pair<std::string, std::filesystem::path>> FindFiles(const std::filesystem::path& data)
{
    constexpr std::array<std::string_view, 3> endings{".json", ".JSON", ".mini"};
    std::vector<std::pair<std::string, std::filesystem::path>> files;
    for (const char* folder : {"animations", "characters", "data", "graphs", "islands", "menus", "scenes", "scripts", "server", "sounds",
                               "sprites", "templates"}) {
        const std::filesystem::path root = folder == std::string_view("data") ? data : data.parent_path() / folder;
        if (std::filesystem::exists(root))
            for (const auto& entry : std::filesystem::recursive_directory_iterator(root))
                if (const std::string path = fmt::format("{}/{}", folder, entry.path().lexically_relative(root).string());
                    std::ranges::count(endings, entry.path().extension().string()) > 0 && path.find("/Script/") == path.npos)
                    files.emplace_back(path, entry.path());
    }
    return files;
}

/// "LBEvents.JSON:2: marketWeek: "
std::string DescribePlace(const std::string& file, const WrittenValue& value)
{
    return fmt::format("{}:{}: {}{}", file, value.line, value.record, value.record.empty() ? "" : ": ");
}

std::string ListNear(const Content& content, const Kind& kind, const std::string& word)
{
    const Names all = kind.list ? kind.list(content) : Names();
    return ListNearNames(word, {all.begin(), all.end()});
}

const ContentCheck check([](ContentMistakes& mistakes) {
    Content content(mistakes);
    for (const auto& intrinsic : Intrinsic::All())
        if (intrinsic)
            content.scriptWords.insert(intrinsic->name);
    for (const std::string_view state : MissionCriteria::criteriaStates)
        content.counts.emplace(state);

    struct Use {
        std::string file;
        WrittenValue value;
        const Reference* reference;
    };
    std::vector<Use> uses;
    for (const auto& [name, path] : FindFiles(mistakes.folder)) {
        const std::string text = Files::Read(path).value_or("");
        const std::string shownName = name.substr(name.starts_with("data/") ? 5 : 0);
        WrittenJson written(name.ends_with(".mini") ? "" : text);
        if (name.ends_with(".mini"))
            written.values = ReadScript(text, content);
        for (const WrittenValue& key : written.repeatedKeys)
            mistakes.lines.push_back(fmt::format("{}{} stands there twice", DescribePlace(shownName, key), key.key));
        for (const WrittenValue& value : written.values) {
            content.Note(name, value);
            for (const Reference& reference : references)
                if (Concerns(reference, name, value.key))
                    uses.push_back({shownName, value, &reference});
        }
    }

    Map<std::string, std::regex> expressions;
    for (const auto& [file, value, reference] : uses) {
        const Kind& kind = reference->kind;
        const std::regex& expression = expressions.try_emplace(reference->words, reference->words).first->second;
        const std::string& text = reference->isKey ? value.key : value.text;
        for (std::sregex_iterator match(text.begin(), text.end(), expression), end; match != end; ++match)
            if (const std::string word = match->str(1); !kind.exists(content, word))
                mistakes.lines.push_back(fmt::format("{}{}: there is no {} {}{}", DescribePlace(file, value), value.key, kind.name, word,
                                                     ListNear(content, kind, word)));
    }
});

/// What a text puts in for "<VALUE>", it does in the other language, too. Colours, bold words and pages are up to each.
const ContentCheck tokens([](ContentMistakes& mistakes) {
    constexpr std::array files{std::pair("LocalisedText_en.JSON", "German"), std::pair("LocalisedText_de.JSON", "English")};
    const std::regex token("<([A-Za-z]\\w*)"), look("C\\d|[bi]|BR|br");
    std::array<std::vector<WrittenValue>, 2> texts;
    std::array<Map<std::string, std::string>, 2> byKey;
    for (std::size_t i = 0; i < files.size(); ++i) {
        texts[i] = WrittenJson(Files::Read(mistakes.folder / files[i].first).value_or("")).values;
        for (const WrittenValue& text : texts[i])
            byKey[i].try_emplace(text.key, text.text);
    }
    for (std::size_t i = 0; i < files.size(); ++i)
        for (const WrittenValue& text : texts[i])
            if (const std::string* other = byKey[1 - i].TryGet(text.key))
                for (std::sregex_iterator match(text.text.begin(), text.text.end(), token), end; match != end; ++match)
                    if (other->find(match->str()) == other->npos && !std::regex_match(match->str(1), look))
                        mistakes.lines.push_back(fmt::format("{}{}: the {} text has no {}>", DescribePlace(files[i].first, text), text.key,
                                                             files[i].second, match->str()));
});

} // namespace
