/*
 * Fills the row of social tabs and reports clicks on them. A tab's index in the list is the value
 * of its SocialPage, so the template must keep the order of the enum. Populate asks SocialTab
 * afresh for what is shown, and the fold-out sets onClickPage to hear of clicks.
 */
#include "frontend/social/foldout/XUIPanelSocialFoldout_Menu.h"

#include "flow/LessonServices.h"
#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

void XUIPanelSocialFoldout_Menu::WhenBound()
{
    for (std::size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->WhenClicked(Bind(this, [page = static_cast<SocialPage>(i)](XUIPanelSocialFoldout_Menu& self) {
            if (self.onClickPage)
                self.onClickPage(page);
        }));
}

void XUIPanelSocialFoldout_Menu::Populate()
{
    const bool hidesNews = !(*LessonServices::lessonValue)("hideNotifications").empty();
    for (std::size_t i = 0; i < tabs.size(); ++i) {
        XUIPanelMapDetails_HQItem& item = *tabs[i];
        const SocialTab* tab = SocialTab::Find(static_cast<SocialPage>(i));
        item.GetSceneObject().RequireComponent<UIElement>().SetVisibility(tab ? Visible : Collapsed);
        if (!tab)
            continue;
        const SocialTab::Setup& setup = tab->GetSetup();
        item.button->SetImageAtlasSprite(setup.sprite);
        // The short title is taken if the menu isn't at full width and the tab has one. Otherwise
        // the long one stays.
        item.uiTextBlock->SetText(TextManager::Msg(!IsFullWidth() && setup.shortTitle ? setup.shortTitle : setup.title));
        item.SetEnabled(tab->IsEnabled());
        if (XUINotifyIcon* badge = item.GetNotifyIcon())
            badge->Show(hidesNews ? UINotifyCounts() : tab->Count());
    }
}

UIElement* XUIPanelSocialFoldout_Menu::GetTab(SocialPage page) const
{
    const auto index = static_cast<std::size_t>(page);
    // None has the index 7, so with tabs for the pages 0 to 6 it fails the range check and gives
    // null.
    return index < tabs.size() && SocialTab::Find(page) ? tabs[index]->button->GetUI() : nullptr;
}

#include "frontend/social/foldout/XUIPanelSocialFoldout_Menu.described.h"
