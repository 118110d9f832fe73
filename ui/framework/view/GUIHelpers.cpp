/*
 * Draws the text over sixteen shifted copies of itself, which form the outline, so the copy in
 * `fg` has to come last.
 */
#include "ui/framework/view/GUIHelpers.h"

void GUIHelpers::OutlineGUIText(Vector2 upperLeft, std::string_view text, Color fg, Color bg, Overlay::TextStyle style)
{
    style.color = bg;
    for (int y = -2; y <= 2; ++y)
        for (int x = -2; x <= 2; ++x)
            if (std::max(std::abs(x), std::abs(y)) == 2)
                Overlay::Text(text, upperLeft + Vector2{float(x), float(y)}, style);
    style.color = fg;
    Overlay::Text(text, upperLeft, style);
}
