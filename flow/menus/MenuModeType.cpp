#include "flow/menus/MenuModeType.h"

#include <map>

MenuModeType::MenuModeType(MenuModes mode, Make make) : mode(mode), make(make)
{
    GetList().push_back(this);
}

MenuModeType::~MenuModeType()
{
    std::erase(GetList(), this);
}

std::vector<const MenuModeType*> MenuModeType::GetAll()
{
    std::map<MenuModes, const MenuModeType*> byMode;
    for (const MenuModeType* type : GetList())
        byMode[type->mode] = type;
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
