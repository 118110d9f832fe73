/*
 * Checks whether a weapon meets what a mission asks for: as the player has it, fully upgraded,
 * stat by stat, and by the number of upgrades that are missing. Most expected values follow from
 * the fixture's barrel, which is owned at level 3. The last test goes through the check before a
 * match, where replaced services answer for the entry test and the dialog.
 */
#include "world/weapons/WeaponSpecTests.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionWeaponSpec.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

using enum WeaponStatID;

namespace
{

using Stats = std::vector<WeaponStatID>;

/// A rifle for the regions 1 to 3, whose barrel is at level 3 of 10, and one without regions.
class WeaponSpecTestsTest : public CardsTest
{
protected:
    WeaponSpecTestsTest()
    {
        Define<WeaponCardDefinition>(R"([
            {"friendlyID": "rifle", "weaponType": "rifle", "initialParts": ["barrel0", "scope", "grip0"], "damageBonuses": ["ZombieDamage=1.5"],
                "minRegion": 1, "maxRegion": 3},
            {"friendlyID": "gift", "weaponType": "rifle", "initialParts": ["barrel0"], "maxRegion": 3}
        ])");
        // Values between two levels lie on a straight line: the barrel has 100 damage at level 0
        // and 200 at level 10, so at level 3 it has 130. The last level of the grip is so high
        // that trying one level after the other would take two billion steps.
        Define<WeaponPartCardDefinition>(R"([
            {"friendlyID": "barrel0", "wpart": "barrel", "baseWeaponID": "rifle", "damage": 100, "levelUpID": "barrel10"},
            {"friendlyID": "barrel10", "wpart": "barrel", "baseWeaponID": "rifle", "level": 10, "damage": 200},
            {"friendlyID": "scope", "wpart": "scope", "baseWeaponID": "rifle", "range": 300},
            {"friendlyID": "grip0", "wpart": "grip", "baseWeaponID": "rifle", "accuracy": 10, "levelUpID": "gripEndless"},
            {"friendlyID": "gripEndless", "wpart": "grip", "baseWeaponID": "rifle", "level": 2000000000, "accuracy": 20}
        ])");
        UseDefinitions();
        Own("barrel0", 3);
    }

    // A region of -1 means that the mission asks for none.
    static MissionWeaponSpec Ask(const std::vector<std::string>& items, std::int32_t region = -1, const std::string& type = "rifle")
    {
        MissionWeaponSpec spec(items, nullptr, "story", CardCatalogue());
        spec.type = type;
        spec.region = region;
        return spec;
    }
};

TEST_F(WeaponSpecTestsTest, TellsWhatAWeaponLacksNowAndFullyUpgraded)
{
    const struct {
        const char* name;
        MissionWeaponSpec spec;
        // What is missing now, and below what is still missing with all upgrades. A weapon that
        // isn't of the type asked for, or doesn't exist, lacks no stat but doesn't pass either;
        // isSuch is false for these.
        Stats fails;
        Stats failsAtBest;
        // With a hint, the test of the present state judges that stat alone: 131 damage is more
        // than the 130 there is, but with Range as the hint it isn't reported.
        WeaponStatID hint = None;
        const char* missionType = "story";
        const char* weapon = "rifle";
        bool isSuch = true;
    } cases[] = {
        {"just enough", Ask({"Damage:129", "Range:300"}, 3), {}, {}},
        {"upgrades help", Ask({"Damage:131", "Range:300"}), {Damage}, {}},
        {"upgrades don't help", Ask({"Damage:201", "Range:301", "Mag:0.4"}), {Damage, Range}, {Damage, Range}},
        {"only the hint", Ask({"Damage:131"}), {}, {}, Range},
        {"the hint", Ask({"Damage:131", "Range:301"}), {Range}, {Range}, Range},
        {"made for that event", Ask({"Damage:194"}), {}, {}, None, "zombie"},
        {"another region", Ask({"Damage:999"}, 4), {Zone}, {Zone}},
        {"another type", Ask({}, -1, "pistol"), {}, {}, None, "story", "rifle", false},
        {"no weapon", Ask({}), {}, {}, None, "story", "bow", false},
    };
    for (const auto& [name, spec, fails, failsAtBest, hint, missionType, weapon, isSuch] : cases) {
        const WeaponSpecResult now = TestWeaponSpec(weapon, spec, missionType, hint);
        EXPECT_EQ(now.fails, fails) << name;
        EXPECT_EQ(now.passed, isSuch && fails.empty()) << name;
        const WeaponSpecResult best = TestMaxWeaponSpec(weapon, spec, missionType);
        EXPECT_EQ(best.fails, failsAtBest) << name;
        EXPECT_EQ(best.passed, isSuch && failsAtBest.empty()) << name;
    }
}

TEST_F(WeaponSpecTestsTest, ListsEveryStatWithItsResult)
{
    // Writes each result as a sign and the number of the stat, in the order in which they come.
    const auto list = [](const char* weapon, const MissionWeaponSpec& spec) {
        std::string text;
        for (const auto& [stat, passed] : TestWeaponSpec2(weapon, spec, "story"))
            text += fmt::format("{}{} ", passed ? '+' : '-', static_cast<int>(stat));
        return text;
    };
    // 0 is Damage, 2 is Range and 7 is Zone. If the mission has a region, its result comes first,
    // so 7 is there twice in the next two lists. A weapon of the wrong type gives an empty list.
    EXPECT_EQ(list("rifle", Ask({"Damage:131"})), "-0 +1 +2 +3 +4 +5 +7 +8 ");
    EXPECT_EQ(list("rifle", Ask({"Range:301"}, 4)), "-7 +0 +1 -2 +3 +4 +5 +7 +8 ") << "The stats count in other regions, too.";
    EXPECT_EQ(list("gift", Ask({}, 2)), "+7 -0 -1 -2 -3 -4 -5 -7 -8 ") << "It is for no region.";
    EXPECT_EQ(list("rifle", Ask({}, -1, "pistol")), "");
}

TEST_F(WeaponSpecTestsTest, CountsTheUpgradesThatAreMissing)
{
    const struct {
        const char* damage;
        Stats fails;
        // Level 7 is the first with at least 169 damage, 100 + 7 * 10 = 170, and from level 3 that
        // makes 4 upgrades. A stat that upgrades can't mend counts as 999, and the counts are
        // added up: 4 + 999 = 1003 with Zone, 999 + 999 = 1998 for two such stats.
        std::int32_t upgrades;
    } cases[] = {
        {"Damage:169", {Damage}, 4},   {"Damage:169", {Damage, Zone}, 1003},
        {"Damage:120", {Damage}, 999}, {"Damage:201", {Damage, Mag}, 1998},
        {"Damage:169", {}, 0},         {"Stability:21", {Stability}, 999},
    };
    for (const auto& [damage, fails, upgrades] : cases)
        EXPECT_EQ(CountUpgrades("rifle", Ask({damage}), fails, "story"), upgrades) << damage;
}

TEST_F(WeaponSpecTestsTest, BeforeAMatchThePlayerGetsARifleThatIsGoodEnough)
{
    MissionLoadouts::loadoutData.Set({{"loadoutPVP", {"pvp"}, "equipWeaponPVP", "", "", ""}});
    MetaConstsManager::metaConsts->uiMissionGridVisibleTypes = {"rifle"};
    Own("rifle");
    EXPECT_TRUE(CheckPVPWeaponStats(false, false));

    // The services take lambdas without captures, which can reach a static variable but not a
    // local one. It keeps its value if the test is repeated in the same process, hence the reset.
    static int dialogs;
    dialogs = 0;
    // The dialog says no the first time and yes from then on, so the results below depend on how
    // often it has been opened.
    MatchServices::checkMatchWeapon = Bind(+[](const std::shared_ptr<const MissionWeaponSpec>&) { return ++dialogs > 1; });
    MatchServices::testMatchEntry = Bind(+[] { return MatchEntryTest{.swapToID = "gift"}; });
    // The entry test names a better rifle. It is equipped and the check passes without a dialog.
    EXPECT_TRUE(CheckPVPWeaponStats(true, false));
    EXPECT_EQ(GetEquippedLocalWeaponByType("pvp", "rifle"), "gift");
    EXPECT_EQ(dialogs, 0);
    EXPECT_FALSE(CheckPVPWeaponStats(false, true)) << "What the dialog says counts.";

    MatchServices::testMatchEntry = Bind(+[] { return MatchEntryTest{.passed = false}; });
    // A failed entry test is enough for a no here, and the dialog stays closed: the count is still
    // 1 from the call before. With true as the first argument it opens for the second time and
    // says yes.
    EXPECT_FALSE(CheckPVPWeaponStats(false, false));
    EXPECT_EQ(dialogs, 1);
    EXPECT_TRUE(CheckPVPWeaponStats(true, false));
}

} // namespace
