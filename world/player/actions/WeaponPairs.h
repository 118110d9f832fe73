// WeaponPairs.h: what the player does with one gun of a pair, he does with the other, too.
#pragma once

#include "world/weapons/WeaponController.h"

/// Only once for a single gun.
template<class Call>
void ForBoth(WeaponController& weapon, Call call)
{
    const Ref<WeaponController> other = weapon.GetAltWeapon();
    call(weapon);
    if (other && other != &weapon)
        call(*other);
}
