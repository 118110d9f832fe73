// UIColourizer.h: colours by name that belong to a scene object.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class UIColourizer final : public Component
{
    REFLECTED_OBJECT(UIColourizer)

public:
    struct Colourizer {
        REFLECTED(Colourizer)

        std::string name;
        std::vector<Color> colours;
    };

    TRANSIENT std::vector<Colourizer> colours;
};
