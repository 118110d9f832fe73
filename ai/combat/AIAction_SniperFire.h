// AIAction_SniperFire.h: takes its time, and then kills by one shot. Its laser tells where that will go.
#pragma once

#include "ai/combat/AIAction_AimAndFire.h"

class AIAction_Patrol;
class SceneObject;

/// Stands still for it. Its weapon never fires. Below its figure are the laser, "EnemyLaserSight", and that one's end, "Target". It can
/// lack both.
class AIAction_SniperFire final : public AIAction_AimAndFire
{
    REFLECTED_OBJECT(AIAction_SniperFire)

public:
    // In seconds, one after the other.
    float startupTime = 3;    ///< until the laser shows
    float homingStart = 5;    ///< it circles around the target
    float homingTime = 4;     ///< and comes closer
    float fireTime = 2;       ///< and rests on it, before the shot
    std::vector<float> times; ///< these four in one, or the first of them

    float pose = 0;                ///< the "animMotionType" of its controller. That of others can keep it from aiming
    float offsetFromCamera = 1.5f; ///< how far the laser ends behind the target, in metres
    float maxOffset = 0.5f;        ///< of the circles, in metres
    float spiralRate = 90;         ///< of the two turns that make them, in degrees a second
    float spiralRate2 = 30;

    void InitialiseAction() override;
    void LateInit() override;
    void PostWeaponAdd() override;
    void PostCharacterSetup() override;
    void PostAnimSetup() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    void ReceiveBeaconMessage(std::string_view message) override;
    std::string ActionName() override { return "AIAction_SniperFire"; }
    std::string ActionStatus() override;

private:
    void TakePose();
    void SetLaserSightStatus(bool active);
    Vector3 GetSpiralOffset();
    void PlaceLaserEnd(Vector3 aim);
    /// Whether the player's buffs let it hit.
    static bool HitsPlayer();
    void TakeTheBloodyShot();

    AIAction_Patrol* aiPatrol = nullptr;
    Ref<SceneObject> targetEnd;
    Ref<SceneObject> laserSight;
    bool laserSightActive = false;
    bool inBulletCam = false;   ///< the camera has followed a shot; the laser doesn't show again
    float aimAndFireTimer = 0;  ///< how long it has aimed, in seconds
    float currentAccuracy = -1; ///< from 1, wide circles, to 0
    float spiralTimer = 0;      ///< in radians, like the next
    float spiralTimer2 = 0;
    bool shotTaken = false; ///< there is no other one in this life
};
