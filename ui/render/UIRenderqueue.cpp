/*
 * Gathers the UIElements of its subtree once, in its first late frame, and from then on writes a
 * sorting order to their renderers in each late frame.
 */
#include "ui/render/UIRenderqueue.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Renderer.h"
#include "ui/framework/element/UIElement.h"

void UIRenderqueue::EachFrameLate()
{
    if (!std::exchange(initialized, true))
        GetSceneObject().VisitSubtree([&](const SceneObject& object) {
            if (auto* element = object.GetComponent<UIElement>())
                childElements.push_back(element);
        });
    constexpr Vector3 viewer{0, 0, -1200};
    constexpr float afterOthers = 300;
    const Transform& transform = GetTransform();
    // Is 1 when the object faces straight away from the viewer: a z-index of 7 then gives 307. At
    // 0.5 it gives 304, as 303.5 is rounded up.
    const float facing = Dot(transform.GetForward(), Normalize(transform.GetLocalPosition() - viewer));
    for (const Ref<UIElement>& element : childElements)
        if (auto* renderer = element ? element->GetSceneObject().GetComponent<Renderer>() : nullptr)
            renderer->sortingOrder = int(std::ceil(std::abs(facing * float(element->GetZIndex())) + afterOthers));
}

#include "ui/render/UIRenderqueue.described.h"
