/*
 * Shows and hides a grid that covers the menus, and moves other overlays in depth to suit it. The
 * grid and its timeline are looked up on first use.
 */
#include "flow/menus/FullScreenTransition.h"

#include "core/Helper.h"
#include "flow/menus/MenuController.h"
#include "timeline/TimelineController.h"
#include "ui/framework/panels/UIGrid.h"

TimelineController* FullScreenTransition::GetTimeline()
{
    Bind();
    return timeline;
}

void FullScreenTransition::Enable(bool coverSocialFoldout, int zIndex)
{
    constexpr int promotedContentOffset = 5;
    Bind();
    if (!uiGridTransition)
        return;
    uiGridTransition->SetVisibility(UIElement::VisibilityType::Visible);
    uiGridTransition->SetZIndex(zIndex);
    // Uncovered, the foldout goes 5 above the grid: with zIndex 20 it gets 25. Covered, it returns
    // to its own depth.
    if (IMenuOverlay* foldout = *MenuController::socialFoldout) {
        if (coverSocialFoldout)
            foldout->RevertDepth();
        else
            foldout->PromoteDepth(zIndex + promotedContentOffset);
    }
}

void FullScreenTransition::Disable()
{
    constexpr int belowAll = -100;
    Bind();
    if (!uiGridTransition)
        return;
    uiGridTransition->SetVisibility(UIElement::VisibilityType::Hidden);
    uiGridTransition->SetZIndex(belowAll);
    // Either overlay may be missing.
    for (IMenuOverlay* overlay : {MenuController::topStrip->Get(), MenuController::socialFoldout->Get()})
        if (overlay)
            overlay->RevertDepth();
}

void FullScreenTransition::Bind()
{
    // Until a timeline is found, each call searches again, so calls made before the menu exists do
    // no lasting harm.
    if (timeline)
        return;
    uiGridTransition = Helper::FindInChildren<UIGrid>(MenuController::ModeRoot(MenuModes::boot), elementName);
    timeline = Helper::FindInChildren<TimelineController>(uiGridTransition, "Timeline Controller");
}
