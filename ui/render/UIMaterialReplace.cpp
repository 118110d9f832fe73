/*
 * Puts replacementMaterial on the renderer of the same object, late in each frame, and hands it
 * the texture of the material it displaces. Without a renderer, a shown material or a replacement
 * it does nothing.
 */
#include "ui/render/UIMaterialReplace.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"

void UIMaterialReplace::EachFrameLate()
{
    static const PropertyId mainTexture = "_MainTex";
    auto* renderer = GetSceneObject().GetComponent<Renderer>();
    const Material* shown = renderer ? renderer->GetMaterial() : nullptr;
    if (!shown || !replacementMaterial)
        return;
    if (shown != replacementMaterial) { // Elements take a new material now and then.
        // Read before the swap, since afterwards the renderer only knows the replacement. In later
        // frames the remembered texture is used.
        texture = shown->GetTexture(mainTexture);
        renderer->SetMaterial(replacementMaterial);
    }
    // Others may show the same material with another texture.
    renderer->ownValues.SetTexture(mainTexture, texture);
    renderer->ownValues.SetTextureScale(mainTexture, replacementMaterial->GetTextureScale(mainTexture));
    renderer->ownValues.SetTextureOffset(mainTexture, replacementMaterial->GetTextureOffset(mainTexture));
}

#include "ui/render/UIMaterialReplace.described.h"
