/*
 * Asks for the firing hand and writes the choice into the settings. Both buttons end in Choose,
 * which closes the dialog; the back key closes it without Choose, so the answer stays false and no
 * setting changes.
 */
#include "frontend/tutorial/ModalDialog_OnboardingControlOptions.h"

#include "core/Layers.h"
#include "platform/SettingsManager.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/controls/ControlLayoutManager.h"

Task<bool> ModalDialog_OnboardingControlOptions::Ask()
{
    return Await<ModalDialog_OnboardingControlOptions>(&UIPrefabContainer::prefabDialogOnboardingControlOptions, {},
                                                       {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_OnboardingControlOptions::WhenBound()
{
    buttonLeft->WhenClicked(Bind(this, [](ModalDialog_OnboardingControlOptions& self) { self.Choose(true); }));
    buttonRight->WhenClicked(Bind(this, [](ModalDialog_OnboardingControlOptions& self) { self.Choose(false); }));
}

void ModalDialog_OnboardingControlOptions::Choose(bool isLeft)
{
    // A click while the dialog is busy changes neither settings nor answer.
    if (IsBusy())
        return;
    SettingsManager& settings = *SettingsManager::Instance();
    settings.SetFlipControls(isLeft);
    settings.SetFlipZoomControl(false);
    ControlLayoutManager::Instance()->Disable(); // Those were made for the other hand.
    // Set before hiding, since the answer tells a choice from the back key.
    answer = true;
    HideI();
}

#include "frontend/tutorial/ModalDialog_OnboardingControlOptions.described.h"
