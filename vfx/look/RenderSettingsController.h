// RenderSettingsController.h: the light and the air of a level.
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class CubeTexture;
class Light;

/// Stands in the level. What it says holds from when it is enabled, and is looked up anew for each mission.
class RenderSettingsController final : public Component
{
    REFLECTED_OBJECT(RenderSettingsController)

public:
    /// What a mission, or a single stage of it, changes.
    struct EnvironmentSettings {
        REFLECTED(EnvironmentSettings)

        /// As the engine's fog and the light are now.
        static EnvironmentSettings FromLight(const Light& light);

        std::string missionHash;
        std::string stageHash; ///< empty for all stages
        bool fog = false;
        Color fogColor = Color::black;
        float fogStartDistance = 0;
        float fogEndDistance = 300;
        Quaternion lightRotation;
        Color lightColor;
        float lightIntensity = 0;
        Color shClamp{0.2f, 0.2f, 0.2f, 1};      ///< only kept: that of the level holds
        Color shadowColor{0.5f, 0.5f, 0.5f, 1};  ///< the same
        float cameraFarClip = 1500;              ///< in metres; 0 keeps that of the level
        Color characterAmbient = defaultAmbient; ///< without red, that of the level holds
        Color characterDirectional = defaultDirectional;
    };

    static constexpr Color defaultAmbient{60 / 255.f, 70 / 255.f, 80 / 255.f, 1};
    static constexpr Color defaultDirectional{150 / 255.f, 140 / 255.f, 130 / 255.f, 1};

    void WhenEnabled() override;
    void WhenDisabled() override;

    /// The level's main light, or null.
    Light* GetLight() const;

    bool fog = false;
    Color fogColor = Color::black; ///< also fills the background
    float fogStartDistance = 0;    ///< in metres
    float fogEndDistance = 300;
    Ref<Transform> lightTransform;
    Quaternion lightRotation;
    Color lightColor;
    Color shClamp{0.2f, 0.2f, 0.2f, 1};     ///< the least ambient light
    Color shadowColor{0.5f, 0.5f, 0.5f, 1}; ///< what of the sun's light a shadow lets through
    float lightIntensity = 0;
    float cameraFarClip = 1500; ///< in metres; 0 keeps that of the camera
    /// Figures have light of their own, which is used at double strength.
    Color characterAmbient = defaultAmbient;
    Color characterDirectional = defaultDirectional;
    bool vertexBakeSH = false; ///< whether the colours of vertices say how much ambient light reaches them
    Ref<CubeTexture> environmentCubemap;
    Ref<CubeTexture> weaponCubemap;
    std::vector<EnvironmentSettings> stages; ///< the first that fits holds
};
