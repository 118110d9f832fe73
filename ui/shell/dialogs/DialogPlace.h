// DialogPlace.h: puts small dialogs, such as tooltips and menus, beside the element that they are about.
#pragma once

#include <optional>

#include "engine/Math.h"

class UIElement;

/// On which side of that element a dialog stands.
enum class DialogLayout { AboveItem, BelowItem, LeftItem, RightItem, OnItem };

/// Moves the box, which stands in the upper left corner of its root, by its offset. It stays on the screen, beside notches and the like.
/// Without an element it's about a point, as parts of the screen from the upper left corner.
///
/// Returns by how far the middle of the box then misses that of the element, in layout units. Nothing while it isn't laid out yet.
std::optional<Vector2> PlaceBeside(const UIElement* element, Vector2 point, DialogLayout layout, UIElement& box);
