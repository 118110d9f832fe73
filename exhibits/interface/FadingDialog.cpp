/*
 * Runs a fade and a scaling of equal length, in or out. The object is activated before it fades
 * in, and End deactivates it after it has faded out.
 */
#include "exhibits/interface/FadingDialog.h"

#include "engine/SceneObject.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/framework/motion/UIScaler.h"

void FadingDialog::Show(bool shows)
{
    SceneObject& object = GetSceneObject();
    if (shows)
        object.SetActive(true);
    auto& fader = *object.GetComponentInChildren<UIFader>();
    // The empty callback replaces End, which would otherwise hide a dialog that is shown again.
    fader.OnComplete(shows ? Callback<void()>() : Bind<&FadingDialog::End>(this));
    fader.BeginFade(EasingFunctions::EaseType::Linear, shows ? 0 : 1, shows ? 1 : 0, seconds, 0);
    auto& scaler = *object.GetComponentInChildren<UIScaler>();
    if (shows)
        scaler.BeginScaleIn(seconds, 0);
    else
        scaler.BeginScaleOut(seconds, 0);
}

void FadingDialog::End()
{
    GetSceneObject().SetActive(false);
}

#include "exhibits/interface/FadingDialog.described.h"
