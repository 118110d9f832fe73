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
    const std::vector<Light*>& lights = enabledLights;
    const auto strongest = std::ranges::max_element(lights, {}, &Light::intensity);
    return strongest == lights.end() ? nullptr : *strongest;
}

#include "engine/graphics/Light.described.h"
