/*
 * Places a model at an element's position in each late step of a frame and scales it evenly to the
 * largest size that fits the element.
 */
#include "ui/render/FitMeshToUIBounds.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/element/UIElement.h"

void FitMeshToUIBounds::EachFrameLate()
{
    const auto* filter = GO ? GO->GetComponent<MeshFilter>() : nullptr;
    if (!uielement || !filter || !filter->mesh)
        return;
    const Vector3 model = filter->mesh->GetBounds().GetSize();
    const Size element = uielement->GetRenderSize();
    // The tighter side decides: a model of 2 by 4 in an element of 100 by 100 could grow by 50 or
    // 25, and gets 25. A side without extent gives infinity and so sets no limit.
    const float scale = std::min(model.x > 0 ? element.width / model.x : INFINITY, model.y > 0 ? element.height / model.y : INFINITY);
    if (std::isinf(scale)) // There is nothing of it to be seen from the front.
        return;
    const Vector2 stretch = postApplyElementScale ? uielement->GetScale() : Vector2::one;
    GO->GetTransform().SetPosition(uielement->GetTransform().GetPosition());
    GO->GetTransform().SetLocalScale(Vector3{stretch.x, stretch.y, 1} * scale);
}

#include "ui/render/FitMeshToUIBounds.described.h"
