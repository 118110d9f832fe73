// WidgetGallery.h: shows each widget in all its states: ./play --scene Widgets.
//
// A page is a template in sample/templates/gallery/ whose top object has an XUIPanelPageBase, or a class of its own that derives from it.
// Pages.json beside them lists them, and the tabs are called as they are there.
#pragma once

#include "ui/framework/lookup/Widget.h"

class PageHost;
class UIGrid;
class XUITabBar;

class WidgetGallery final : public Widget
{
    REFLECTED_OBJECT(WidgetGallery)

public:
    Ref<XUITabBar> tabBarPages;
    Ref<UIGrid> uiGridPages;

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    void ShowPage(int index);

    std::shared_ptr<PageHost> pages;
};
