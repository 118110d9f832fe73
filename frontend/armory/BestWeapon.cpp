/*
 * Ranks the player's cards of one weapon type by how many upgrades each still lacks for a
 * mission's spec. If none of them can get there, a recommended weapon for the region takes over.
 */
#include "frontend/armory/BestWeapon.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/ProfileManager.h"
#include "world/weapons/WeaponSpecTests.h"

namespace
{

/// From `cannotUpgrade` on, they aren't enough.
std::int32_t CountMissingUpgrades(std::string_view weaponID, const MissionWeaponSpec& required, std::string_view missionType)
{
    const WeaponSpecResult result = TestWeaponSpec(weaponID, required, missionType);
    if (result.passed)
        return 0;
    // A test can fail without naming a stat. There is nothing to upgrade then, so it counts as
    // `cannotUpgrade`.
    return result.fails.empty() ? cannotUpgrade : CountUpgrades(weaponID, required, result.fails, missionType);
}

} // namespace

std::string FindBestWeapon(const std::string& weaponID, const MissionWeaponSpec& required, std::string_view missionType)
{
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID);
    if (!weapon || CountMissingUpgrades(weaponID, required, missionType) < cannotUpgrade)
        return weaponID;
    // Starting at the limit with a strict comparison keeps out cards that can't be upgraded
    // enough, and on a tie the earlier card stays. Counts of 3, 2 and 2 give the second card.
    std::int32_t fewest = cannotUpgrade;
    std::string best;
    for (const SharedCard& card : ProfileManager::Instance()->WeaponCards()) {
        const auto* other = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card->fID);
        if (!other || other->hideInMenu || other->weaponType != weapon->weaponType)
            continue;
        if (const std::int32_t count = CountMissingUpgrades(card->fID, required, missionType); count < fewest) {
            fewest = count;
            best = card->fID;
        }
    }
    if (!best.empty())
        return best;
    const WeaponCardDefinition* recommended = GetRecommendedWeapon(required.region, weapon->weaponType);
    return recommended ? recommended->friendlyID : weaponID;
}
