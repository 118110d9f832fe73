/*
 * Finds the card's element on its own object, which is required to have one.
 */
#include "ui/widgets/cards/XUIMiniCardBase.h"

#include "ui/framework/element/UIElement.h"

UIElement& XUIMiniCardBase::GetUIElement() const
{
    return GetSceneObject().RequireComponent<UIElement>();
}

#include "ui/widgets/cards/XUIMiniCardBase.described.h"
