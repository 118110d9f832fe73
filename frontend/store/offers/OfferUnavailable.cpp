/*
 * Compares the number of children of the enclosing stack panel with four in each frame, and shows
 * or collapses its own element; until both are found, nothing is changed.
 */
#include "frontend/store/offers/OfferUnavailable.h"

#include "engine/SceneObject.h"
#include "ui/framework/panels/UIStackPanel.h"

using enum UIElement::VisibilityType;

void OfferUnavailable::WhenStarted()
{
    element = GetSceneObject().GetComponent<UIElement>();
    stackPanel = GetSceneObject().GetComponentInParent<UIStackPanel>();
}

void OfferUnavailable::EachFrame()
{
    constexpr std::size_t enough = 4;
    if (element && stackPanel)
        element->SetVisibility(stackPanel->GetChildren().size() < enough ? Visible : Collapsed);
}

#include "frontend/store/offers/OfferUnavailable.described.h"
