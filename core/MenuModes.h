// MenuModes.h: the part of the game in which the player is, for what lies below the menus.
#pragma once

#include <cstdint>

#include "engine/GlobalState.h"
#include "engine/Reflect.h"

/// Scripts and data files name them like this.
KNOWN_AS("MenuController+MenuModes")
enum class MenuModes : std::int32_t {
    any = -2,
    undefined = -1, ///< there are no menus yet
    boot = 0,
    inGame = 1,
    missionComplete = 2,
    cartel = 3,
    pvp1v1Lobby = 4,
    leaderboard = 5,
    storyBoard = 6,
    arenaMission = 7,
    armory = 8,
    eventMission = 9,
    map = 10,
    perks = 11,
    squad = 12,
    campaignMission = 13,
    profileView = 14,
    challenge = 15,
    challenge_B = 16,
    loadout = 17,
    mugShotLineUp = 18,
    booted = 19,
    exit = 20,
    debug = 21,
    noMode = 22,
    errorTrampoline = 23,
    cutsceneNewRegion = 24,
    sampleCards = 26, ///< belongs to the sample alone
};

/// The menus set it.
inline Global<MenuModes> currentMenuMode = MenuModes::undefined;

/// Whether a screen of the menus is open, and no mission or boot is under way.
inline bool IsInMenus()
{
    using enum MenuModes;
    const MenuModes mode = currentMenuMode;
    return mode != undefined && mode != boot && mode != inGame && mode != missionComplete && mode != exit && mode != debug &&
           mode != noMode;
}
