/*
 * Writes tweak files into a temporary package, loads them and moves the server's clock to see
 * which tweaks the manager calls active. The fixture's Load and GoTo each run a frame after their
 * change, so a test can ask for values right afterwards. What gets refreshed depends on the global
 * menu mode, which has to be set before those calls. A last test checks the texts that tell
 * players what a tweak does.
 */
#include "core/MenuModes.h"
#include "data/PackageFileProvider.h"
#include "engine/Json.h"
#include "server/ServerClock.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/LiveTweakTexts.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/text/TextManager.h"

using enum LiveTweakItem::ItemType;

namespace
{

class LiveTweaksTest : public testing::Test
{
protected:
    LiveTweaksTest()
    {
        World::Reset();
        // The mode outlives a test, so it is set anew. On the map all the types are refreshed,
        // which lets most tests ignore it.
        currentMenuMode = MenuModes::map;
    }

    static LiveTweaksManager& Tweaks() { return *LiveTweaksManager::Instance(); }

    /// Whether the provider found nothing wrong with the file.
    bool Load(std::string_view file)
    {
        Files::Replace(package.path / "data/LiveTweaks.JSON", file);
        const auto provider = PackageFileProvider::Create("Tweaks");
        Tweaks().LoadData(*provider);
        const auto request = provider->Finalize();
        World::Frame(0);
        return !request->AckResponse();
    }

    /// To that time in March 2024.
    static void GoTo(int day, int hour, int second = 0)
    {
        // Hours and seconds are simply added, so a second of -1 is the one before the hour:
        // GoTo(1, 10, -1) is 09:59:59.
        ServerClock::SetServerTime(std::chrono::sys_days(std::chrono::year(2024) / 3 / day) + std::chrono::hours(hour) +
                                   std::chrono::seconds(second));
        World::Frame(0);
    }

    const TemporaryPackageFolder package;
};

/// From 10:00 on 1 March to 10:00 on the 3rd.
std::string Tweak(std::string_view type, std::string_view value, std::string_view duration, std::string_view more = "")
{
    // The value goes between the brackets as it is, so "2, 3" makes a list of two. Further keys in
    // `more` must bring their own leading comma. Doubled braces are single ones in the result.
    return fmt::format(R"({{"StartDate": "2024-03-01", "StartHour": 10, "EndDate": "2024-03-03", "EndHour": 10, "Type": "{}",)"
                       R"( "Value": [{}], "Duration": {}{}}})",
                       type, value, duration, more);
}

} // namespace

TEST_F(LiveTweaksTest, ATweakAppliesInItsTime)
{
    ASSERT_TRUE(Load("[" + Tweak("PvPTrophyMult", "2, 3", "48") + "]"));
    GoTo(1, 10, -1);
    EXPECT_EQ(Tweaks().GetActivePvPTrophyMult(), std::nullopt);
    GoTo(1, 10);
    // Of the two values in the list, the getter gives the first.
    EXPECT_EQ(Tweaks().GetActivePvPTrophyMult(), 2);
    GoTo(3, 10, -1);
    EXPECT_EQ(Tweaks().GetActivePvPTrophyMult(), 2);
    GoTo(3, 10);
    EXPECT_EQ(Tweaks().GetActivePvPTrophyMult(), std::nullopt) << "48 hours are over.";
}

TEST_F(LiveTweaksTest, ATweakCanRepeatEveryFewDays)
{
    const std::string_view daily = R"(, "Repeat": "Days", "RepeatPeriod": 1)";
    // A period of 0 must behave like no repetition, and not like one at any time.
    const std::string_view never = R"(, "Repeat": "Days", "RepeatPeriod": 0)";
    ASSERT_TRUE(Load("[" + Tweak("ClanPointMult", "2", "2", daily) + "," + Tweak("PvPChestMult", "0.5", "2", never) + "]"));
    struct Case {
        int day;
        int hour;
        bool isActive;
        bool isActiveOnce;
    };
    for (const Case& now : {Case{1, 9, false, false},
                            {1, 11, true, true},
                            {1, 12, false, false},
                            {2, 10, true, false},
                            {2, 12, false, false},
                            {3, 10, true, false},
                            {3, 11, false, false}}) {
        GoTo(now.day, now.hour);
        EXPECT_EQ(Tweaks().GetActiveClanPointMult().has_value(), now.isActive) << now.day << " March, " << now.hour;
        EXPECT_EQ(Tweaks().GetActivePvPChestMult().has_value(), now.isActiveOnce) << now.day << " March, " << now.hour;
    }
}

TEST_F(LiveTweaksTest, TheFirstOfATypeHoldsItsPlaceUntilItEnds)
{
    std::string later = Tweak("FreeChestMult", "0.25", "100");
    // Finds the end date, as the start date holds 03-01. The second tweak thus starts along with
    // the first but ends a day later.
    later.replace(later.find("03-03"), 5, "03-04");
    ASSERT_TRUE(Load("[" + Tweak("FreeChestMult", "0.5", "1") + "," + later + "]"));
    GoTo(1, 10);
    EXPECT_EQ(Tweaks().GetActiveFreeChestMult(), 0.5f);
    const std::int64_t version = Tweaks().GetCacheVersion();
    GoTo(1, 10, 1);
    // Time alone doesn't raise the version; only a change in what is active does, so whoever keeps
    // the number can tell whether to look again.
    EXPECT_EQ(Tweaks().GetCacheVersion(), version);
    GoTo(1, 11);
    // The first tweak's single hour is over, but its dates run until 10:00 on the 3rd. Until then
    // it keeps the second one out, though that one would be active by itself.
    EXPECT_EQ(Tweaks().GetActiveFreeChestMult(), std::nullopt);
    EXPECT_GT(Tweaks().GetCacheVersion(), version);
    GoTo(3, 10, 1);
    EXPECT_EQ(Tweaks().GetActiveFreeChestMult(), 0.25f);
}

TEST_F(LiveTweaksTest, ScreensLearnThatANewFileLacksATweak)
{
    ASSERT_TRUE(Load("[" + Tweak("NoPvPEnergyCost", "1", "48") + "]"));
    GoTo(1, 10);
    EXPECT_TRUE(Tweaks().GetActiveNoEnergyCost_PvP());
    const std::int64_t version = Tweaks().GetCacheVersion();
    // The tweak's time isn't over here; it ends only because the new file lacks it, and the
    // version has to rise for that as well.
    ASSERT_TRUE(Load("[]"));
    GoTo(1, 10, 1);
    EXPECT_FALSE(Tweaks().GetActiveNoEnergyCost_PvP());
    EXPECT_GT(Tweaks().GetCacheVersion(), version);
}

TEST_F(LiveTweaksTest, EachMenuModeRefreshesWhatItNeeds)
{
    std::string file = "[";
    for (const reflect::Enumerator& type : reflect::TypeOf<LiveTweakItem::ItemType>()->enumerators)
        if (type.value != 0)
            file += Tweak(type.name, std::to_string(type.value), "48") + ",";
    // Replaces the comma after the last tweak.
    file.back() = ']';
    const auto activeTypes = [&](MenuModes mode) {
        currentMenuMode = mode;
        // Loading again makes the manager forget what the mode before has refreshed; otherwise the
        // lists would grow from call to call.
        EXPECT_TRUE(Load(file));
        GoTo(1, 11);
        GoTo(1, 12);
        std::string active;
        for (int type = 0; type <= 17; ++type)
            if (const auto value = Tweaks().GetActiveValue(static_cast<LiveTweakItem::ItemType>(type)))
                active += fmt::format("{} ", *value);
        return active;
    };
    EXPECT_EQ(activeTypes(MenuModes::inGame), "15 16 ");
    EXPECT_EQ(activeTypes(MenuModes::missionComplete), "15 16 ");
    EXPECT_EQ(activeTypes(MenuModes::pvp1v1Lobby), "1 3 4 17 ");
    EXPECT_EQ(activeTypes(MenuModes::arenaMission), "1 5 6 7 8 9 10 11 12 13 14 ");
    EXPECT_EQ(activeTypes(MenuModes::eventMission), "1 16 ");
    EXPECT_EQ(activeTypes(MenuModes::campaignMission), "15 ");
    EXPECT_EQ(activeTypes(MenuModes::undefined), "");
    EXPECT_EQ(activeTypes(MenuModes::map), "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 ");

    // The nine regions, 0 to 8, are the types 5 to 13. An index outside that range must give
    // nothing instead of the value of a neighbouring type.
    EXPECT_EQ(Tweaks().GetActiveArenaCashMult(0), 5);
    EXPECT_EQ(Tweaks().GetActiveArenaCashMult(8), 13);
    EXPECT_EQ(Tweaks().GetActiveArenaCashMult(9), std::nullopt);
    EXPECT_EQ(Tweaks().GetActiveArenaCashMult(-1), std::nullopt);
    currentMenuMode = MenuModes::inGame;
    // The tweaks ended long before the 20th, but in this mode only the types 15 and 16 are judged.
    // The one for the arena therefore stays as it was on the map.
    GoTo(20, 0);
    EXPECT_TRUE(Tweaks().GetActiveNoEnergyCost_Arena()) << "It is judged again when it matters again.";
    EXPECT_FALSE(Tweaks().GetActiveNoEnergyCost_Campaign());
}

TEST_F(LiveTweaksTest, LeavesOutWhatIsWrongInTheFile)
{
    // Drops the opening brace of the tweak and puts one with an unknown key before it. That key
    // alone costs a warning but not the tweak.
    const std::string good = R"({"Colour": "red", )" + Tweak("ClanPointMult", "2", "48").substr(1);
    struct Case {
        const char* what;
        const char* wrong;
    };
    // Each case spoils one place of the good tweak: the type's letter case or name, an incomplete
    // date, a start after the end, an hour beyond 23, a value that isn't a list, and a duration
    // that isn't a number.
    for (const Case& change : {Case{"ClanPointMult", "clanPointMult"},
                               {"ClanPointMult", "Unknown"},
                               {"2024-03-01", "2024-03"},
                               {"2024-03-01", "2024-04-01"},
                               {"\"StartHour\": 10", "\"StartHour\": 24"},
                               {"[2]", "\"2\""},
                               {": 48", ": \"long\""}}) {
        std::string wrong = good;
        wrong.replace(wrong.find(change.what), std::strlen(change.what), change.wrong);
        const LogCapture log;
        EXPECT_TRUE(Load(fmt::format("[{}, 7, {}]", wrong, Tweak("PvPTrophyMult", "3", "48")))) << change.wrong;
        EXPECT_TRUE(log.Has("Colour", LogLevel::Warning));
        // One warning each for the unknown key, the spoiled place and the 7, which is no tweak at
        // all. The good tweak after them must still apply.
        EXPECT_EQ(log.Count(LogLevel::Warning), 3) << change.wrong;
        GoTo(1, 11);
        GoTo(1, 12);
        EXPECT_EQ(Tweaks().GetActiveClanPointMult(), std::nullopt) << change.wrong;
        EXPECT_EQ(Tweaks().GetActivePvPTrophyMult(), 3) << change.wrong;
    }
    const LogCapture log;
    EXPECT_TRUE(Load("[" + good + "]"));
    GoTo(1, 11);
    EXPECT_EQ(Tweaks().GetActiveClanPointMult(), 2) << "It has only a key too many.";
    // The closing bracket is missing. The provider doesn't complain even so, but the tweak from
    // the file before is gone.
    EXPECT_TRUE(Load("[" + good));
    EXPECT_EQ(Tweaks().GetActiveClanPointMult(), std::nullopt) << "A damaged file has none.";
    EXPECT_TRUE(Load(""));
}

TEST_F(LiveTweaksTest, TheSampleTweaksAreInOrder)
{
    const LogCapture log;
    EXPECT_TRUE(Load(*Files::Read("sample/data/LiveTweaks.JSON")));
    GoTo(1, 19);
    EXPECT_EQ(Tweaks().GetActivePvPTrophyMult(), 1.5f);
    // Not even a warning may come up, so a misspelt key in the sample fails here.
    EXPECT_TRUE(log.lines.empty());
}

TEST(LiveTweakTextsTest, TellWhatATweakChanges)
{
    World::Reset();
    TextManager::Load(FromJsonFile<TextManager::Texts>("sample/data/LocalisedText_en.JSON"), "en");
    using namespace LiveTweakTexts;
    EXPECT_EQ(GetValueAsText_Multiplier(1.5), "X1.5");
    EXPECT_EQ(GetValueAsText_TimerMultiplier(0.255f), "25%") << "cut, not rounded";
    // The share of the time is limited to 100%, even if the factor is larger.
    EXPECT_EQ(GetValueAsText_TimerMultiplier(1.5), "100%");
    // Regions count from 0 in the code and from 1 in the text.
    EXPECT_EQ(GetToolTipArenaCashMult(0, 2), "X2 arena cash in region 1!");
    EXPECT_EQ(GetToolTipClanPointMult(2), "X2 cartel points!");
    EXPECT_EQ(GetToolTipPvPTrophyMult(2), "X2 trophies from duels!");
    EXPECT_EQ(GetToolTipFreeChestMult(0.5), "Wait just 50% as long for free chests!");
    EXPECT_EQ(GetToolTipPvPChestMult(0.5), "Wait just 50% as long for duel chests!");
    for (const std::string& text :
         {GetToolTipNoEnergyCost_Arena(), GetToolTipNoEnergyCost_Campaign(), GetToolTipNoEnergyCost_Event(), GetToolTipNoEnergyCost_PvP()})
        EXPECT_TRUE(text.ends_with(" cost no energy!")) << text;
}
