#include "frontend/map/XUITouchController.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/root/UIManager.h"

void XUITouchController::UpdateMapCamera(Camera& mapCamera, Vector3 lookAt) const
{
    constexpr float closest = 10, farther = 5;
    constexpr float usualAspect = UIManager::referenceSize.width / UIManager::referenceSize.height;
    // A narrow window shows as much from left to right: what lies at the left edge is always as wide.
    const float narrowness = std::clamp(usualAspect / mapCamera.GetAspect(), 1.f, 2.f);
    const float distance = (closest + farther * (1 - camHeight)) * narrowness;
    const float angle = cameraAngle * DegreesToRadians;
    const Vector3 target(std::clamp(lookAt.x, -4.f, 4.f), lookAt.y, std::clamp(lookAt.z, 2.5f, 11.f));
    Transform& camera = mapCamera.GetTransform();
    camera.SetPosition(target + Vector3(0, std::cos(angle), std::sin(angle)) * distance);
    camera.LookAt(target);
}

#include "frontend/map/XUITouchController.described.h"
