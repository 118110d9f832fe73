/*
 * Switches the progress image between two palette colours and finds the XUIButtonHelper on the
 * same scene object; binding sets the off colour first.
 */
#include "ui/widgets/buttons/XUIButtonMetaGameThermal.h"

#include "ui/render/UIImage.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

XUIButtonHelper& XUIButtonMetaGameThermal::GetButton() const
{
    return GetSceneObject().RequireComponent<XUIButtonHelper>();
}

void XUIButtonMetaGameThermal::SetState(bool isActivated)
{
    SafeUI::SetColour(uiImageProgress, isActivated ? UIPalette::cHudBlue : UIPalette::cGyL);
}

#include "ui/widgets/buttons/XUIButtonMetaGameThermal.described.h"
