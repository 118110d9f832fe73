// AttackerWeaponEvents.h: what a brain tells of the shots that its figure fires.
#pragma once

#include <memory>

#include "core/EventManager.h"
#include "engine/Math.h"
#include "world/weapons/RCHit.h"

struct WeaponStats;

/// Before the shot. Whoever hears of it may change the first two and the stats, with which it is fired.
struct AttackerWeaponPreFireEvent final : EventArguments {
    bool isKillShot = false;
    bool isCompletionShot = false;
    RCHit killShotHit;
    std::shared_ptr<const WeaponStats> weaponStats;
    Vector3 fireSourcePos;
    Vector3 fireTargetPos;

    // Who fires it himself, or holds it back, sets both.
    bool eventProcessed = false;
    bool eventReceiverProcessShot = false;
};

struct AttackerWeaponFireEvent final : EventArguments {
    RCHit killShotHit;
    RCHit anyHit;
    bool isKillShot = false;
    Ray aimRay; ///< zero if nobody aims
    int damage = 0;
};
