/*
 * Finds which half of the screen the HUD root is in and turns the slider's parts to that side.
 * While the counter set by TriggerAutoLayout runs, EachFrame calls LayoutFromPosition, which hands
 * the side to Layout.
 */
#include "world/player/controls/HUD_ZoomSliderUI.h"

#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"

using enum UIElement::HorizontalAlignmentType;

void HUD_ZoomSliderUI::Layout(bool onRight, bool force)
{
    const auto side = onRight ? Right : Left;
    if (!force && uiImageBackground->GetHorizontalAlignment() == side)
        return;
    const auto toMargin = [onRight](int inner, int vertical) {
        return RectOffset{onRight ? 0 : inner, onRight ? inner : 0, vertical, vertical};
    };
    uiImageBackground->SetHorizontalAlignment(side);
    // As drawn, it fits the right edge, and half a turn about y mirrors it for the left.
    uiImageBackground->SetRotation({0, onRight ? 0.f : 180.f, 0});
    uiImageBackground->SetMargin(toMargin(21, 0));
    uiBorderFill->SetHorizontalAlignment(side);
    uiBorderFill->SetMargin(toMargin(21, 0));
    uiBorderPuck->SetRotation({0, onRight ? 0.f : 180.f, 0});
    uiBorderPuck->SetHorizontalAlignment(side); // It's narrower than what it's in.
    uiBorderPuck->SetMargin(toMargin(7, 0));
    uiTextBlockFactor->SetHorizontalAlignment(side);
    uiTextBlockFactor->SetMargin(toMargin(50, 4));
}

void HUD_ZoomSliderUI::LayoutFromPosition()
{
    const UIRoot* root = uiGridHUDRoot->GetRoot();
    if (!root)
        return;
    const float wholeWidth = root->GetRenderSize().width;
    const float width = uiGridHUDRoot->GetRenderSize().width;
    const float offset = uiGridHUDRoot->GetOffset().x * UIManager::GetDefinitionScalar();
    const auto side = uiGridHUDRoot->GetHorizontalAlignment();
    // The middle of the root is measured from the edge it's aligned to. Aligned left with offset
    // 700 and width 200 on a screen of 1000, it's at 800, beyond 500, so the right side is chosen.
    // Other alignments give the left.
    Layout((side == Left && offset + width / 2 > wholeWidth / 2) || (side == Right && width / 2 - offset < wholeWidth / 2), false);
}

void HUD_ZoomSliderUI::EachFrame()
{
    if (autoLayoutCounter <= 0)
        return;
    --autoLayoutCounter;
    LayoutFromPosition();
}

#include "world/player/controls/HUD_ZoomSliderUI.described.h"
