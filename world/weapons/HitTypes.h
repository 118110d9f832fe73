// HitTypes.h: what kinds of hits there are.
#pragma once

#include <cstdint>

enum class DamageType : std::int32_t {
    Normal = 0,
    Sniped = 1, ///< an enemy sniper has killed
    Splash = 2, ///< an explosion nearby
    BleedOut = 3,
    ForceKill = 4, ///< by the level's script, whatever the health
    Melee = 5
};

enum class HitTestType : std::int32_t {
    Normal = 0,
    RangingTest = 1, ///< what does the weapon aim at? Ends at the first thing that stops a shot, and hurts nobody
    KillShotTest = 2 ///< what would the shot do? Whoever is hit must not change for good
};
