#include "frontend/map/XUIPanelMissionSelectRegionLocked.h"

#include "ui/framework/element/UIElement.h"

void XUIPanelMissionSelectRegionLocked::Show(const std::string& /*regionID*/, int /*regionIndex*/)
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Visible);
}

void XUIPanelMissionSelectRegionLocked::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Hidden);
}

#include "frontend/map/XUIPanelMissionSelectRegionLocked.described.h"
