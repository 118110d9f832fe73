// AIAction_GatBot.h: a robot that sleeps until the player shoots it.
#pragma once

#include "ai/combat/AIAction_AimAndFire.h"

class Animator;
class MuzzleFlashController;
class SceneObject;

/// Then it fires at whoever is near, and falls asleep again. Nothing hurts it. Its clips say "startfiring" and "stopfiring".
///
/// It consists of objects with these names, any of which may be missing: "Head_Lower", "GatBotMuzzleFlash", "EnemyLaserSight",
/// "ActivationEffects", and "DeadEffects", which show once it wakes no more. Times are in seconds, angles in degrees.
class AIAction_GatBot final : public AIAction_AimAndFire
{
    REFLECTED_OBJECT(AIAction_GatBot)

public:
    float activationTime = 5; ///< that it stays awake
    int maxActivations = 3;
    float retargetTimer = 0; ///< until it chooses another target; never for 0
    float retargetMin = 0.5f;
    float retargetMax = 0.75f;
    float headScanMin = 0.75f; ///< between two turns of its head
    float headScanMax = 1.5f;
    float scanTime = 0.1f;    ///< of such a turn
    float laserOnTime = 0.1f; ///< after each shot
    float hpp = 0.4f;         ///< the damage of its shots, as a share of what health the mission's enemies have

    void ActivateMe();
    void DeActivateMe();

    void InitialiseAction() override;
    void PostWeaponAdd() override;
    void PostCharacterSetup() override;
    void PostAnimSetup() override;
    void OnRemove() override;
    void OnPoolObjectDestroy() override;
    int EvaluateWeight() override;
    void BrainUpdate() override;
    bool ActionProcessHit(HitInfo& hit) override;
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    std::string ActionName() override { return "AIAction_GatBot"; }
    std::string ActionStatus() override;

private:
    void SetUpWeapon(WeaponController& weapon);
    void IgnoreWeapon();
    void GatBotWeaponFire(int shotsFired, WeaponController& weapon);
    void GetNextHeadScan(float forcedAngle);
    void TurnHead();
    void SetOKToFire(bool isOK);
    bool WakesNoMore() const { return activationCount >= maxActivations; }

    Ref<Animator> animControllerGB; ///< of the robot itself
    Ref<WeaponController> firingWeapon;
    Ref<MuzzleFlashController> muzzleFlash;
    Ref<SceneObject> laserSight;
    Ref<SceneObject> deadEffects;
    Ref<SceneObject> awakeEffects;
    Ref<SceneObject> head;
    bool activated = false;
    float activationTimer = 0;
    int activationCount = 0;
    float laserSightTimer = 0;
    float headScanTimer = 0;
    float headScanTargetAngle = 0;
    float currentHeadScanAngle = 0;
    float headScanAngleAcc = 0; ///< see SmoothDamp
};
