// ModeCompatibility.h: which screens stay loaded while another one is shown, so that the way back is quick.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/MenuModes.h"

class ModeCompatibility
{
public:
    /// All stay; on devices with little memory, only what the menus began with.
    explicit ModeCompatibility(bool isLowMemory);

    /// Each entry is "map|armory+loadout": while the map is shown, only these two stay. What makes no sense is logged and left out.
    void Apply(const std::vector<std::string>& entries);

    bool MayStay(MenuModes loaded, MenuModes shown) const;

private:
    std::map<MenuModes, std::set<MenuModes>> staying; ///< by the one that is shown
};
