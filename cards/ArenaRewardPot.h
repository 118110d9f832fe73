// ArenaRewardPot.h: what the player can win in the arena. It fills by itself, and the server sends a card whenever it has changed
// otherwise.
#pragma once

#include <cstdint>
#include <optional>

#include "server/ServerTime.h"

struct MetaCard;
struct MetaConsts;

struct ArenaRewardPot {
    std::int32_t current = 0;
    std::int32_t total = 0; ///< as much as it holds
    std::int32_t topUp = 0; ///< comes at once,
    std::optional<ServerTime> timeOfNextTopUp;

    bool IsEmpty() const { return current < 1; }
    bool IsFull() const { return current >= total; }

    /// As it is now. Full if the player has no card of it.
    static ArenaRewardPot Get();
    /// The pot of any player, whose highest region is counted from 0. The card may be null.
    static ArenaRewardPot Get(const MetaCard* card, std::int64_t region, const MetaConsts& consts, DateTime now);
    /// May be past. Nothing if it was full when the server sent it, or never will be.
    static std::optional<ServerTime> GetTimeTilPotFull();
};
