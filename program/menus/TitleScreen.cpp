// The first screen of the menus, and the one with the player's cards.
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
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
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Missions",
                                          Bind([](UIControl&) { MenuController::TransitionToMode(MenuModes::campaignMission); }));
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Cards",
                                          Bind([](UIControl&) { MenuController::TransitionToMode(MenuModes::armory); }));
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Range", Bind([](UIControl&) { VisitRange(); }));
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Title.json"}; }
};

class MenuMode_Cards final : public MenuMode
{
public:
    void Awake() override
    {
        MenuMode::Awake();
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Back", Bind([](UIControl&) { MenuController::TransitionToPreviousMode(); }));
    }
    void Begin(int prevMode) override
    {
        MenuMode::Begin(prevMode);
        MenuController::Instance()->PushBackButtonDelegate(Bind(&MenuController::TransitionToPreviousMode));
    }
    void End(int nextMode) override
    {
        MenuController::Instance()->PopBackButtonDelegate(Bind(&MenuController::TransitionToPreviousMode));
        MenuMode::End(nextMode);
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Cards.json"}; }
};

const MenuModeRegistration<MenuMode_Title> title(MenuModes::map);
const MenuModeRegistration<MenuMode_Cards> cards(MenuModes::armory);

} // namespace
