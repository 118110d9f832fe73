#include "world/player/cameras/CameraManager.h"

Camera* CameraManager::GetCamera(std::string_view /*id*/)
{
    return nullptr;
}

bool CameraManager::CameraShowing(std::string_view /*id*/)
{
    return false;
}

void CameraManager::ShowCamera(std::string_view /*id*/, bool /*additive*/) {}

void CameraManager::SetCameraParameters(std::string_view /*id*/, Vector3 /*position*/, Quaternion /*rotation*/, float /*aimWeight*/,
                                        float /*fov*/)
{
}

void CameraManager::SetCameraParameters(std::string_view /*id*/, const Camera& /*source*/, float /*aimWeight*/) {}

void CameraManager::ResetCameraParameters(std::string_view /*id*/) {}

void CameraManager::SetCameraFocus(SceneObject* /*target*/, const AimBlend& /*blend*/) {}

void CameraManager::SetCameraFocusTarget(SceneObject* /*target*/) {}

void CameraManager::CurveShake(std::string_view /*id*/, float /*amount*/) {}

void CameraManager::ShakePulse(std::string_view /*id*/, float /*amount*/, float /*seconds*/) {}

void CameraManager::ShakePreset(std::string_view /*id*/, std::string_view /*preset*/) {}

void CameraManager::ShowProjectileCamera(Projectile* /*projectile*/, AIBrain* /*hitBrain*/, Vector3 /*hitPoint*/, Vector3 /*hitDir*/,
                                         bool /*completionShot*/)
{
}

void CameraManager::OnProjectileDestroyed() {}

void CameraManager::OnProjectileShellDestroyed() {}

bool CameraManager::IsProjectileCameraFinished()
{
    return false;
}

void CameraManager::SkipClicked() {}

void CameraManager::FullScreenClicked() {}

#include "world/player/cameras/CameraManager.described.h"
