// IKMode.h: where the hands of a figure belong.
#pragma once

#include <cstdint>

enum class IKMode : std::int32_t {
    None = 0,
    WeaponAiming = 1,
    WeaponAimingDual = 2, ///< a weapon in each hand
    EffectorCallback = 3, ///< somebody else says so
    PropEffectorRelCallback = 4,
    PropEffectorCallback = 5
};
