// MissionCriteria.h: what a mission counts, and by which words its objectives ask for the counts. Headers only declare what they need of
// it, so that a new word compiles few files.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

/// What a target means to the mission's objectives.
enum class TagType : std::int32_t { undefined = 0, unknown = 1, primary = 2, secondary = 3 };

/// Something to be counted. The ids are those of the spawn point that has placed the target, or empty.
struct MissionCriteriaEntry {
    std::string_view state; ///< a word of MissionCriteria, or one of the level's script. Lives as long as the entry
    std::string instanceID;
    std::string classID;
    int amount = 1;
};

struct MissionCriteria {
    // ---- Targets that a spawn point has placed. Each also counts below the ids of that point.

    static constexpr std::string_view criteriaState_kills = "kills"; ///< by anybody
    static constexpr std::string_view criteriaState_headshots = "headshots";
    static constexpr std::string_view criteriaState_splash = "splash";
    static constexpr std::string_view criteriaState_multi = "multi"; ///< one of several enemies that a single shot has killed
    // Killed by a weapon of that type.
    static constexpr std::string_view criteriaState_rifle = "rifle", criteriaState_pistol = "pistol", criteriaState_automatic = "automatic",
                                      criteriaState_shotgun = "shotgun";
    static constexpr std::string_view criteriaState_exit = "exit"; ///< got away

    static constexpr std::string_view criteriaState_enemyKills = "enemyKills";
    static constexpr std::string_view criteriaState_enemySplashKills = "enemySplashKills";
    static constexpr std::string_view criteriaState_plyKilledEnemies = "plyKilledEnemies";
    static constexpr std::string_view criteriaState_plySplashKilledEnemies = "plySplashKilledEnemies";
    static constexpr std::string_view criteriaState_gatbotKilledEnemies = "gatbotKilledEnemies";

    // ---- The player

    static constexpr std::string_view criteriaState_playerDeaths = "playerDeaths";
    static constexpr std::string_view criteriaState_playerSniped = "playerSniped";

    // ---- Of the whole mission: each is set, not added to

    static constexpr std::string_view criteriaState_time = "time"; ///< in whole seconds
    static constexpr std::string_view criteriaState_reloads = "reloads";
    static constexpr std::string_view criteriaState_shots = "shots";
    static constexpr std::string_view criteriaState_misses = "misses";

    // ---- Live events in which medals count

    static constexpr std::string_view criteriaState_killMedalsUnbuffed = "killMedalsUnbuffed";
    static constexpr std::string_view criteriaState_killMedals = "killMedals";
    static constexpr std::string_view criteriaState_allKillMedalsCollected = "allKillMedalsCollected"; ///< 0 or 1

    /// All of these.
    static constexpr std::array criteriaStates{criteriaState_kills,
                                               criteriaState_headshots,
                                               criteriaState_splash,
                                               criteriaState_multi,
                                               criteriaState_rifle,
                                               criteriaState_pistol,
                                               criteriaState_automatic,
                                               criteriaState_shotgun,
                                               criteriaState_exit,
                                               criteriaState_enemyKills,
                                               criteriaState_enemySplashKills,
                                               criteriaState_plyKilledEnemies,
                                               criteriaState_plySplashKilledEnemies,
                                               criteriaState_gatbotKilledEnemies,
                                               criteriaState_playerDeaths,
                                               criteriaState_playerSniped,
                                               criteriaState_time,
                                               criteriaState_reloads,
                                               criteriaState_shots,
                                               criteriaState_misses,
                                               criteriaState_killMedalsUnbuffed,
                                               criteriaState_killMedals,
                                               criteriaState_allKillMedalsCollected};

    /// What follows the ids of a spawn point in the names of its counts.
    static constexpr std::string_view criteriaState_killsFilter = "_kills", criteriaState_headshotsFilter = "_headshots",
                                      criteriaState_splashFilter = "_splash", criteriaState_multiFilter = "_multi";
    /// The class id of enemies.
    static constexpr std::string_view criteriaClass_enemy = "enemy";
    /// Types of weapons that an objective may ask for, in the order in which they are shown.
    static constexpr std::array<std::string_view, 5> criteriaValidWeaponList{"rifle", "assault", "shotgun", "automatic", "pistol"};

    using Entry = MissionCriteriaEntry;
};
