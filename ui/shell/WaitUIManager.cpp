/*
 * Counts the waits that are open and shows one dialog for all of them: the first push activates
 * it, the last pop or a flush puts it away. The dialog is there from the start of the wait, but
 * its sign appears only when the timer that EachFrame counts down has run out. Callers come in
 * through hooks of UIHelper and MenuController, which the table of answers connects to these
 * methods.
 */
#include "ui/shell/WaitUIManager.h"

#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "platform/ActivityIndicatorView.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/MenuRules.h"

namespace
{

const ServiceRegistration<WaitUIManager> service;

/// Null without menus.
SceneObject* GetDialog()
{
    const MenuController* menus = MenuController::NullableInstance();
    const UIElementContainer* elements = menus ? menus->UICommonElements() : nullptr;
    return elements && elements->uiElement_waitDialog ? &elements->uiElement_waitDialog->GetSceneObject() : nullptr;
}

struct Place {
    Camera* camera = nullptr;
    Layers layer = Layers::Default;
};

/// The last camera to draw one of the layers on which screens and dialogs are: what it shows stands before them all.
Place FindTopPlace()
{
    Place top;
    // Of cameras with depths 1, 5 and 3 that draw such layers, the one with 5 remains. At equal
    // depth the first one found stays.
    for (Camera* camera : Camera::GetEnabled()) {
        if (!camera->orthographic || (top.camera && camera->depth <= top.camera->depth))
            continue;
        // The mask has one bit for each layer. If a camera draws several of these, the first in
        // this order is taken.
        for (const Layers layer : {Layers::ZubUI, Layers::ZubUI_Overlay, Layers::ZubUI_OverlayShop, Layers::ZubUI_Confirmation})
            if ((camera->cullingMask >> static_cast<int>(layer) & 1) != 0) {
                top = {camera, layer};
                break;
            }
    }
    return top;
}

/// Before all that is shown now.
void PlaceOnTop(SceneObject& dialog)
{
    // If no camera fits, the dialog goes to the default layer and its root gets a null camera.
    const Place place = FindTopPlace();
    Helper::SetLayer(dialog, place.layer, true);
    if (auto* root = dialog.GetComponent<UIRoot>()) {
        root->SetLayer(static_cast<int>(place.layer));
        root->SetCameraUI(place.camera);
        root->ForceUpdate();
    }
}

/// That of the server's constants, or two seconds while these have none: short waits must not flash.
float GetUsualDelay()
{
    const float delay = MetaConstsManager::metaConsts->uiSpinnerVisDelay;
    return delay > 0 ? delay : 2;
}

const HookFiller<WaitUIManager> answers[]{
    {UIHelper::pushWaitState, &WaitUIManager::PushWaitState},       {UIHelper::popWaitState, &WaitUIManager::PopWaitState},
    {UIHelper::flushWaitStates, &WaitUIManager::FlushWaitStack},    {UIHelper::isWaiting, &WaitUIManager::GetIsWaiting},
    {MenuController::acceptsBackButton, &TestForAndroidBackButton},
};

} // namespace

Task<> WaitUIManager::OnBootStart(int /*bootCount*/)
{
    // A count left over from before the boot would keep GetIsWaiting true with nobody there to pop
    // it.
    FlushWaitStack();
    co_return;
}

void WaitUIManager::PushWaitState(float visibilityDelaySecs)
{
    // The count rises even if there is no dialog to show, so that each push still has its pop.
    if (waitCount++ > 0 || !GetDialog())
        return;
    ShowDialog();
    // Zero is a delay of its own: the next EachFrame shows the sign then.
    spinnerTimer = visibilityDelaySecs >= 0 ? visibilityDelaySecs : GetUsualDelay();
}

void WaitUIManager::PopWaitState()
{
    // A pop too many, as after a flush, changes nothing, so the count can't fall below zero.
    if (waitCount > 0 && --waitCount == 0)
        DismissDialog();
}

void WaitUIManager::FlushWaitStack()
{
    // This number rises even if nobody waits. Only the dialog depends on the count.
    ++*UIHelper::waitFlushes;
    if (std::exchange(waitCount, 0) > 0)
        DismissDialog();
}

void WaitUIManager::EachFrame()
{
    // The timer is empty without a wait and also once the sign shows. It runs in unscaled time, so
    // it goes on while the game's own time stands still.
    if (!spinnerTimer)
        return;
    *spinnerTimer -= Time::unscaledDelta;
    if (*spinnerTimer > 0)
        return;
    spinnerTimer.reset();
    if (SceneObject* dialog = GetDialog())
        PlaceOnTop(*dialog); // What was on top when the wait began may have gone, with its camera.
    ShowSpinnerUI(true);
}

void WaitUIManager::ShowDialog()
{
    // PushWaitState has checked that the dialog exists.
    SceneObject& dialog = *GetDialog();
    ShowSpinnerUI(false);
    dialog.SetActive(true);
    PlaceOnTop(dialog);
}

void WaitUIManager::DismissDialog()
{
    spinnerTimer.reset();
    ShowSpinnerUI(false);
    // The menus may be gone by now, and the dialog with them. The timer and the platform's sign
    // are ended regardless.
    if (SceneObject* dialog = GetDialog())
        dialog->SetActive(false);
}

void WaitUIManager::ShowSpinnerUI(bool isVisible)
{
    if (SceneObject* art = Helper::FindInChildren(GetDialog(), "Border:Wait"))
        art->SetActive(isVisible);
    if (std::exchange(isSpinning, isVisible) == isVisible)
        return; // The sign may be somebody else's.
    if (isVisible)
        ActivityIndicatorView::StartActivityIndicator(0.5f, 0.5f);
    else
        ActivityIndicatorView::StopActivityIndicator();
}

#include "ui/shell/WaitUIManager.described.h"
