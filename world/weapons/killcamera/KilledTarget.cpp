#include "world/weapons/killcamera/KilledTarget.h"

#include "ai/brain/AIBrain.h"
#include "core/Layers.h"
#include "engine/Time.h"
#include "engine/physics/CastHit.h"
#include "engine/physics/Physics.h"
#include "world/characters/CharController.h"
#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

void KilledTarget::Update(Vector3 testedFrom, Vector3 cameraPosition, Quaternion cameraRotation, bool testOnScreen)
{
    constexpr float longestBlocked = 1, longestOnScreen = 1; // in seconds
    constexpr float onScreenAngle = 22.5f;

    const CharController* figure = valid && brain ? brain->OwnerChar() : nullptr;
    valid = figure && figure->GetSceneObject().IsActive() && brain->IsRendering();
    if (!valid)
        return;
    targetPos = ProjectileCameraTimeline::GetBrainTargetPos(brain);

    blockedLOSTimer = TestLOS(testedFrom) ? 0 : blockedLOSTimer + Time::unscaledDelta;
    if (testOnScreen && AngleBetween(cameraRotation * Vector3::forward, targetPos - cameraPosition) < onScreenAngle)
        onScreenTimer += Time::unscaledDelta;
    valid = inFocus || (blockedLOSTimer <= longestBlocked && onScreenTimer <= longestOnScreen);
}

bool KilledTarget::TestLOS(Vector3 cameraPosition)
{
    constexpr float sameSquaredDistance = 0.1f;
    constexpr std::uint32_t walls = 1u << static_cast<int>(Layers::Default) | 1u << static_cast<int>(Layers::User_Obstacles) |
                                    1u << static_cast<int>(Layers::VehicleCollision) | 1u << static_cast<int>(Layers::ShieldCollision);

    if (testedLOS && SquaredLength(targetPos - lastTestedPosLOS) < sameSquaredDistance)
        return hasLOS;
    testedLOS = true;
    lastTestedPosLOS = targetPos;
    const Vector3 way = cameraPosition - targetPos;
    const Vector3 direction = Normalize(way);
    // Both ways, as a ray passes the back of a surface.
    hasLOS = !Physics::Cast({targetPos, direction}, Length(way), walls) && !Physics::Cast({cameraPosition, -direction}, Length(way), walls);
    return hasLOS;
}
