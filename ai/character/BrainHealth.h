// BrainHealth.h: what a brain can still take, and what has become of its death. It ends with each life.
#pragma once

#include <cstdint>

#include "engine/Reflect.h"

struct BrainHealth {
    REFLECTED(BrainHealth)

    float current = 0;
    float max = 0;
    float defence = 0;      ///< is lost before health
    float regeneration = 0; ///< of health, per second
    float aliveTime = 0;    ///< in seconds

    bool hasLived = false;        ///< and its actions haven't heard of its death
    bool hasDied = false;         ///< and what follows from that has happened
    bool isDeathReported = false; ///< to the mission
    bool isDeathTold = false;     ///< to the level's script

    int numHits = 0;           ///< by bullets
    int numHitsOnNewShell = 0; ///< before the latest shot
    int lastHitShellID = -1;
};
