// FigureShaderControllers.h: small components that tell the shader of figures how they are lit, and where they were hit.
#pragma once

#include <vector>

#include "core/ObjectPool.h"
#include "engine/Math.h"

class Camera;
class Material;

/// Lights all figures of its scene in their own way, whatever the level says.
class CharacterShaderController final : public Component
{
    REFLECTED_OBJECT(CharacterShaderController)

public:
    // From the figure to the light, as the camera sees it: to the right, up and ahead. Any length
    Vector3 playerRimDir{0.2f, 0, 0.4f};
    Vector3 playerSpecDir{-0.6f, 0, -0.2f};
    Vector3 playerUISpecDir{-0.3f, 0, -0.2f}; ///< for figures in menus

    Color playerRimColor{0.1f, 0.1f, 0.1f, 1};
    Color playerDirectionalColor{0.25f, 0.25f, 0.25f, 1};
    Color playerAmbientColor{0.7f, 0.7f, 0.7f, 1};

    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;
    /// The next level's figures are lit as that one says.
    void WhenDestroyed() override;

private:
    void BeforeDrawing(Camera& camera);
};

/// On the effect of a hit: a spot on the figure grows around it, and ends with it.
class BloodShaderController final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(BloodShaderController)

public:
    TRANSIENT std::vector<Ref<Material>> materials; ///< the figure's own
    TRANSIENT float time = 0;                       ///< in seconds
    float startDecalSize = 0.5f;                    ///< the diameter in metres
    float maxDecalSize = 0.15f;                     ///< how much it grows, in as many seconds

    void SetSkinMaterials(std::vector<Ref<Material>> skinMaterials);
    void ClearSkinMaterials();

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override { ClearSkinMaterials(); }
    void PoolObject_OnDestroy() override;
};
