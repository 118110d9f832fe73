#include "world/player/PlayerController.h"

#include "engine/SceneObject.h"
#include "world/player/cameras/CameraManager.h"

PlayerController* PlayerController::GetActivePlayer()
{
    return nullptr;
}

Camera* PlayerController::GetMainCamera()
{
    return CameraManager::Instance()->GetCamera(CameraManager::cameraMainGame);
}

void PlayerController::GetLookAtRotation(Vector3 /*from*/, Vector3 /*to*/, Quaternion& /*rotation*/, Vector3& /*direction*/) {}

void PlayerController::PoolInit() {}

void PlayerController::PoolDestroy() {}

void PlayerController::PostSpawn() {}

void PlayerController::WeaponSwitch(int /*index*/, bool /*canShow*/, bool /*forced*/, int /*newWeaponAnim*/) {}

bool PlayerController::RequestWeaponUI(std::string_view /*baseID*/, bool /*forced*/)
{
    return false;
}

void PlayerController::SwitchToRequestedWeapon() {}

bool PlayerController::CanFullbodyAnimUseWeapon(int /*upperbodyAnim*/)
{
    return false;
}

void PlayerController::OnUpdateUI() {}

bool PlayerController::IsControlEnabled(int /*upperbodyAnim*/, int /*checks*/)
{
    return false;
}

bool PlayerController::IsMoving()
{
    return false;
}

bool PlayerController::IsInBreachMode()
{
    return false;
}

bool PlayerController::IsImmune()
{
    return false;
}

std::optional<Ray> PlayerController::GetAimRay()
{
    return {};
}

std::pair<float, float> PlayerController::GetAimAngles()
{
    const Transform* yaw = GetYawRotationObject();
    return {yaw ? yaw->GetRotation().GetEuler().y : 0, 0};
}

Transform* PlayerController::GetYawRotationObject()
{
    return FindBone("AVTR_GenericMaleArms");
}

void PlayerController::SetInitialAimPitch(float /*pitch*/) {}

void PlayerController::SetAimAngleLimits(float /*minimum*/, float /*maximum*/, float /*rate*/) {}

void PlayerController::ClearAimAngleLimits(float /*rate*/) {}

void PlayerController::SetPitchAngleLimits(float /*minimum*/, float /*maximum*/, float /*rate*/) {}

void PlayerController::ClearPitchAngleLimits(float /*rate*/) {}

void PlayerController::CentreYawAngle() {}

void PlayerController::SetWeaponSightsAvailable(bool /*available*/, bool /*immediate*/) {}

float PlayerController::GetWeaponZoomFOV()
{
    return 0;
}

void PlayerController::OnProjectileCameraActive(bool /*active*/, Projectile* /*projectile*/, AIBrain* /*target*/) {}

void PlayerController::OnBreachBegin() {}

#include "world/player/PlayerController.described.h"
