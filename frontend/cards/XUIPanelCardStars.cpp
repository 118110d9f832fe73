/*
 * Lights the first stars of a row, darkens or collapses the rest, and makes the row itself
 * visible.
 */
#include "frontend/cards/XUIPanelCardStars.h"

#include "ui/render/UIImage.h"
#include "ui/text/UIPalette.h"

void XUIPanelCardStars::Show(int stars, bool hideUnused) const
{
    constexpr Color colourGreyed{0, 0, 0, 64 / 255.f};

    // Runs over the images and not up to the count, so a count above their number lights them all,
    // and 0 or less lights none.
    for (int i = 0; i < std::ssize(uiImageStars); ++i) {
        UIImage& star = *uiImageStars[std::size_t(i)];
        star.SetVertexColour(i < stars ? UIPalette::cW : colourGreyed);
        star.SetVisibility(i >= stars && hideUnused ? UIElement::VisibilityType::Collapsed : UIElement::VisibilityType::Visible);
    }
    SetVisibility(UIElement::VisibilityType::Visible);
}

void XUIPanelCardStars::SetVisibility(UIElement::VisibilityType visibility) const
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), visibility);
}

#include "frontend/cards/XUIPanelCardStars.described.h"
