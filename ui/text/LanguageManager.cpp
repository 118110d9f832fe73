/*
 * Chooses the game's language from the stored choice or from the device's settings, and loads its
 * texts. InitStatics fills the list of languages. LoadData1 then requests the map from device
 * languages to game languages, and LoadData2 chooses the language before it requests the texts,
 * because the file's name depends on it. ChangeLanguage is where gameLanguage is set, and it sets
 * gameCulture along with it, so that number formats and sorting follow the language.
 */
#include "ui/text/LanguageManager.h"

#include "core/StringHelper.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/text/Shaping.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/GameCulture.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr const char* systemLanguageFile = "SystemLanguageMap.JSON";
constexpr const char* languageSetting = "UIGameLanguage";
constexpr const char* languageCodeSetting = "UIGameLanguageCode";

Map<std::string, LanguageInfo> ReadLanguages(const std::string& json)
{
    Map<std::string, LanguageInfo> languages;
    for (LanguageInfo& info : ZubJson::ToRecords<LanguageInfo>(json, "The list of languages")) { // Without it the game begins in English.
        // Copied because info is moved into the map, while the log may still need the name. Of two
        // entries with the same name the first one stays.
        const std::string name = info.languageName;
        if (!languages.try_emplace(name, std::move(info)).second)
            Log::Error(fmt::format("The list of languages has {} twice.", name));
    }
    return languages;
}

} // namespace

// ---- The device

ZubLanguageEntry LanguageManager::GetSystemCountryAndLanguage()
{
    // The case is made uniform because both codes are later compared exactly: the language as a
    // key of systemLanguageMap, the country with what stands before the colon of an override.
    ZubLanguageEntry entry{StringHelper::ToUpper(Device::GetCountry()), StringHelper::ToLower(Device::GetLanguage())};
    // Only these two countries add a script: "zh" in "HK" stays "zh".
    if (entry.languageCode == "zh" && entry.countryCode == "CN")
        entry.languageCode = "zh-hans";
    else if (entry.languageCode == "zh" && entry.countryCode == "TW")
        entry.languageCode = "zh-hant";
    return entry;
}

std::string LanguageManager::GetSystemRegion()
{
    return Device::GetCountry();
}

// ---- The list

void LanguageManager::InitStatics()
{
    system = GetSystemCountryAndLanguage();
    SetLanguageDic(ReadLanguages(languageMapJson));
}

void LanguageManager::SetLanguageDic(Map<std::string, LanguageInfo> newLanguages)
{
    languages = std::move(newLanguages);
    // Looks the current name up again, so that gameCulture comes from the new list. A name that
    // the new list lacks is kept, with an empty culture.
    ChangeLanguage(gameLanguage);
}

std::string LanguageManager::GetLanguageCode(std::string_view languageName) const
{
    const LanguageInfo* info = languages.TryGet(languageName);
    return info ? info->languageCodeISO : "en";
}

std::string LanguageManager::TextDBKeyFromSystemLanguage(std::string_view languageCode) const
{
    for (const auto& [name, info] : languages)
        if (info.languageCodeISO == languageCode)
            return info.textSheetKey;
    // "en" is left for a list without English, such as an empty one.
    const LanguageInfo* english = languages.TryGet("English");
    return english ? english->textSheetKey : "en";
}

std::string LanguageManager::LanguageFromSystemLanguage(std::string_view languageCode, std::string_view countryCode) const
{
    std::string name = FindLanguageName(languageCode, countryCode);
    // A code with several parts gets a second try without its last one: "pt-br" is looked up as it
    // is, then as "pt". No more than one part is cut off.
    if (name.empty() && languageCode.find('-') != languageCode.npos)
        name = FindLanguageName(languageCode.substr(0, languageCode.rfind('-')), countryCode);
    const LanguageInfo* info = languages.TryGet(name);
    // The default replaces an unknown device language and a listed one that isn't fully supported.
    // A name that isn't in the list passes, so the answer doesn't need the list to be there.
    return name.empty() || (info && info->isSupported2 != 1) ? defaultLanguage : name;
}

std::string LanguageManager::FindLanguageName(std::string_view languageCode, std::string_view countryCode) const
{
    const SystemLanguageInfo* info = systemLanguageMap.TryGet(languageCode);
    if (!info)
        return {};
    std::string name = info->languageType;
    for (const std::string_view other : info->countryCodeOverrides) {
        // An entry counts only with exactly one colon. For "pt" with the override "PT:Portuguese",
        // a device in "PT" gets "Portuguese", and one in "BR" keeps languageType. There is no
        // break, so a later match replaces an earlier one.
        const std::size_t colon = other.find(':');
        if (colon != other.npos && colon == other.rfind(':') && other.substr(0, colon) == countryCode)
            name = other.substr(colon + 1);
    }
    return name;
}

// ---- The game

void LanguageManager::ChangeLanguage(std::string_view languageName)
{
    // The name may be a view of gameLanguage itself, as from SetLanguageDic, so it is copied
    // before the assignment. It isn't checked here; that is up to the callers.
    gameLanguage = std::string(languageName);
    const LanguageInfo* info = GetGameLanguageInfo();
    gameCulture = info ? info->cultureCodeISO : "";
}

bool LanguageManager::GameIsAsianLanguage() const
{
    const LanguageInfo* info = GetGameLanguageInfo();
    return info && info->fontIndex == 1;
}

bool LanguageManager::GameIsRightToLeftLanguage() const
{
    const LanguageInfo* info = GetGameLanguageInfo();
    return info && info->rightToLeft == 1;
}

void LanguageManager::SelectLanguage()
{
    const std::string choice = Preferences::GetText(languageSetting);
    system = GetSystemCountryAndLanguage();
    // A stored language that is no longer fully supported also ends up here. SetLanguage has then
    // set the default, which is replaced by what suits the device.
    if (choice.empty() || !SetLanguage(choice)) {
        // Needs systemLanguageMap, which the file of LoadData1 fills. While it is empty, each
        // device gets the default language.
        ChangeLanguage(LanguageFromSystemLanguage(system.languageCode, system.countryCode));
        SetLanguage(gameLanguage);
    }
    Log::Info(fmt::format("[LANG] LanguageManager : sysLang={} sysCountry={} userLang={} gameLang={} region={}", system.languageCode,
                          system.countryCode, choice, gameLanguage, GetSystemRegion()));
    if (const LanguageInfo* info = GetGameLanguageInfo())
        Shaping::SetLanguage(info->cultureCodeISO);
    // Outside the condition: a language that isn't in the list is shown from left to right, while
    // Shaping keeps what it had.
    UITextBlock::SetLanguage(gameLanguage, GameIsRightToLeftLanguage());
}

bool LanguageManager::SetLanguage(std::string_view languageName)
{
    const LanguageInfo* info = languages.TryGet(languageName);
    if (!info)
        return false;
    const bool isSupported = info->isSupported2 == 1;
    ChangeLanguage(isSupported ? std::string(languageName) : defaultLanguage);
    return isSupported;
}

void LanguageManager::SetLanguageAndStore(std::string_view languageName)
{
    SetLanguage(languageName);
    // Stores the name that was asked for, even if SetLanguage has put the default in its place.
    // SelectLanguage checks it again when it reads it.
    Preferences::SetText(languageSetting, std::string(languageName));
    Preferences::SetText(languageCodeSetting, GetLanguageCode(languageName));
}

// ---- Data files

void LanguageManager::LoadData1(IDataFileProvider& provider)
{
    provider.RequestDataFile2(systemLanguageFile, Bind<&LanguageManager::ReadSystemLanguageMap>(this));
}

void LanguageManager::LoadData2(IDataFileProvider& provider)
{
    SelectLanguage();
    const std::string file = LanguageFileName(GetTextSheetKey());
    // ReadTexts expects the texts of a single language, which is what ConditionLocalText returns.
    // Both ask for the sheet key again when they run, so the game's language must not change to
    // one with another key before the file is read.
    provider.RegisterFileConditioner(file, Bind<&LanguageManager::ConditionLocalText>(this));
    provider.RequestDataFile(file, Bind<&LanguageManager::ReadTexts>(this));
}

std::string LanguageManager::LanguageFileName(std::string_view textSheetKey)
{
    return fmt::format("LocalisedText_{}.JSON", textSheetKey);
}

std::string LanguageManager::GetTextSheetKey() const
{
    const LanguageInfo* info = GetGameLanguageInfo();
    return info ? info->textSheetKey : "en";
}

void LanguageManager::ReadSystemLanguageMap(const std::string& json)
{
    for (SystemLanguageInfo& info : ZubJson::ToRecords<SystemLanguageInfo>(json, systemLanguageFile)) {
        const std::string code = info.systemLanguage;
        // The code is copied first because info is moved from. Here the last of several records
        // with the same code counts, unlike in ReadLanguages.
        systemLanguageMap[code] = std::move(info);
    }
}

void LanguageManager::ReadTexts(const std::string& json)
{
    const std::string key = GetTextSheetKey();
    TextManager::Load(FromJson<TextManager::Texts>(json, {.file = LanguageFileName(key)}), key);
}

std::string LanguageManager::ConditionLocalText(const std::string& database) const
{
    const JsonValue all = JsonValue::Parse(database, "the texts");
    // With the key "en", {"en": {...}, "de": {...}} gives only the inner object of "en". It is a
    // reference into all, which has to live until ToText is done.
    const JsonValue& texts = all[GetTextSheetKey()];
    if (texts.IsNull())
        throw JsonError(fmt::format("There are no texts in {}.", gameLanguage));
    return texts.ToText();
}

#include "ui/text/LanguageManager.described.h"
