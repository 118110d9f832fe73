// ShotTrace.h: shows developers the way of the player's last shot.
#pragma once

#include "engine/GlobalState.h"
#include "engine/Math.h"

struct ShotTrace {
    static inline Global<bool> isShown = false;

    Vector3 posInitial; ///< where the bullet began
    Vector3 posEnd;
    Vector3 hitPoint;
    Vector3 hitNormal;

    /// Bullets that fly at once count from 0, which forgets the shot before. Nothing while it isn't shown.
    static void Log(int blastIndex, const ShotTrace& trace);
    /// Once in each frame. A cross as wide as the bullet flies along.
    static void Render();
};
