// MapPanels.h: what the map shows beside its pins: small panels at its left edge, and details that slide in from the right.
//
// A feature that wants to be on the map derives from these. Its mini panel is a template with a line in sample/menus/MapColumn.json; its
// details are one with a line in Map.json beside it, below "Element: Mission Foldout". The map needs no word of it.
//
//     void XUIMapMiniPanel_Arena::OnClick()
//     {
//         if (auto* map = MenuMode_Map::GetInstance())
//             map->ShowDetails(*details, {.miniPanel = this});
//     }
#pragma once

#include "engine/Math.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;

/// From the top of the map's left column. Those of the same place are in the order of the template.
enum class MapPlace { SupplyDrop, Event, Season, Match, Arena };

/// What stands for a panel where the column has no room for all.
struct MapTile {
    std::string sprite = {};                ///< an icon
    Color colour = {0.2f, 0.25f, 0.35f, 1}; ///< that of the tile's ground, as the panel has it. Icon and name are white
    std::string_view name = {};             ///< two lines of it have room. The panel keeps it
    std::string time = {};                  ///< a word or two, such as "4 h"
    std::int32_t badge = 0;                 ///< how much is new, as on the panel
};

/// On what panels stand that don't move: when it's the same as before, there is nothing new to show.
struct MapMoment {
    static MapMoment GetNow();
    bool operator==(const MapMoment&) const = default;

    std::int64_t second = -1; ///< of unscaled time
    std::int32_t cards = 0;   ///< the version of what the player owns
    std::int32_t lessons = 0; ///< and of what they say
};

/// How many missions the player still has to win until that lesson opens what the text of that key names. Empty if it's open.
std::string GetUnlockString(std::string_view lesson, std::string_view mode);

/// Tells in a few words how something stands, such as the next supply drop, and leads there. Beside an XUIButtonHelper, as a tile may
/// take its place: sample/templates/map/MiniPanel.json is what they look like.
class XUIMapMiniPanel : public Widget
{
    REFLECTED_OBJECT(XUIMapMiniPanel)

public:
    virtual MapPlace GetPlace() const { return MapPlace::Event; }
    virtual MapTile GetTile() const { return {}; }

    /// Whether the player has come so far that it's there. Asked at each new MapMoment.
    virtual bool IsAvailable() const { return true; }
    /// The map has shown a region.
    virtual void Populate() {}
    /// While it's available, at each new MapMoment.
    virtual void DoUpdate() {}
    /// By which the key "mapFocus" of a lesson means it, such as "arena".
    virtual std::string GetPinName() const { return GetName(); }
    /// The player comes back from where its details have led him, or a lesson wants him to see them. False if there are none.
    virtual bool ReopenDetails() { return false; }
    /// Whether the details that it has opened are shown.
    virtual void ShowHighlighted(bool /*highlighted*/) {}
    /// The player leaves the map: it gives back what it has loaded.
    virtual void CleanUp() {}

protected:
    /// Tells beside it, or beside its tile, what GetUnlockString says.
    void ExplainLock(std::string_view lesson, std::string_view mode);
};

/// Tells all about a chosen pin or mini panel. On an element within the map's fold-out, which shows one of them at a time.
class XUIMapDetails : public Widget
{
    REFLECTED_OBJECT(XUIMapDetails)

public:
    /// That leads on from them, or null. Lessons point at it, and the map hides it for some.
    virtual XUIButtonHelper* GetContinueButton() const { return nullptr; }
    /// In each frame in which they're shown.
    virtual void DoUpdate() {}
    /// They are hidden, or the player leaves the map: they give back what they have loaded.
    virtual void CleanUp() {}
};
