// SafeUI.h: changes elements that a template may lack. Null is ignored by all of these.
#pragma once

#include "ui/framework/element/UIElement.h"

/// Marks a field whose element may be missing.
struct SafeUIAttribute {
    REFLECTED(SafeUIAttribute)

    std::string uiObject; ///< the name of its object
};

class UIBorder;
class UIImage;
class UITextBlock;

namespace SafeUI
{

void SetActive(UIElement* ui, bool isActive);
void SetVisibility(UIElement* ui, UIElement::VisibilityType visibility);

void SetText(UITextBlock* textBlock, const std::string& text);
/// An empty one gives up its place.
void ShowText(UITextBlock* textBlock, const std::string& text);
/// Of whatever atlas has it.
void SetSprite(UIImage* image, const std::string& sprite);
void SetColour(UIBorder* border, Color colour);
void SetColour(UIImage* image, Color colour);
void SetColour(UITextBlock* textBlock, Color colour);

// The same colours: of the vertices or of the letters. Elements of other classes are left alone.

void SetColourGeneric(UIElement* ui, Color colour);
void SetAlphaGeneric(UIElement* ui, float alpha);
/// Its alpha stays.
void SetRGBGeneric(UIElement* ui, Color rgb);

} // namespace SafeUI
