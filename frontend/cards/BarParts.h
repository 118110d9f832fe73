// BarParts.h: what the bars at the bottom of screens have in common. They slide in from below to take turns, and their filled part glows.
//
// A template may lack the positioner, which is what slides, and any glow: null is ignored.
#pragma once

#include <initializer_list>

class UIBorder;
class UIElement;

namespace BarParts
{

void StartSlide(UIElement* positioner, bool toVisible);
/// At once, which ends a slide.
void SetSlide(UIElement* positioner, bool visible);
bool IsSliding(const UIElement* positioner);
/// At least half way.
bool IsSlidIn(const UIElement* positioner);

/// What glows over the filled part.
class Glow
{
public:
    /// In each frame. Only what has room for its borders and margins in that part, as it was last laid out, shows.
    void Follow(const UIElement& filled, std::initializer_list<UIBorder*> borders);

private:
    float width = -1; ///< of the filled part, in pixels
};

} // namespace BarParts
