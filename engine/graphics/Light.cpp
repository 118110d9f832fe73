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

const Light* Light::GetStrongest()
{
    const Light* strongest = nullptr;
    for (const Light* light : *enabledLights) {
        if (light->type == LightType::Directional && (!strongest || light->intensity > strongest->intensity))
            strongest = light;
    }
    return strongest;
}

#include "engine/graphics/Light.described.h"
