#include "vfx/look/ShaderSwap.h"

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"

void ShaderSwap::EachFrame()
{
    if (materials.empty())
        return;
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
            for (Ref<Material>& shown : renderer->materials) {
                if (!shown)
                    continue;
                Material& copy = World::CreateAsset<Material>(*shown);
                const Shader* shader = copy.GetShader();
                if (Shader* other = shader ? Shader::Find(shader->GetName() + appendString) : nullptr)
                    copy.SetShader(other);
                shown = &copy;
                materials.emplace_back(&copy); // Beside those of earlier swaps, which hidden things may still show.
            }
        }
    }
}

void ShaderSwap::SetAlpha(float newAlpha)
{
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
