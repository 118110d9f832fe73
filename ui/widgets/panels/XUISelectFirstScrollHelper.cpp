/*
 * Keeps a scroll viewer and a chosen item in step, frame by frame. Initialise and SelectItem just
 * store a wish; EachFrame takes it up once Measure knows the sizes, and scrolls when isPlaced has
 * been cleared. With clampSelectionToOrigin, Rest reports the item nearest to where the viewer
 * stopped, or snaps back to the selected one. Without it, EachFrameLate fades the ends and moves
 * the highlight with the content. Distances are in scaled units and are divided by the definition
 * scalar before they go to the layout.
 */
#include "ui/widgets/panels/XUISelectFirstScrollHelper.h"

#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIBorder.h"

void XUISelectFirstScrollHelper::Initialise(std::vector<std::string> list, OnSelect onSelect, const std::string& selectUserData)
{
    selectionPending = selectUserData; // It may be the present selection's own text.
    userDataList = std::move(list);
    selectDel = std::move(onSelect);
    selectedIndex = -1;
    selectedID.clear();
    // Zero makes the next measurement count as a change, which sets the spacer and clears
    // isPlaced. Until then EachFrame waits.
    panelItemSize = 0;
}

int XUISelectFirstScrollHelper::FindIndex(const std::string& userData) const
{
    const auto found = std::ranges::find(userDataList, userData);
    return found == userDataList.end() ? -1 : int(found - userDataList.begin());
}

bool XUISelectFirstScrollHelper::Measure()
{
    if (!uiScrollViewer || !uiStackPanel)
        return false;
    const auto measure = [&](const UIElement& element) {
        const Size size = element.GetRenderSize();
        return size.width > 0 && size.height > 0 ? (isVertical ? size.height : size.width) : 0;
    };
    float item = 0;
    uiStackPanel->VisitChildren([&](const UIElement& child) {
        if (item == 0 && child.GetVisibility() == UIElement::VisibilityType::Visible)
            item = measure(child);
    });
    const float viewer = measure(*uiScrollViewer);
    // Sizes once known stay in use while nothing can be measured, for example while the items are
    // hidden.
    if (item == 0 || viewer == 0)
        return panelItemSize > 0;
    if (item != panelItemSize || viewer != viewerSize) {
        panelItemSize = item;
        viewerSize = viewer;
        // With a viewer of 600 and items of 200 the spacer is 400: ten items then scroll as far as
        // 2000 + 400 - 600 = 1800, where the last one begins.
        SetSpacer(clampSelectionToOrigin ? std::max(viewer - item, 0.f) / UIManager::GetDefinitionScalar() : 0);
        isPlaced = false;
    }
    return true;
}

void XUISelectFirstScrollHelper::SetSpacer(float length)
{
    if (isVertical) {
        std::vector<UIGridRow> rows = uiGridLayout->GetRowDefinitions();
        if (rows.size() > 1)
            rows[1].height = {UIGridUnitType::Pixel, length};
        uiGridLayout->SetRowDefinitions(rows);
    } else {
        std::vector<UIGridColumn> columns = uiGridLayout->GetColumnDefinitions();
        if (columns.size() > 1)
            columns[1].width = {UIGridUnitType::Pixel, length};
        uiGridLayout->SetColumnDefinitions(columns);
    }
}

void XUISelectFirstScrollHelper::ScrollTo(float distance)
{
    uiScrollViewer->ResetVelocity();
    uiScrollViewer->SetTargetPosition(isVertical ? Vector2{0, -distance} : Vector2{distance, 0}, false);
}

void XUISelectFirstScrollHelper::EachFrame()
{
    if (userDataList.empty() || !Measure())
        return;
    if (!selectionPending.empty()) {
        // Taken out before the search, so a text that isn't in the list is dropped and not tried
        // again.
        const std::string userData = std::exchange(selectionPending, {});
        const int index = FindIndex(userData);
        if (index >= 0 && index != selectedIndex) {
            selectedIndex = index;
            selectedID = userData;
            isPlaced = false;
        }
    } else if (isPlaced && clampSelectionToOrigin && selectDel && !uiScrollViewer->HasFocus() && !uiScrollViewer->IsMoving()) {
        Rest();
    }
    // For index 3, items of 200 and a viewer of 600, this is 600 at the origin, or 600 - 200 = 400
    // for the middle.
    if (!std::exchange(isPlaced, true) && selectedIndex >= 0)
        ScrollTo(panelItemSize * float(selectedIndex) - (clampSelectionToOrigin ? 0 : (viewerSize - panelItemSize) / 2));
}

void XUISelectFirstScrollHelper::Rest()
{
    const Vector2 target = uiScrollViewer->GetTargetPosition();
    const float distance = isVertical ? -target.y : target.x;
    // A distance of 330 with items of 200 gives 1.65, so index 2. The upper bound needs a list
    // that isn't empty, which EachFrame has checked.
    const int index = std::clamp(int(std::nearbyint(distance / panelItemSize)), 0, int(userDataList.size()) - 1);
    // selectedIndex doesn't change here: the handler agrees by calling SelectItem, and until then
    // it is asked again in each frame at rest.
    if (index != selectedIndex)
        selectDel(std::string(userDataList[std::size_t(index)])); // It may fill the list anew.
    else if (std::abs(distance - panelItemSize * float(index)) > 0.01f)
        ScrollTo(panelItemSize * float(index));
}

void XUISelectFirstScrollHelper::EachFrameLate()
{
    // viewerSize is set together with panelItemSize, and neither to 0, so the divisions by it
    // below are defined.
    if (panelItemSize == 0 || userDataList.empty() || clampSelectionToOrigin)
        return;
    const Vector2 position = uiScrollViewer->GetScrollPosition();
    const float distance = isVertical ? -position.y : position.x;
    const float rest = panelItemSize * float(userDataList.size()) - viewerSize - distance;
    const auto fade = [&](float hidden) { return std::clamp(hidden / viewerSize * 10, 0.f, 1.f); }; // Whole at a tenth of the window.
    SafeUI::SetAlphaGeneric(uiBorderFaderLeftTop, fade(distance));
    SafeUI::SetAlphaGeneric(uiBorderFaderRightBottom, fade(rest));
    if (!uiSelectedHighlight || selectedIndex < 0)
        return;
    const float offset = (panelItemSize * float(selectedIndex) - distance) / UIManager::GetDefinitionScalar();
    uiSelectedHighlight->SetOffset(isVertical ? Vector2{0, offset} : Vector2{offset, 0});
}

#include "ui/widgets/panels/XUISelectFirstScrollHelper.described.h"
