// ShaderSwap.h: lets things fade that are usually solid.
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class Material;

/// Gives the things below its roots materials of their own, with the shaders that end with another name: "Lit" becomes
/// "LitTwoPassTransparent". Then they fade as one.
class ShaderSwap final : public Component
{
    REFLECTED_OBJECT(ShaderSwap)

public:
    void EachFrame() override;

    void AddObjectRoot(SceneObject& object) { objectRoots.emplace_back(&object); }
    CALLABLE void Swap();
    CALLABLE void SetAlpha(float newAlpha);
    /// The materials end, and the roots are forgotten: what they show can't be seen until it gets other materials.
    CALLABLE void ClearSwapper();

    std::string appendString = "TwoPassTransparent";
    std::vector<Ref<Material>> materials; ///< of its own
    float alpha = 1;                      ///< of all of them; may be animated
    float prevAlpha = 1;
    std::vector<Ref<SceneObject>> objectRoots;
    /// The camera that shows them, if it is to be moved with them.
    Ref<SceneObject> camTransform;
    Vector3 camPosition;
    Vector3 camRotation; ///< in degrees
    bool useRotation = false;
};
