// Light.h: what light and air do to lit surfaces.
#pragma once

#include "engine/Component.h"
#include "engine/GlobalState.h"
#include "engine/Math.h"

/// What scenes may hold. Only directional ones shine so far.
enum class LightType { Spot = 0, Directional = 1, Point = 2, Area = 3, Rectangle = 3, Disc = 4 };

/// Directional light comes from behind the scene object and shines along its forward direction, everywhere alike.
class Light final : public Component
{
    REFLECTED_OBJECT(Light)

public:
    void WhenEnabled() override;
    void WhenDisabled() override;

    LightType type = LightType::Directional;
    Color color = Color::white;
    float intensity = 1;

    /// Surfaces are lit by one directional light, the strongest. Null if there is none.
    static const Light* GetStrongest();
};

/// The look of the level as a whole.
struct RenderSettings {
    static inline Global<Color> ambientColor = Color{0.2f, 0.2f, 0.2f, 1};
    static inline Global<bool> fog = false;
    static inline Global<Color> fogColor = Color{0.5f, 0.5f, 0.5f, 1};
    /// In metres along the view: there the fog begins, and there it hides everything.
    static inline Global<float> fogStart = 0.f;
    static inline Global<float> fogEnd = 300.f;
};
