/*
 * Checks the player's options: where they are stored, when they are read and how the server's
 * constants limit them. The fixture clears the preferences before and after each test, and LogIn
 * changes the profile ID that goes in front of the stored keys. Tests then change options through
 * SettingsManager or directly in the preferences and compare what the getters return, often after
 * another login or a change of the constants.
 */
#include "platform/SettingsManager.h"

#include "core/EventManager.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/platform/Preferences.h"
#include "player/ErrorManager.h"
#include "tests/support/DeviceLocale.h"
#include "tuning/MetaConsts.h"

namespace
{

class SettingsManagerTest : public testing::Test
{
protected:
    SettingsManagerTest()
    {
        World::Reset();
        Preferences::DeleteAll();
        MetaConstsManager::isLoaded = true;
    }
    ~SettingsManagerTest() override { Preferences::DeleteAll(); }

    static SettingsManager& Settings() { return *SettingsManager::Instance(); }
    static MetaConsts& Consts() { return *MetaConstsManager::metaConsts; }
    static void LogIn(const std::string& player) { PlayerPrefsHelper::profileID = player; }
};

TEST_F(SettingsManagerTest, EachPlayerHasHisOwn)
{
    // Without a player there is no key to store under, so the change is lost and music stays on.
    Settings().SetEnableMusic(false);
    EXPECT_TRUE(Settings().GetEnableMusic()) << "Nobody was logged in";

    LogIn("4711");
    Settings().SetEnableMusic(false);
    Settings().SetTouchSensitivity(0.25f);
    EXPECT_EQ(Preferences::GetInt("4711_option_playMusic", -1), 0);
    // Written before 4712 logs in, because options are read at login and then held.
    Preferences::SetInt("4712_option_playSFX", 2);
    LogIn("4712");
    EXPECT_TRUE(Settings().GetEnableMusic());
    EXPECT_FALSE(Settings().GetEnableSFX()) << "Only 1 is yes";
    EXPECT_EQ(Settings().GetTouchSensitivity(), 0.5f);
    // The default for touch sensitivity has been taken over already, so a new constant doesn't
    // reach this player now.
    Consts().pauseMenuSettings_touchSensitivity = 0.75f;
    EXPECT_EQ(Settings().GetTouchSensitivity(), 0.5f) << "No option changes in the middle of the game";

    LogIn("4711");
    EXPECT_FALSE(Settings().GetEnableMusic());
    EXPECT_EQ(Settings().GetTouchSensitivity(), 0.25f);
    // Logging out keeps the last options, so music stays off as 4711 left it.
    LogIn("");
    EXPECT_FALSE(Settings().GetEnableMusic()) << "The game only boots again";
}

TEST_F(SettingsManagerTest, TheServerCanSwitchOptionsOff)
{
    const DeviceLocale locale("de_DE");
    LogIn("4711");
    Settings().SetFlipControls(true);
    Settings().SetFlipZoomControl(true);
    EXPECT_TRUE(Settings().GetShowBlood() && Settings().GetFlipControls() && Settings().GetFlipZoomControl());
    // The error icon moves along with the flipped controls.
    EXPECT_TRUE(ErrorManager::Instance()->errIconFlipped);

    // The list has "de" in lower case and still applies to the German locale.
    Consts().pauseMenuSettings_forceDisableBlood_perCountry = {"", "fr", "de"};
    Consts().pauseMenuSettings_forceDisableFlipControls = Consts().pauseMenuSettings_forceDisableFlipZoomControl = true;
    EXPECT_FALSE(Settings().GetShowBlood() || Settings().GetFlipControls() || Settings().GetFlipZoomControl());
    EXPECT_TRUE(Settings().HasBloodBeenChanged());
    // Setting an option that the server has switched off is ignored. Once the server lifts the
    // ban, the player's earlier choice is back.
    Settings().SetShowBlood(false);
    Settings().SetFlipControls(false);

    Consts().pauseMenuSettings_forceDisableBlood_perCountry = {"fr"};
    Consts().pauseMenuSettings_forceDisableFlipControls = false;
    EXPECT_TRUE(Settings().GetShowBlood() && Settings().GetFlipControls()) << "What the player can't see, he can't change";
}

TEST_F(SettingsManagerTest, LimitsOfSpendingAreThePlayersOrElseTheServers)
{
    LogIn("4711");
    // Names must match in full, so commodityHard gets 250 and not the 7 of commodityHardCoins,
    // which stands first. An entry without a number, or with text in its place, gives -1, as does
    // an unknown commodity.
    Consts().confirmationCommoditySpend = {"commodityHardCoins:7", "commodityCash", "commodityHard:250", "commodityGold:many"};
    for (const auto& [commodity, limit] :
         {std::pair{"commodityHard", 250}, {"commodityCash", -1}, {"commodityGold", -1}, {"", -1}, {"x", -1}})
        EXPECT_EQ(Settings().GetSpendLimit(commodity), limit) << commodity;
    // 0 is a limit of the player's own and goes before the server's 250; -1 gives it up, and 250
    // applies again.
    Settings().SetSpendLimit("commodityHard", 0);
    EXPECT_EQ(Settings().GetSpendLimit("commodityHard"), 0);
    Settings().SetSpendLimit("commodityHard", -1);
    EXPECT_EQ(Settings().GetSpendLimit("commodityHard"), 250);
}

TEST_F(SettingsManagerTest, ScreensHearOfAnotherTheme)
{
    LogIn("4711");
    int changes = 0;
    // One change of theme must send exactly one event, since the listener counts each of them.
    EventManager::AddListener("UI_SETTINGS_ChangeThemeType", Bind([&](Component*, EventArguments*) { ++changes; }));
    Settings().SetDarkTheme(true);
    EXPECT_TRUE(Settings().GetDarkTheme());
    EXPECT_EQ(changes, 1);
}

} // namespace
