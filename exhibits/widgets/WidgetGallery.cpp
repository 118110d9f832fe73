/*
 * Connects a tab bar to the pages of a PageHost. WhenStarted must run before EachFrame or
 * ShowPage, since it creates the host they use.
 */
#include "exhibits/widgets/WidgetGallery.h"

#include <numeric>

#include "ui/framework/panels/UIGrid.h"
#include "ui/widgets/options/XUITabBar.h"
#include "ui/widgets/pages/PageHost.h"

void WidgetGallery::WhenStarted()
{
    pages = std::make_shared<PageHost>(uiGridPages->GetSceneObject());
    // Tab numbers are positions in the page list: three pages give 0, 1, 2. That is why ShowPage
    // can index the list without a check.
    std::vector<int> tabs(pages->GetPages().size());
    std::iota(tabs.begin(), tabs.end(), 0);
    for (const Ref<XUIPanelPageBase>& page : pages->GetPages())
        tabBarPages->buttonNames.push_back(page->GetName());
    tabBarPages->Setup(tabs, XUITabButton::Style::Primary, Bind<&WidgetGallery::ShowPage>(this));
    tabBarPages->SelectTab(0, true);
}

void WidgetGallery::ShowPage(int index)
{
    pages->Show(*pages->GetPages()[std::size_t(index)]);
}

void WidgetGallery::EachFrame()
{
    pages->Update();
}

void WidgetGallery::WhenDestroyed()
{
    // The host is missing if WhenStarted never ran.
    if (pages)
        pages->Close();
}

#include "exhibits/widgets/WidgetGallery.described.h"
