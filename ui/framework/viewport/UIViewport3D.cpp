/*
 * Drives one camera from the element's rectangle. DoUpdate runs in one of the two frame passes,
 * chosen by NotLatePass: it locks the camera if asked to, sets its viewport and, in RenderTexture
 * mode, draws the picture for BuildMesh to show. The property handlers and WhenStarted share
 * viewCameraEnabled, the remembered active state of the camera's object, which is restored on a
 * change to Camera mode. A one-shot capture ends these updates after the first picture that is
 * really drawn.
 */
#include "ui/framework/viewport/UIViewport3D.h"

#include "engine/graphics/Material.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"

namespace
{

// Multiplying by it gives radians, dividing by it gives degrees.
constexpr float degree = std::numbers::pi_v<float> / 180;

} // namespace

const UIPropertyHandlers<UIViewport3D> UIViewport3D::propertyHandlers{
    {UIProperty::ViewCamera,
     [](UIViewport3D& viewport) {
         if (!viewport.viewCamera)
             return;
         viewport.viewCameraEnabled = viewport.viewCamera->GetSceneObject().IsActive();
         if (viewport.renderMode == RenderModeType::RenderTexture) // Or it would also draw over the screen.
             viewport.viewCamera->SetEnabled(false);
     }},
    {UIProperty::RenderMode,
     [](UIViewport3D& viewport) {
         Camera* camera = viewport.viewCamera;
         if (!camera)
             return;
         camera->SetEnabled(viewport.renderMode == RenderModeType::Camera);
         if (viewport.renderMode == RenderModeType::Camera) {
             camera->GetSceneObject().SetActive(viewport.viewCameraEnabled);
             viewport.picture.End();
         }
         viewport.InvalidateMesh();
     }},
    {UIProperty::RenderShader, [](UIViewport3D& viewport) { viewport.InvalidateMesh(); }},
    {UIProperty::OverrideMaterial, [](UIViewport3D& viewport) { viewport.InvalidateMesh(); }},
};

void UIViewport3D::SetViewCamera(Camera* value)
{
    Change(viewCamera, value, UIProperty::ViewCamera);
}

Shader* UIViewport3D::GetRenderShader() const
{
    return renderShader ? renderShader.Get() : Shader::Find("Zub/GUI/Diffuse");
}

void UIViewport3D::SetRenderShader(Shader* value)
{
    Change(renderShader, value, UIProperty::RenderShader);
}

void UIViewport3D::SetOverrideMaterial(Material* value)
{
    Change(overrideMaterial, value, UIProperty::OverrideMaterial);
}

// ---- Each frame

void UIViewport3D::EachFrame()
{
    if (NotLatePass)
        DoUpdate();
}

void UIViewport3D::EachFrameLate()
{
    if (!NotLatePass)
        DoUpdate();
}

void UIViewport3D::DoUpdate()
{
    // Once captured, the camera's viewport and lock also stay as they are, not just the picture.
    if (!viewCamera || !GetRoot() || oneShotRenderMode == OneShotRenderModeType::UsingCapture)
        return;
    const Rect rect = UIUtility::CalculateRenderRect2(*this, false);
    // Written this way round so that a height that isn't a number is refused too.
    if (!(rect.height > 0))
        return;
    if (cameraLock != CameraLockType::Free)
        LockCamera(rect);
    const Size screen = UIManager::GetAspectCorrectReferenceSize();
    viewCamera->viewport = {rect.x / screen.width, 1 - rect.GetTop() / screen.height, rect.width / screen.width,
                            rect.height / screen.height};
    if (storyBoardFudge) {
        viewCamera->viewport.y = 0;
        viewCamera->viewport.height = 1;
    }
    viewCamera->sortMode = sortMode;
    if (renderMode == RenderModeType::RenderTexture)
        DrawPicture();
}

void UIViewport3D::LockCamera(const Rect& rect)
{
    Transform& place = viewCamera->GetTransform();
    // Centers the camera on its parent but keeps its local distance, which the steps below measure
    // in world space.
    place.SetLocalPosition({0, 0, place.GetLocalPosition().z});
    if (viewCamera->orthographic) {
        // The orthographic size is half the height of the view: 300 for a rectangle 600 high.
        viewCamera->orthographicSize = rect.height / 2;
        return;
    }
    Vector3 position = place.GetPosition();
    const float depth = GetTransform().GetPosition().z;
    if (cameraLock == CameraLockType::LockToElement) {
        // A height of 200 seen from 100 away gives 2 * atan(1), or 90 degrees. At no distance
        // there is no such angle, so the old one stays.
        if (position.z != depth)
            viewCamera->fieldOfView = 2 * std::atan(rect.height / 2 / std::abs(position.z - depth)) / degree;
        return;
    }
    // The reverse of the case above: at 90 degrees and a height of 200, the camera stands 100
    // before the element, towards negative z.
    position.z = depth - rect.height / 2 / std::tan(viewCamera->fieldOfView * degree / 2);
    place.SetPosition(position);
}

void UIViewport3D::DrawPicture()
{
    // The limit is shared by all shaders, so it is changed just for this drawing and then put
    // back.
    const int detail = Shader::maximumDetail;
    if (ShaderGlobalMaximumLOD != 0)
        Shader::maximumDetail = ShaderGlobalMaximumLOD;
    const Size size = GetRenderSize();
    // With 1.5 as the narrowest and an element of 100 x 100, widening is 1.5, and 90 degrees
    // become about 112.6. The width in view is then that of a picture with proportions of 1.5. The
    // default of 0 yields 1, which changes nothing.
    const float widening = size.width > 0 ? std::max(narrowestFullPicture * size.height / size.width, 1.f) : 1;
    const float angle = viewCamera->fieldOfView;
    viewCamera->fieldOfView = 2 * std::atan(std::tan(angle * degree / 2) * widening) / degree;
    const bool isDrawn = picture.Render(*viewCamera, renderSize);
    // Otherwise the next frame would widen the widened angle again. Render catches what the
    // camera's drawing throws, so this line is still reached.
    viewCamera->fieldOfView = angle;
    Shader::maximumDetail = detail;
    // Render returns false while the element has no size or nobody looks; the capture then waits
    // for a later frame.
    if (isDrawn && oneShotRenderMode == OneShotRenderModeType::Capture)
        oneShotRenderMode = OneShotRenderModeType::UsingCapture;
}

// ---- Its life

void UIViewport3D::WhenStarted()
{
    if (!viewCamera)
        return;
    // Must be read before SetActive below overwrites it.
    viewCameraEnabled = viewCamera->GetSceneObject().IsActive();
    if (renderMode == RenderModeType::Camera)
        viewCamera->GetSceneObject().SetActive(true);
    else
        viewCamera->SetEnabled(false);
}

void UIViewport3D::WhenEnabled()
{
    UIDecorator::WhenEnabled();
    picture.WhenEnabled();
}

void UIViewport3D::WhenDisabled()
{
    picture.WhenDisabled();
    UIDecorator::WhenDisabled();
}

void UIViewport3D::WhenDestroyed()
{
    picture.End();
    UIDecorator::WhenDestroyed();
}

void UIViewport3D::ForceCleanup()
{
    UIDecorator::ForceCleanup();
    picture.End();
}

#include "ui/framework/viewport/UIViewport3D.described.h"
