/*
 * Switches between the pages of the options. WhenBound collects the pages that have a button into
 * the tabs, on which Populate and ShowPage then work, so it has to run before them. A click on a
 * tab's button leads to ShowPage.
 */
#include "frontend/settings/XUIPanelSettings.h"

#include "frontend/settings/Page_Community.h"
#include "frontend/settings/Page_Controls.h"
#include "frontend/settings/Page_Keys.h"
#include "frontend/settings/Page_Privacy.h"
#include "frontend/settings/Page_Settings.h"
#include "frontend/settings/Page_Support.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"

void XUIPanelSettings::WhenBound()
{
    for (const Tab& tab :
         {Tab{pageSettings.Get(), buttonSettings}, Tab{pageControls.Get(), buttonControls}, Tab{pageKeys.Get(), buttonKeys},
          Tab{pagePrivacy.Get(), buttonPrivacy}, Tab{pageCommunity.Get(), buttonCommunity}, Tab{pageSupport.Get(), buttonSupport}}) {
        // Templates may lack a page or its button. One without the other makes no tab, so the
        // loops below needn't check for null.
        if (!tab.page || !tab.button)
            continue;
        tabs.push_back(tab);
        tab.button->GetButton().WhenClicked(Bind(this, [page = tab.page](XUIPanelSettings& self) { self.ShowPage(*page); }));
    }
}

void XUIPanelSettings::Populate()
{
    for (const Tab& tab : tabs) {
        tab.page->Populate();
        tab.button->SetVisibility(tab.page->IsOffered() ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    }
    ShowPage(*pageSettings);
}

void XUIPanelSettings::ShowPage(const SettingsPage& page)
{
    for (const Tab& tab : tabs) {
        // Compares identity, so a page that isn't among the tabs would turn all of them off.
        const bool isActive = tab.page.Get() == &page;
        tab.page->SetActive(isActive);
        tab.button->ShowHighlighted(isActive);
    }
}

#include "frontend/settings/XUIPanelSettings.described.h"
