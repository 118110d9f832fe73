// ShadowController.h: who throws and receives shadows in a level.
#pragma once

#include <string>

#include "engine/Map.h"
#include "engine/graphics/Renderer.h"

class Material;

/// When it starts, it sets up all renderers below it.
class ShadowController final : public Component
{
    REFLECTED_OBJECT(ShadowController)

public:
    void WhenStarted() override;
    void WhenDestroyed() override;

    Renderer::ShadowCastingMode castShadows = Renderer::ShadowCastingMode::Off;
    bool receiveShadows = false;
    bool torchLevel = false; ///< gives them the variants of their shaders that end with "Spot"

private:
    void LightByTorch(Ref<Material>& shown);

    Map<std::string, Ref<Material>> spotMaterials; ///< by the names of those that they replace
};

/// Marks a renderer that receives shadows when the others don't, and the other way round.
class ShadowControllerOverride final : public Component
{
    REFLECTED_OBJECT(ShadowControllerOverride)
};

/// Beside a light: it throws shadows only where the device is fast enough.
class LightShadowController final : public Component
{
    REFLECTED_OBJECT(LightShadowController)

public:
    void WhenEnabled() override;
};
