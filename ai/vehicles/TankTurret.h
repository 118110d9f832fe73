// TankTurret.h: a turret that turns towards its target, and the cannon on it.
#pragma once

#include <string>

#include "engine/Component.h"
#include "flow/sessions/MissionOrder.h"

class TimelineController;

/// Without a target it returns to straight ahead. Who decides when to fire asks OKToFire.
class TankTurret final : public Component
{
    REFLECTED_OBJECT(TankTurret)

public:
    static constexpr int frameOrder = MissionOrder::brains; ///< late, what it aims at is in its place

    // Any of these may be null.
    Ref<Transform> turret; ///< turns about its y axis
    Ref<Transform> cannon; ///< turns about its x axis
    Ref<Transform> tankHull;
    Ref<Transform> targetItem;
    Ref<TimelineController> tlcBlast;      ///< has the range "Fire"
    Ref<TimelineController> tlcHatch;      ///< has the ranges "Open" and "Opened"
    Ref<Transform> weaponReparent;         ///< carries the weapon of the brain beside it. Only with the next one
    bool interogateBrainForTarget = false; ///< aims at what that brain attacks

    // In degrees a second, and seconds.
    float autoTurnRate = 180;
    float rotateTime = 0;
    float cannonPitchRate = 90;
    float cannonPitchTime = 0;
    // In degrees.
    float pitchAdjustRateByFacing = 1; ///< the cannon turns the slower, the more of that the turret is off its target
    float fireFacingTolerance = 2;
    float firePitchTolerance = 2;
    bool canonActive = true; ///< or it neither aims nor fires

    std::string turretAudio = "Veh/Tank_TurretMoveLoop";
    std::string cannonAudio = "Veh/Tank_BarrelMoveLoop";

    bool testQuickUpdate = false; ///< always points at its target, as far as the next two allow it
    float minPitch = -10;         ///< in degrees; above 0 it looks down
    float maxPitch = 60;

    /// Null for none.
    void SetTargetItem(Transform* newTarget);
    void ClearTargetItem() { SetTargetItem(nullptr); }
    void ToggleHasTarget() { hasTarget = !hasTarget; }
    /// It points at its target.
    bool OKToFire() const;
    void FireBlast();
    void OpenHatch(bool instantOpen);

    void WhenStarted() override;
    void WhenDisabled() override;
    void EachFrameLate() override;

private:
    /// One of its two axes, in degrees.
    struct Axis {
        float target = 0;
        float current = 0;
        float velocity = 0; ///< see SmoothDamp
        bool isSounding = false;

        float GetError() const;
    };

    /// Null while it isn't to aim at anything.
    const Transform* GetTarget() const { return hasTarget ? targetItem.Get() : nullptr; }
    void UpdateAiming(float seconds);
    void AimTurret(float seconds);
    void AimCannon(float seconds);
    void AimAtOnce(const Transform& target);
    static void UpdateSound(Axis& axis, bool isMoving, const std::string& sound, const Transform* source);

    bool hasTarget = true;
    Axis facing;
    Axis pitch;
};
