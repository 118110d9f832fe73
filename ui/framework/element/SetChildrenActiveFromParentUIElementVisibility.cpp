/*
 * Carries an element's own visibility over to the objects below this one, once at the start and
 * then in each frame that finds it changed.
 */
#include "ui/framework/element/SetChildrenActiveFromParentUIElementVisibility.h"

void SetChildrenActiveFromParentUIElementVisibility::WhenStarted()
{
    parent = GetSceneObject().GetComponentInParent<UIElement>(true);
    // Without an element, visibility stays Visible and the children are switched on.
    if (parent)
        visibility = parent->GetVisibility();
    UpdateActiveState();
}

void SetChildrenActiveFromParentUIElementVisibility::EachFrame()
{
    if (!parent || parent->GetVisibility() == visibility)
        return;
    visibility = parent->GetVisibility();
    UpdateActiveState();
}

void SetChildrenActiveFromParentUIElementVisibility::UpdateActiveState()
{
    const auto below = GetTransform().GetChildren();
    // Copied first, because switching an object may run code that changes the list of children.
    for (Transform* child : std::vector(below.begin(), below.end()))
        child->GetSceneObject().SetActive(visibility == UIElement::VisibilityType::Visible);
}

#include "ui/framework/element/SetChildrenActiveFromParentUIElementVisibility.described.h"
