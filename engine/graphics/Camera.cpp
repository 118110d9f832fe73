/*
 * Draws the enabled cameras in each frame and converts points between the world, the viewport and
 * pixels. Enabling and disabling keep up a shared list, which GetEnabled sorts in place; DrawFrame
 * works through a copy of it, and Render hands each camera to DrawList between its callbacks. The
 * conversions rest on the pixel rectangle, the projection and the camera's pose, computed anew at
 * each call, so a changed field counts at once.
 */
#include "engine/graphics/Camera.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Lines.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"

namespace
{

Global<std::vector<Camera*>> enabledCameras;

/// Whether there was a texture. Without it, a camera that was never meant for the screen would cover that.
bool HasLostTarget(const Ref<RenderTexture>& target)
{
    // A target that was never set has the id 0 and means the screen. An id that no longer leads to
    // an object means that the texture is gone.
    return reinterpret_cast<const detail::RawRef&>(target).key.id != 0 && !target;
}

} // namespace

void Camera::WhenEnabled()
{
    enabledCameras->push_back(this);
}

void Camera::WhenDisabled()
{
    std::erase(*enabledCameras, this);
}

void Camera::Render()
{
    const Rect pixels = GetPixelRect();
    if (!Window::IsOpen() || pixels.width <= 0 || pixels.height <= 0 || HasLostTarget(target))
        return;
    (*beforeCulling)(*this);
    (*beforeDrawing)(*this);
    DrawList::Draw(*this);
    (*afterDrawing)(*this);
    Lines::Show(*this);
}

void Camera::DrawFrame()
{
    (*beforeFrame)();
    if (Window::IsOpen())
        DrawList::ClearScreen();
    static std::vector<Ref<Camera>> cameras; // Callbacks may change the list of enabled ones.
    cameras.clear();
    if (Window::isWatched)
        cameras.assign(GetEnabled().begin(), GetEnabled().end());
    for (const Ref<Camera>& camera : cameras) {
        try {
            // A callback of an earlier camera may have destroyed or disabled this one since the
            // list was copied.
            if (camera && camera->IsActiveAndEnabled())
                camera->Render();
        } catch (...) {
            Log::Exception("A camera"); // The others still draw.
        }
    }
    // Only after the last camera, since each one shows the same lines at the end of Render.
    Lines::Forget();
    if (Window::isWatched)
        (*Overlay::drawing)();
    RenderTexture::EndUnused();
    Renderer::TidyUp();
}

Vector3 Camera::WorldToViewport(Vector3 world) const
{
    const Vector3 view = GetWorldToCamera().TransformPoint(world);
    const Vector3 projected = GetProjection().ProjectPoint(view);
    // The projection gives -1 to 1, which becomes 0 to 1. What lies ahead has a negative z in the
    // view, so the sign is turned to get a distance.
    return {projected.x / 2 + 0.5f, projected.y / 2 + 0.5f, -view.z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const
{
    // The ray from the near end of the view to its far end, followed to the wanted distance.
    const Matrix4x4 fromClip = Inverse(GetProjection());
    const Vector3 near = fromClip.ProjectPoint({point.x * 2 - 1, point.y * 2 - 1, -1});
    const Vector3 far = fromClip.ProjectPoint({point.x * 2 - 1, point.y * 2 - 1, 1});
    // Both ends have negative z. With near.z = -1, far.z = -101 and a wanted distance of 51, the
    // part is (-51 + 1) / -100 = 0.5. Distances outside the clip range give parts below 0 or above
    // 1, hence the unclamped Lerp.
    const float part = (-point.z - near.z) / (far.z - near.z);
    return Inverse(GetWorldToCamera()).TransformPoint(LerpUnclamped(near, far, part));
}

Vector3 Camera::ViewportToScreen(Vector3 point) const
{
    const Rect pixels = GetPixelRect();
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vector3 Camera::ScreenToViewport(Vector3 point) const
{
    const Rect pixels = GetPixelRect();
    return {(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z};
}

Ray Camera::ViewportToRay(Vector2 point) const
{
    const Vector3 near = ViewportToWorld({point.x, point.y, nearClip});
    const Vector3 far = ViewportToWorld({point.x, point.y, farClip});
    return {near, Normalize(far - near)};
}

Ray Camera::ScreenToRay(Vector2 point) const
{
    const Vector3 inViewport = ScreenToViewport({point.x, point.y, 0});
    return ViewportToRay({inViewport.x, inViewport.y});
}

Rect Camera::GetPixelRect() const
{
    const RenderTexture* texture = target;
    const float width = float(texture ? texture->GetWidth() : Screen::width);
    const float height = float(texture ? texture->GetHeight() : Screen::height);
    // The corners are clamped, not the size: a viewport from 0.5 to 1.5 on a target 800 pixels
    // wide fills 400 to 800.
    const auto inside = [](float value) { return std::clamp(value, 0.f, 1.f); };
    return Rect::FromCorners({inside(viewport.x) * width, inside(viewport.y) * height},
                             {inside(viewport.GetRight()) * width, inside(viewport.GetTop()) * height});
}

float Camera::GetAspect() const
{
    const Rect pixels = GetPixelRect();
    // A rectangle without height counts as square, which avoids a division by zero.
    return aspect.value_or(pixels.height > 0 ? pixels.width / pixels.height : 1);
}

Matrix4x4 Camera::GetWorldToCamera() const
{
    // Scene objects look along +z but projections expect -z, so the pose gets a z scale of -1
    // before it is inverted.
    return Inverse(Matrix4x4::FromPose(GetTransform().GetPosition(), GetTransform().GetRotation(), {1, 1, -1}));
}

Matrix4x4 Camera::GetProjection() const
{
    if (customProjection)
        return *customProjection;
    if (!orthographic)
        return Matrix4x4::Perspective(fieldOfView, GetAspect(), nearClip, farClip);
    const float halfWidth = orthographicSize * GetAspect();
    return Matrix4x4::Orthographic(-halfWidth, halfWidth, -orthographicSize, orthographicSize, nearClip, farClip);
}

std::span<Camera* const> Camera::GetEnabled()
{
    // The instance id decides between equal depths, so that their order doesn't depend on which
    // was enabled first.
    std::ranges::sort(*enabledCameras, {}, [](const Camera* camera) { return std::pair(camera->depth, camera->GetInstanceId()); });
    return *enabledCameras;
}

Camera* Camera::GetMain()
{
    for (Camera* camera : GetEnabled()) {
        if (camera->GetSceneObject().GetTag() == "MainCamera")
            return camera;
    }
    return nullptr;
}

#include "engine/graphics/Camera.described.h"
