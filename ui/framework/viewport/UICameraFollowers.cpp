/*
 * Copies placement and view from one camera or object to another, frame by frame. The two camera
 * copiers look their cameras up once, on enabling or creation, and then copy in the late pass. The
 * other two compute a position from the current state in EachFrame. Where a camera or object they
 * need is missing, a frame passes without change.
 */
#include "ui/framework/viewport/UICameraFollowers.h"

#include "core/Layers.h"
#include "core/StringHelper.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"

namespace
{

std::optional<int> FindLayer(std::string_view name)
{
    for (const reflect::Enumerator& layer : reflect::TypeOf<Layers>()->enumerators)
        if (StringHelper::EqualsIgnoreCase(layer.name, name))
            return int(layer.value);
    return {};
}

} // namespace

void UICopyCameraSettingsFromCamera::WhenEnabled()
{
    if (sourceLayer.empty())
        return;
    cameraTarget = GetSceneObject().GetComponent<Camera>();
    if (cameraTarget)
        cameraTarget->orthographic = true;
    const std::optional<int> layer = FindLayer(sourceLayer);
    const auto cameras = Camera::GetEnabled();
    // An unknown layer name matches no camera. The target itself is skipped, or it could end up
    // following itself. For layer 5 the mask is shifted right by 5, so a mask of 32 leaves 1 and
    // matches.
    const auto found = std::ranges::find_if(
        cameras, [&](const Camera* camera) { return layer && camera != cameraTarget.Get() && camera->cullingMask >> *layer & 1; });
    if (found != cameras.end())
        cameraSource = *found;
}

void UICopyCameraSettingsFromCamera::EachFrameLate()
{
    if (!cameraSource || !cameraTarget)
        return;
    cameraTarget->orthographicSize = cameraSource->orthographicSize;
    cameraTarget->GetTransform().SetPosition(cameraSource->GetTransform().GetPosition());
}

void UICopyCameraSettingsFromParent::WhenCreated()
{
    thisCamera = GetSceneObject().GetComponent<Camera>();
    if (const Transform* parent = GetTransform().GetParent())
        parentCamera = parent->GetSceneObject().GetComponent<Camera>();
}

void UICopyCameraSettingsFromParent::EachFrameLate()
{
    if (!parentCamera || !thisCamera)
        return;
    thisCamera->SetEnabled(parentCamera->IsEnabled());
    thisCamera->aspect = parentCamera->GetAspect();
    thisCamera->orthographicSize = parentCamera->orthographicSize;
}

void WorldToUISpace::SetMapCamera(Camera* value)
{
    mapCamera = value;
}

void WorldToUISpace::SetGoEffectRoot(SceneObject* value)
{
    goEffectRoot = value;
}

void WorldToUISpace::EachFrame()
{
    if (!mapCamera || !goEffectRoot)
        return;
    const Vector3 point = mapCamera->WorldToScreen(goEffectRoot->GetTransform().GetPosition());
    // Moves the origin from the corner of the screen to its middle. At 1920 x 1080 the point
    // (1200, 540, 7) becomes (240, 0, 7): the depth isn't shifted.
    GetTransform().SetLocalPosition(point - Vector3{float(Screen::width), float(Screen::height), 0} / 2);
    GetTransform().SetLocalRotation(Quaternion::identity);
    GetTransform().SetLocalScale(Vector3::one);
}

void UICommodityCameraPositioner::EachFrame()
{
    // Set in world space, so the parent's own y and z don't carry over: a parent at x = 250 gives
    // (2.5, 0, 0).
    if (const Transform* parent = GetTransform().GetParent())
        GetTransform().SetPosition({parent->GetPosition().x / 100, 0, 0});
}

#include "ui/framework/viewport/UICameraFollowers.described.h"
