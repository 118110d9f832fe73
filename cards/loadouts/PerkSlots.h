// PerkSlots.h: the slots for perks, and the boosts that players buy for each of them.
#pragma once

#include <cstdint>

#include "player/CardStore.h"

constexpr std::int32_t perksPerMission = 4;

/// A bit for each slot, from the lowest on, like the next two.
constexpr std::uint32_t GetVisiblePerkSlotFlags()
{
    return (1U << perksPerMission) - 1;
}
/// The points of the player's squad open them. The last one is also open for VIPs.
std::uint32_t GetUnlockedPerkSlotFlags();
std::uint32_t GetUnlockedPerkSlotFlags(std::int64_t squadPoints, bool isVIP);

/// The player's card for the boost of that slot, or null. Its definition tells what it brings.
SharedCard GetPerkBoostCard(std::int32_t perkSlot);

struct PerkBoost {
    float bonus = 0; ///< by how many per cent it strengthens the perk
    std::int32_t level = 0;
};
PerkBoost GetPerkBoost(std::int32_t perkSlot);
/// Whether the slot is boosted, or the player knows what a boost costs: new players have never had any.
bool IsPerkBoostOffered(std::int32_t perkSlot);
