/*
 * Finds a weapon's stat by looking up the part that changes it and asking one of that part's ranks
 * for the number. The player's rank gives the current value, the first rank the least and the top
 * rank the greatest. Damage may then be multiplied by a theme bonus, which depends on the
 * mission's type. Squad, perks and copies stay out of these numbers until a caller passes one to
 * GetBuffedStat, and FormatStatValue turns a finished value into text. Reload times go another
 * way: they come from the weapon's own card and pass through the buffs at once.
 */
#include "cards/WeaponStatValues.h"

#include <cmath>

#include "cards/CardDefinitionManager.h"
#include "cards/ThemeManager.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

/// By how much the weapon's damage, if there is such a weapon, grows in a mission of that type.
float GetThemeBonus(const WeaponCardDefinition* weapon, WeaponStatID stat, std::string_view missionType,
                    float (WeaponCardDefinition::*getBonus)(std::string_view) const)
{
    // The factor 1 leaves a stat as it is, so callers multiply without asking whether a bonus
    // applies. A null weapon is allowed here, and FindWeaponFor relies on that.
    if (stat != WeaponStatID::Damage || missionType.empty() || !weapon)
        return 1;
    const ThemeManager::Theme theme = ThemeManager::GetThemeFromMissionType(missionType);
    // The caller chooses which of the weapon's bonus getters is asked. A bonus of 0 or less counts
    // as none: otherwise an unknown theme, which gives 0 here, would wipe out the damage.
    const float bonus = theme == ThemeManager::Theme::Unknown ? 0 : (weapon->*getBonus)(ThemeManager::GetDamageBuff(theme));
    return bonus > 0 ? bonus : 1;
}

const WeaponCardDefinition* FindWeapon(std::string_view baseID)
{
    return CardDefinitionManager::CardDefinition<WeaponCardDefinition>(baseID);
}

/// Only for its bonuses. Most questions are about no mission, and there are many of them.
const WeaponCardDefinition* FindWeaponFor(std::string_view baseID, std::string_view missionType)
{
    return missionType.empty() ? nullptr : FindWeapon(baseID);
}

float ModifyReloadTime(float seconds)
{
    return BuffManager::Instance()->ModifyStat(seconds, BuffManager::PlyReloadTimeHash);
}

} // namespace

float GetWeaponStat(std::string_view baseID, WeaponStatID statID, std::string_view missionType)
{
    const OwnedWeaponPart part = GetWeaponPartCard(baseID, statID);
    if (!part.rank)
        return 0;
    // The level is capped at that of the next rank, or at this rank's own if it is the last. With
    // a next rank at level 21, a part at level 25 is read as 21, while one at 18 stays at 18.
    const std::int64_t highest = part.rank->GetNext() ? part.rank->GetNext()->level : part.rank->level;
    const auto level = static_cast<std::int32_t>(std::min(part.level, highest));
    return part.rank->GetStat(statID, level) *
           GetThemeBonus(FindWeaponFor(baseID, missionType), statID, missionType, &WeaponCardDefinition::GetDamageBonusOrFull);
}

float GetBuffedStat(std::string_view baseID, WeaponStatID statID, float value)
{
    // The buffs in force may belong to another weapon than the one asked about. So those two
    // sources are left out of the first pass, and the second one brings in this weapon's own.
    constexpr auto others = EquippedBuff::SourceType(EquippedBuff::all & ~(EquippedBuff::weapon | EquippedBuff::weaponLevel));

    const bool isDamage = statID == WeaponStatID::Damage;
    if (!isDamage && statID != WeaponStatID::Thermal)
        return value;
    const std::int32_t stat = isDamage ? BuffManager::EnemyDamageHash : BuffManager::ThermalTimeHash;
    {
        // Puts the cooldown timers back when the block ends, so that showing a number doesn't use
        // up a buff. It matches them by position, so the list of equipped buffs must stay the same
        // within the block.
        const BuffRehearsal rehearsal;
        value = BuffManager::Instance()->ModifyStat(value, stat, {.buffTypes = others});
    }
    if (const WeaponCardDefinition* weapon = FindWeapon(baseID)) // In force are those of the weapon that he carries.
        weapon->TempEquipWeaponBuffs([&] { value = BuffManager::Instance()->ModifyStat(value, stat); });
    // Rounded once, after both passes: 44.4 raised by 10 per cent is 48.84 and gives 49, whereas
    // rounding before the raise would give 48.
    return isDamage ? std::round(value) : value;
}

float GetMaxWeaponStat(std::string_view baseID, WeaponStatID statID, std::string_view missionType)
{
    const WeaponPartCardDefinition* part = GetWeaponPartCard(baseID, statID).basePart;
    // The top rank is reached from the first, so it doesn't matter what the player owns. A top
    // damage of 200 with a bonus of 1.5 gives 300.
    return part ? part->GetTopRank().GetStat(statID) *
                      GetThemeBonus(FindWeaponFor(baseID, missionType), statID, missionType, &WeaponCardDefinition::GetDamageBonus)
                : 0;
}

// Takes no mission type, so this damage is without a theme bonus.
float GetMinWeaponStat(std::string_view baseID, WeaponStatID statID)
{
    const WeaponPartCardDefinition* part = GetWeaponPartCard(baseID, statID).basePart;
    return part ? part->GetStat(statID) : 0;
}

float GetPartStat(std::string_view partFID, WeaponStatID stat, std::int32_t level, std::string_view missionType)
{
    const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(partFID);
    return part ? GetPartStat(*part, stat, level, missionType) : 0;
}

float GetPartStat(const WeaponPartCardDefinition& part, WeaponStatID stat, std::int32_t level, std::string_view missionType)
{
    // The level is passed on as it is, without the cap that GetWeaponStat applies. The bonus is
    // that of the part's base weapon; if that is null, the factor is 1.
    return part.GetStat(stat, level) * GetThemeBonus(part.GetBaseWeapon(), stat, missionType, &WeaponCardDefinition::GetDamageBonus);
}

float GetPartMaxStat(std::string_view partFID, WeaponStatID stat)
{
    const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(partFID);
    return part ? part->GetTopRank().GetStat(stat) : 0;
}

WeaponStatProgress GetLevelAndStats(std::string_view weaponID, WeaponStatID statID)
{
    const WeaponPartCardDefinition* part = GetPartDefForStat(weaponID, statID);
    if (!part)
        return {};
    // No mission type is passed, so value and maxValue are both without a theme bonus and can be
    // compared.
    return {GetPartLevel(*part), GetPartMaxLevel(*part), GetWeaponStat(weaponID, statID), GetMaxWeaponStat(weaponID, statID)};
}

float GetReloadTime(std::string_view baseID)
{
    const WeaponCardDefinition* weapon = FindWeapon(baseID);
    // An unknown weapon gives 0 directly, so that no buff can add to it.
    return weapon ? ModifyReloadTime(weapon->reloadTime) : 0;
}

float GetReloadTacTime(std::string_view baseID)
{
    const WeaponCardDefinition* weapon = FindWeapon(baseID);
    return weapon ? ModifyReloadTime(weapon->reloadTacTime) : 0;
}

std::string GetWeaponPartShotSoundOverride(const WeaponCardDefinition& baseDef)
{
    // If several parts have a sound, the first in the order of GetParts wins. It is read from the
    // rank that the player has, so an upgrade can change it.
    for (const WeaponPartCardDefinition* part : baseDef.GetParts())
        if (const std::string& sound = GetOwnedRank(*part).prtShotSound; !sound.empty())
            return sound;
    return "";
}

std::string FormatStatValue(WeaponStatID statID, float value, bool applyScale, bool applyUnits)
{
    const auto format = [&](float number, std::string_view pattern, std::string_view units) {
        // The units are the key of a text with a place for the number. Without a key the bare
        // number comes back, even if units are wanted.
        const std::string text = FormatFPNumber(number, pattern);
        return applyUnits && !units.empty() ? TextManager::Msg(units, {{"<VALUE>", text}}) : text;
    };
    switch (statID) {
    case WeaponStatID::Damage:
        return format(value, "0.#", "");
    case WeaponStatID::Stability:
        // Stability is the one stat that applyScale affects. A value that is already in per cent
        // needs false, or it would be multiplied again.
        return format(applyScale ? value * 100 : value, "0.#", "TX_UNITSVALUE_Percent");
    case WeaponStatID::Range:
        return format(value, "0", "TX_UNITSVALUE_Metres");
    case WeaponStatID::Zoom:
        return format(value, "0.#", "TX_UNITSVALUE_Multiplier");
    case WeaponStatID::Mag:
        return format(value, "0", "");
    case WeaponStatID::Thermal:
        return format(value, "0.#", "TX_UNITSVALUE_Seconds");
    default:
        return "";
    }
}
