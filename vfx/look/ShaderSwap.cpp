/*
 * Replaces the materials below the roots by own ones with a see-through shader and fades them
 * together. Roots are added first, then Swap fills the list that EachFrame, SetAlpha and
 * ClearSwapper work on. While that list is empty, EachFrame does nothing, not even move the
 * camera.
 */
#include "vfx/look/ShaderSwap.h"

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"

void ShaderSwap::EachFrame()
{
    if (materials.empty())
        return;
    // Catches an alpha that was written straight into the field, as an animation does.
    if (alpha != prevAlpha)
        SetAlpha(alpha);
    if (!camTransform)
        return;
    camTransform->GetTransform().SetLocalPosition(camPosition);
    if (useRotation)
        camTransform->GetTransform().SetLocalRotation(Quaternion::Euler(camRotation.x, camRotation.y, camRotation.z));
}

void ShaderSwap::Swap()
{
    for (const Ref<SceneObject>& root : objectRoots) {
        if (!root)
            continue;
        for (Renderer* renderer : root->GetComponentsInChildren<Renderer>()) {
            for (std::size_t part = 0; part < renderer->materials.size(); ++part) {
                // It ends with the renderer, if nobody clears this before.
                Material* own = renderer->GetOwnMaterial(part);
                if (!own)
                    continue;
                const Shader* shader = own->GetShader();
                // Without such a variant the material keeps its shader, but is still listed, so it
                // gets the alpha and is destroyed with the rest.
                if (Shader* other = shader ? Shader::Find(shader->GetName() + appendString) : nullptr)
                    own->SetShader(other);
                materials.emplace_back(own); // Beside those of earlier swaps, which hidden things may still show.
            }
        }
    }
}

void ShaderSwap::SetAlpha(float newAlpha)
{
    // Setting both keeps EachFrame from doing the same work again.
    alpha = prevAlpha = newAlpha;
    for (Material* material : materials) {
        if (material)
            material->SetFloat("_Alpha", newAlpha);
    }
}

void ShaderSwap::ClearSwapper()
{
    for (Material* material : materials)
        World::Destroy(material);
    materials.clear();
    objectRoots.clear();
}

#include "vfx/look/ShaderSwap.described.h"
