// Restart.h: whether the game is about to leave its menus and boot again. What takes long looks here, and ends early.
#pragma once

#include "engine/GlobalState.h"

/// The next boot clears both.
struct Restart {
    static inline Global<bool> pending = false; ///< decided, perhaps while a dialog still tells the player
    static inline Global<bool> forced = false;  ///< under way: menus and boots end at once
};
