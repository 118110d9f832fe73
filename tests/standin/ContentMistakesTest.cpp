/*
 * Checks that CardContent::FindMistakes tells authors where their data is wrong, and is silent
 * where it's right. Each test gets a fresh copy of the sample, plants mistakes in it with Replace,
 * lets FindMistakes read the whole data folder and searches the lines it returns. The lines begin
 * with a file's name and end with the complaint, sometimes followed by similar names in brackets.
 * Since the untouched sample gives no lines, whatever is found comes from the planted changes.
 */
#include "engine/Files.h"
#include "standin/CardContent.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

/// A copy of the sample's texts, in which authors make mistakes.
class ContentMistakesTest : public testing::Test
{
protected:
    // The folders that the tests change are copied, and everything else is only linked, which
    // saves copying it. Who plants a mistake in another folder has to add its name here, so that
    // the change is made to a copy.
    ContentMistakesTest()
    {
        // The path is relative, so the tests have to run in the folder that contains the sample.
        for (const auto& entry : std::filesystem::directory_iterator("sample")) {
            const std::filesystem::path name = entry.path().filename();
            if (name == "animations" || name == "data" || name == "scenes" || name == "scripts" || name == "server" || name == "templates")
                std::filesystem::copy(entry.path(), folder.path / name, std::filesystem::copy_options::recursive);
            else
                std::filesystem::create_symlink(std::filesystem::absolute(entry.path()), folder.path / name);
        }
    }

    /// The first time that the file has it.
    void Replace(const std::string& name, std::string_view right, std::string_view wrong) const
    {
        // A file that can't be read ends the test here with an exception. Otherwise the text
        // includes what earlier calls changed in the same file, so changes add up.
        std::string text = Files::Read(folder.path / name).value();
        const std::size_t begin = text.find(right);
        // Fails if the sample has been edited and no longer has the words. That way a row which
        // plants nothing can't go unnoticed, and the replacement below has a valid place to begin.
        ASSERT_NE(begin, text.npos) << name << " lacks " << right;
        Files::ReplaceInCache(folder.path / name, text.replace(begin, right.size(), wrong));
    }
    /// Whether one of the lines begins with the file and ends so, but for what it says of similar names.
    static bool Has(const std::vector<std::string>& lines, std::string_view file, std::string_view end)
    {
        // Names in the data folder are reported without it, and "data/" has 5 letters. So
        // data/Gacha.JSON is looked for as "Gacha.JSON:", but server/Shop.json as
        // "server/Shop.json:".
        const std::string begin = fmt::format("{}:", file.substr(file.starts_with("data/") ? 5 : 0));
        // What follows " (" is cut off before the comparison: "there is no deck Standart (there
        // are Standard, ..." is compared as "there is no deck Standart". A line without it is
        // compared as a whole, because find then gives npos and substr takes everything.
        return std::ranges::any_of(
            lines, [&](const std::string& line) { return line.starts_with(begin) && line.substr(0, line.find(" (")).ends_with(end); });
    }

    const TemporaryFolder folder;
};

// One change to the sample and the complaint that it has to cause.
struct Mistake {
    // Its path within the sample, with the folder.
    const char* file;
    // Only its first occurrence is replaced, so it has to be long enough to hit the intended
    // place.
    const char* right;
    const char* wrong;
    const char* line; ///< its end: record, field and word
};

/// Each would leave the player without something, and nobody would know why.
TEST_F(ContentMistakesTest, AuthorsAreToldOfEachWord)
{
    // The rows are applied from top to bottom to the same files, so each has to find its words in
    // what the ones above have left. In DailyEvents.JSON the order matters: one row appends the
    // record "rest", and the next one puts "fair" before it. All the mistakes here leave the files
    // readable, as one that can't be read would no longer show its other mistakes. The prices show
    // the limit: cashLarge costs 42 where its content costs 40.0 and is reported, while the
    // sample's own 40 passes.
    const Mistake mistakes[] = {
        {"data/RegionMDE.JSON", "enemyKills>=5", "enmyKills>=5", "mdeRifle 1: objective1: there is no count enmyKills"},
        {"data/RegionMDE.JSON", "boss_kills>=1", "bos_kills>=1", ": objective1: there is no count bos_kills"},
        {"data/RegionISL.JSON", "(sniper_kills>=3)", "[sniper_kills>=3]", ": objective1: there is no count [sniper_kills"},
        {"data/RegionMDE.JSON", "missionmdeRifle_2", "missionmdeRilfe_2",
         "mdeBoss 1: showCriteria: there is no card or mission missionmdeRilfe_2"},
        {"data/RegionMDE.JSON", "Damage:110", "Damge:110", "mdeRifle 2: recWeaponSpec6: there is no demand Damge"},
        {"data/RegionMDE.JSON", "Type:pistol", "Type:pistle", ": minWeaponSpec6: there is no type of weapon pistle"},
        {"data/RegionMDE.JSON", "storyIntro", "storyWin2", "mdeRifle 1: storyWin2: it's told only after bosses"},
        {"data/Campaign.JSON", R"("missionOrder": ["islRifle:1:3", "islPistol:1")", R"("missionOrder": ["islRifle:1:3")", ""},
        {"data/Campaign.JSON", R"("missionOrder2": ["islRifle:1:3", "islPistol:1")", R"("missionOrder2": ["islRifle:1:3")", ""},
        {"data/Missions/RegionMDE/sc_yard2.json", "VEHICLE_DRIVER", "VEHICLE_DRIVR",
         "Driver: messageParams: there is no command VEHICLE_DRIVR"},
        {"data/Missions/RegionMDE/sc_yard7.json", "DriverSeat", "DrivrSeat", "Driver: messageParams: there is no object DrivrSeat"},
        {"data/EnemyDecks.JSON", "|WEP:", "|WPN:", ": decks: there is no trait WPN"},
        {"data/EnemyDecks.JSON", "|AI:thief", "|AI:theif", ": decks: there is no behaviour theif"},
        {"data/EnemyDefsNew.JSON", "PRESET:guard", "PRESET:gard", "guard: aiString: there is no behaviour gard"},
        {"data/LBEvents.JSON", "icon:Event", "icon:Evnt", "marketWeek: toastSetup: there is no sprite Evnt"},
        {"data/LBEvents.JSON", "bg:1F7A4A", "bg:green", "pennyHunt: toastSetup: there is no colour green"},
        {"data/LBEvents.JSON", R"("pinIndex": 3)", R"("pinIndex": 30)", "fairChest: pinIndex: there is no place on the map 30"},
        {"data/LocalisedText_en.JSON", "<RANK:TX_STORY_Buyer_Rank>", "<RNAK:TX_STORY_Buyer_Rank>",
         "TX_STORY_RegionISL_Buyer: there is no tag RNAK"},
        {"data/LocalisedText_de.JSON", "<NAME:TX_STORY_Orlo>", "<NAME:TX_STORY_Olro>", ": there is no text TX_STORY_Olro"},
        {"data/LocalisedText_en.JSON", "TX_GENERIC_CANCEL", "TX_GENERIC_CANCLE", "there is no German text TX_GENERIC_CANCLE"},
        {"data/LocalisedText_de.JSON", R"("TX_MINICARD_New")", R"("TX_MINICARD_MaxLevel")", "TX_MINICARD_MaxLevel stands there twice"},
        {"templates/dialogs/RenamePlayer.json", "Button_Grey", "Button_Gray", "Face/Border: atlasSprite: there is no sprite Button_Gray"},
        {"templates/dialogs/RenamePlayer.json", "TX_DIALOG_RenamePlayer_Prompt", "TX_DIALOG_RenamePlayer_Pormpt",
         ": textManagerMessage: there is no text TX_DIALOG_RenamePlayer_Pormpt"},
        {"scripts/AfterMission.mini", "requestOffer", "requstOffer", "there is no function or variable requstOffer"},
        {"data/TutorialData.JSON", "mission=mdeFirst:1", "mission=mdeFrist:1", "there is no mission mdeFrist:1"},
        {"data/TutorialData.JSON", R"("activateModes": ["map"])", R"("activateModes": ["mpa"])", "there is no screen mpa"},
        {"data/TutorialData.JSON", "missionmdeRifle_Total>1", "missionmdeRilfe_Total>1",
         "there is no card or mission missionmdeRilfe_Total"},
        {"data/TutorialData.JSON", "buyWeapon=weaponRifleMagpie", "buyWeapon=weaponRifleMapgie", "there is no weapon weaponRifleMapgie"},
        {"data/LocalisedText_en.JSON", "TX_TUTORIAL_POPUP_upgradeWeapon_weapon", "TX_TUTORIAL_POPUP_upgradeWaepon_weapon",
         "there is no lesson upgradeWaepon"},
        {"data/LocalisedText_en.JSON", "<ObjTarget>", "<ObjTagret>", ": the German text has no <ObjTagret>"},
        {"data/SniperWeaponPart.JSON", R"("accuracy": 0.)", R"("accuracy": 6.)", " is above 1"},
        {"data/LBEvents.JSON", R"("Days": )", R"("Days": -)", " is below 0"},
        {"data/Purchase.JSON", "commodityHard:", "commodityHard:-", " is below 0"},
        {"data/LBRewards.JSON", R"("Places": [4, 10])", R"("Places": [3, 10])",
         "marketWeek: Places: those from 3 on overlap the ones before, which count"},
        {"data/WeaponSkinCards.JSON", R"("rarity": "rare")", R"("rarity": "rarre")", ": rarity: there is no rarity rarre"},
        {"scenes/Menu.json", R"("event": "Menu_Toggled")", R"("event": "Menu_Togled")", ": there is no graph that hears Menu_Togled"},
        {"scenes/Islet.json", R"("missionHash": "islRifle")", R"("missionHash": "islRifel")", ": there is no set of missions islRifel"},
        {"server/NewPlayer.json", R"("weaponRifle")", R"("weaponRifl")", ": fID: there is no card weaponRifl"},
        {"animations/Enemy.json", "animations/Crouch.json", "animations/Cruoch.json", "clip: there is no file animations/Cruoch.json"},
        {"animations/Walk.json", R"("method": "Step")", R"("method": "Setp")", "method: there is no method Setp"},
        {"animations/Walk.json", R"("bone": "Shoulders")", R"("bone": "Shuolders")", "bone: there is no object Shuolders"},
        {"templates/Splinters.json", "Wpn/Hit_Ground", "Wpn/Hit_Gruond", "sound: there is no sound Wpn/Hit_Gruond"},
        {"data/Gacha.JSON", "0.25, 0.04", "0.25, 4", "Supply: random: these chances are more than 1 in all"},
        {"data/SniperWeapon.JSON", R"("rof": 0.8,)", R"("rof": 0.8, "uiHintSoldOutDate": "2026-02-31",)",
         "weaponRifle: uiHintSoldOutDate: there is no day 2026-02-31"},
        {"data/GachaDecks.JSON", R"("name": "Arms")", R"("name": "Squad")", "Squad: name: a record above has that name, too"},
        {"server/Shop.json", R"("ID": "region", "Cost": "commodityHard:15")", R"("ID": "region", "Cost": "commodityHard:25")",
         "region: Cost: one by one, its content costs 22.3"},
        {"server/Shop.json", "ot:Starter,rt:Half,op:6", "ot:Starter,rt:Half,op:10",
         "starterCash: Meta: op: one by one, its content costs 8.0"},
        {"server/Shop.json", R"("ID": "scanner10", "Cost": "commodityHard:2")", R"("ID": "scanner10", "Cost": "commodityHard:3")",
         "scanner10: Cost: one by one, its content costs 2.7"},
        {"server/Shop.json", R"("ID": "cashLarge", "Cost": "commodityHard:40")", R"("ID": "cashLarge", "Cost": "commodityHard:42")",
         "cashLarge: Cost: one by one, its content costs 40.0"},
        {"server/Shop.json", "commodityCGCash:10", "commodityCGCash:50",
         "offers: who changes cash into diamonds and back has more than before, or his cartel has"},
        {"server/Shop.json", R"(["commoditySupercharge:3"])", R"(["commoditySupercharge:3", "commodityCGCash:6"])",
         "charge3: Rewards: a full cartel gets more than it costs"},
        {"data/DailyEvents.JSON", "bltskinFrost", "weaponGadgetScanner",
         "lanternDays: reward: weaponGadgetScanner brings nothing: each player has it from the beginning"},
        {"data/LBRewards.JSON", "commodityHard:20", "miscCashBst:1",
         "pennyHunt: Rewards: miscCashBst:1 brings nothing: it has no time in server/Shop.json"},
        {"data/TweakG_WW500061.JSON", R"("energyCost": ["commodityHard)", R"("energyCost": ["commodityHrad)",
         "energyCost: there is no card commodityHrad"},
        {"data/TweakG_WW500061.JSON", "weaponRifleSparrow", "weaponRifleSparow", "dailyLoginRewards: there is no card weaponRifleSparow"},
        {"data/TweakG_WW500061.JSON", R"("day2Rewards": ["commoditySupercharge)", R"("day2Rewards": ["commoditySupercarge)",
         "day2Rewards: there is no card commoditySupercarge"},
        {"data/TweakG_WW500061.JSON", R"("dailyLoginEnabled")", R"("dailyLoginEnabeld")", "there is no setting dailyLoginEnabeld"},
        {"data/HotTweakG_WW500061.JSON", R"("tweakVersion")", R"("tweakVersoin")", "there is no setting tweakVersoin"},
        {"data/Experiments.JSON", "exp25Data", "exp25Date", "Shop order: testVariables: there is no setting exp25Date"},
        {"data/LiveTweaks.JSON", "FreeChestMult", "FreeChetsMult",
         R"(Quick chests: StartDate, EndDate or Type: there is no type "FreeChetsMult")"},
        {"data/DailyEvents.JSON", "\n]", R"(, {"id": "rest", "date": "1-3-2024", "reward": ["", ""]}])",
         "rest: date: there is no day 1-3-2024, such as 2024-03-01"},
        {"data/DailyEvents.JSON", R"({"id": "rest")",
         R"({"id": "fair", "date": "<date>", "reward": ["", "", "", "", "", "", ""]}, {"id": "rest")",
         "fair: date: while lanternDays goes on, nobody sees it"},
        {"data/DailyEvents.JSON", "F0B45A", "red", "lanternDays: bkgndColour: there is no colour red"},
        {"data/LocalisedText_en.JSON", "<Element:completeContinue>", "<Element:completeContniue>", "there is no target completeContniue"},
    };
    // The sample itself has to be without mistakes. If it isn't, the test stops here, as the lines
    // below would prove nothing.
    ASSERT_EQ(CardContent::FindMistakes(folder.path / "data"), std::vector<std::string>());
    // All are planted before the one search that follows, so a mistake is also found among many
    // others.
    for (const Mistake& mistake : mistakes)
        Replace(mistake.file, mistake.right, mistake.wrong);
    const std::vector<std::string> found = CardContent::FindMistakes(folder.path / "data");
    // EXPECT lets the loop go on, so one run names every row that wasn't found. Rows with an empty
    // line are skipped, which concerns the two of Campaign.JSON.
    for (const Mistake& mistake : mistakes)
        EXPECT_TRUE(*mistake.line == 0 || Has(found, mistake.file, mistake.line))
            << mistake.file << ": " << mistake.wrong << "\nis not among\n"
            << testing::PrintToString(found);
    // The complaint about those two rows. Both orders of missions have lost islPistol:1, and it's
    // reported where the mission is defined, in RegionISL.JSON, not in the file with the change.
    // Has couldn't find it by the row's own file.
    EXPECT_TRUE(
        Has(found, "RegionISL.JSON", "islPistol 1: missionID: it isn't on the map: missionOrder in Campaign.JSON lacks islPistol:1"));
}

// Here the part in brackets counts, which Has cuts off. The suggestions have to be of the right
// kind: decks for an override, levels for a scene.
TEST_F(ContentMistakesTest, SimilarNamesAreThoseThatCanStandThere)
{
    Replace("data/Gacha.JSON", R"("override": "Standard")", R"("override": "Standart")");
    Replace("data/RegionMDE.JSON", R"("missionScene": "Yard")", R"("missionScene": "Yrad")");
    const std::vector<std::string> found = CardContent::FindMistakes(folder.path / "data");
    // The first beginning goes on to the comma after Standard, so the nearest name has to come
    // first and others have to follow it. The second one leaves open which levels are named.
    for (const char* begin : {"Gacha.JSON:2: Supply: override: there is no deck Standart (there are Standard, ",
                              "RegionMDE.JSON:2: mdeRifle 1: missionScene: there is no level Yrad (there are "})
        EXPECT_TRUE(std::ranges::any_of(found, [&](const std::string& line) { return line.starts_with(begin); }))
            << begin << "\nbegins none of\n"
            << testing::PrintToString(found);
}

// Three files with a different kind of damage each: a text where a number belongs, a missing comma
// between two records, and a field whose name has a wrong letter.
TEST_F(ContentMistakesTest, AFileThatCantBeReadDoesntHideOthers)
{
    Replace("data/RegionMDE.JSON", R"("challengeTimer": 60)", R"("challengeTimer": "60")");
    // Takes the comma after the first record that ends a line with one, so the file is no longer
    // valid JSON.
    Replace("data/RegionISL.JSON", "},\n", "}\n");
    Replace("data/PerkCards.JSON", "levelUpID", "levelUpId");
    const std::vector<std::string> found = CardContent::FindMistakes(folder.path / "data");
    // One line for each file and no more. Campaign.JSON still names missions of RegionISL.JSON,
    // but that they can't be read mustn't be reported as a second mistake. EXPECT lets the checks
    // below tell which of the three is there.
    EXPECT_EQ(found.size(), 3) << testing::PrintToString(found);
    EXPECT_TRUE(Has(found, "RegionMDE.JSON", "challengeTimer: a number is expected")) << testing::PrintToString(found);
    EXPECT_TRUE(std::ranges::any_of(found, [](const auto& line) { return line.starts_with("RegionISL.JSON:2: "); }));
    EXPECT_TRUE(std::ranges::any_of(found, [](const auto& line) { return line.starts_with("PerkCards.JSON:"); }));
}

/// Numbers below 0 that mean something, and a translation with more pages.
TEST_F(ContentMistakesTest, WhatIsRightPasses)
{
    // The table above has costs and days below 0 reported, so the check has to know the fields in
    // which such a number is right. Here that is a time of -1, a place on the map, and a
    // winningIndex of -1.
    Replace("data/RaidBoss.JSON", R"("time": 60)", R"("time": -1)");
    Replace("data/Campaign.JSON", R"("uiGPS": [36.4, 25.4])", R"("uiGPS": [36.4, -25.4])");
    // Replaces the whole file with one experiment. Its variable is exp25Data, the setting that the
    // table above misspells, so it has to be accepted when written correctly.
    Files::ReplaceInCache(folder.path / "data/Experiments.JSON", R"([{"experimentName": "gifts", "startDate": "2024-03-01",
        "endDate": "2024-04-01", "groupNames": ["few", "many"], "testVariables": ["exp25Data"], "winningIndex": -1}])");
    // The German text gets a <BR> that the English one lacks, and that's allowed. The other way
    // round, a tag like <ObjTagret> that only the English text has is reported.
    Replace("data/LocalisedText_de.JSON", "Eure Ziegel? Die", "Eure Ziegel?<BR>Die");
    EXPECT_EQ(CardContent::FindMistakes(folder.path / "data"), std::vector<std::string>());
}

} // namespace
