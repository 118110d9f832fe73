/*
 * Shows and hides the parts of a card group's panel: its header, its two buttons and its grid.
 * Both buttons begin hidden, and a screen turns on what it wants. When the panel goes, it calls
 * the handler that was given to it.
 */
#include "ui/widgets/cards/XUICardGroupPanel.h"

#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

UIElement::VisibilityType VisibleIf(bool isVisible)
{
    return isVisible ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed;
}

} // namespace

void XUICardGroupPanel::WhenBound()
{
    buttonSort->SetVisibility(UIElement::VisibilityType::Collapsed);
    AllowToggleVisibility(false);
}

void XUICardGroupPanel::ShowHeader(bool show) const
{
    SafeUI::SetVisibility(uiGridHeader ? static_cast<UIElement*>(uiGridHeader) : uiBorderHeader, VisibleIf(show));
}

void XUICardGroupPanel::AllowToggleVisibility(bool allow) const
{
    buttonToggleVisibility->SetVisibility(VisibleIf(allow));
    for (const Ref<UIImage>& image : uiImageToggleVisibility)
        SafeUI::SetVisibility(image, VisibleIf(allow));
}

void XUICardGroupPanel::Expand(bool expand) const
{
    uiGridItems->SetVisibility(VisibleIf(expand));
    uiGridItems->GetSceneObject().SetActive(expand);
    buttonToggleVisibility->SetText(TextManager::Msg(expand ? "TX_LOADOUT_Fold" : "TX_LOADOUT_Unfold"));
}

void XUICardGroupPanel::LetGo()
{
    // The field is emptied before the call, so the handler runs once even if LetGo comes again.
    if (const auto handler = std::exchange(whenGone, {}))
        handler();
}

#include "ui/widgets/cards/XUICardGroupPanel.described.h"
