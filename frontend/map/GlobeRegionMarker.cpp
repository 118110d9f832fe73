/*
 * Labels a region and switches between two looks, of which exactly one is visible once
 * SetVisibility has been called. Binding hands the marker's own root to the base class and
 * captures the state that SetAlpha works on.
 */
#include "frontend/map/GlobeRegionMarker.h"

#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

void GlobeRegionMarker::WhenBound()
{
    uiRoot = uiRootMarker;
    floatingTransform = &uiRootMarker->GetTransform();
    SetBorder({.top = 100, .bottom = 40});
    alphaState.Capture(GetSceneObject());
}

void GlobeRegionMarker::Populate(const std::string& newRegionID, int regionIndex)
{
    regionID = newRegionID;
    uiTextBlockHeader->SetText(TextManager::Msg(fmt::format("TX_MISSION_{}_Location", regionID)));
    // Shown counting from 1, so index 0 reads as region 1.
    uiTextBlockFooter->SetText(TextManager::Msg("TX_MISSION_Region", {{"<VALUE>", FormatNumber(regionIndex + 1)}}));
}

void GlobeRegionMarker::SetVisibility(bool show) const
{
    uiElementActive->SetVisibility(show ? Visible : Hidden);
    uiElementInactive->SetVisibility(show ? Hidden : Visible);
}

#include "frontend/map/GlobeRegionMarker.described.h"
