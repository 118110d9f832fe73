/*
 * Hands a level's light and fog to RenderTargetManager while the component is enabled, and can
 * capture the present look as settings for a stage.
 */
#include "vfx/look/RenderSettingsController.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Texture.h"
#include "vfx/look/RenderTargetManager.h"

RenderSettingsController::EnvironmentSettings RenderSettingsController::EnvironmentSettings::FromLight(const Light& light)
{
    // The hashes stay empty, and an entry without a missionHash fits no mission until somebody
    // fills it in. Far clip, shadow and character colours keep their defaults, as they aren't read
    // from the scene.
    EnvironmentSettings settings;
    settings.fog = RenderSettings::fog;
    settings.fogColor = RenderSettings::fogColor;
    settings.fogStartDistance = RenderSettings::fogStart;
    settings.fogEndDistance = RenderSettings::fogEnd;
    settings.lightRotation = light.GetTransform().GetRotation();
    settings.lightColor = light.color;
    settings.lightIntensity = light.intensity;
    return settings;
}

void RenderSettingsController::WhenEnabled()
{
    // Has to come first: the two calls below are given no controller and work with the registered
    // one.
    RenderTargetManager::SetRenderSettingsController(this);
    RenderTargetManager::SetGlobalRenderSettingsForMission();
    RenderTargetManager::SetRenderSettingsForMission();
}

void RenderSettingsController::WhenDisabled()
{
    if (RenderTargetManager::GetRenderSettingsController() == this) // The next level may be there already.
        RenderTargetManager::RenderSettingsControllerDisabled();
}

Light* RenderSettingsController::GetLight() const
{
    return lightTransform ? lightTransform->GetSceneObject().GetComponent<Light>() : nullptr;
}

#include "vfx/look/RenderSettingsController.described.h"
