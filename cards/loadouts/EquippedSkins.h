// EquippedSkins.h: how the player's weapons and bullets look.
#pragma once

#include <string>
#include <string_view>

#include "engine/Task.h"
#include "player/CardStore.h"

/// The friendly id, or empty.
std::string GetEquippedWeaponSkinForWeapon(std::string_view weapon);

// ---- Of the loadout's bullets. Each is null or empty if there is none.

std::string_view GetEquipBulletSkinCardName(std::string_view missionType); ///< of the card to which the skin is attached
SharedCard GetEquippedBulletSkinCard(std::string_view missionType);
std::string GetEquippedBulletSkinCardFID(std::string_view missionType);
std::string GetEquippedBulletSkinProjectileID(std::string_view missionType);

/// Returns whether the player has it on now. It must be his: GetOrBuyCard buys it.
Task<bool> EquipBulletSkinCardAsync(std::string missionType, std::string bsCardFID);
/// One of his cards, or null for the usual bullets.
Task<Outcome> ChangeBullets(std::string missionType, SharedCard skin);
