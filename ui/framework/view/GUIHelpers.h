// GUIHelpers.h: labels that developers can read before any picture.
#pragma once

#include "engine/graphics/Overlay.h"

class GUIHelpers
{
public:
    /// With an outline of two pixels in the second colour. Like Overlay, for listeners to Overlay::drawing.
    static void OutlineGUIText(Vector2 upperLeft, std::string_view text, Color fg, Color bg, Overlay::TextStyle style);
};
