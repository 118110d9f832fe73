// MissionBuffs.h: what the player's loadout makes of the numbers of a mission.
//
//     InitialiseMissionPerks("pvp");
//     const float time = BuffManager::Instance()->GetPVPDecoyTime();
#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Map.h"

struct SquadCardDefinition;

/// Puts the buffs of squad, perks and weapon in force, and no others, until the next call. Missions begin with it, and screens that show
/// such numbers; the weapon is a rifle unless another type is named.
void InitialiseMissionPerks(std::string_view missionType, std::string_view weaponType = {});

/// What analytics tell of a mission: "slot0", "slot1" and so on.
struct MissionEquipment {
    Map<std::string, std::string> perks;  ///< with the card's value: "perkCalm_1_0:3"
    Map<std::string, std::string> boosts; ///< their levels
};
/// Called whenever a loadout was put in force.
inline Global<Event<void(const MissionEquipment& equipment)>> missionEquipped;

/// Who then is in the squad, by the base of his chain: the player's own figure is 0, the other 1. Null for nobody.
const SquadCardDefinition* GetSquadDef(std::size_t index);
/// With -1 in any place.
bool IsInSquad(std::string_view baseID, std::int32_t squadSlot);
