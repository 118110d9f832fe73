/*
 * Puts a button on the map screen that opens a menu with the sample cards, the range and the
 * dialogs. SamplesMenus listens for screens that begin and, on the map, makes a SamplesButton
 * beside the region bar. Once bound, the button ties its click to the menu.
 */
#include "exhibits/menus/SamplesButton.h"

#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/World.h"
#include "exhibits/menus/DialogExamples.h"
#include "exhibits/range/RangeVisit.h"
#include "flow/menus/MenuController.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

void SamplesMenus::WhenStarted()
{
    MenuController::screenBeginning->Add(Bind(+[](MenuModes screen) {
        constexpr const char* name = "Button: Samples";
        // On screens other than the map this stays null, and so does the neighbour, so nothing is
        // made.
        const SceneObject* map = screen == MenuModes::map ? MenuController::ModeRoot(screen) : nullptr;
        const SceneObject* neighbour = map ? Helper::FindInChildren(map, "Element: Region Bar") : nullptr;
        // The map can begin more than once. The name given below is what this search finds the
        // next time, which keeps it to one button, so both have to use the same name.
        if (neighbour && !Helper::FindInChildren(map, name))
            Widget::Make<SamplesButton>(*Assets::Load<SceneObject>("templates/menus/Samples.json"), *neighbour->GetTransform().GetParent())
                .GetSceneObject()
                .SetName(name);
    }));
}

void SamplesButton::WhenBound()
{
    GetSceneObject().RequireComponent<XUIButtonHelper>().WhenClicked(Bind(this, [](SamplesButton& self) {
        UIElement& button = self.GetSceneObject().RequireComponent<UIElement>();
        ModalDialog_PopupMenu::Show({.uiFocus = &button,
                                     .optionList = {{.text = TextManager::Msg("TX_MENU_Cards"),
                                                     .action = Bind([] { MenuController::TransitionToMode(MenuModes::sampleCards); })},
                                                    {.text = TextManager::Msg("TX_MENU_Range"), .action = Bind(&VisitRange)},
                                                    {.text = TextManager::Msg("TX_MENU_Dialogs"),
                                                     .action = Bind([focus = Ref(&button)] { ShowDialogExamples(*focus); })}},
                                     .layout = ModalDialog_PopupMenu::Layout::AboveItem,
                                     .uiFadeAround = &button});
    }));
}

#include "exhibits/menus/SamplesButton.described.h"
