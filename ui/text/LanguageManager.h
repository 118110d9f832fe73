// LanguageManager.h: which language the game speaks. A player's choice holds from the next boot on, which loads its texts.
#pragma once

#include "core/Singletons.h"
#include "engine/Map.h"
#include "ui/text/ZubLanguageSettings.h"

class IDataFileProvider;

/// A language that the game knows.
struct LanguageInfo {
    REFLECTED(LanguageInfo)

    KEY("lt") std::string languageName;     ///< "Chinese Simplified"; players see the text of "TX_LANGUAGE_" and this name
    KEY("lc") std::string languageCodeISO;  ///< "zh-hans"
    KEY("cc") std::string cultureCodeISO;   ///< "zh-CN": see GameCulture.h
    KEY("tk") std::string textSheetKey;     ///< under which TextManager has its texts
    KEY("f") std::int32_t fontIndex = 0;    ///< 1 for the scripts of East Asia
    KEY("m") std::int32_t maskBitIndex = 0; ///< its bit in the server's sets of languages, of which only the lowest six bits count

    // ---- 1 means yes

    KEY("d") std::int32_t isDefault = 0;
    KEY("s") std::int32_t isSupported = 0;
    KEY("s2") std::int32_t isSupported2 = 0; ///< fully: the game can be played in it
    KEY("r2l") std::int32_t rightToLeft = 0;
};

/// Which language the game speaks on a device that is set to another one.
struct SystemLanguageInfo {
    REFLECTED(SystemLanguageInfo)

    std::string systemLanguage;                    ///< "pt"
    std::string languageType;                      ///< the name of the game's language
    std::vector<std::string> countryCodeOverrides; ///< "PT:Portuguese" where a country has another one; the last one counts
};

class LanguageManager final : public MonoSingletonAuto<LanguageManager>
{
    REFLECTED_OBJECT(LanguageManager)

public:
    /// The list of languages as a JSON array of LanguageInfo, which comes with the server's settings.
    static inline Global<std::string> languageMapJson;

    void OnCreate() override { InitStatics(); }
    /// Reads the list, and how the device is set.
    void InitStatics();

    // ---- The device

    /// In capitals and in small letters; Chinese with its script, as in "zh-hans". Empty where the device doesn't tell.
    static ZubLanguageEntry GetSystemCountryAndLanguage();
    static std::string GetSystemRegion();
    const std::string& SystemCountryCode() const { return system.countryCode; }
    const std::string& SystemLanguage() const { return system.languageCode; }

    // ---- The game

    /// By its name, as in LanguageInfo; empty until it is chosen.
    const std::string& GameLanguage() const { return gameLanguage; }
    /// Null if it isn't in the list.
    const LanguageInfo* GetGameLanguageInfo() const { return languages.TryGet(gameLanguage); }
    bool GameIsAsianLanguage() const;
    bool GameIsRightToLeftLanguage() const;

    /// The player's choice of an earlier run if the game still knows it, or else what suits the device.
    void SelectLanguage();
    /// Fails for a language that is unknown, which changes nothing, or isn't fully supported, for which the default comes.
    bool SetLanguage(std::string_view languageName);
    /// The player's choice.
    void SetLanguageAndStore(std::string_view languageName);
    void SetDefaultLanguage(std::string_view languageName) { defaultLanguage = languageName; }

    // ---- The list

    const Map<std::string, LanguageInfo>& LanguageDic() const { return languages; }
    void SetLanguageDic(Map<std::string, LanguageInfo> newLanguages);
    /// "en" for a language that isn't in the list.
    std::string GetLanguageCode(std::string_view languageName) const;
    /// The texts for that code; those of English if there are none.
    std::string TextDBKeyFromSystemLanguage(std::string_view languageCode) const;
    /// The name of the language that suits a device.
    std::string LanguageFromSystemLanguage(std::string_view languageCode, std::string_view countryCode) const;

    // ---- Data files, in two groups. The second one needs what the first has brought.

    void LoadData1(IDataFileProvider& provider);
    void LoadData2(IDataFileProvider& provider);
    /// How many files each of them requests.
    static constexpr int EnumerateData1() { return 1; }
    static constexpr int EnumerateData2() { return 1; }
    /// "LocalisedText_en.JSON"
    static std::string LanguageFileName(std::string_view textSheetKey);

private:
    void ReadSystemLanguageMap(const std::string& json);
    void ReadTexts(const std::string& json);
    /// Of a database with all languages, the texts of the game's own.
    std::string ConditionLocalText(const std::string& database) const;
    std::string GetTextSheetKey() const;
    void ChangeLanguage(std::string_view languageName);
    /// Empty if the device's language is unknown.
    std::string FindLanguageName(std::string_view languageCode, std::string_view countryCode) const;

    std::string gameLanguage;
    std::string defaultLanguage = "English";
    ZubLanguageEntry system;
    Map<std::string, LanguageInfo> languages; ///< by name
    Map<std::string, SystemLanguageInfo> systemLanguageMap;
};
