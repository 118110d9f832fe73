// Weather.h: what the air does to the light.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Weather : public Component
{
    REFLECTED_OBJECT(Weather)

public:
    Color shade = Color::black; ///< the light where the sun doesn't reach
    Color haze = Color::white;
    float sight = 100; ///< in metres, where the haze hides everything

    void WhenEnabled() override;
};
