/*
 * Multiplies an object's scale and position, or just its element's z index, by a factor from the
 * interface or the parent's width, and switches renderers with the parent's visibility. DoScale
 * runs at the start, then again in each frame while the factor is 0 or constantUpdate is set.
 * Separately, the scalers share a camera that is switched on by the first one enabled and off by
 * the last one disabled.
 */
#include "ui/framework/motion/UI3DScaler.h"

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIManager.h"

void UI3DScaler::WhenStarted()
{
    parentElement = GetSceneObject().GetComponentInParent<UIElement>(true);
    DoScale();
}

void UI3DScaler::DoScale()
{
    Transform& transform = GetTransform();
    float factor = UIManager::GetDefinitionScalar();
    // A parent 500 units wide gives 0.5.
    if (useParentRenderSize)
        factor = parentElement ? parentElement->GetRenderSize().width / 1000 : 1;
    isWaiting = factor == 0;
    if (auto* element = useParentRenderSize ? nullptr : GetSceneObject().GetComponent<UIElement>()) {
        element->SetZIndex(zIndex.Update(element->GetZIndex(), factor)); // The layout places it.
        return;
    }
    // Update remembers the unscaled value: 2 at a factor of 0.5 is shown as 1, and the next call
    // starts from 2 again, not from 1.
    transform.SetLocalScale(scale.Update(transform.GetLocalScale(), factor));
    const Vector3 place = transform.GetLocalPosition();
    const Vector2 scaled = position.Update({place.x, place.y}, factor);
    transform.SetLocalPosition({scaled.x, scaled.y, place.z});
}

void UI3DScaler::EachFrame()
{
    if (constantUpdate || isWaiting)
        DoScale();
    if (!parentElement)
        return;
    const bool isVisible = parentElement->GetIsVisibleInHierarchy();
    // Empty before the first check, so that one sets the renderers in either case.
    if (previousVisibility != isVisible)
        SetRenderers(isVisible);
    previousVisibility = isVisible;
}

void UI3DScaler::SetRenderers(bool state)
{
    parentElement->GetSceneObject().VisitSubtree([&](SceneObject& object) {
        auto* renderer = object.IsActive() ? object.GetComponent<MeshRenderer>() : nullptr;
        const auto* element = renderer ? object.GetComponent<UIElement>() : nullptr;
        if (renderer)
            renderer->SetEnabled(state && (!element || element->GetIsVisibleInHierarchy()));
    });
}

// ---- The camera that all share

void UI3DScaler::ManageCamera(bool manage, std::string_view cameraName)
{
    EnableCamera(false);
    activeCount = 0;
    if (!manage) {
        cameraUI3D = nullptr;
        return;
    }
    const std::vector<Camera*> cameras = World::FindAllLoaded<Camera>();
    const auto found = std::ranges::find_if(cameras, [&](const Camera* camera) { return camera->GetName() == cameraName; });
    if (found != cameras.end())
        cameraUI3D = *found;
    // The camera just found stays off until a scaler is enabled.
    EnableCamera(false);
}

void UI3DScaler::EnableCamera(bool enabled)
{
    if (*cameraUI3D)
        (*cameraUI3D)->SetEnabled(enabled);
}

void UI3DScaler::WhenEnabled()
{
    if (*cameraUI3D && (*activeCount)++ == 0)
        EnableCamera(true);
}

void UI3DScaler::WhenDisabled()
{
    // Scalers enabled before ManageCamera reset the count must not take it below 0.
    if (*activeCount > 0 && --*activeCount == 0)
        EnableCamera(false);
}

#include "ui/framework/motion/UI3DScaler.described.h"
