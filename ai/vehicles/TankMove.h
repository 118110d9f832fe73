// TankMove.h: turns a tank on the spot.
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"

/// It moves its own object.
class TankMove final : public Component
{
    REFLECTED_OBJECT(TankMove)

public:
    static constexpr int frameOrder = MissionOrder::paths; ///< after the brain, which may just have reached a corner

    /// By the arrow keys, to a place, or along a path that somebody else drives. The first two are for developers.
    enum class TankControlMode : std::int32_t { Manual = 0, Auto = 1, Path = 2 };

    TankControlMode tankControlMode = TankControlMode::Path;
    float autoTurnRate = 90;                        ///< in degrees a second
    float facingTolerance = 5;                      ///< it has turned far enough then, in degrees
    std::vector<Ref<SceneObject>> targetComponents; ///< parts of the tank that may be hidden

    float moveSpeed = 0.1f;              ///< by the keys, in metres a second. By itself, how much faster it gets in each second
    float rotationForce = 1000;          ///< by the keys, in degrees each 1/60 s
    Ref<Transform> moveTo;               ///< where it goes by itself
    bool moveToChanged = false;          ///< sets it off
    float turnOnSpotAngleTolerance = 45; ///< it only drives on while it turns if that is less, in degrees
    float moveSmooth = 2;                ///< until it goes at its speed, about, in seconds

    /// Until it looks at that point.
    void TurnOnSpot(Vector3 vTargetPosition);
    bool IsTurning() const { return doPathTurn; }
    /// Of the parts that may be hidden, only these show.
    void SetActiveComponents(const std::vector<std::string>& componentNames);

    void WhenDisabled() override { doPathTurn = false; }
    void EachFrame() override;

private:
    void BeginTurn(Vector3 target);
    /// Whether it has to go on.
    bool Turn();
    void DriveByKeys();
    void DriveByItself();

    bool doPathTurn = false;
    bool turnOnSpot = false;
    // In degrees.
    float targetRotation = 0;
    float currentRotation = 0;
    float accRotation = 0;      ///< see SmoothDamp
    float rotateTime = 0;       ///< in seconds
    float currentMoveSpeed = 0; ///< in metres a second
    float moveVelocity = 0;     ///< see SmoothDamp
};
