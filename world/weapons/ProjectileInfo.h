// ProjectileInfo.h: how the shots of a weapon fly, look and sound.
#pragma once

#include <array>
#include <string>

#include "engine/Reflect.h"

/// What a data file tells of a kind of bullet. The effects are keys of assets, "PF:templates/Spark.json", or empty for none.
struct ProjectileTraits {
    REFLECTED(ProjectileTraits)

    std::string muzzleFlash;
    std::string bullet;
    std::string bulletKillShot;
    std::string tracerPlayer;
    std::string tracerEnemy;
    std::string tracerPVP;

    std::string hitEffect;
    std::string hitDecal;
    bool hasHitDecal = false;
    std::string hitEffectArmour; ///< also on figures that can't be hurt
    std::string hitEffectBlood;
    std::string hitEffectBloodKillFront;
    std::string hitEffectBloodKillRear;
    std::string hitEffectBloodKillSquirt;
    std::string hitEffectBloodKillDecal;
    std::string hitEffectNoBlood;
    std::string hitEffectBloodPool;
    std::string hitEffectFinalKillshot;
    std::string hitEffectFinalKillshotParented; ///< stays on what was hit
    std::string hitFleshSound;
    float splashRadius = 0; ///< in metres
    float splashDamage = 0; ///< as a share of the shot's own

    std::string fireSound;
    bool fireLooping = false;
    bool instantHit = false;  ///< arrives in the same frame, so that no bullet is seen
    std::string specialKill;  ///< a death of its own
    float bulletSpeed = 0;    ///< in metres per second
    float bulletLifetime = 0; ///< in seconds

    std::int32_t blastCount = 0;       ///< how many fly at once
    std::int32_t blastDamageCount = 0; ///< how many of these hurt the same target
    std::int32_t blastSpreadMode = 0;  ///< 1: a cone, 2: rings, else close to the middle
    float blastAngle = 0;              ///< in degrees
    float raycastRadius = 0;           ///< in metres: how thick the bullet is
    std::int32_t potentialMultiKills = 0;
};

/// All effects among them, in the order in which levels load them.
inline constexpr std::array projectileAssets{
    &ProjectileTraits::muzzleFlash,
    &ProjectileTraits::bullet,
    &ProjectileTraits::bulletKillShot,
    &ProjectileTraits::tracerPlayer,
    &ProjectileTraits::tracerEnemy,
    &ProjectileTraits::tracerPVP,
    &ProjectileTraits::hitEffect,
    &ProjectileTraits::hitDecal,
    &ProjectileTraits::hitEffectArmour,
    &ProjectileTraits::hitEffectBlood,
    &ProjectileTraits::hitEffectBloodKillFront,
    &ProjectileTraits::hitEffectBloodKillRear,
    &ProjectileTraits::hitEffectBloodKillSquirt,
    &ProjectileTraits::hitEffectBloodKillDecal,
    &ProjectileTraits::hitEffectNoBlood,
    &ProjectileTraits::hitEffectBloodPool,
    &ProjectileTraits::hitEffectFinalKillshot,
    &ProjectileTraits::hitEffectFinalKillshotParented,
};

/// Whoever changes it makes a copy, as shots in flight keep theirs.
struct ProjectileInfo : ProjectileTraits {
    REFLECTED(ProjectileInfo)

    std::string overrideProjectileID; ///< the skin of the bullets that the player has chosen, or empty
    float ooBlastDamageCount = 0;     ///< 1 / blastDamageCount, or 0
};
