/*
 * Puts one material of the neighbouring renderer into another render queue, once.
 */
#include "ui/render/UIForceRenderqueue.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"

void UIForceRenderqueue::EachFrameLate()
{
    // Set before the checks below, so a missing renderer isn't looked for again.
    if (std::exchange(initialized, true))
        return;
    auto* renderer = GetSceneObject().GetComponent<Renderer>();
    // A negative index becomes a huge one and fails the range check.
    const auto index = std::size_t(materialIndex);
    if (!renderer || index >= renderer->materials.size())
        return;
    if (Material* material = makeUnique ? renderer->GetOwnMaterial(index) : renderer->materials[index].Get())
        material->SetQueue(queueIndex);
}

#include "ui/render/UIForceRenderqueue.described.h"
