/*
 * Shifts content sideways to suit the screen. One component sets a viewport's offset a single time
 * at the start. The other recomputes its object's position on enabling and in each late pass, from
 * how far the camera's viewport hangs over the left or right edge; if it found an element at the
 * start, it first derives the largest offset from that.
 */
#include "ui/framework/viewport/UIViewportOffset.h"

#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/viewport/UIViewport3D.h"

void UIViewportOffset::WhenStarted()
{
    auto& viewport = Helper::GetOrAddComponent<UIViewport3D>(GetSceneObject());
    // With 1.72 on a 1920 x 1080 screen, x is about 3.06.
    viewport.SetOffset({offsetXMultiplier * float(Screen::width) / float(Screen::height), viewport.GetOffset().y});
}

void OffsetXInClippedViewport::WhenStarted()
{
    if (calcMaxOffset)
        element = GetSceneObject().GetComponentInParent<UIElement>(true);
}

float OffsetXInClippedViewport::ComputeMaxOffset() const
{
    const auto* viewport = element->GetSceneObject().GetComponentInChildren<UIViewport3D>();
    const Camera* view = viewport ? viewport->GetViewCamera() : nullptr;
    const Size size = element->GetRenderSize();
    if (!view || size.height <= 0)
        return maxOffset;
    const auto children = GetTransform().GetChildren();
    const auto active = std::ranges::find_if(children, [](const Transform* child) { return child->GetSceneObject().IsActive(); });
    const Transform* tracked = trackTransform ? trackTransform.Get() : active != children.end() ? *active : nullptr;
    const float distance = tracked ? tracked->GetPosition().z - view->GetTransform().GetPosition().z : 1;
    // Dividing by 360 rather than 180 gives half the angle in radians.
    const float halfHeight = std::tan(view->fieldOfView * std::numbers::pi_v<float> / 360) * distance;
    // At 90 degrees, a distance of 100, an element of 200 x 100 and a scalar of 2, this is -100.
    return -halfHeight * size.width / size.height / UIManager::GetDefinitionScalar();
}

void OffsetXInClippedViewport::SetPos()
{
    if (element)
        maxOffset = ComputeMaxOffset();
    if (!camera)
        return;
    const Rect view = camera->viewport;
    const float width = previousWidth > 0 ? previousWidth : view.width;
    previousWidth = view.width;
    float x = 0;
    // With x at -0.25 and a width of 0.5, half is left on the screen, so -120 yields -60. The same
    // overhang on the right yields 60. If both sides hang over, the left one decides.
    if (width > 0 && view.x < 0)
        x = Lerp(maxOffset, 0, view.GetRight() / width);
    else if (width > 0 && view.GetRight() > 1)
        x = Lerp(0, -maxOffset, (view.GetRight() - 1) / width);
    GetTransform().SetLocalPosition({x, 0, 0});
}

#include "ui/framework/viewport/UIViewportOffset.described.h"
