/*
 * Lays out the available panels in a column, and turns the last ones into small tiles when there
 * are too many. DoUpdate drives it: once per moment it checks which panels are available, calls
 * Arrange if that has changed, then updates the panels and after them the tiles, which read from
 * them. The last tileCount entries of the available panels belong to the first tileCount tiles in
 * the same order, and FindElement and Highlight rely on that.
 */
#include "frontend/map/MapColumn.h"

#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

// In layout units.
constexpr std::size_t rowStep = 72;
constexpr std::size_t tileStep = 113;

constexpr std::size_t mostPanels = 5; ///< below the supply drop
constexpr std::size_t tilesInRow = 2;

UIElement& GetElement(const Component& widget)
{
    return widget.GetSceneObject().RequireComponent<UIElement>();
}

void Place(UIElement& element, std::size_t x, std::size_t y)
{
    element.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    element.SetVerticalAlignment(UIElement::VerticalAlignmentType::Top);
    element.SetMargin({.left = static_cast<std::int32_t>(x), .top = static_cast<std::int32_t>(y)});
    element.SetVisibility(Visible);
}

/// How many of that many are shown as panels, so that as few rows as needed have tiles.
std::size_t CountPanels(std::size_t count)
{
    if (count <= mostPanels)
        return count;
    // A row of tiles takes the place of a panel, so that it has room for two more.
    const std::size_t tileRows = (count - mostPanels + tilesInRow - 2) / (tilesInRow - 1);
    // 6 need 1 row of tiles: 4 panels and 2 tiles, 5 rows in all. 7 need 2: 3 panels and 4 tiles.
    // From 10 on there are only tiles, and the minimum keeps the unsigned difference from
    // wrapping.
    return mostPanels - std::min(mostPanels, tileRows);
}

} // namespace

// ---- Tiles

void XUIMapTile::WhenBound()
{
    button->WhenClicked(Bind(this, [](XUIMapTile& self) {
        // A tile has no action of its own: it runs the handler of its panel's button, and only if
        // that button is enabled. Show must have set the panel before.
        const auto& target = self.panel->GetSceneObject().RequireComponent<XUIButtonHelper>();
        const XUIButtonHelper::Handler handler = target.GetEventHandler();
        if (handler && target.IsEnabled())
            handler(*target.GetUIButton());
    }));
}

void XUIMapTile::Show(XUIMapMiniPanel& newPanel)
{
    panel = &newPanel;
    Refresh();
}

void XUIMapTile::Refresh()
{
    const MapTile tile = panel->GetTile();
    uiBorderColour->SetVertexColour(tile.colour);
    SafeUI::SetSprite(uiImageIcon, tile.sprite);
    notifyIcon->Show(tile.badge, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
    if (uiTextBlockName->GetText() != tile.name)
        uiTextBlockName->SetText(std::string(tile.name));
    uiTextBlockTime->SetText(tile.time);
}

void XUIMapTile::Highlight(bool highlighted)
{
    uiElementSelected->SetVisibility(highlighted ? Visible : Collapsed);
}

// ---- The column

void XUIMapColumn::WhenBound()
{
    for (auto* panel : GetSceneObject().GetComponentsInChildren<XUIMapMiniPanel>(true))
        panels.emplace_back(panel);
    // The order is fixed here once. Panels with the same place stay in the order they were found.
    std::ranges::stable_sort(panels, {}, [](const Ref<XUIMapMiniPanel>& panel) { return panel->GetPlace(); });
    for (const XUIMapMiniPanel* panel : panels)
        GetElement(*panel).SetVisibility(Collapsed);
}

UIElement* XUIMapColumn::FindElement(const XUIMapMiniPanel& panel) const
{
    const std::size_t index = std::ranges::find(available, &panel, &Ref<XUIMapMiniPanel>::Get) - available.begin();
    const std::size_t firstTile = available.size() - tileCount;
    // A panel that isn't available has no element in the column. With 7 available and 4 tiles,
    // firstTile is 3, so index 5 leads to tiles[2].
    if (index >= available.size())
        return nullptr;
    return index < firstTile ? &GetElement(panel) : &GetElement(*tiles[index - firstTile]);
}

void XUIMapColumn::Populate()
{
    // Forgotten so that the next DoUpdate doesn't stop early in a moment that it has shown
    // already.
    shownMoment = {};
    for (XUIMapMiniPanel* panel : panels)
        panel->Populate();
}

void XUIMapColumn::DoUpdate()
{
    const MapMoment now = MapMoment::GetNow();
    if (std::exchange(shownMoment, now) == now)
        return;
    const auto isAvailable = [](const Ref<XUIMapMiniPanel>& panel) { return panel->IsAvailable(); };
    if (!std::ranges::equal(panels | std::views::filter(isAvailable), available)) {
        available.clear();
        std::ranges::copy_if(panels, std::back_inserter(available), isAvailable);
        Arrange();
    }
    for (XUIMapMiniPanel* panel : available)
        panel->DoUpdate();
    for (std::size_t i = 0; i < tileCount; ++i)
        tiles[i]->Refresh();
}

void XUIMapColumn::Arrange()
{
    // The drop is looked for only at the front, so its place must sort before the others. It stays
    // a panel and doesn't count towards the five: with 6 others there are 4 + 1 panels and 2
    // tiles.
    const bool hasDrop = !available.empty() && available[0]->GetPlace() == MapPlace::SupplyDrop;
    const std::size_t panelCount = CountPanels(available.size() - hasDrop) + hasDrop;
    tileCount = available.size() - panelCount;
    // Tiles are made when first needed and then kept; spare ones are collapsed below.
    while (tiles.size() < tileCount)
        tiles.emplace_back(&Make<XUIMapTile>(*prefabTile, GetSceneObject().GetTransform()));

    for (const XUIMapMiniPanel* panel : panels)
        GetElement(*panel).SetVisibility(Collapsed);
    for (std::size_t i = 0; i < panelCount; ++i)
        Place(GetElement(*available[i]), 0, rowStep * i);
    for (std::size_t i = 0; i < tileCount; ++i) {
        // After 3 panels, tiles[3] stands 113 * 1 from the left and 72 * (3 + 1) = 288 from the
        // top.
        Place(GetElement(*tiles[i]), tileStep * (i % tilesInRow), rowStep * (panelCount + i / tilesInRow));
        tiles[i]->Show(*available[panelCount + i]);
    }
    for (std::size_t i = tileCount; i < tiles.size(); ++i)
        GetElement(*tiles[i]).SetVisibility(Collapsed);
    // The tiles may stand for other panels now, so the mark is set anew.
    Highlight(highlighted);
}

void XUIMapColumn::Highlight(const XUIMapMiniPanel* panel)
{
    highlighted = panel;
    // Null matches no panel and so clears the mark.
    for (XUIMapMiniPanel* each : panels)
        each->ShowHighlighted(each == panel);
    for (std::size_t i = 0; i < tileCount; ++i)
        tiles[i]->Highlight(available[available.size() - tileCount + i] == panel);
}

void XUIMapColumn::CleanUp() const
{
    // Goes through all panels, as those that aren't available now may have been so earlier.
    for (XUIMapMiniPanel* panel : panels)
        panel->CleanUp();
}

#include "frontend/map/MapColumn.described.h"
