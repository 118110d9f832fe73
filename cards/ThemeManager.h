// ThemeManager.h: the themes of events. Missions, weapons, packs and colours of an event go by its theme.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Math.h"

struct WeaponCardDefinition;

class ThemeManager
{
public:
    enum class Theme : std::int32_t { Unknown = 0, Alien = 1, Dobo = 2, Polar = 3, Robot = 4, Zombie = 5 };

    /// By how that word begins: "robot_boss" is one of robots.
    static Theme GetThemeFromMissionType(std::string_view missionType);
    static bool GetIsThemedMissionType(std::string_view missionType) { return GetThemeFromMissionType(missionType) != Theme::Unknown; }
    /// That of the first which has one.
    static Theme GetFirstThemeFromMissionTypes(const std::vector<std::string>& missionTypes);
    /// That of zombies for Unknown, which has nothing in all other answers.
    static std::string_view GetMissionType(Theme theme);

    /// By which the server finds opponents for the two kinds of event missions.
    static std::string_view GetMatchContext_KillCount(Theme theme);
    static std::string_view GetMatchContext_RaidBoss(Theme theme);
    /// The packs that have what helps in the theme's events.
    static std::string GetGachaID_Weapon(Theme theme);
    static std::string GetGachaID_Gear(Theme theme);
    static std::string GetGachaID_Perk(Theme theme);
    static std::string GetGachaID_Panel(Theme theme);

    static std::string_view GetAnalyticsName_KillCount(Theme theme);
    static std::string_view GetAnalyticsName_RaidBoss(Theme theme);
    static std::string_view GetAtlasSprite_Medal(Theme theme);
    static std::string_view GetEventBackground(Theme theme);
    static std::string GetTextKey_GachaLinkInfo(Theme theme);
    static std::string_view GetTextKey_ObjectiveFail(Theme theme);
    static std::string GetTextKey_PerkFullScreenCardHint(Theme theme);
    /// The keys of a weapon type's name begin with these.
    static std::string GetWeaponTypePrefix(Theme theme);
    static std::string GetWeaponTypePremiumPrefix(Theme theme);

    /// Screens of perks and squads group their cards by these names.
    static std::string_view GetPerkGroupName(Theme theme);
    static std::string_view GetSquadGroupName(Theme theme) { return GetPerkGroupName(theme); }
    static std::vector<std::string_view> GetPerkGroupNames();
    static std::vector<std::string_view> GetSquadGroupNames() { return GetPerkGroupNames(); }
    static Theme GetThemeFromPerkGroupName(std::string_view name);
    static Theme GetThemeFromSquadGroupName(std::string_view name) { return GetThemeFromPerkGroupName(name); }

    /// The name of a bonus that weapons can have in the theme's events: "ZombieCoins" for "Coins".
    static std::string GetWeaponStatName(Theme theme, std::string_view type);
    static std::string GetTextKey_WeaponStat(Theme theme, std::string_view type);
    /// That of more damage.
    static std::string GetDamageBuff(Theme theme) { return GetWeaponStatName(theme, "Damage"); }
    static std::vector<std::string> GetAllDamageBuffs();

    /// The first theme in whose events the weapon does more damage, and how much: with its parts as they are, fully upgraded, and the
    /// latter only if it is.
    static Theme GetWeaponTheme(const WeaponCardDefinition& weapon) { return GetWeaponThemeMult(weapon).first; }
    static std::pair<Theme, float> GetWeaponThemeMult(const WeaponCardDefinition& weapon);
    static std::pair<Theme, float> GetWeaponThemeMultFull(const WeaponCardDefinition& weapon);
    static std::pair<Theme, float> GetWeaponThemeMultOrFull(const WeaponCardDefinition& weapon);

    /// Of the title of an event.
    static std::array<Color, 3> GetEventTitleColours(Theme theme);
};
