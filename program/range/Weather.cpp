/*
 * Writes its colours and range of sight into the global render settings when enabled.
 */
#include "program/range/Weather.h"

#include "engine/graphics/Light.h"

void Weather::WhenEnabled()
{
    RenderSettings::ambientColor = shade;
    RenderSettings::fog = true;
    RenderSettings::fogColor = haze;
    RenderSettings::fogEnd = sight;
}

#include "program/range/Weather.described.h"
