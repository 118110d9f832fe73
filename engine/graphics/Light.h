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

    // Only kept so far.
    enum class ShadowType { None = 0, Hard = 1, Soft = 2 };
    enum class ShadowResolution { FromQualitySettings = -1, Low = 0, Medium = 1, High = 2, VeryHigh = 3 };
    enum class RenderMode { Auto = 0, ForcePixel = 1, ForceVertex = 2 };

    float range = 10;     ///< in metres
    float spotAngle = 30; ///< the whole one, in degrees
    float bounceIntensity = 1;
    int cullingMask = -1; ///< a bit for each layer that it lights
    ShadowType shadows = ShadowType::None;
    float shadowStrength = 1;
    ShadowResolution shadowResolution = ShadowResolution::FromQualitySettings;
    float shadowBias = 0.05f;
    float shadowNormalBias = 0.4f;
    float shadowNearPlane = 0.2f;
    RenderMode renderMode = RenderMode::Auto;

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
