// XUIPanelSocialFoldout_News.h: the news as a page. The fold-out's own tab opens them in a ModalDialog_NewsView instead.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIPanelNews;

class XUIPanelSocialFoldout_News final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(XUIPanelSocialFoldout_News)

public:
    Task<> PopulateAsync() override;
    void Shutdown() override;

    Ref<XUIPanelNews> newsUI;

protected:
    void WhenBound() override;

private:
    bool isPopulated = false; ///< since the fold-out has opened
};
