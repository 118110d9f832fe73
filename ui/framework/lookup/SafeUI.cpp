/*
 * Sets the state, text, sprite or colour of elements that may be null. Every colour setter ends in
 * ChangeColour, which finds out the element's class and hands its present colour to a function
 * that returns the new one.
 */
#include "ui/framework/lookup/SafeUI.h"

#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

/// Gives the element what the function makes of its colour.
template<class Change>
void ChangeColour(UIElement* ui, Change change)
{
    if (auto* border = CastTo<UIBorder>(ui))
        border->SetVertexColour(change(border->GetVertexColour()));
    else if (auto* image = CastTo<UIImage>(ui))
        image->SetVertexColour(change(image->GetVertexColour()));
    else if (auto* textBlock = CastTo<UITextBlock>(ui))
        textBlock->SetFontColour(change(textBlock->GetFontColour()));
}

} // namespace

void SafeUI::SetActive(UIElement* ui, bool isActive)
{
    if (ui)
        ui->GetSceneObject().SetActive(isActive);
}

void SafeUI::SetVisibility(UIElement* ui, UIElement::VisibilityType visibility)
{
    if (ui)
        ui->SetVisibility(visibility);
}

void SafeUI::SetText(UITextBlock* textBlock, const std::string& text)
{
    if (textBlock)
        textBlock->SetText(text);
}

void SafeUI::ShowText(UITextBlock* textBlock, const std::string& text)
{
    SetText(textBlock, text);
    // Both calls check for null themselves. An empty text is set, too, so the old one isn't left
    // in the collapsed block.
    SetVisibility(textBlock, text.empty() ? UIElement::VisibilityType::Collapsed : UIElement::VisibilityType::Visible);
}

void SafeUI::SetSprite(UIImage* image, const std::string& sprite)
{
    // Leaves early, so that no atlas is searched for an image that isn't there.
    if (!image)
        return;
    image->SetAtlas(UIAtlas::FindWithSprite(sprite));
    image->SetAtlasSprite(sprite);
}

void SafeUI::SetColour(UIBorder* border, Color colour)
{
    SetColourGeneric(border, colour);
}

void SafeUI::SetColour(UIImage* image, Color colour)
{
    SetColourGeneric(image, colour);
}

void SafeUI::SetColour(UITextBlock* textBlock, Color colour)
{
    SetColourGeneric(textBlock, colour);
}

void SafeUI::SetColourGeneric(UIElement* ui, Color colour)
{
    ChangeColour(ui, [colour](Color) { return colour; });
}

void SafeUI::SetAlphaGeneric(UIElement* ui, float alpha)
{
    ChangeColour(ui, [alpha](Color colour) { return Color{colour.r, colour.g, colour.b, alpha}; });
}

void SafeUI::SetRGBGeneric(UIElement* ui, Color rgb)
{
    // The alpha of rgb is ignored: {1, 0, 0, 1} on a colour with alpha 0.5 gives {1, 0, 0, 0.5}.
    ChangeColour(ui, [rgb](Color colour) { return Color{rgb.r, rgb.g, rgb.b, colour.a}; });
}

#include "ui/framework/lookup/SafeUI.described.h"
