/*
 * Gives pages their common handling of rows: handlers are installed once the page is bound, and
 * each activation applies the page's own ShowRows first.
 */
#include "frontend/settings/SettingsPage.h"

#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/widgets/options/XUIOptionPanelBase.h"

void SettingsPage::WhenBound()
{
    for (XUIOptionPanelBase* row : GetSceneObject().GetComponentsInChildren<XUIOptionPanelBase>(true))
        row->InstallEventHandlers();
}

void SettingsPage::SetActive(bool isActive)
{
    // Comes before the activation, so that the page doesn't appear with rows whose rules no longer
    // hold.
    if (isActive)
        ShowRows();
    GetSceneObject().SetActive(isActive);
}

UIScrollViewer& SettingsPage::GetList() const
{
    return GetSceneObject().RequireComponent<UIScrollViewer>();
}

void SettingsPage::Show(XUIOptionPanelBase* row, bool isShown)
{
    if (row)
        row->SetVisibility(isShown ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

#include "frontend/settings/SettingsPage.described.h"
