#include "frontend/map/XUITouchController.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"

void XUITouchController::UpdateMapCamera(Camera& mapCamera, Vector3 lookAt) const
{
    constexpr float closest = 10, farther = 5;
    const float distance = closest + farther * (1 - camHeight);
    const float angle = cameraAngle * DegreesToRadians;
    const Vector3 target(std::clamp(lookAt.x, -4.f, 4.f), lookAt.y, std::clamp(lookAt.z, 2.5f, 11.f));
    Transform& camera = mapCamera.GetTransform();
    camera.SetPosition(target + Vector3(0, std::cos(angle), std::sin(angle)) * distance);
    camera.LookAt(target);
}

#include "frontend/map/XUITouchController.described.h"
