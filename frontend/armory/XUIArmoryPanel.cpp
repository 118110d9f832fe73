/*
 * Gives panels their default way to come and go, by collapsing the element on their own object,
 * and their access to the screen.
 */
#include "frontend/armory/XUIArmoryPanel.h"

#include "frontend/armory/MenuMode_Armory.h"
#include "ui/framework/element/UIElement.h"

void XUIArmoryPanel::Show(bool show)
{
    using enum UIElement::VisibilityType;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(show ? Visible : Collapsed);
}

MenuMode_Armory& XUIArmoryPanel::GetScreen()
{
    // There is no instance once the screen is gone, so code that resumes after a wait asks for it
    // and checks for null.
    return *MenuMode_Armory::GetInstance();
}

#include "frontend/armory/XUIArmoryPanel.described.h"
