// MouseController.h: lets somebody look around and fly about freely.
#pragma once

#include <array>
#include <optional>

#include "engine/Component.h"
#include "engine/Math.h"

/// Moves its own object, as a rule a camera. Two fingers turn it, and spread they move it forward. Who wants to use the mouse calls
/// UpdateMouseExternal in each frame: then the keys of the axes "Horizontal" and "Vertical" move it, too.
class MouseController final : public Component
{
    REFLECTED_OBJECT(MouseController)

public:
    float sensitivityX2 = 3; ///< pixels for a degree
    float sensitivityY2 = 3;
    float minimumX = -360, maximumX = 360; ///< yaw, in degrees
    float minimumY = -60, maximumY = 60;   ///< pitch; positive looks up
    float moveTolerance = 5;               ///< pixels by which the distance of two fingers may change in a frame while they turn it
    float maxSamples = 20;                 ///< it turns to the mean of that many frames, less one
    float moveAcceleration = 0.1f;         ///< frames until the wanted speed is reached
    float moveMaxVel = 10;                 ///< in metres per frame
    float keySpeed = 60;                   ///< in metres per second
    bool processInput = true;              ///< the space bar switches it
    TRANSIENT bool useTouchControl = true; ///< not the mouse, while its left button is held

    /// The position is in pixels. Without isValid it only begins there.
    void UpdateMouseExternal(Vector3 position, bool isValid);

    void WhenStarted() override;
    void EachFrame() override;

private:
    void UpdateTouches();
    void Rotate(float x, float y);
    void MoveByKeys();

    float rotationX = 0;
    float rotationY = 0;
    std::vector<float> xSamples;
    std::vector<float> ySamples;
    Vector3 previousMousePosition;
    std::optional<std::array<Vector2, 2>> previousTouches;
    float moveTargetVel = 0;
    float moveVel = 0;
};
