/*
 * Copies UIManager's definition scalar into a shader value, either in a renderer's own material or
 * through a UIBorder; each call writes it once, so a later change of the scalar needs another
 * call.
 */
#include "ui/render/UISetMaterialUIScale.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIBorder.h"

void UISetMaterialUIScale::SetMaterialScale()
{
    const auto* border = GetSceneObject().GetComponent<UIBorder>();
    if (border && border->GetAtlasOverrideMaterial())
        SetMaterialAlternateX();
}

void UISetMaterialUIScale::SetMaterialAlternate()
{
    auto* renderer = GetSceneObject().GetComponent<Renderer>();
    // Without a renderer there is no material, and the call does nothing.
    if (Material* material = renderer ? renderer->GetOwnMaterial() : nullptr)
        material->SetFloat("_UIScale", UIManager::GetDefinitionScalar());
}

void UISetMaterialUIScale::SetMaterialAlternateX()
{
    if (auto* border = GetSceneObject().GetComponent<UIBorder>())
        border->SetMaterialValue("_UIScale", UIManager::GetDefinitionScalar());
}

#include "ui/render/UISetMaterialUIScale.described.h"
