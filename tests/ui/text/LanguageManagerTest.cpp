/*
 * Follows the game's language from its choice to the texts on screen: a stored choice or the
 * device's locale gives a language type, the language list gives its culture and text key, and the
 * key names the text file. The fixture writes a small list, a system language map and two text
 * files; Boot then runs both load steps in order. Preferences are deleted before and after a test,
 * so that a stored choice can't reach the next one.
 */
#include "ui/text/LanguageManager.h"

#include "data/PackageFileProvider.h"
#include "engine/platform/Preferences.h"
#include "tests/support/DeviceLocale.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/GameCulture.h"
#include "ui/text/TextManager.h"

class LanguageManagerTest : public testing::Test
{
protected:
    LanguageManagerTest()
    {
        World::Reset();
        Preferences::DeleteAll();
        // Latin has no s2, so neither the device nor a stored choice gets it.
        LanguageManager::languageMapJson = R"([
            {"lt": "English", "lc": "en", "cc": "en-US", "tk": "en", "s2": 1},
            {"lt": "German", "lc": "de", "cc": "de-DE", "tk": "deu", "s2": 1},
            {"lt": "Arabic", "lc": "ar", "cc": "ar-EG", "tk": "ar", "s2": 1, "r2l": 1},
            {"lt": "Chinese Traditional", "lc": "zh-hant", "cc": "zh-TW", "tk": "zht", "s2": 1, "f": 1},
            {"lt": "Latin", "lc": "la", "cc": "la", "tk": "la"}])";
        // Of two overrides for one country the last one holds: de_AT gets Arabic, not English.
        Write("SystemLanguageMap.JSON", R"([
            {"systemLanguage": "de", "languageType": "German", "countryCodeOverrides": ["CH:Latin:x", "AT:English", "AT:Arabic"]},
            {"systemLanguage": "zh-hant", "languageType": "Chinese Traditional"},
            {"systemLanguage": "zh", "languageType": "Klingon"},
            {"systemLanguage": "la", "languageType": "Latin"}])");
        Write("LocalisedText_en.JSON", R"({"TX_TAP": "Tap"})");
        Write("LocalisedText_deu.JSON", R"({"TX_TAP": "Tippen"})");
    }
    ~LanguageManagerTest() override { Preferences::DeleteAll(); }

    static void Write(const std::string& name, std::string_view content) { Files::Replace(Files::packageFolder / "data" / name, content); }

    /// As each boot does. True if a file couldn't be had.
    static bool Boot()
    {
        bool hasFailed = false;
        for (void (LanguageManager::*load)(IDataFileProvider&) : {&LanguageManager::LoadData1, &LanguageManager::LoadData2}) {
            PackageFileProvider provider("Boot");
            (LanguageManager::Instance()->*load)(provider);
            const auto request = provider.Finalize();
            World::Frame(0);
            // AckResponse stands first, as || would skip it for the second step once the first has
            // failed.
            hasFailed = request->AckResponse() || hasFailed;
        }
        return hasFailed;
    }

    // No entry fits French, so a test that sets no other locale gets English.
    const DeviceLocale device{"fr_FR"};

private:
    // Members are made before the constructor's body runs, and that body already writes into the
    // package folder.
    const TemporaryPackageFolder folder;
};

TEST_F(LanguageManagerTest, SpeaksTheDevicesLanguage)
{
    struct Case {
        const char* device;
        const char* game;
    };
    for (const Case& expected :
         {Case{"de_DE", "German"}, Case{"de_CH", "German"}, Case{"de_AT", "Arabic"}, Case{"fr_FR", "English"},
          Case{"zh_TW", "Chinese Traditional"}, Case{"zh_HK", "Klingon"}, Case{"zh_CN", "Klingon"}, Case{"la_VA", "English"}}) {
        device.Set(expected.device);
        const LogCapture log;
        // The result is left aside, since Arabic and others have no text file here and only the
        // choice counts.
        Boot();
        EXPECT_EQ(LanguageManager::Instance()->GameLanguage(), expected.game) << expected.device;
    }
}

TEST_F(LanguageManagerTest, SpeaksTheChosenLanguageFromTheNextBootOn)
{
    const LogCapture log;
    LanguageManager* manager = LanguageManager::Instance();
    EXPECT_FALSE(Boot());
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap");
    manager->SetLanguageAndStore("German");
    // The culture changes at once, but the texts stay English until the next boot loads the other
    // file.
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap");
    EXPECT_EQ(*gameCulture, "de-DE");
    EXPECT_FALSE(Boot());
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tippen");
    EXPECT_EQ(TextManager::GetLanguage(), "deu");

    TextManager::ForceLoadMinimalTextRaw(R"({"en": {"TX_TAP": "en"}, "deu": {"TX_TAP": "de"}})");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "de");

    manager->SetLanguageAndStore("Latin"); // Not fully supported.
    // The stored Latin is passed over, so the device decides. zh_TW leads to the key zht, for
    // which the fixture writes no file; the minimal texts from above stay in use.
    device.Set("zh_TW");
    EXPECT_TRUE(Boot()) << "There is no file for it.";
    EXPECT_EQ(manager->GameLanguage(), "Chinese Traditional");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "de") << "Better than none.";
    EXPECT_TRUE(manager->GameIsAsianLanguage());
    EXPECT_FALSE(manager->GameIsRightToLeftLanguage() || UITextBlock::GetRTLLanguage());
    manager->SetLanguageAndStore("Arabic");
    // Arabic has no text file either, yet its direction comes from the list and reaches
    // UITextBlock.
    Boot();
    EXPECT_TRUE(manager->GameIsRightToLeftLanguage() && UITextBlock::GetRTLLanguage());
}

TEST_F(LanguageManagerTest, ManagesWithoutAList)
{
    // Made before the first call of Instance, which parses the broken list and logs the error.
    const LogCapture log;
    LanguageManager::languageMapJson = "[{";
    LanguageManager* manager = LanguageManager::Instance();
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_FALSE(Boot());
    EXPECT_EQ(manager->GameLanguage(), "English");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap");
    // Without a list both lookups give the code and the key of English.
    EXPECT_EQ(manager->GetLanguageCode("German") + manager->TextDBKeyFromSystemLanguage("de"), "enen");
}
