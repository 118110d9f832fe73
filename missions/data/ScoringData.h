// ScoringData.h: what kills are worth.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Reflect.h"

struct EnemyScoringData {
    REFLECTED(EnemyScoringData)

    std::string deckName; ///< the kind of enemy
    std::int32_t killScore = 0;
    std::int32_t killMedals = 0;
    std::int32_t killMedalsHeadshot = 0; ///< in place of the others
};

/// What the player reaches by that many kills in one life.
struct KillingSpreeData {
    REFLECTED(KillingSpreeData)

    std::string textName; ///< the key of what he reads then
    std::string weaponType;
    std::int32_t kills = 0;
    float scoreMultiplier = 0;
};
