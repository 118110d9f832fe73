/*
 * Lays out a player's crowns as a row of images, and explains them on a click. Populate keeps the
 * list and the layout that OnClickCrowns uses later, so it has to run before a click can mean
 * anything.
 */
#include "frontend/social/XUIPanelCrowns.h"

#include "frontend/social/ModalDialog_Crowns.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIImage.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelCrowns::WhenBound()
{
    if (button)
        button->SetEventHandler(Bind(this, [](XUIPanelCrowns& self, UIControl&) { self.OnClickCrowns(); }));
    // Nothing to show until Populate brings crowns.
    Hide();
}

void XUIPanelCrowns::Populate(std::vector<CrownItem> crowns, DialogLayout tipLayout)
{
    crownData = std::move(crowns);
    toolTipLayout = tipLayout;

    // Crowns beyond the slots get no image, but the dialog still lists them all.
    const auto count = static_cast<std::int32_t>(std::min(crownData.size(), imageSlots.size()));
    const bool isTooWide = count > 1 && count * widthCrown > widthMaximum;
    // Lets crowns overlap if they need more than the maximum. With a width of 40, a maximum of 100
    // and 4 crowns, the step is (100 - 40) / 3 = 20: they start at 0, 20, 40 and 60, and the last
    // one ends at 100. The check for more than one keeps the divisor above zero.
    const std::int32_t step = isTooWide ? (widthMaximum - widthCrown) / (count - 1) : widthCrown;
    for (std::int32_t i = 0; i < std::ssize(imageSlots); ++i) {
        UIImage& image = *imageSlots[std::size_t(i)];
        image.SetVisibility(i < count ? Visible : Collapsed);
        if (i >= count)
            continue;
        const std::string sprite = crownData[std::size_t(i)].GetSprite();
        SafeUI::SetSprite(&image, sprite);
        image.SetMargin({.left = i * step});
        // Where they overlap, the later crown lies on top.
        image.SetZIndex(i);
    }
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(count > 0 ? Visible : Collapsed);
    count > 0 ? InstallEventHandlers() : RemoveEventHandlers();
}

void XUIPanelCrowns::InstallEventHandlers()
{
    if (button)
        button->InstallEventHandlers();
}

void XUIPanelCrowns::RemoveEventHandlers()
{
    if (button)
        button->RemoveEventHandlers();
}

void XUIPanelCrowns::OnClickCrowns()
{
    // A single crown's text fits a tooltip. The dialog gets a copy of several, so the next click
    // still has them.
    if (crownData.size() == 1)
        ModalDialog_ToolTip::Show({.uiFocus = button->GetUI(), .texts = {crownData[0].GetFullText()}, .layout = toolTipLayout});
    else
        ModalDialog_Crowns::Show(crownData);
}

#include "frontend/social/XUIPanelCrowns.described.h"
