// The first screen of the menus.
#include "core/Helper.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "player/ProfileManager.h"
#include "program/menus/DialogExamples.h"
#include "program/range/RangeVisit.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_RenamePlayer.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"

namespace
{

// Connects its buttons once in Awake, while Begin refreshes the name and the strip whenever the
// screen is entered. ShowName is static because it also serves as a plain callback for the
// dialogs, with no screen object bound to it.
class MenuMode_Title final : public MenuMode
{
public:
    void Awake() override
    {
        MenuMode::Awake();
        // The handlers find their buttons by name under the mode's root, so a renamed button needs
        // the same change here.
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Missions",
                                          Bind([](UIControl&) { MenuController::TransitionToMode(MenuModes::campaignMission); }));
        // Leads to loadout, because the mode called map is this screen itself, as the registration
        // at the end shows.
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Map",
                                          Bind([](UIControl&) { MenuController::TransitionToMode(MenuModes::loadout); }));
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Cards",
                                          Bind([](UIControl&) { MenuController::TransitionToMode(MenuModes::perks); }));
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Shop",
                                          Bind([](UIControl&) { MenuController::TransitionToMode(MenuModes::armory); }));
        // Hands over ShowName, so that the button's text can follow a new name without leaving the
        // screen.
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Name",
                                          Bind([](UIControl&) { ModalDialog_RenamePlayer::Show(Bind(&ShowName)); }));
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Range", Bind([](UIControl&) { VisitRange(); }));
        // Passes on the clicked button, beside which the menu opens.
        UIHelper::AddButtonReleaseHandler(ModeRoot(), "Button: Dialogs",
                                          Bind([](UIControl& button) { ShowDialogExamples(button, Bind(&ShowName)); }));
    }
    void Begin(int prevMode) override
    {
        MenuMode::Begin(prevMode);
        ShowName();
        if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
            // Other screens, such as the list of missions, show a back button in this shared
            // strip, so it has to be hidden on entry.
            strip->HideBackButton();
            strip->SetupView(MenuOverlay_TopStrip::View::Overview);
        }
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Title.json"}; }

private:
    static void ShowName()
    {
        const std::string& name = ProfileManager::Instance()->GetProfile().name.text;
        // Finds the root by its mode, which must be the one registered below. An empty name is
        // replaced by the rename dialog's title; any other has its tags escaped, so that a name
        // like "<C:Y>" appears as typed and doesn't colour the text.
        UIHelper::SetTextBlockText(Helper::FindInChildren(MenuController::ModeRoot(MenuModes::map), "Button: Name"), "Text",
                                   name.empty() ? TextManager::Msg("TX_DIALOG_RenamePlayer_Title") : UITextBlock::EscapeTags(name, true));
    }
};

const MenuModeRegistration<MenuMode_Title> title(MenuModes::map);

} // namespace
