/*
 * Breaks down, one line for each part, what a weapon yields: the damage of a hit on a raid boss,
 * or the medals of a mission. Both functions append to a Lines and skip parts that fail their
 * test. The first multiplies its way from the base damage to the total, while the second takes
 * finished parts from GetKillMedalsMax and adds them up.
 */
#include "frontend/events/screen/EventWeaponInfo.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponStatValues.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "frontend/events/EventMissionManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionWeaponSpec.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

// Joins the prefix and each key to a text's name, so "TX_EVENTMISSION_RAIDBOSS_" and "WeaponTotal"
// name one text. Line breaks go between lines, with none at the end.
class Lines
{
public:
    explicit Lines(std::string begin) : begin(std::move(begin)) {}
    void Add(std::string_view key, const std::string& value)
    {
        text += (text.empty() ? "" : "\n") + TextManager::Msg(fmt::format("{}{}", begin, key), {{"<VALUE>", value}});
    }
    // Seven significant digits hide a float's rounding error and leave no trailing zeros: 1.1f
    // shows as 1.1.
    void Add(std::string_view key, float value) { Add(key, fmt::format("{:.7g}", value)); }
    /// A theme without a name has none.
    void AddThemeFactor(ThemeManager::Theme theme, float value)
    {
        if (const std::string key = ThemeManager::GetWeaponStatName(theme, "Mult"); !key.empty())
            Add(key, value);
    }
    std::string text;

private:
    std::string begin;
};

} // namespace

std::string GetWeaponRaidBossInfo(const EventItem& event, const std::string& weaponType)
{
    const std::string missionType(ThemeManager::GetMissionType(event.theme));
    const std::string type = weaponType.empty() ? "rifle" : weaponType;
    const std::string weaponID = GetEquippedLocalWeaponByType(missionType, type);
    const float base = GetWeaponStat(weaponID, WeaponStatID::Damage);
    float damage = GetWeaponStat(weaponID, WeaponStatID::Damage, missionType);

    Lines lines("TX_EVENTMISSION_RAIDBOSS_");
    lines.Add("WeaponInfoBase", base);
    // The theme's factor is already within the damage and is worked out backwards: 150 on a base
    // of 100 shows as 1.5. A base of 0 must not divide.
    if (damage > base && base > 0)
        lines.AddThemeFactor(event.theme, damage / base);
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID);
    // A bonus of 0 means that there is none. Multiplying by it would wipe out the damage.
    if (const float bonus = weapon ? weapon->GetDamageBonusOrFull(ThemeManager::GetWeaponStatName(event.theme, "RBDamage")) : 0;
        bonus != 0) {
        lines.Add("RaidMult", bonus);
        damage *= bonus;
    }
    const BuffRehearsal rehearsal;
    const float total = BuffManager::Instance()->ModifyStat(
        damage, BuffManager::RaidBossDamageHash,
        {.buffTypes = static_cast<EquippedBuff::SourceType>(EquippedBuff::weapon | EquippedBuff::weaponLevel), .weaponType = type});
    // As a percentage on top of the damage so far: 250 after 200 gives 250 * 100 / 200 - 100 = 25.
    if (total > damage && damage > 0)
        lines.Add("WeaponLevel", FormatFPNumberAsPercentage(total * 100 / damage - 100));
    lines.Add("WeaponTotal", total);
    return lines.text;
}

std::string GetWeaponKillCoinsInfo(const EventItem& event, int difficulty)
{
    if (difficulty < 0)
        return "";
    // Worked out for the smallest stake, not for the one he has chosen.
    const KillMedalLimit limit = GetKillMedalsMax(event, difficulty, EventMissionManager::costStaminaMin);
    Lines lines("TX_EVENTMISSION_KILLCOUNT_");
    lines.Add("WeaponInfoBase", std::to_string(limit.base));
    const std::shared_ptr<const MetaMissionData> mission = GetScheduledMatchData(event, difficulty);
    // Without the mission or its weapon requirement no weapon can be looked up, so the base stands
    // alone.
    if (!mission || !mission->resolvedMinSpec)
        return lines.text;
    const std::string& type = mission->resolvedMissionType;
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(
        GetEquippedProfileWeaponByType(type, mission->resolvedMinSpec->type, true));
    if (const float coins = weapon ? weapon->GetEventBonusOrFull(type, "Coins") : 0; coins > 1)
        lines.AddThemeFactor(ThemeManager::GetThemeFromMissionType(type), coins);
    if (limit.weapon > 0)
        lines.Add("WeaponLevel", std::to_string(limit.weapon));
    // The weapon's bonus has no line of its own but counts here: a base of 10 with 3 and 2 more
    // gives 15. With nothing to add, the total would merely repeat the base.
    if (const int more = limit.weapon + limit.weaponBonus; more > 0)
        lines.Add("WeaponTotal", std::to_string(limit.base + more));
    return lines.text;
}
