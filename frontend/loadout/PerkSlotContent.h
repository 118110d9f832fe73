// PerkSlotContent.h: what a slot for perks has in it, or else what it tells the player.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/CardStore.h"

class UIControl;

struct PerkSlotContent {
    enum class State { Open, ForVIPs, Locked };

    int slot = 0; ///< from 0 on
    State state = State::Locked;
    SharedCard perk;    ///< null in a closed slot, too, where it wouldn't count
    std::string prompt; ///< empty with a perk

    /// The path of the perk's picture, or empty.
    std::string GetIcon() const;
};
/// All slots, as the player has filled them for that type of mission.
std::vector<PerkSlotContent> GetPerkSlotContents(std::string_view missionType);

// ---- Closed slots. The last one is for VIPs, who needn't have the points for it.

std::string GetClosedPerkSlotPrompt(int slot, bool isForVIPs);
/// Offers him to become a VIP, or tells him beside the control how many points his squad lacks.
void ExplainClosedPerkSlot(int slot, bool isForVIPs, UIControl& control);
