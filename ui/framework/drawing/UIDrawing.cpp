/*
 * Puts an element's mesh and its share of a material onto the mesh components that UIManager
 * obtains for it. A build runs Begin, then ShowMaterial and ShowOwnValues, which do nothing while
 * there is no mesh. End gives up both, and also runs when the element is disabled or cleaned up.
 */
#include "ui/framework/drawing/UIDrawing.h"

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIManager.h"

bool UIDrawing::CanBeSeen(UIClipper::ClipStatus status) const
{
    return status != UIClipper::ClipStatus::Total && element.ReadFlag(UIElement::CoreFlags::ActiveInHierarchy) &&
           element.GetIsVisibleInHierarchy();
}

Mesh& UIDrawing::Begin(bool castsShadows, bool receivesShadows)
{
    if (!mesh) {
        mesh = &World::CreateAsset<Mesh>();
        mesh->MarkDynamic();
    }
    UIManager::ObtainMeshFilter(element).mesh = mesh;
    auto& obtained = UIManager::ObtainMeshRenderer(element);
    // ShowMaterial sets nothing if the share already has the look, so a share kept across a change
    // of renderer would leave the new one without its material.
    if (renderer != &obtained)
        material.Release(); // So that the new one gets it.
    renderer = &obtained;
    renderer->SetCastShadows(castsShadows);
    renderer->receiveShadows = receivesShadows;
    return *mesh;
}

void UIDrawing::End()
{
    material.Release();
    World::DestroyImmediate(mesh);
    mesh = nullptr;
}

Material* UIDrawing::ShowMaterial(const UIMaterial::Look& look)
{
    if (!mesh || !renderer)
        return nullptr;
    if (!material.Has(look)) // Otherwise somebody else may have put a material of his own into the renderer.
        renderer->SetMaterial(material.Take(look));
    return material.Get();
}

MeshRenderer* UIDrawing::ShowOwnValues()
{
    if (!mesh || !renderer)
        return nullptr;
    renderer->ownValues = ownValues;
    return renderer;
}

void UIDrawing::WhenEnabled()
{
    UIManager::CancelMeshComponentDestruction(element);
    // WhenDisabled had the mesh destroyed, so the element must be built again and not just placed.
    element.Invalidate(UIElement::InvalidateFlags::Render | UIElement::InvalidateFlags::Mesh);
}

void UIDrawing::WhenDisabled()
{
    UIManager::ReleaseMeshInfo(element, false);
    End();
}

void UIDrawing::ForceCleanup()
{
    UIManager::ReleaseMeshInfo(element, true);
    End();
}
