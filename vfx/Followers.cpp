/*
 * Gives objects their pose, either once at the start or anew in each frame. Cameras are asked for
 * by id through the hooks of EffectServices, which may give null, so each component checks its
 * camera before it reads a pose from it. The poses written are in world space, except for
 * SetLightningDirection, which sets the local rotation.
 */
#include "vfx/Followers.h"

#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "vfx/EffectServices.h"

namespace
{

void TakePose(Transform& transform, const Transform& other)
{
    transform.SetPosition(other.GetPosition());
    transform.SetRotation(other.GetRotation());
}

} // namespace

void BillBoard::EachFrame()
{
    const Camera* camera = ChooseCamera();
    if (!camera)
        return;
    const Transform& viewer = camera->GetTransform();
    if (YAxis) {
        const Vector3 place = viewer.GetPosition();
        // With its own height in the target it turns without tilting: an object at height 2 looks
        // at (3, 2, 4) when the viewer is at (3, 9, 4).
        GetTransform().LookAt({place.x, GetTransform().GetPosition().y, place.z});
    } else if (expensiveBillboard) {
        GetTransform().SetRotation(viewer.GetRotation());
    }
}

const Camera* BillBoard::ChooseCamera()
{
    // Asked again in each frame until there is one, as a camera may appear later than this object.
    if (!cameraMain)
        cameraMain = EffectServices::camera(EffectServices::cameraMainGame);
    if (!cameraProjectile)
        cameraProjectile = EffectServices::camera(EffectServices::cameraProjectile);
    return projectileCamera && cameraProjectile && cameraProjectile->GetSceneObject().IsActiveSelf() ? cameraProjectile : cameraMain;
}

void FollowTransform::WhenStarted()
{
    // Searching from the topmost ancestor also finds siblings and their children, not just what is
    // below this object.
    const Transform* top = &GetTransform();
    while (top->GetParent())
        top = top->GetParent();
    followTransform = Helper::FindInChildren<Transform>(top, followRoot);
    if (!followTransform)
        SetEnabled(false);
}

void FollowTransform::EachFrame()
{
    if (followTransform)
        TakePose(GetTransform(), *followTransform);
}

void SetToCameraPosition::WhenStarted()
{
    maincamera = EffectServices::camera(EffectServices::cameraMainGame);
}

void SetToCameraPosition::EachFrameLate()
{
    if (maincamera)
        TakePose(GetTransform(), maincamera->GetTransform());
}

void SetGlobalRotation::WhenEnabled()
{
    if (!transObj)
        transObj = &GetTransform();
    transObj->SetRotation(Quaternion::Euler(90, 0, 0));
}

void SetGlobalTransform::EachFrame()
{
    GetTransform().SetRotation(Quaternion::Euler(transrotateObj));
    GetTransform().SetPosition(transPositionObj);
}

void SetLightningDirection::WhenStarted()
{
    // Read before EachFrame first overwrites the rotation; these are angles, not a place.
    OriginalPos = GetTransform().GetLocalRotation().GetEuler();
    maincamera = EffectServices::camera(EffectServices::cameraMainGame);
}

void SetLightningDirection::EachFrame()
{
    const bool follows = maincamera && Lightningbool;
    GetTransform().SetLocalRotation(
        Quaternion::Euler(follows ? maincamera->GetTransform().GetRotation().GetEuler() + rotationOffset : OriginalPos));
}

void PositionWorldOrigin::WhenEnabled()
{
    GetTransform().SetPosition({0, 0, 5});
    GetTransform().SetRotation({});
}

#include "vfx/Followers.described.h"
