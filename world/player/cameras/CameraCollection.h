// CameraCollection.h: what levels store about their cameras.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;

struct CameraKeyValuePair {
    REFLECTED(CameraKeyValuePair)

    std::string key; ///< its id: see CameraManager
    Ref<Camera> obj;
};

/// Gives cameras their ids, and hides them until somebody shows them. Whenever it's enabled it does so anew, so it never lies on something
/// that is switched off and on in play.
class CameraCollection final : public Component
{
    REFLECTED_OBJECT(CameraCollection)

public:
    std::vector<CameraKeyValuePair> cameraCollection;

    void WhenEnabled() override;
    /// Takes back the ids that are still those of its own cameras.
    void WhenDestroyed() override;
};

/// On a camera that is moved by something above it. That can have a CameraShake.
class CameraTransform final : public Component
{
    REFLECTED_OBJECT(CameraTransform)

public:
    Ref<Transform> cameraTransform;
};

/// What the timeline of a cutscene does to the picture. What is below 0 stays as it is.
class CameraGameCutscene final : public Component
{
    REFLECTED_OBJECT(CameraGameCutscene)

public:
    float aimWeight = 0; ///< of the player's own aim, up to 1
    float fov = -1;      ///< in degrees
    float dof_distance = -1;
    float fade = -1;                                   ///< 1 is black
    Color fogColour;                                   ///< without alpha, the fog stays as it is
    float fogStartDistance = 10, fogEndDistance = 100; ///< in metres
    float shake = -1;                                  ///< in degrees
    float playerIKWeight = -1;
};

/// Marks a place in the background of a menu from which a camera looks.
class CameraFOVProxy final : public Component
{
    REFLECTED_OBJECT(CameraFOVProxy)

public:
    float FOV = 30; ///< in degrees
};
