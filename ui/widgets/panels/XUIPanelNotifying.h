// XUIPanelNotifying.h: the base of large panels with a badge that tells how much is new behind them.
#pragma once

#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/panels/XUIPanelBase.h"

class XUIPanelNotifying : public XUIPanelBase
{
    REFLECTED_OBJECT(XUIPanelNotifying)

public:
    /// The button that is touched has the number as its UserData.
    void SetEventHandler(XUIButtonHelper::Handler onClick, std::int32_t userData = 0);

    void ShowNotifyWidget(std::int64_t count, XUINotifyIcon::Badge badge, bool showActualCount);
    void HideNotifyWidget();

    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notificationWidget;

protected:
    void WhenBound() override;
};
