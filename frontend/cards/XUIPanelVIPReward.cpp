/*
 * Writes a reward into its text block, sets the margin anew on each call so that none lingers, and
 * shows the element, which Hide collapses.
 */
#include "frontend/cards/XUIPanelVIPReward.h"

#include "ui/render/text/UITextBlock.h"

void XUIPanelVIPReward::Show(const std::string& reward, RectOffset margin) const
{
    uiTextBlock->SetText(reward);
    auto& element = GetSceneObject().RequireComponent<UIElement>();
    element.SetMargin(margin);
    element.SetVisibility(UIElement::VisibilityType::Visible);
}

void XUIPanelVIPReward::Hide() const
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Collapsed);
}

#include "frontend/cards/XUIPanelVIPReward.described.h"
