/*
 * Opens a popup menu beside an element, whose options show tooltips at the edges of the screen or
 * a waiting sign for some seconds. The options are callbacks that run later, when one is chosen,
 * and the waits run as tasks of their own.
 */
#include "program/menus/DialogExamples.h"

#include "engine/World.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"

namespace
{

void ShowTip(Vector2 point, DialogLayout layout)
{
    ModalDialog_ToolTip::Show({.atPosition = point,
                               .texts = {"It points at the edge", "<C:Y>Energy<C:W> for missions"},
                               .sprites = {"", "Energy"},
                               .layout = layout,
                               .reclaimSpriteColumn = true});
}

Task<> Wait(float seconds)
{
    constexpr float usualDelay = -1;
    // Needs a name: as a local of the coroutine it lives through the wait below and ends with it,
    // whereas a temporary would end at once.
    const UIHelper::ServerWaitScope wait(usualDelay);
    co_await RealSeconds{seconds};
}

} // namespace

void ShowDialogExamples(UIElement& element)
{
    using enum DialogLayout;
    // Captures by value, because the callback is called after this lambda's parameters are gone.
    const auto tip = [](Vector2 point, DialogLayout layout) { return Bind([=] { ShowTip(point, layout); }); };
    const auto wait = [](float seconds) { return Bind([=] { World::StartTask(Wait(seconds)); }); };
    // Points are fractions of the screen with y downwards, and each layout leads the tip away from
    // its edge: at y 0.02 it goes below the point, at 0.98 above it.
    ModalDialog_PopupMenu::Show({.uiFocus = &element,
                                 .title = "Dialogs",
                                 .optionList = {{"Tip at the top", tip({0.5f, 0.02f}, BelowItem)},
                                                {"Tip at the bottom", tip({0.5f, 0.98f}, AboveItem)},
                                                {"Tip on the left", tip({0.02f, 0.5f}, RightItem)},
                                                {"Tip on the right", tip({0.98f, 0.5f}, LeftItem)},
                                                {"Tip in a corner", tip({0.01f, 0.02f}, BelowItem)},
                                                {"Wait a second", wait(1)},
                                                {"Wait three seconds", wait(3)}},
                                 .footer = "The back key closes it.",
                                 .layout = RightItem,
                                 .uiFadeAround = &element});
}
