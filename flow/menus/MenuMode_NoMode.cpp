/*
 * Registers a mode whose Begin enables no root, plays no transition and broadcasts no screenBegan.
 */
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"

namespace
{

/// Between two screens.
class MenuMode_NoMode final : public MenuMode
{
public:
    void Begin(int /*prevMode*/) override {}
};

const MenuModeRegistration<MenuMode_NoMode> noMode(MenuModes::noMode);

} // namespace
