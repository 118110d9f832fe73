/*
 * Fits a list of cameras to the place of an element, once per frame after the layout. In Camera
 * mode they are enabled and draw to the screen themselves, through a viewport and a projection cut
 * to what is visible. In RenderTexture mode they are disabled and drawn by hand into one shared
 * picture, which BuildMesh then shows. SwitchCameras keeps the enabled state in line with the
 * mode, so it must run whenever the mode or the list changes.
 */
#include "ui/framework/viewport/UIViewport.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Shader.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"

namespace
{

/// What shows of a length of 1 that begins there, on a screen from 0 to 1.
struct Visible {
    // Start -0.25 and length 0.5 leave the right half: part is 0.5 and center 0.25, both as shares
    // of the whole length. Entirely off the screen, part is zero or negative. A length of zero or
    // less keeps the defaults, which mean that all of it shows.
    explicit Visible(float start, float length)
    {
        const float before = std::min(start, 0.f);
        const float after = std::max(start + length - 1, 0.f);
        if (length <= 0)
            return;
        part = (length + before - after) / length;
        center = (-before - after) / length / 2;
    }

    float part = 1;
    float center = 0; ///< from the middle of the whole
};

// Narrows the frustum to the visible part, so that the picture is cut at the edge of the screen
// and not squeezed. With part 0.5 and center 0.25 it runs from 0 to half the width. At 45 degrees
// and a near plane of 0.1, the full height is 0.1.
void SetProjectionMatrix(Camera& camera, float aspect, Visible across, Visible up)
{
    // Scenes are made for this: the picture is as high as the tangent of the whole angle, not twice that of its half.
    const float height = std::tan(camera.fieldOfView * std::numbers::pi_v<float> / 180) * camera.nearClip;
    const float width = height * aspect;
    const float left = (across.center - across.part / 2) * width, right = (across.center + across.part / 2) * width;
    const float bottom = (up.center - up.part / 2) * height, top = (up.center + up.part / 2) * height;
    // With nothing visible the edges meet or cross, and the camera keeps its last projection.
    if (right > left && top > bottom)
        camera.customProjection = Matrix4x4::Frustum(left, right, bottom, top, camera.nearClip, camera.farClip);
}

} // namespace

const UIPropertyHandlers<UIViewport> UIViewport::propertyHandlers{
    {UIProperty::RenderMode,
     [](UIViewport& viewport) {
         if (viewport.renderMode == RenderModeType::Camera)
             viewport.picture.End();
         viewport.SwitchCameras();
         viewport.InvalidateMesh();
     }},
    {UIProperty::RenderShader, [](UIViewport& viewport) { viewport.InvalidateMesh(); }},
    {UIProperty::FitToAspect,
     [](UIViewport& viewport) {
         // EachFrameLate leaves the scale alone once fitting is off, so it has to be reset here.
         for (const Ref<Camera>& camera : viewport.viewCameras)
             if (camera && !viewport.fitToAspect)
                 camera->GetTransform().SetLocalScale(Vector3::one);
     }},
};

Shader* UIViewport::GetRenderShader() const
{
    return renderShader ? renderShader.Get() : Shader::Find("Zub/GUI/Transparent");
}

void UIViewport::SetRenderShader(Shader* value)
{
    Change(renderShader, value, UIProperty::RenderShader);
}

void UIViewport::SetViewCameras(std::vector<Ref<Camera>> value)
{
    viewCameras = std::move(value);
    SwitchCameras();
}

void UIViewport::SwitchCameras()
{
    // An enabled camera would draw by itself as well, besides the drawing by hand in RenderTexture
    // mode.
    for (const Ref<Camera>& camera : viewCameras)
        if (camera)
            camera->SetEnabled(renderMode == RenderModeType::Camera);
}

void UIViewport::EachFrameLate()
{
    const bool isVisible = GetIsVisibleInHierarchy();
    const Rect rect = UIUtility::CalculateRenderRect2(*this, false);
    const Size screen = UIManager::GetAspectCorrectReferenceSize();
    Rect place; ///< on the screen, y upwards
    float aspect = 1;
    if (isVisible && rect.height > 0) {
        // The y of a viewport counts from the bottom, that of the interface from the top: with
        // GetTop at 800 of 1000, the place begins at 0.2.
        place = {rect.x / screen.width, 1 - rect.GetTop() / screen.height, rect.width / screen.width, rect.height / screen.height};
        aspect = rect.width / rect.height;
    }
    const bool isOnScreen = isVisible && renderMode == RenderModeType::Camera;
    // A picture is drawn whole even if the element hangs over the edge, since clipping is left to
    // its mesh. The length of 0 asks for that.
    const Visible across = isOnScreen ? Visible(place.x, place.width) : Visible(0, 0);
    const Visible up = isOnScreen ? Visible(place.y, place.height) : Visible(0, 0);
    for (const Ref<Camera>& camera : viewCameras) {
        if (!camera)
            continue;
        camera->viewport = place;
        SetProjectionMatrix(*camera, aspect, across, up);
        if (renderMode == RenderModeType::RenderTexture && isVisible)
            picture.Render(*camera, textureSize);
        const Size size = GetRenderSize();
        if (fitToAspect && size.height > 0 && referenceAspect > 0) {
            // An element of 356 x 100 has proportions of 3.56; against a reference of 1.78 the
            // scale is 2.
            const float scale = size.width / size.height / referenceAspect;
            camera->GetTransform().SetLocalScale({scale, scale, 1});
        }
    }
}

// ---- Its life

void UIViewport::WhenCreated()
{
    UIDecorator::WhenCreated();
    SwitchCameras();
}

void UIViewport::WhenEnabled()
{
    UIDecorator::WhenEnabled();
    picture.WhenEnabled();
}

void UIViewport::WhenDisabled()
{
    picture.WhenDisabled();
    UIDecorator::WhenDisabled();
}

void UIViewport::WhenDestroyed()
{
    picture.End();
    UIDecorator::WhenDestroyed();
}

void UIViewport::ForceCleanup()
{
    UIDecorator::ForceCleanup();
    picture.End();
}

#include "ui/framework/viewport/UIViewport.described.h"
