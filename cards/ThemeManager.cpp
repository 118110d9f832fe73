/*
 * Holds what sets the themes of events apart in one constant table, and answers questions about a
 * theme from its row. The way back, from a mission type, a perk group or a weapon's bonus to a
 * theme, searches the same table and turns the position found into a value of the enumeration.
 * Both directions rely on the rows standing in the order of that enumeration. A theme without a
 * row gets an empty setup, so most texts come out empty for it; GetMissionType and the title
 * colours treat Unknown specially.
 */
#include "cards/ThemeManager.h"

#include "cards/MissionWords.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "tuning/MetaConsts.h"

using enum ThemeManager::Theme;

namespace
{

using Theme = ThemeManager::Theme;
using Packs = std::string MetaConsts::*;

// A default-made one has empty texts and null pointers, which is how the absence of a theme is
// expressed.
struct ThemeSetup {
    std::string_view nameUpperCamelCase;
    std::string_view missionType;
    std::string_view matchContextRaidBoss;
    std::string_view analyticsNameKillCount;
    std::string_view analyticsNameRaidBoss;
    std::string_view atlasSpriteMedal;
    std::string_view eventBackground;
    std::string_view textKeyObjectiveFail;
    Packs weaponPacks;
    Packs gearPacks;
    Packs perkPacks;
    Packs panelPacks;
};

// Row 0 is the theme with value 1, row 1 that with value 2, and so on. A row in the wrong place
// compiles, but gives its theme the names and packs of another. Alien, Dobo, Polar, Robot, Zombie
// must therefore keep the order of the enumeration.
constexpr std::array setupTable{
    ThemeSetup{"Alien", MissionWords::alienMissionType, "alien_raid", "alien_kill", "alien_raid", "MET_Commodity_Alien_Medal",
               "Alien_Event_Background", "TX_ObjFail_Alien", &MetaConsts::alienBonusGachaID_Weapon, &MetaConsts::alienBonusGachaID_Gear,
               &MetaConsts::alienBonusGachaID_Perk, &MetaConsts::alienBonusGachaID_Panel},
    ThemeSetup{"Dobo", MissionWords::doboMissionType, "dobo_raid", "dobo_kill", "dobo_raid", "MET_Commodity_Kill_Medal",
               "Dobo_Event_Background", "TX_ObjFail_Infected", &MetaConsts::doboBonusGachaID_Weapon, &MetaConsts::doboBonusGachaID_Gear,
               &MetaConsts::doboBonusGachaID_Perk, &MetaConsts::doboBonusGachaID_Panel},
    ThemeSetup{"Polar", MissionWords::polarMissionType, "polar_raid", "polar_kill", "polar_raid", "MET_Commodity_Arctic_Medal",
               "Arctic_Event_Background", "TX_ObjFail_Polar", &MetaConsts::polarBonusGachaID_Weapon, &MetaConsts::polarBonusGachaID_Gear,
               &MetaConsts::polarBonusGachaID_Perk, &MetaConsts::polarBonusGachaID_Panel},
    ThemeSetup{"Robot", MissionWords::robotMissionType, "robot_raid", "robot_kill", "robot_raid", "MET_Commodity_Mech_Medal",
               "Mech_Event_Background", "TX_ObjFail_Robot", &MetaConsts::robotBonusGachaID_Weapon, &MetaConsts::robotBonusGachaID_Gear,
               &MetaConsts::robotBonusGachaID_Perk, &MetaConsts::robotBonusGachaID_Panel},
    ThemeSetup{"Zombie", MissionWords::zombieMissionType, "zombie_raid", "zombie_kill", "zombie_raid", "MET_Commodity_Kill_Medal",
               "Zombie_Event_Background", "TX_ObjFail_Infected", &MetaConsts::zombBonusGachaID_Weapon, &MetaConsts::zombBonusGachaID_Gear,
               &MetaConsts::zombBonusGachaID_Perk, &MetaConsts::zombBonusGachaID_Panel},
};

/// In the order of the enumeration, from Alien on.
constexpr Theme ThemeAt(std::size_t index)
{
    // The inverse of the subtraction in GetSetup; the two must change together.
    return static_cast<Theme>(index + 1);
}

const ThemeSetup& GetSetup(Theme theme)
{
    static constexpr ThemeSetup none{};
    // Subtracting after the cast makes 0 wrap round to the largest std::size_t, so a single
    // comparison rejects both Unknown and values past the last row.
    const std::size_t index = static_cast<std::size_t>(theme) - 1; // Far out of range for Unknown.
    return index < setupTable.size() ? setupTable[index] : none;
}

std::string GetPacks(Packs packs)
{
    // The row stores which member to read, not its text, so the ids come from the constants as
    // they are at the time of the call. Without a theme the pointer is null and must not be
    // applied.
    return packs ? *MetaConstsManager::metaConsts.*packs : "";
}

/// Empty for a theme without a name.
std::string WithName(Theme theme, std::string_view before, std::string_view after = {})
{
    // The check keeps half-made keys from getting out: Alien between "TX_WeaponType" and "_" gives
    // "TX_WeaponTypeAlien_", but without a name the result would be "TX_WeaponType_".
    const std::string_view name = GetSetup(theme).nameUpperCamelCase;
    return name.empty() ? "" : fmt::format("{}{}{}", before, name, after);
}

using Bonus = float (WeaponCardDefinition::*)(std::string_view) const;

// The caller chooses the kind of bonus by a pointer to the method, so that all kinds share one
// search.
std::pair<Theme, float> FindWeaponTheme(const WeaponCardDefinition& weapon, Bonus getBonus)
{
    // The first theme with a positive bonus wins, not the one with the greatest: a weapon with 0.2
    // for Alien and 0.5 for Zombie counts as Alien with 0.2.
    for (std::size_t i = 0; i < setupTable.size(); ++i)
        if (const float bonus = (weapon.*getBonus)(ThemeManager::GetDamageBuff(ThemeAt(i))); bonus > 0)
            return {ThemeAt(i), bonus};
    return {Unknown, 0};
}

} // namespace

Theme ThemeManager::GetThemeFromMissionType(std::string_view missionType)
{
    // Compares only the beginning, with case: "zombieHard" gives Zombie, "Zombie" gives Unknown.
    // An empty word matches nothing. If one theme's word began with another's, the order of the
    // rows would decide.
    const auto setup = std::ranges::find_if(setupTable, [&](const ThemeSetup& each) { return missionType.starts_with(each.missionType); });
    return setup == setupTable.end() ? Unknown : ThemeAt(static_cast<std::size_t>(setup - setupTable.begin()));
}

Theme ThemeManager::GetFirstThemeFromMissionTypes(const std::vector<std::string>& missionTypes)
{
    // Words that GetIsThemedMissionType rejects are skipped, and those after the first accepted
    // one have no influence.
    const auto first = std::ranges::find_if(missionTypes, &GetIsThemedMissionType);
    return first == missionTypes.end() ? Unknown : GetThemeFromMissionType(*first);
}

std::string_view ThemeManager::GetMissionType(Theme theme)
{
    // Unknown is answered with the zombie type, not with an empty text. Callers to whom a missing
    // theme matters have to test for it first, as ProfileCardsHelper does.
    return GetSetup(theme == Unknown ? Zombie : theme).missionType;
}

std::string_view ThemeManager::GetMatchContext_KillCount(Theme theme)
{
    // The same word as the mission type, but read straight from the row, so that Unknown stays
    // empty here.
    return GetSetup(theme).missionType;
}

std::string_view ThemeManager::GetMatchContext_RaidBoss(Theme theme)
{
    return GetSetup(theme).matchContextRaidBoss;
}

std::string ThemeManager::GetGachaID_Weapon(Theme theme)
{
    // Like the three methods below, it goes through GetPacks, which gives an empty id where there
    // is no theme.
    return GetPacks(GetSetup(theme).weaponPacks);
}

std::string ThemeManager::GetGachaID_Gear(Theme theme)
{
    return GetPacks(GetSetup(theme).gearPacks);
}

std::string ThemeManager::GetGachaID_Perk(Theme theme)
{
    return GetPacks(GetSetup(theme).perkPacks);
}

std::string ThemeManager::GetGachaID_Panel(Theme theme)
{
    return GetPacks(GetSetup(theme).panelPacks);
}

std::string_view ThemeManager::GetAnalyticsName_KillCount(Theme theme)
{
    return GetSetup(theme).analyticsNameKillCount;
}

std::string_view ThemeManager::GetAnalyticsName_RaidBoss(Theme theme)
{
    return GetSetup(theme).analyticsNameRaidBoss;
}

std::string_view ThemeManager::GetAtlasSprite_Medal(Theme theme)
{
    return GetSetup(theme).atlasSpriteMedal;
}

std::string_view ThemeManager::GetEventBackground(Theme theme)
{
    return GetSetup(theme).eventBackground;
}

std::string ThemeManager::GetTextKey_GachaLinkInfo(Theme theme)
{
    return WithName(theme, "TX_OFFER_UIGachaLinkInfo_");
}

std::string_view ThemeManager::GetTextKey_ObjectiveFail(Theme theme)
{
    return GetSetup(theme).textKeyObjectiveFail;
}

std::string ThemeManager::GetTextKey_PerkFullScreenCardHint(Theme theme)
{
    return WithName(theme, "TX_DIALOG_FullScreenCard_Hint_");
}

std::string ThemeManager::GetWeaponTypePrefix(Theme theme)
{
    return WithName(theme, "TX_WeaponType", "_");
}

// Differs from the plain prefix only in its end: "TX_WeaponTypeAlienPremium_" instead of
// "TX_WeaponTypeAlien_".
std::string ThemeManager::GetWeaponTypePremiumPrefix(Theme theme)
{
    return WithName(theme, "TX_WeaponType", "Premium_");
}

// Perk groups bear the theme's own name. GetThemeFromPerkGroupName relies on this to find the way
// back.
std::string_view ThemeManager::GetPerkGroupName(Theme theme)
{
    return GetSetup(theme).nameUpperCamelCase;
}

std::vector<std::string_view> ThemeManager::GetPerkGroupNames()
{
    std::vector<std::string_view> names;
    // The views refer to literals in the constant table, so they stay valid for as long as the
    // program runs.
    for (const ThemeSetup& setup : setupTable)
        names.push_back(setup.nameUpperCamelCase);
    return names;
}

Theme ThemeManager::GetThemeFromPerkGroupName(std::string_view name)
{
    // The whole name has to match, unlike with mission types: "Alien" is found, "AlienHard" and
    // "alien" are not. An empty name gives Unknown, since each row has one.
    const auto setup = std::ranges::find(setupTable, name, &ThemeSetup::nameUpperCamelCase);
    return setup == setupTable.end() ? Unknown : ThemeAt(static_cast<std::size_t>(setup - setupTable.begin()));
}

std::string ThemeManager::GetWeaponStatName(Theme theme, std::string_view type)
{
    // The name comes first and the type follows without a separator: Robot and "Damage" give
    // "RobotDamage".
    return WithName(theme, "", type);
}

std::string ThemeManager::GetTextKey_WeaponStat(Theme theme, std::string_view type)
{
    return WithName(theme, "TX_WEAPON_Statistic_", type);
}

std::vector<std::string> ThemeManager::GetAllDamageBuffs()
{
    std::vector<std::string> buffs;
    // In the order of the rows, the same in which FindWeaponTheme tries them.
    for (std::size_t i = 0; i < setupTable.size(); ++i)
        buffs.push_back(GetDamageBuff(ThemeAt(i)));
    return buffs;
}

// This and the two methods below differ only in the bonus they ask the weapon for. Each gives
// Unknown and 0 if no theme has a positive one.
std::pair<Theme, float> ThemeManager::GetWeaponThemeMult(const WeaponCardDefinition& weapon)
{
    return FindWeaponTheme(weapon, &WeaponCardDefinition::GetDamageBonus);
}

std::pair<Theme, float> ThemeManager::GetWeaponThemeMultFull(const WeaponCardDefinition& weapon)
{
    return FindWeaponTheme(weapon, &WeaponCardDefinition::GetDamageBonusFull);
}

std::pair<Theme, float> ThemeManager::GetWeaponThemeMultOrFull(const WeaponCardDefinition& weapon)
{
    return FindWeaponTheme(weapon, &WeaponCardDefinition::GetDamageBonusOrFull);
}

std::array<Color, 3> ThemeManager::GetEventTitleColours(Theme theme)
{
    // Channels run from 0 to 1, so the last number makes this black half transparent.
    constexpr Color halfBlack{0, 0, 0, 0.5f};
    // Dobo alone has colours of its own, written as bytes over 255: 128 / 255 is about 0.5, nearly
    // as transparent as halfBlack. The f makes the division one of floats; between integers 63 /
    // 255 would be 0.
    if (theme == Dobo)
        return {Color{63 / 255.f, 13 / 255.f, 98 / 255.f, 1}, Color::white, Color{136 / 255.f, 224 / 255.f, 238 / 255.f, 128 / 255.f}};
    // The remaining themes share one set, in which Unknown differs only by its first colour.
    return {theme == Unknown ? Color::white : Color::black, Color::black, halfBlack};
}
