// MatchReport.h: what analytics tell of a match against other players.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct MatchReport {
    std::string outcome;
    std::string uid;       ///< all its players report the same
    std::string cycleType; ///< by which its opponents were found
    bool isVehicle = false;
    bool isResumed = false;                                     ///< the player had lost the connection
    int energy = 0;                                             ///< that he has paid to join
    std::vector<std::string> userSpawnPoints, enemySpawnPoints; ///< in the order in which they were used
    std::vector<std::string> enemyIds, enemyClans;
    int enemyTrophyCount = 0;
    int kills = 0;
    int enemyShots = 0;
    int enemyScopeOverCount = 0; ///< how often he has aimed at an enemy
    int enemyRenderCount = 0;    ///< frames that showed one
    int rounds = 0;
    int averageRoundTime = 0;  ///< in seconds
    int disconnects = 0;       ///< of opponents
    float autoTagDuration = 0; ///< in seconds

    // ---- Known once the server has answered

    int trophiesWon = 0;
    std::vector<std::string> chestsWon; ///< since MatchServices::endMatch was called
};
