/*
 * Decides whether an unlock story about the next boss of the profile's region is due, and returns
 * the request for it or nothing. The set of told texts lasts beyond the call, so the answer
 * depends on earlier calls too.
 */
#include "frontend/missionflow/BossUnlock.h"

#include <string>

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/GlobalState.h"
#include "engine/Map.h"
#include "missions/data/BossLookup.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "world/weapons/WeaponSpecTests.h"

namespace
{

Global<Set<std::string>> toldUnlocks; ///< the keys of their texts

/// Whether the player owns a weapon with which he may fight him.
bool HasWeapon(const MetaMissionData& boss)
{
    return std::ranges::any_of(ProfileManager::Instance()->WeaponCards(), [&](const SharedCard& card) {
        const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card->fID);
        return weapon && weapon->weaponType == boss.resolvedMinSpec->type && TestWeaponSpec(card->fID, *boss.resolvedMinSpec).passed;
    });
}

} // namespace

std::optional<StoryRequest> CheckBossUnlock()
{
    const std::string region = MissionManager::Instance()->ProfileRegion("rifle");
    const std::optional<NextBossData> boss = FindNextBoss(region, false);
    // The insertion has to stay last, because it marks the text as told. A boss held back by the
    // weapon check isn't marked, so a later call can still tell of him. That check counts only
    // while the tuning value is "open".
    if (!boss || boss->unlockMsg.empty() || (MetaConstsManager::metaConsts->exp19Data.Value() == "open" && !HasWeapon(*boss->md)) ||
        !toldUnlocks->insert(boss->unlockMsg).second)
        return std::nullopt;
    return StoryRequest{
        .key = boss->unlockMsg, .type = StoryType::Unlock, .region = region, .missionType = std::string(MissionWords::bossMissionType)};
}
