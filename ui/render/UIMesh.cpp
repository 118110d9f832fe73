/*
 * Ties ordinary renderers to an element: its visibility switches them on and off, and its scale
 * and that of the interface size them.
 */
#include "ui/render/UIMesh.h"

#include "core/ScratchList.h"
#include "engine/graphics/Renderer.h"
#include "ui/framework/root/UIManager.h"

const UIPropertyHandlers<UIMesh> UIMesh::propertyHandlers{
    {UIProperty::Visibility, [](UIMesh& mesh) { mesh.UpdateVisibility(); }},
};

void UIMesh::UpdateVisibility() const
{
    // Any visibility other than Visible switches them off.
    for (Renderer* renderer : GetComponentsInChildren<Renderer>(GetSceneObject()))
        renderer->SetEnabled(GetVisibility() == VisibilityType::Visible);
}

void UIMesh::WhenStarted()
{
    UpdateVisibility();
}

void UIMesh::RenderOverride()
{
    UIDecorator::RenderOverride();
    if (!ReadFlag(CoreFlags::RenderDirty))
        return;
    const float scalar = UIManager::GetDefinitionScalar();
    // Depth takes the scalar alone: a scale of (2, 3) and a scalar of 0.5 give (1, 1.5, 0.5).
    GetTransform().SetLocalScale({GetScale().x * scalar, GetScale().y * scalar, scalar});
}

#include "ui/render/UIMesh.described.h"
