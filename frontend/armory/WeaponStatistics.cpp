/*
 * Turns the data of a weapon into lines of statistics and into texts for an offer. The helper
 * class collects lines in one list, and the order of its calls is the order on screen.
 * GetWeaponStatistics asks it for everything, GetWeaponLimits for the limits alone. CompareWeapons
 * goes through the parts of two weapons by itself. The lists of part types and of stats are read
 * with the same index, so their entries must correspond.
 */
#include "frontend/armory/WeaponStatistics.h"

#include <cmath>

#include "cards/ThemeManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/WeaponStatValues.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/NumberText.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

namespace
{

// Keeps a reference to the weapon, which must outlive it. tellsZeros has to be set before lines
// are added, since Add checks it each time.
class Statistics
{
public:
    Statistics(const WeaponCardDefinition& weapon, bool isOwned) : weapon(weapon), isOwned(isOwned) {}

    void AddAll()
    {
        const auto [theme, factor] = ThemeManager::GetWeaponThemeMult(weapon);
        if (theme != ThemeManager::Theme::Unknown) {
            for (const std::string& specialty : weapon.specialties)
                list.push_back({.kind = WeaponStatistic::Kind::Specialty, .name = specialty});
            AddEventDamage(ThemeManager::GetDamageBuff(theme), factor);
        }
        // An owned weapon gets its real numbers, another one the ranges that it can reach. In the
        // latter case, streaks and trophies are told only if it belongs to no theme.
        if (isOwned)
            AddOwned();
        else
            AddRanges(theme == ThemeManager::Theme::Unknown);
        Add("RateOfFire", FormatAsPerSecond(FormatFPNumber1DP(weapon.rof, false)));
        Add("ReloadTime", FormatAsSeconds(FormatFPNumber1DP(weapon.reloadTime, false)));
    }
    void AddLimits()
    {
        AddArenaWinStreaks();
        if (weapon.weaponType == "rifle") {
            AddWinStreaks();
            AddTrophies(" +");
        }
        AddKillStreak();
    }

    std::vector<WeaponStatistic> list;
    bool tellsZeros = false;

private:
    void Add(std::string name, std::string value)
    {
        // Compares the finished text, so only a bare "0" is dropped. A zero with a bonus, such as
        // "0 +3", stays.
        if (value != "0" || tellsZeros)
            list.push_back({.name = std::move(name), .value = std::move(value)});
    }
    void AddEventDamage(const std::string& buff, float factor)
    {
        const std::string& id = weapon.friendlyID;
        const std::string least = ToText(factor * GetMinWeaponStat(id, WeaponStatID::Damage));
        const std::string most = ToText(factor * GetMaxWeaponStat(id, WeaponStatID::Damage));
        // An owned weapon has one number, its present damage times its own bonus. Otherwise it's a
        // range: with a factor of 1.5 and damage from 100 to 200, "150-300".
        Add(buff, isOwned ? ToText(GetWeaponStat(id, WeaponStatID::Damage) * weapon.GetDamageBonusOrFull(buff)) : least + "-" + most);
    }
    void AddOwned()
    {
        Add("WeaponPoints", ToText(weapon.GetCurrentWeaponPoints()));
        AddLimits();
    }
    void AddRanges(bool withStreaks)
    {
        // These lines carry only the stat and no value. Parts that the weapon doesn't have are
        // passed over, and so is "thermal".
        for (std::size_t i = 0; i < partIDList.size(); ++i)
            if (partIDList[i] != "thermal" && GetPartDefFromType(weapon.friendlyID, partIDList[i]))
                list.push_back({.kind = WeaponStatistic::Kind::Range, .stat = partWeaponStatIDList[i]});
        if (!withStreaks)
            return;
        AddWinStreaks();
        AddArenaWinStreaks();
        if (weapon.weaponType == "rifle")
            AddTrophies(green);
        AddKillStreak();
    }

    void AddArenaWinStreaks() { AddLimit("ArenaWinStreaks", weapon.maxArenaWinStreak, BuffManager::ArenaWinStreakHash); }
    void AddWinStreaks() { AddLimit("PvPWinStreaks", weapon.maxPVPWinStreak, BuffManager::PVPWinStreakHash); }
    void AddLimit(const char* name, std::int32_t limit, std::int32_t buff)
    {
        // A limit of 0 or less gives no line, even with tellsZeros. The player's bonus counts only
        // for a weapon that he owns, and never lowers the limit.
        if (limit > 0)
            Add(name, WithBonus(limit, isOwned ? std::max(GetBonus(buff), 0L) : 0, green));
    }
    void AddTrophies(const char* sign)
    {
        Add("PvPTrophies", WithBonus(weapon.GetPVPBonus(), std::max(GetBonus(BuffManager::PVPTrophyHash), 0L), sign));
    }
    void AddKillStreak()
    {
        if (weapon.maxKillingSpree > 0)
            Add("ArenaKillStreak", WithBonus(weapon.maxKillingSpree, GetBonus(BuffManager::ArenaMaxKillingSpreeHash), green));
    }

    /// What the player's copies add.
    long GetBonus(std::int32_t buff) const { return std::lround(BuffManager::Instance()->GetWeaponBuffValue(weapon.friendlyID, buff)); }
    // The value and its bonus stay apart and aren't summed: 5 with a bonus of 2 and the sign " +"
    // is "5 +2". Without a bonus it's just "5".
    static std::string WithBonus(std::int32_t value, long bonus, const char* sign)
    {
        return bonus == 0 ? ToText(value) : ToText(value) + sign + ToText(bonus);
    }

    // Goes into the value as a raw tag; nothing here expands it, unlike in GetWeaponOffer.
    static constexpr const char* green = " <C:G>+";

    const WeaponCardDefinition& weapon;
    const bool isOwned;
};

} // namespace

std::vector<WeaponStatistic> GetWeaponStatistics(const WeaponCardDefinition& weapon, bool isOwned)
{
    Statistics statistics(weapon, isOwned);
    statistics.AddAll();
    return statistics.list;
}

std::vector<WeaponStatistic> CompareWeapons(std::string_view own, std::string_view offered)
{
    std::vector<WeaponStatistic> lines;
    for (std::size_t i = 0; i < partIDList.size(); ++i) {
        const WeaponStatID stat = partWeaponStatIDList[i];
        // Only stats for which both weapons have a part can be compared.
        if (stat == WeaponStatID::Thermal || !GetPartDefFromType(own, partIDList[i]) || !GetPartDefFromType(offered, partIDList[i]))
            continue;
        // The player's weapon counts as it is now, the offered one at its lowest value, as it
        // would be delivered. Both include buffs.
        const float before = GetBuffedStat(own, stat, GetWeaponStat(own, stat));
        const float after = GetBuffedStat(offered, stat, GetMinWeaponStat(offered, stat));
        // Green marks a gain only: 105 against 130 colours the 130, against 90 nothing. The
        // numbers are compared before formatting, so a gain too small to show is green, too.
        lines.push_back({.kind = WeaponStatistic::Kind::Comparison,
                         .value = fmt::format("{} > {}{}", FormatStatValue(stat, before, true, false), after > before ? "<C:G>" : "",
                                              FormatStatValue(stat, after, true, true)),
                         .stat = stat});
    }
    return lines;
}

std::vector<WeaponStatistic> GetWeaponLimits(const WeaponCardDefinition& weapon)
{
    // Passed as owned, so that the bonuses of the player's copies are added to the limits.
    Statistics statistics(weapon, true);
    statistics.tellsZeros = true;
    statistics.AddLimits();
    return statistics.list;
}

WeaponOffer GetWeaponOffer(const WeaponCardDefinition& weapon)
{
    const std::string feature = weapon.offer.empty() ? "" : UIPalette::Expand(TextManager::Msg("TX_WEAPON_Statistic_" + weapon.offer));
    // Without a text for the feature the whole offer is empty, and a caller can tell by the
    // missing heading.
    if (feature.empty())
        return {};
    std::vector<std::string> texts;
    for (const std::string& specialty : weapon.specialties)
        if (std::string text = XUISalesInfoSpecialty::ExtractValues(specialty).text; !text.empty())
            texts.push_back(std::move(text));
    // Empty texts were left out above, so this is the second that says something: of "A", "" and
    // "B" it's "B". With fewer than two, the specialty stays empty.
    return {.heading = TextManager::Msg("TX_WEAPON_Statistic_features"), .feature = feature, .specialty = texts.size() > 1 ? texts[1] : ""};
}
