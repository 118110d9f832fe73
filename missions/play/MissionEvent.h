// MissionEvent.h: the live event for which a mission is played.
#pragma once

#include <cstdint>
#include <string>

struct MissionEvent {
    std::string code;
    int energy = 0; ///< that the player spends on this play
    int smallestEnergy = 0;
    int difficulty = 0; ///< from 0, the easiest, to 3
    bool isOverkillActive = false;

    // ---- Where medals for kills count

    int killMedalsMax = 0; ///< no more than these
    float killMedalMultiplier = 1;

    // ---- Where all players fight one boss

    std::string raidBossPack;        ///< by which the server knows the boss, or empty for other events
    std::int64_t raidBossHealth = 0; ///< when the mission started
    std::int64_t raidBossMaxHealth = 0;
};
