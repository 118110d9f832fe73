#include "flow/menus/MenuModeType.h"

#include <map>

#include "engine/Log.h"

namespace
{
bool hasStarted = false; ///< whether main() has begun, as far as the menus know
}

MenuModeType::MenuModeType(MenuModes mode, Make make) : mode(mode), make(make)
{
    // Only a mistake registers two before main(): nobody could tell which one the player sees.
    isTwice = !hasStarted && std::ranges::any_of(GetList(), [mode](const MenuModeType* type) { return type->mode == mode; });
    GetList().push_back(this);
}

MenuModeType::~MenuModeType()
{
    std::erase(GetList(), this);
}

std::vector<const MenuModeType*> MenuModeType::GetAll()
{
    hasStarted = true;
    std::map<MenuModes, const MenuModeType*> byMode;
    for (const MenuModeType* type : GetList()) {
        if (type->isTwice)
            Log::Error(fmt::format("Two screens are registered for the mode {}.", static_cast<int>(type->mode)));
        byMode[type->mode] = type;
    }
    std::vector<const MenuModeType*> all;
    for (const auto& [mode, type] : byMode)
        all.push_back(type);
    return all;
}

std::vector<const MenuModeType*>& MenuModeType::GetList()
{
    static std::vector<const MenuModeType*> list; // Made by the first registration, before main() begins.
    return list;
}
