// ModelOrbit.h: the player turns a model with a finger, and enlarges it with two. The camera moves, not the model.
//
//     orbit.emplace(*uiRotateWeaponRegion);
//     orbit->SetView({.pivot = model.GetPosition(), .distance = 1}, ModelOrbit::Pace::AtOnce);
//     ...
//     orbit->Update(); // In each frame.
//     orbit->Place(*camera);
#pragma once

#include "ui/framework/input/UIHelperTouchDetectRegion.h"

class Camera;

/// It goes by real time, as it's also shown while the game stands still.
class ModelOrbit
{
public:
    /// From where one looks at the model while nobody has turned it. All are of the world.
    struct View {
        Vector3 pivot; ///< about which the camera moves, in metres
        float distance = 1;
        Quaternion direction = {}; ///< in which the camera looks
    };
    enum class Pace : std::uint8_t { Gliding, AtOnce };
    /// The axis of the world about which the model is tilted: right for a camera that looks forward, forward for one that looks to the
    /// side.
    enum class TiltAxis : std::uint8_t { Right, Forward };

    explicit ModelOrbit(UIElement& touchArea, TiltAxis tiltAxis = TiltAxis::Right);

    void SetView(const View& view, Pace pace);
    /// As if nobody had turned or enlarged it.
    void Reset();
    void Update();
    /// Whatever the finger does from now on is for others.
    void EndDrag() { isDragging = false; }

    // ---- What the finger has done

    bool HasDragBegun() const { return isDragging && region.TouchPressed(); }
    bool IsDragging() const { return isDragging; }
    bool HasTouchEnded() const { return region.TouchReleased(); }
    /// From where the last touch began to where it is, or ended; 1 is as wide and as high as the screen. Less than a hundredth or two is a
    /// tap.
    float GetDragLength() const { return Length(drag); }

    // ---- The camera

    Vector3 GetPosition() const;
    Quaternion GetRotation() const;
    float GetFieldOfView() const { return fieldOfView; } ///< in degrees
    void Place(Camera& camera) const;

    // These can be changed at any time.

    float minFieldOfView = 8; ///< in degrees, as the next one: how far it can be enlarged, and how far made smaller
    float maxFieldOfView = 45;
    float comeBack = 0;     ///< the part of the turn that is taken back each second
    bool canEnlarge = true; ///< otherwise it goes back to its usual size
    Vector2 aside;          ///< how far the camera stands to its right and above, at a distance of 1, so that the model isn't in the middle

private:
    static constexpr float usualFieldOfView = 30; ///< in degrees
    /// Two fingers, from when they are far enough from each other.
    struct Pinch {
        float distance; ///< in pixels
        float fieldOfView;
    };

    void UpdatePinch();
    void UpdateDrag();
    Quaternion GetTurn() const;

    TiltAxis tiltAxis;
    UIHelperTouchDetectRegion region;
    bool isDragging = false;
    Vector2 dragPosition; ///< in the space of the region's root
    Vector2 drag;         ///< in parts of the screen
    std::optional<Pinch> pinch;

    Vector2 angles; ///< in degrees: x turns about the vertical, y tilts
    Vector2 speed;  ///< the same in a second
    View target;
    View current;
    float targetFieldOfView = usualFieldOfView;
    float fieldOfView = usualFieldOfView;
};
