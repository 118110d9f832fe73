// Light.h: what light and air do to lit surfaces.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/GlobalState.h"
#include "engine/Math.h"

class LightProbes;
class Texture;

/// What scenes may hold. Those from Area on don't shine: only light maps show them.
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
    int cullingMask = -1; ///< a bit for each layer that it lights

    // Of points and spots. Those few shine from which the most light reaches the picture.
    float range = 10;     ///< in metres
    float spotAngle = 30; ///< the whole one, in degrees

    /// Only the sun throws shadows; hard and soft ones look alike.
    enum class ShadowType { None = 0, Hard = 1, Soft = 2 };
    enum class ShadowResolution { FromQualitySettings = -1, Low = 0, Medium = 1, High = 2, VeryHigh = 3 };
    ShadowType shadows = ShadowType::None;
    float shadowStrength = 1; ///< how much of the sun's light they take, from 0 to 1
    ShadowResolution shadowResolution = ShadowResolution::FromQualitySettings;
    /// How far a surface is lifted out of its own shadow: in metres towards the sun, and in pixels of the shadow along its normal.
    float shadowBias = 0.05f;
    float shadowNormalBias = 0.4f;

    // Only kept so far.
    enum class RenderMode { Auto = 0, ForcePixel = 1, ForceVertex = 2 };
    float bounceIntensity = 1;
    float shadowNearPlane = 0.2f;
    RenderMode renderMode = RenderMode::Auto;

    /// Only until one is enabled or disabled.
    static std::span<Light* const> GetEnabled();
    /// The strongest directional light for any of these layers, or null. Surfaces know no other than that of their layer.
    static const Light* GetSun(int layers = -1);
};

/// The look of the level as a whole.
struct RenderSettings {
    static inline Global<Color> ambientColor = Color{0.2f, 0.2f, 0.2f, 1};
    static inline Global<bool> fog = false;
    static inline Global<Color> fogColor = Color{0.5f, 0.5f, 0.5f, 1};
    /// In metres from the camera: there the fog begins, and there it hides everything.
    static inline Global<float> fogStart = 0.f;
    static inline Global<float> fogEnd = 300.f;
    static inline Global<float> shadowDistance = 80.f; ///< in metres from the camera
    /// What was worked out beforehand for a level. A renderer names its light map by the place here, and takes the nearest probe of all
    /// sets.
    static inline Global<std::vector<Ref<Texture>>> lightMaps;
    static inline Global<std::vector<Ref<LightProbes>>> lightProbes;
};
