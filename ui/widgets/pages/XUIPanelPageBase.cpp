/*
 * The default preparation of a page finishes without waiting for anything.
 */
#include "ui/widgets/pages/XUIPanelPageBase.h"

Task<> XUIPanelPageBase::PopulateAsync()
{
    co_return;
}

#include "ui/widgets/pages/XUIPanelPageBase.described.h"
