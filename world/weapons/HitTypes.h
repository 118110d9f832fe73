// HitTypes.h: what kinds of hits there are, and what they can hit.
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

/// What was hit, as bits that come together. The triangles of figures have them.
struct HitTag {
    enum Bits : std::int32_t {
        OtherBody = 2, ///< counts as body, too
        Body = 4,
        Head = 8,
        Arm = 16,
        Leg = 32,
        Armour = 64,        ///< of that part
        Explosion = 128,    ///< somewhere nearby
        MissedHead = 256,   ///< in a match where only the head counts
        MissedArmour = 512, ///< in a match with armour
        Parts = OtherBody | Body | Head | Arm | Leg
    };
};
