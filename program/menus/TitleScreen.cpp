// The first screen of the menus.
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "program/menus/DialogExamples.h"
#include "program/range/RangeVisit.h"
#include "ui/framework/lookup/UIHelper.h"

namespace
{

class MenuMode_Title final : public MenuMode
{
public:
    void Awake() override
    {
        MenuMode::Awake();
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Cards",
                                          Bind([](UIControl&) { MenuController::TransitionToMode(MenuModes::armory); }));
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Range", Bind([](UIControl&) { VisitRange(); }));
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Dialogs", Bind([](UIControl& button) { ShowDialogExamples(button); }));
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Title.json"}; }
};

const MenuModeRegistration<MenuMode_Title> title(MenuModes::map);

} // namespace
