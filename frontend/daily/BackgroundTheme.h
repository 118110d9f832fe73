// BackgroundTheme.h: lets the colours of a background change with what stands before it.
#pragma once

#include <vector>

#include "engine/Callback.h"
#include "engine/Math.h"

class SceneObject;

class BackgroundTheme
{
public:
    BackgroundTheme() = default;
    /// The colours that it has now are made for that one. They are those of its materials, its particles and its pictures.
    BackgroundTheme(const SceneObject& background, Color colour);
    /// From now on they are as far from this one as they were from the other, in hue, saturation and value.
    void Apply(Color colour) const;

    static Color Adjust(Color colour, Color from, Color to);

private:
    struct Part {
        Color original;
        Callback<void(Color colour)> set;
    };

    Color madeFor;
    std::vector<Part> parts;
};
