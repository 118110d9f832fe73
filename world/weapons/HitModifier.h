// HitModifier.h: what buffs make of a single shot.
#pragma once

struct HitModifier {
    bool outOfRange = false;  ///< it has flown beyond the weapon's range, which was taken off its damage
    bool criticalHit = false; ///< each figure that it hits takes more damage
    bool noFriendlyFire = false;
    bool armourPiercing = false;
    bool explosiveRound = false; ///< its explosion spares all but enemies
    float magicBulletMult = 0;   ///< above 0: flies through figures without losing force
    float freezeWeaponTime = 0;  ///< in seconds: how long the victim can't fire
    float armourDamageScale = 0; ///< of hits on armour; for 0 they do next to no damage
};
