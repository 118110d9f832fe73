// KillShotPoseLocator.h: how the player stood in a frame, so that he can be seen as he was when he fired his last shot.
#pragma once

#include <cstdint>

#include "core/Geometry.h"

struct KillShotPoseLocator {
    std::int32_t frameNo = 0; ///< see KillShotCameraCreator::GetProjectileInitialFrameNo
    Vector3 basePos;
    Quaternion baseRot;
    float pitchAngle = 0; ///< in degrees
    Quaternion accuracyRot;
    TransPosRot ikEffectorPropR; ///< what the hands hold
    TransPosRot ikEffectorPropL;
};
