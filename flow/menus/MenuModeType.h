// MenuModeType.h: how a screen becomes known to the menus, from any module.
//
//     const MenuModeRegistration<MenuMode_Map> map(MenuModes::map);
#pragma once

#include <memory>
#include <vector>

#include "core/MenuModes.h"

class MenuMode;

/// Of several for one mode, the last one that still lives counts: a test can put a screen of its own in the place of the game's.
class MenuModeType
{
public:
    using Make = std::shared_ptr<MenuMode> (*)();

    MenuModeType(MenuModes mode, Make make);
    ~MenuModeType();
    MenuModeType(const MenuModeType&) = delete;

    /// One for each mode, by their numbers.
    static std::vector<const MenuModeType*> GetAll();

    const MenuModes mode;
    const Make make;

private:
    bool isTwice = false;

    static std::vector<const MenuModeType*>& GetList();
};

template<class T>
class MenuModeRegistration : public MenuModeType
{
public:
    explicit MenuModeRegistration(MenuModes mode) : MenuModeType(mode, []() -> std::shared_ptr<MenuMode> { return std::make_shared<T>(); })
    {
    }
};
