// WeaponAnimTypeID.h: which movement of a weapon's model an object of it shows.
#pragma once

#include <cstdint>

// Pairs a part of the model with one of its movements, as the key under which WeaponController
// keeps that part's animation. The numbers don't follow the parts throughout: SlideFireEmpty is
// 23, apart from the other slide entries.
enum class WeaponAnimTypeID : std::int32_t {
    None = 0,
    MagazineIdle = 1,
    MagazineReload = 2,
    MagazineReloadTac = 3,
    BoltIdle = 4,
    BoltAction = 5,
    BoltReload = 6,
    ChargeIdle = 7,
    ChargeFire = 8,
    ChargeReload = 9,
    BeltFire = 10,
    SlideIdleEmpty = 11,
    SlideFire = 12,
    SlideIdle = 13,
    SlideReload = 14,
    HammerEmpty = 15,
    HammerFire = 16,
    HammerIdle = 17,
    HammerReload = 18,
    BarrelEmpty = 19,
    BarrelFire = 20,
    BarrelIdle = 21,
    BarrelReload = 22,
    SlideFireEmpty = 23,
    OpenClose = 24,
    BarrelUpgrade = 25,
    ButtUpgrade = 26,
    ForendUpgrade = 27,
    MagazineUpgrade = 28,
    ScopeUpgrade = 29,
    VisionModUpgrade = 30
};
