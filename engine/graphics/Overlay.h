// Overlay.h: pictures and texts over everything else.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Math.h"

class Texture;

/// For what must show without the game's own interface: splash, fades, message boxes. Positions are in pixels from the upper left
/// corner of the screen. Without a window nothing is drawn.
class Overlay
{
public:
    /// In each frame, after the cameras: here listeners draw, in the order in which they came.
    static inline Global<Event<void()>> drawing;

    static void Rectangle(Rect area, Color color, Texture* texture = nullptr);
    static void Line(Vector2 from, Vector2 to, Color color, float width = 1);

    struct TextStyle {
        int size; ///< of a letter, in pixels
        Color color = Color::white;
        bool bold = false;
    };
    /// Lines end at '\n' and are not broken otherwise.
    static void Text(std::string_view text, Vector2 upperLeft, const TextStyle& style);
    static Vector2 MeasureText(std::string_view text, const TextStyle& style);
};
