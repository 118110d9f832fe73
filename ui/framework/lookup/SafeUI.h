// SafeUI.h: changes elements that a template may lack. Null is ignored by all of these.
#pragma once

#include "ui/framework/element/UIElement.h"

/// Marks a field whose element may be missing.
struct SafeUIAttribute {
    REFLECTED(SafeUIAttribute)

    std::string uiObject; ///< the name of its object
};

namespace SafeUI
{

void SetActive(UIElement* ui, bool isActive);
void SetVisibility(UIElement* ui, UIElement::VisibilityType visibility);

// The colour of a border's or image's vertices. Elements of other classes are left alone.

void SetColourGeneric(UIElement* ui, Color colour);
void SetAlphaGeneric(UIElement* ui, float alpha);
/// Its alpha stays.
void SetRGBGeneric(UIElement* ui, Color rgb);

} // namespace SafeUI
