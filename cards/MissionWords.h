// MissionWords.h: the words by which data name the types of missions, and what players take along to them.
#pragma once

#include <array>
#include <string_view>

struct MissionWords {
    static constexpr std::string_view storyMissionType = "story", rifleMissionType = "rifle", automaticMissionType = "automatic",
                                      pistolMissionType = "pistol", shotgunMissionType = "shotgun", bossMissionType = "boss",
                                      arenaMissionType = "arena", vehicleMissionType = "vehicle", pvpMissionType = "pvp",
                                      cashMissionType = "cash";
    /// Those of events: see ThemeManager. Longer words that begin with one of these belong to the same theme.
    static constexpr std::string_view zombieMissionType = "zombie", alienMissionType = "alien", doboMissionType = "dobo",
                                      robotMissionType = "robot", polarMissionType = "polar";
    /// Of a mission that stands in no region of the campaign.
    static constexpr std::string_view unknownMissionType = "unknown";

    static constexpr std::array missionTypes{storyMissionType,   rifleMissionType,  automaticMissionType, pistolMissionType,
                                             shotgunMissionType, bossMissionType,   arenaMissionType,     vehicleMissionType,
                                             pvpMissionType,     zombieMissionType, alienMissionType,     doboMissionType,
                                             robotMissionType,   polarMissionType,  cashMissionType,      unknownMissionType};

    static constexpr std::string_view storyLoadoutID = "loadoutStory", pvpLoadoutID = "loadoutPVP", arenaLoadoutID = "loadoutArena",
                                      zombieLoadoutID = "loadoutZombie", alienLoadoutID = "loadoutAlien", doboLoadoutID = "loadoutDobo",
                                      robotLoadoutID = "loadoutRobot", polarLoadoutID = "loadoutPolar";
    /// Of mission types that have no loadout.
    static constexpr std::string_view unknownLoadoutID = "loadoutUnknown";
};
