// WeaponOwner.h: who carries a weapon.
#pragma once

#include <cstdint>

enum class WeaponOwner : std::int32_t {
    Unknown = 0,
    Player = 1,
    Enemy = 2,
    Gatbot = 3, ///< the player's turret
    UI = 4      ///< a figure of the menus
};
