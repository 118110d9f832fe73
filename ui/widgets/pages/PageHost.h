// PageHost.h: shows one of several pages at a time.
//
//     pages = std::make_shared<PageHost>(elements.gridPages->GetSceneObject());
//     pages->Show(elements.pageOffers);
#pragma once

#include <memory>

#include "engine/Callback.h"
#include "engine/Task.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"

/// Its owner calls Update in each frame, and Close when its screen closes.
class PageHost final : public std::enable_shared_from_this<PageHost>
{
public:
    /// With the pages directly below the object. None shows yet.
    explicit PageHost(const SceneObject& parent);

    const std::vector<Ref<XUIPanelPageBase>>& GetPages() const { return pages; }
    /// The one that shows, or null.
    XUIPanelPageBase* GetPage() const { return page; }

    /// Shows the page once it's ready. The player waits, and still sees the present one. Of several calls meanwhile, the last one counts.
    /// If the page fails to get ready, everything stays as it is.
    void Show(XUIPanelPageBase& next);
    bool IsChanging() const { return change.IsRunning(); }
    void Update();
    void RefreshColours();
    /// None shows any more, and each is told that its screen closes.
    void Close();

    /// Another page shows.
    Callback<void(XUIPanelPageBase& page)> onChange;

private:
    Task<> Change(Ref<XUIPanelPageBase> next);
    /// Null for none.
    void Switch(XUIPanelPageBase* next);

    std::vector<Ref<XUIPanelPageBase>> pages;
    Ref<XUIPanelPageBase> page;
    TaskHandle change;
};
