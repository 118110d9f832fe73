/*
 * Leads a touch on the panel's button to the virtual OnClick, and passes the owner's calls to
 * install or remove handlers on to that button.
 */
#include "ui/widgets/panels/XUIPanelBase.h"

#include "ui/widgets/XUIButtonHelper.h"

XUIButtonHelper& XUIPanelBase::GetButton() const
{
    return GetSceneObject().RequireComponent<XUIButtonHelper>();
}

void XUIPanelBase::WhenBound()
{
    GetButton().SetEventHandler(Bind(this, [](XUIPanelBase& self, UIControl& /*button*/) { self.OnClick(); }));
}

void XUIPanelBase::InstallEventHandlers()
{
    GetButton().InstallEventHandlers();
}

void XUIPanelBase::RemoveEventHandlers()
{
    GetButton().RemoveEventHandlers();
}

#include "ui/widgets/panels/XUIPanelBase.described.h"
