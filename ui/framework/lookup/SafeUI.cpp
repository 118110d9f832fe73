#include "ui/framework/lookup/SafeUI.h"

#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"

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
    ChangeColour(ui, [rgb](Color colour) { return Color{rgb.r, rgb.g, rgb.b, colour.a}; });
}

#include "ui/framework/lookup/SafeUI.described.h"
