/*
 * Checks the rows that tell a player how the equipped weapon compares with what a mission asks
 * for. The fixture defines a rifle with its parts and equips it in the story loadout, Ask turns
 * texts such as "Damage:149" into a spec, and Describe turns the resulting rows into one line to
 * compare. The first builder is called once per spec and adds to shared rows, showing shortcomings
 * only. The second takes both specs at once and also shows what is met.
 */
#include "missions/play/WeaponCriteria.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "missions/data/MissionWeaponSpec.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

namespace
{

using State = CriteriaPanelData::State;

/// The player has a rifle with a damage of 100 and a range of 300, and no pistol.
class WeaponCriteriaTest : public CardsTest
{
protected:
    // The cards must be defined and put to use before the player can own and equip them, so the
    // order of these steps matters.
    WeaponCriteriaTest()
    {
        MissionLoadouts::loadoutData.Set({{"loadoutStory", {"story"}, "equipWeapon", "", "", ""}});
        MetaConstsManager::metaConsts->uiMissionGridVisibleTypes = {"rifle", "pistol"};
        Define<WeaponCardDefinition>(R"([{"friendlyID": "rifle", "cardType": "weapon", "weaponType": "rifle",
            "initialParts": ["barrel0", "scope"], "minRegion": 1, "maxRegion": 3}])");
        // The barrel leads from a damage of 100 to 200 at level 10, so upgrades can raise damage.
        // The scope has no levelUpID, so nothing raises the range above 300.
        Define<WeaponPartCardDefinition>(R"([
            {"friendlyID": "barrel0", "wpart": "barrel", "baseWeaponID": "rifle", "damage": 100, "levelUpID": "barrel10"},
            {"friendlyID": "barrel10", "wpart": "barrel", "baseWeaponID": "rifle", "level": 10, "damage": 200},
            {"friendlyID": "scope", "wpart": "scope", "baseWeaponID": "rifle", "range": 300}
        ])");
        UseDefinitions();
        Own("rifle");
        EquipWeaponLocal("story", "rifle", "rifle");
    }

    static MissionWeaponSpec Ask(const std::vector<std::string>& items) { return {items, nullptr, "story", CardCatalogue()}; }

    /// "rifle Damage 149 Required 5": type, stat, value, state and upgrades of each row.
    static std::string Describe(const CriteriaRows& rows)
    {
        // The enum values serve as indices, so both lists must keep the order of their enums. A
        // value beyond the end makes at() throw instead of printing a wrong name.
        constexpr std::array stats{"Damage", "Stability", "Range", "Zoom", "Mag", "Thermal", "MissShots", "Zone", "None"};
        constexpr std::array states{"Met", "Required", "Suggested", "Unknown"};
        std::string text;
        for (const CriteriaPanelData& row : rows)
            text +=
                fmt::format("{}{} {} {} {} {}", text.empty() ? "" : ", ", row.weaponType, stats.at(static_cast<std::size_t>(row.statID)),
                            row.statValue, states.at(static_cast<std::size_t>(row.state)), row.numUpgrades);
        return text;
    }
};

TEST_F(WeaponCriteriaTest, ShowsWhatIsNotGoodEnough)
{
    // A damage of 100 meets "Damage:100", so no row appears. For 149 the barrel needs 5 upgrades,
    // for 129 only 3. A required damage replaces the suggested one and moves behind the range. A
    // pistol, which the player lacks, gets a single row for its damage, and a spec without a type
    // gets none.
    const struct {
        std::vector<std::string> suggested;
        std::vector<std::string> required;
        const char* rows;
    } cases[] = {
        {{"Type:rifle", "Damage:100"}, {"Type:rifle"}, ""},
        {{"Type:rifle", "Damage:149", "Range:301"}, {}, "rifle Damage 149 Required 5, rifle Range 301 Required 999"},
        {{"Type:rifle", "Damage:149", "Range:301"},
         {"Type:rifle", "Damage:129"},
         "rifle Range 301 Required 999, rifle Damage 129 Required 3"},
        {{"Type:pistol", "Damage:20", "Range:30"}, {}, "pistol Damage 20 Suggested 999"},
        {{"Damage:999"}, {}, ""},
    };
    for (const auto& [suggested, required, expected] : cases) {
        CriteriaRows rows;
        const MissionWeaponSpec first = Ask(suggested), second = Ask(required);
        // The suggested spec goes first, so that the required one finds its rows and can replace
        // them.
        BuildCriteriaPanelData(&first, State::Suggested, rows, "");
        BuildCriteriaPanelData(&second, State::Required, rows, "");
        EXPECT_EQ(Describe(rows), expected);
    }
    EXPECT_TRUE(BuildCriteriaPanelData(nullptr, "story").empty());
}

TEST_F(WeaponCriteriaTest, ShowsAllThatIsAskedFor)
{
    // Rows come in the order damage, range, zone, whatever the order of the items. A required
    // damage of 90 is met by 100, so the suggested 149 is shown; a required 129 is not met and
    // goes before the suggestion.
    const struct {
        std::vector<std::string> suggested;
        std::vector<std::string> required;
        const char* rows;
    } cases[] = {
        {{"Type:rifle", "Range:300", "Damage:149"}, {}, "rifle Damage 149 Suggested 5, rifle Range 300 Met 999, rifle Zone 0 Met 999"},
        {{"Type:rifle", "Damage:149"}, {"Type:rifle", "Damage:90"}, "rifle Damage 149 Suggested 5, rifle Zone 0 Met 999"},
        {{"Type:rifle", "Damage:149"}, {"Type:rifle", "Damage:129"}, "rifle Damage 129 Required 3, rifle Zone 0 Met 999"},
        {{}, {"Type:pistol", "Damage:20", "Range:30"}, "pistol Damage 20 Required 999"},
    };
    for (const auto& [suggested, required, expected] : cases) {
        const MissionWeaponSpec first = Ask(suggested), second = Ask(required);
        // Here the required spec is the first argument, the reverse of the order in the table.
        EXPECT_EQ(Describe(BuildCriteriaPanelData2(&second, &first, "story")), expected);
    }

    MissionWeaponSpec elsewhere = Ask({"Type:rifle"});
    // The rifle is made for regions 1 to 3, so region 4 turns the zone from met to required.
    elsewhere.region = 4;
    EXPECT_EQ(Describe(BuildCriteriaPanelData2(&elsewhere, nullptr, "story")), "rifle Zone 0 Required 999");
}

} // namespace
