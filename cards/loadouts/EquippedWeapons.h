// EquippedWeapons.h: the player's weapons in his loadouts, one of each type.
//
// Screens change them here, and the game goes by that at once. When they close, they commit all changes to the server.
#pragma once

#include <string>
#include <string_view>

#include "engine/Map.h"
#include "engine/Task.h"
#include "player/CardStore.h"

// ---- What the server knows

/// The friendly id of the card to which the loadout's weapons are attached. Empty if there is none.
std::string_view GetEquipWeaponCardName(std::string_view missionType);
/// The player's, or null.
SharedCard GetEquipWeaponCard(std::string_view missionType);
/// The friendly id. With `fallback`, an empty slot has the player's first weapon of that type, or his last hidden one.
std::string GetEquippedProfileWeaponByType(std::string_view missionType, std::string_view weaponType, bool fallback);

// ---- What the game goes by

/// Takes what the server knows for it.
void SyncEquippedWeaponsFromProfile();
/// The friendly id. Empty if he has none of that type.
std::string GetEquippedLocalWeaponByType(std::string_view missionType, std::string_view weaponType);
/// All, by their types.
Map<std::string, std::string> GetEquippedWeaponsForMissionType(std::string_view missionType);
/// What the player chooses for the story also goes to other loadouts that lack such a weapon. Sends the event
/// "WeaponManager_NewWeaponEquipped".
void EquipWeaponLocal(std::string_view missionType, std::string_view weaponType, const std::string& id);

/// Sends it to the server, and doesn't wait.
void CommitLocalEquippedWeaponsToProfile();
/// Ends when the server has answered.
Task<> CommitLocalEquippedWeaponsToProfile_Async();

/// The player's card for the loadout's weapons. If he has none yet, he buys it, and it begins with the weapons of the story; with
/// populateHead also the squad does. Null if that fails.
Task<SharedCard> GetEquipWeaponCardAsync(std::string missionType, bool populateHead);
