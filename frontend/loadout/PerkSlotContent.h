// PerkSlotContent.h: what a slot for perks has in it, or else what it tells the player.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/CardStore.h"

struct PerkSlotContent {
    enum class State { Open, ForVIPs, Locked };

    int slot = 0; ///< from 0 on
    State state = State::Locked;
    SharedCard perk;                         ///< null for none. A closed slot keeps its perk, which doesn't count
    std::string prompt;                      ///< in place of a perk
    std::optional<std::int32_t> pointsToOpen; ///< of the squad. Nothing if no number of them opens it

    /// The path of the perk's picture, or empty.
    std::string GetIcon() const;
};

/// All slots, as the player has them for that type of mission.
std::vector<PerkSlotContent> GetPerkSlotContents(std::string_view missionType);
/// Beside a closed slot: what the player can do about it.
class UIControl;
void ExplainClosedPerkSlot(const PerkSlotContent& content, UIControl& control);
