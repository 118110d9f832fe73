// BarParts.h: what the bars at the bottom of screens have in common. They slide in from below to take turns, and their filled part glows.
//
// A template may lack the positioner, which is what slides, and any glow: null is ignored.
#pragma once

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

/// Only if the filled part, as it was last laid out, has room for the glow's borders and margins.
void ShowGlow(UIBorder* glow, const UIElement& filled);

} // namespace BarParts
