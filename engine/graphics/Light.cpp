/*
 * Lists the enabled lights in the order they were enabled, and picks the sun from them.
 */
#include "engine/graphics/Light.h"

namespace
{

Global<std::vector<Light*>> enabledLights;

} // namespace

void Light::WhenEnabled()
{
    enabledLights->push_back(this);
}

void Light::WhenDisabled()
{
    std::erase(*enabledLights, this);
}

std::span<Light* const> Light::GetEnabled()
{
    return *enabledLights;
}

const Light* Light::GetSun(int layers)
{
    const Light* sun = nullptr;
    for (const Light* light : *enabledLights) {
        // Only a greater intensity replaces the choice, so among equals the one enabled first
        // stays.
        if (light->type == LightType::Directional && (light->cullingMask & layers) && (!sun || light->intensity > sun->intensity))
            sun = light;
    }
    return sun;
}

#include "engine/graphics/Light.described.h"
