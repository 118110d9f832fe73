// MapPanels.h: what the map shows beside its pins: small panels at its left edge, and details that slide in from the right.
//
// A feature that wants to be on the map derives from these. Its templates stand in sample/menus/Map.json: mini panels on objects that are
// all called "Mini Panels", details anywhere within "Element: Mission Foldout". The map needs no word of it.
//
//     void XUIMapMiniPanel_Arena::OnClick()
//     {
//         if (auto* map = MenuMode_Map::GetInstance())
//             map->ShowDetails(*details, {.miniPanel = this});
//     }
#pragma once

#include "ui/framework/lookup/Widget.h"

/// Tells in a few words how something stands, such as the next supply drop, and leads there. On an element, which the map shows and hides.
class XUIMapMiniPanel : public Widget
{
    REFLECTED_OBJECT(XUIMapMiniPanel)

public:
    /// Whether the player has come so far that it's there. In each frame of the map.
    virtual bool IsAvailable() const { return true; }
    /// The map has shown a region.
    virtual void Populate() {}
    /// In each frame of the map in which it's available.
    virtual void DoUpdate() {}
    /// Whether the details that it has opened are shown.
    virtual void ShowHighlighted(bool /*highlighted*/) {}
    /// The player leaves the map: it gives back what it has loaded.
    virtual void CleanUp() {}
};

/// Tells all about a chosen pin or mini panel. On an element within the map's fold-out, which shows one of them at a time.
class XUIMapDetails : public Widget
{
    REFLECTED_OBJECT(XUIMapDetails)

public:
    /// In each frame in which they're shown.
    virtual void DoUpdate() {}
    /// They are hidden, or the player leaves the map: they give back what they have loaded.
    virtual void CleanUp() {}
};
