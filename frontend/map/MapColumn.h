// MapColumn.h: the map's left column. Panels stand in it by their places; what doesn't fit is shown as tiles, two in a row.
//
// Its template lists the panels: sample/menus/MapColumn.json.
#pragma once

#include "frontend/map/MapPanels.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIImage;
class XUIButtonHelper;
class XUINotifyIcon;

/// Does what the panel does for which it stands.
class XUIMapTile final : public Widget
{
    REFLECTED_OBJECT(XUIMapTile)

public:
    void Show(XUIMapMiniPanel& newPanel);
    void Refresh();
    void Highlight(bool highlighted);

    Ref<XUIButtonHelper> button;
    Ref<UIBorder> uiBorderColour;
    Ref<UIImage> uiImageIcon;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockTime;
    Ref<XUINotifyIcon> notifyIcon;
    Ref<UIElement> uiElementSelected;

protected:
    void WhenBound() override;

private:
    Ref<XUIMapMiniPanel> panel;
};

/// On a grid with a single cell.
class XUIMapColumn final : public Widget
{
    REFLECTED_OBJECT(XUIMapColumn)

public:
    const std::vector<Ref<XUIMapMiniPanel>>& GetPanels() const { return panels; }
    /// What the player sees of it: the panel or its tile. Null while it isn't available.
    UIElement* FindElement(const XUIMapMiniPanel& panel) const;

    /// The map has shown a region.
    void Populate();
    /// In each frame of the map.
    void DoUpdate();
    /// That panel has opened what is beside the map. Null for none.
    void Highlight(const XUIMapMiniPanel* panel);
    void CleanUp() const;

    Ref<SceneObject> prefabTile;

protected:
    void WhenBound() override;

private:
    void Arrange();

    std::vector<Ref<XUIMapMiniPanel>> panels;    ///< by their places
    std::vector<Ref<XUIMapMiniPanel>> available; ///< those that it shows now
    std::vector<Ref<XUIMapTile>> tiles;          ///< for the last ones of these, and perhaps some more, which are hidden
    std::size_t tileCount = 0;
    Ref<const XUIMapMiniPanel> highlighted;
    MapMoment shownMoment;
};
