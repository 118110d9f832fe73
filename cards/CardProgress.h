// CardProgress.h: how far the player has come with a perk, a piece of gear or a squad member, and what the next step costs.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Reflect.h"

struct MetaCard;

/// As it was when it was made: make another after each change of the cards.
struct CardProgress {
    enum class State : std::int32_t {
        Locked = 0,
        CanUnlock = 1,
        CollectToLevelUp = 2,  ///< the player needs more copies of the card
        CollectToPrestige = 3, ///< there is no prestige yet
        CanLevelUp = 4,
        CanPrestige = 5,
        Maxed = 6
    };

    State state = State::Locked;
    std::int32_t rank = 0; ///< while the card is locked, that at which it unlocks
    std::int32_t unlockRank = 0;
    std::int32_t level = 0;    ///< while it is locked, the levels gained towards unlocking,
    std::int32_t maxLevel = 0; ///< and those that it needs; else the highest of the rank
    std::string cost;          ///< of the next rank, or of unlocking: "commodityCash:100"; empty if nothing is left to buy

    /// Of a card of any kind. That of other kinds, and of none, is empty.
    static CardProgress Create(const MetaCard* card);

    bool GetIsLocked() const { return state <= State::CanUnlock; }
    bool GetIsUnlocked() const { return !GetIsLocked(); }
    bool GetCanUnlock() const { return state == State::CanUnlock; }
    bool GetCanUpgrade() const { return state == State::CanLevelUp || state == State::CanPrestige; }
    /// Whether the next step can be bought.
    bool GetIsReady() const { return GetCanUnlock() || GetCanUpgrade(); }
    bool GetIsMaxed() const { return state == State::Maxed; }
    std::int32_t GetLevelsUntilMax() const { return maxLevel - level; }
};
