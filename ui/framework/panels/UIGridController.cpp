/*
 * Finds the element of go when enabled, so a later go counts from the next enabling, and sets its
 * offset in each frame.
 */
#include "ui/framework/panels/UIGridController.h"

void UIGridController::WhenEnabled()
{
    if (go)
        uiElementThis = go->GetComponent<UIElement>();
}

void UIGridController::EachFrame()
{
    if (uiElementThis)
        uiElementThis->SetOffset({OffsetX, OffsetY});
}

#include "ui/framework/panels/UIGridController.described.h"
