// AIAction_Lob.h: throws grenades.
#pragma once

#include "ai/combat/AIAction_AimAndFire.h"

class SMk_Waypoint;

/// Only while its figure pauses on its path, or is at its cover. Its clips say "draw" when a grenade is in its hand, and "throw" when it is
/// to fly.
class AIAction_Lob final : public AIAction_AimAndFire
{
    REFLECTED_OBJECT(AIAction_Lob)

public:
    enum class ThrowType : std::int32_t { timed = 0, fixedSpeed = 1 };

    std::string weaponBone = "Head"; ///< that carries the weapon, an AnimBoneID by name
    bool isHeld = false;             ///< the weapon is what is thrown, and only shows in the hand
    bool allowMuzzle = false;        ///< the weapon flashes
    bool allowStaticFiring = false;  ///< it may throw wherever it is
    bool targetToRoot = true;        ///< at the target's feet
    bool OkToLob = true;             ///< otherwise it waits for a waypoint at which it is to fire or act

    ThrowType throwType = ThrowType::timed; ///< or as fast as the grenade is
    float throwTimeMin = 1;                 ///< of its flight, in seconds
    float throwTimeMax = 2.5f;
    float grav = -1; ///< by which it falls, in metres per second, each second; as everything else below 0

    int hitAtCount = 0;        ///< the first throw that can hurt anybody; those before it fall short
    float undershootPcnt = -1; ///< by so much of the way, from 0 to 1
    float undershootDist = 5;  ///< or by so many metres, unless that one is above 0
    int reloadCount = 2;       ///< with the throw after so many, the spawn point's script hears "RELOADED"

    float splashRadius = 5;   ///< in metres
    float splashDamage = 0;   ///< that of its weapon, or, below 0, nobody survives
    float explodeRadius = -1; ///< explodes that near to where it is to land, in metres; see ProjectileCoreLobbed
    std::string vfxExplosion;
    bool explodeIfInLob = false; ///< a hit sets off the grenade in its hand, and it dies by that

    void SetHitAndReload(int hitCount, int newReloadCount);

    void InitialiseAction() override;
    void PostWeaponAdd() override;
    void PostCharacterSetup() override;
    void OnSpawned() override;
    int EvaluateWeight() override;
    void BrainUpdate() override;
    void BrainAwakeUpdate() override;
    bool ActionProcessHit(HitInfo& hit) override;
    void HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* next) override;
    void ReceiveCrossActionMessage(std::string_view message, AIAction& source) override;
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    std::string ActionName() override { return "AIAction_Lob"; }
    std::string ActionStatus() override;

protected:
    void DoWeaponAttackUpdate() override;
    void AnimFire() override;
    void HandleReloaded() override;

private:
    std::string SetHitAndReload(std::string_view counts);
    void EmptyHand();
    void Throw(WeaponController& weapon);
    /// Whether it flies.
    bool LobThrow(WeaponController& weapon, Vector3 target);
    float GetSplashDamage() const;

    AIAction_SeekCover* actionSeekCover = nullptr;
    Ref<Transform> hand;     ///< null if it can't throw
    Vector3 vLobTarget;      ///< where the grenade is to land
    int lobCount = 0;        ///< throws so far
    bool isThrowing = false; ///< its clip has begun
    bool inLob = false;      ///< a grenade is in its hand
    float throwTimer = 0;    ///< since the clip began, in seconds
    bool hasTriggeredGrenadeShot = false;
    int testedShell = -1; ///< the last test that has set off the grenade
    std::weak_ptr<SMk_Waypoint> lastWaypoint;
    int pathNodeReloadsBeforeGo = 1; ///< until it may go on from there
};
