/*
 * Answers what a weapon is worth: its bonuses, its points, whether it is premium, and what its
 * buffs do to trophies and raid damage. Bonuses are read from "name=value" texts, and those of
 * events first get their name from the theme of a mission type, then take the same path. Points
 * and upgrades go through the first rank of each part and follow its chain from there. The last
 * two methods measure buffs by fitting them for a moment through TempEquipWeaponBuffs and letting
 * BuffManager change a number meanwhile.
 */
#include "cards/kinds/WeaponCardDefinition.h"

#include "cards/CardServices.h"
#include "cards/ThemeManager.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Of the last entry "name=value" that has the name.
std::optional<float> FindBonus(const std::vector<std::string>& bonuses, std::string_view name)
{
    // Going backwards lets a later entry override an earlier one of the same name.
    for (auto entry = bonuses.rbegin(); entry != bonuses.rend(); ++entry) {
        const std::string_view text = *entry;
        // The '=' must follow the name at once, or "AlienDamage" would also match
        // "AlienDamageFull=1". The test of the size comes first and keeps the index within the
        // text.
        if (text.size() <= name.size() || !text.starts_with(name) || text[name.size()] != '=')
            continue;
        const std::string_view value = text.substr(name.size() + 1);
        // The number ends at a second '=', if there is one. If it can't be read, the search goes
        // on to earlier entries.
        if (const std::optional<float> number = FromText<float>(value.substr(0, value.find('='))))
            return number;
    }
    return std::nullopt;
}

bool IsThermal(const WeaponPartCardDefinition& part)
{
    return part.wpart == "thermal";
}

/// The name of such a bonus. Empty for missions without a theme.
std::string GetEventBonusName(std::string_view missionType, std::string_view bonus)
{
    const std::string type = missionType.empty() ? CardServices::missionType() : std::string(missionType);
    return ThemeManager::GetWeaponStatName(ThemeManager::GetThemeFromMissionType(type), bonus);
}

} // namespace

float WeaponCardDefinition::GetDamageBonus(std::string_view bonus) const
{
    return FindBonus(damageBonuses, bonus).value_or(0);
}

float WeaponCardDefinition::GetDamageBonusFull(std::string_view bonus) const
{
    // Without an entry of its own under "Full", an upgrade changes nothing and the bonus as
    // delivered holds.
    const std::optional<float> full = FindBonus(damageBonuses, std::string(bonus) + "Full");
    return full ? *full : GetDamageBonus(bonus);
}

float WeaponCardDefinition::GetDamageBonusOrFull(std::string_view bonus) const
{
    return IsFullyUpgraded() ? GetDamageBonusFull(bonus) : GetDamageBonus(bonus);
}

float WeaponCardDefinition::GetEventBonus(std::string_view missionType, std::string_view bonus) const
{
    return GetDamageBonus(GetEventBonusName(missionType, bonus));
}

float WeaponCardDefinition::GetEventBonusFull(std::string_view missionType, std::string_view bonus) const
{
    return GetDamageBonusFull(GetEventBonusName(missionType, bonus));
}

float WeaponCardDefinition::GetEventBonusOrFull(std::string_view missionType, std::string_view bonus) const
{
    return GetDamageBonusOrFull(GetEventBonusName(missionType, bonus));
}

bool WeaponCardDefinition::IsFullyUpgraded() const
{
    // Asks for the card of the last rank alone, not for those between. A weapon without parts
    // counts as fully upgraded.
    return std::ranges::all_of(parts, [](const WeaponPartCardDefinition* part) {
        return IsThermal(*part) || ProfileManager::Instance()->HasCard(part->GetTopRank().friendlyID);
    });
}

bool WeaponCardDefinition::IsWeaponUpgradable() const
{
    return std::ranges::any_of(parts, [](const WeaponPartCardDefinition* part) { return part->GetNext() != nullptr; });
}

std::int64_t WeaponCardDefinition::GetMinWeaponPoints() const
{
    std::int64_t points = weaponPoints;
    for (const WeaponPartCardDefinition* part : parts)
        points += IsThermal(*part) ? 0 : part->weaponPoints;
    return points;
}

std::int64_t WeaponCardDefinition::GetMaxWeaponPoints() const
{
    std::int64_t points = weaponPoints;
    for (const WeaponPartCardDefinition* part : parts)
        points += IsThermal(*part) ? 0 : part->GetTopRank().weaponPoints;
    return points;
}

std::int64_t WeaponCardDefinition::GetCurrentWeaponPoints() const
{
    return GetCurrentWeaponPoints(FindOwnCardValue);
}

std::int64_t WeaponCardDefinition::GetCurrentWeaponPoints(const FindCardValue& find) const
{
    // The card's value counts the further copies, hence the 1 for the first: 100 points and a
    // value of 2 make 300. A card that isn't found or has a negative value counts as a single
    // copy.
    std::int64_t points = weaponPoints * (std::max<std::int64_t>(find(friendlyID).value_or(0), 0) + 1);
    for (const WeaponPartCardDefinition* part : parts)
        points += IsThermal(*part) ? 0 : GetPartWeaponPoints(*part, find);
    return points;
}

bool WeaponCardDefinition::GetIsPremiumWeapon() const
{
    // With no purchase to judge by, a weapon is premium unless menus hide it.
    if (purchaseID.empty())
        return !hideInMenu;
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(purchaseID);
    // An ID for which there is no item counts as premium too, since no cash price is known.
    return !item || !item->Commodity().starts_with("commodityCash:");
}

void WeaponCardDefinition::TempEquipWeaponBuffs(const std::function<void()>& del) const
{
    // Lives until the function returns, so it spans both the fitting of the buffs and the call of
    // del. What del works out must be stored by the caller, as both callers here do through a
    // captured variable.
    const BuffFitting fitting;
    BuffManager& manager = *BuffManager::Instance();
    // Entries that can't be read as an effect are skipped.
    for (const std::string& buff : buffs)
        if (const std::optional<CardEffect> effect = CardEffect::Read(buff))
            manager.EquipBuff(effect->id, {.values = {effect->value}, .sourceType = EquippedBuff::weapon});
    // The level buff is added only if the player's count for this weapon is above 0 and the weapon
    // names such a buff.
    if (const std::int64_t level = ProfileManager::Instance()->Commodity(friendlyID); level > 0 && !levelBuffID.empty())
        manager.EquipWeaponLevelBuff(levelBuffID, level, "");
    del();
}

std::int32_t WeaponCardDefinition::GetPVPBonus() const
{
    float trophies = 0;
    TempEquipWeaponBuffs([&] {
        // Counts the weapon's own buffs but not its level buff, although that is fitted as well.
        // GetRaidDamageBonus counts both.
        trophies = BuffManager::Instance()->ModifyStat(static_cast<float>(MetaConstsManager::metaConsts->pvpBaseWinTrophies),
                                                       BuffManager::PVPTrophyHash, {.buffTypes = EquippedBuff::weapon});
    });
    // Halves go to the even neighbour: 2.5 becomes 2, and 3.5 becomes 4.
    return ToInteger(RoundHalfToEven(trophies));
}

float WeaponCardDefinition::GetRaidDamageBonus() const
{
    // A sample to measure with: if the buffs raise 1000 to 1250, the factor is 1.25. Without any
    // effect it stays 1.
    constexpr float damage = 1000;
    float raised = damage;
    TempEquipWeaponBuffs([&] {
        raised = BuffManager::Instance()->ModifyStat(
            damage, BuffManager::RaidBossDamageHash,
            {.buffTypes = static_cast<EquippedBuff::SourceType>(EquippedBuff::weapon | EquippedBuff::weaponLevel)});
    });
    return raised / damage;
}

#include "cards/kinds/WeaponCardDefinition.described.h"
