/*
 * Tells the lessons which screen the player is on and what state it is in. GetLessonState asks
 * from front to back: the top modal, then the mission's result, then the screen itself.
 */
#include "frontend/tutorial/LessonPlace.h"

#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

MenuModes GetLessonScreen()
{
    const MenuModes mode = MenuController::GetMode();
    return mode == MenuModes::inGame && (*MissionServices::isResultShown)() ? MenuModes::missionComplete : mode;
}

std::string_view GetLessonState()
{
    if (const UIRoot* front = UIRoot::GetTopActiveModalRoot()) {
        const auto* dialog = front->GetSceneObject().GetComponent<ModalDialogPrefabBase>();
        // A modal in front that is no such dialog gives an empty state; what lies behind it isn't
        // asked.
        return dialog ? dialog->GetTutorialState() : std::string_view();
    }
    if (const auto* result = ModalDialogPrefabBase::FindOpen<ModalDialog_MissionComplete>()) // It stands in the HUD's screen.
        return result->GetTutorialState();
    if (MenuController::IsLeavingScreen())
        return {};
    const MenuMode* screen = MenuController::RawLogicMode(MenuController::GetMode());
    // A screen that is still coming in has no state yet, just as one that is being left has none
    // any more.
    return screen && !screen->TransitionInActive() ? screen->GetTutorialState() : std::string_view();
}
