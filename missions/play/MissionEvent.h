// MissionEvent.h: the live event for which a mission is played.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Map.h"
#include "server/ServerTime.h"

struct MissionEvent {
    std::string code;
    ServerTime date;      ///< when it begins: the same event may come again
    std::string category; ///< whose points count, for analytics: the player's own or those of his cartel
    int energy = 0;       ///< that the player spends on this play
    int smallestEnergy = 0;
    int difficulty = 0; ///< from 0, the easiest, to 3. Of a boss, his slot
    bool isOverkillActive = false;
    bool noSlowMo = false; ///< the player can't slow time

    // ---- Where medals for kills count

    int killMedalsMax = 0; ///< no more than these
    float killMedalMultiplier = 1;

    // ---- Where all players fight one boss

    std::string raidBossPack;        ///< by which the server knows the boss, or empty for other events
    std::int64_t raidBossHealth = 0; ///< when the mission started
    std::int64_t raidBossMaxHealth = 0;
    Map<std::string, int> raidLevels; ///< of the player's weapons against the boss, by their types
};

/// What a boss's name for the server tells of him.
struct RaidBossPack {
    std::string code;
    std::int32_t level = 0;
    std::int32_t slot = 0;
    std::int64_t timeFound = 0; ///< in seconds since 1970
};
/// Of "code:level:slot:time". Nothing for any other text.
std::optional<RaidBossPack> ExtractRBPack(std::string_view pack);
