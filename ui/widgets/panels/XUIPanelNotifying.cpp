/*
 * Adds an optional badge to a touchable panel, and lets the owner set a click handler along with a
 * number.
 */
#include "ui/widgets/panels/XUIPanelNotifying.h"

#include "ui/framework/controls/UIButton.h"

void XUIPanelNotifying::WhenBound()
{
    XUIPanelBase::WhenBound();
    // A template may lack the badge, and then showing and hiding it do nothing.
    if (notificationWidget)
        notificationWidget->Hide(true);
}

void XUIPanelNotifying::SetEventHandler(XUIButtonHelper::Handler onClick, std::int32_t userData)
{
    // Stored before the handler is set, so the handler finds the number there.
    GetButton().GetUIButton()->UserData = userData;
    GetButton().SetEventHandler(std::move(onClick));
}

void XUIPanelNotifying::ShowNotifyWidget(std::int64_t count, XUINotifyIcon::Badge badge, bool showActualCount)
{
    if (notificationWidget)
        notificationWidget->Show(count, badge, {.showActualCount = showActualCount});
}

void XUIPanelNotifying::HideNotifyWidget()
{
    if (notificationWidget)
        notificationWidget->Hide(false);
}

#include "ui/widgets/panels/XUIPanelNotifying.described.h"
