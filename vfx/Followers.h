// Followers.h: components that keep an object where a camera or another object is, or facing it.
#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;

/// Faces the game's camera.
class BillBoard final : public Component
{
    REFLECTED_OBJECT(BillBoard)

public:
    // Without either of the first two, it stays as it is.
    bool YAxis = false;              ///< turns about the vertical alone; goes before the next one
    bool expensiveBillboard = false; ///< looks where the camera looks, so that all of them are parallel
    bool projectileCamera = false;   ///< faces the camera that flies with a shot, while there is one

    void WhenEnabled() override { EachFrame(); }
    void EachFrame() override;

private:
    const Camera* ChooseCamera();

    Ref<Camera> cameraMain;
    Ref<Camera> cameraProjectile;
};

/// Is where an object of the same hierarchy is, and turned as that is.
class FollowTransform final : public Component
{
    REFLECTED_OBJECT(FollowTransform)

public:
    std::string followRoot; ///< its name

    void WhenStarted() override;
    void EachFrame() override;

private:
    Ref<Transform> followTransform;
};

/// Is where the game's camera is, and turned as that is.
class SetToCameraPosition final : public Component
{
    REFLECTED_OBJECT(SetToCameraPosition)

public:
    void WhenStarted() override;
    void EachFrameLate() override;

private:
    Ref<Camera> maincamera;
};

/// Lays an object flat, whatever is above it.
class SetGlobalRotation final : public Component
{
    REFLECTED_OBJECT(SetGlobalRotation)

public:
    Ref<Transform> transObj; ///< itself, if it is none

    void WhenEnabled() override;
};

/// Keeps its place in the world, whatever is above it.
class SetGlobalTransform final : public Component
{
    REFLECTED_OBJECT(SetGlobalTransform)

public:
    Vector3 transrotateObj; ///< in degrees
    Vector3 transPositionObj;

    void EachFrame() override;
};

/// Turns a light with the game's camera.
class SetLightningDirection final : public Component
{
    REFLECTED_OBJECT(SetLightningDirection)

public:
    bool Lightningbool = false; ///< else it is as it was at the beginning
    Vector3 rotationOffset;     ///< in degrees

    void WhenStarted() override;
    void EachFrame() override;

private:
    Vector3 OriginalPos; ///< in degrees
    Ref<Camera> maincamera;
};

/// Stands before the middle of the world.
class PositionWorldOrigin final : public Component
{
    REFLECTED_OBJECT(PositionWorldOrigin)

public:
    void WhenEnabled() override;
    void WhenStarted() override { WhenEnabled(); } ///< whoever made the object may have moved it meanwhile
};
