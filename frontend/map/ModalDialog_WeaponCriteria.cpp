/*
 * Compares the player's weapon with what a mission requires and recommends, and offers up to two
 * ways on. The caller picks an Actions value, from which Populate derives the prompt and both
 * buttons. The answer names only the button, ActionA or ActionB, so it has to be read together
 * with the actions that were passed in. Cancel and the back button hide the dialog and leave the
 * answer at None.
 */
#include "frontend/map/ModalDialog_WeaponCriteria.h"

#include "cards/WeaponParts.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "frontend/map/XUIPanelWeaponCriteria.h"
#include "frontend/tutorial/ArenaTarget.h"
#include "missions/data/MissionWeaponSpec.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/XUIButtonHelper.h"

Task<ModalDialog_WeaponCriteria::Answer> ModalDialog_WeaponCriteria::Ask(Payload payload)
{
    return Await<ModalDialog_WeaponCriteria>(&UIPrefabContainer::prefabDialogWeaponCriteriaFullscreen, std::move(payload),
                                             {.fader = DialogBasePayload::FaderType::Dark, .ignoreBackgroundClick = true});
}

void ModalDialog_WeaponCriteria::WhenBound()
{
    buttonCancel->WhenClicked(Bind<&ModalDialog_WeaponCriteria::HideI>(this));
    buttonPrimary->WhenClicked(Bind(this, [](ModalDialog_WeaponCriteria& self) { self.Close(Answer::ActionA); }));
    buttonSecondary->WhenClicked(Bind(this, [](ModalDialog_WeaponCriteria& self) { self.Close(Answer::ActionB); }));
}

void ModalDialog_WeaponCriteria::Populate()
{
    using enum Actions;
    EndReachedArenaTarget(); // Now he can buy what he lacks.
    const Actions actions = payload.actions;
    // An empty action collapses the button, so the text that it gets then isn't seen.
    const auto show = [](XUIButtonHelper& button, std::string_view action) {
        button.SetVisibility(action.empty() ? UIElement::VisibilityType::Collapsed : UIElement::VisibilityType::Visible);
        button.SetText(TextManager::Msg(fmt::format("TX_WEAPONCRITERIA_ButtonText_{}", action)));
    };
    // The panels get plain pointers, either of which may be null. The shared pointers in the
    // payload keep the specs alive while the dialog holds it.
    XUIPanelWeaponCriteria::ShowAll(weaponCriteriaPanelList,
                                    {payload.missionType, payload.requiredStats.get(), payload.recommendedStats.get()});
    const bool canProceed = actions == Armory_Proceed || actions == Equip_Proceed || actions == Upgrade_Proceed;
    // Only asked if something is required. It goes before canProceed in the prompt: without any
    // weapon of that type he reads that it is missing, even if he could start.
    const bool hasNone = payload.requiredStats && GetEquippedLocalWeaponByType(payload.missionType, payload.requiredStats->type).empty();
    uiTextBlockPrompt->SetText(UIPalette::Expand(TextManager::Msg(hasNone      ? "TX_WEAPONCRITERIA_Prompt_Missing"
                                                                  : canProceed ? "TX_WEAPONCRITERIA_Prompt_Suggested"
                                                                               : "TX_WEAPONCRITERIA_Prompt_Requires")));
    // This text contains the weapon's name, which show can't fill in, so text and visibility are
    // set here directly.
    if (actions == Equip_Proceed || actions == Equip_Armory) {
        buttonPrimary->SetText(
            TextManager::Msg("TX_WEAPONCRITERIA_ButtonText_EquipWeapon", {{"<NAME>", GetResolvedWeaponNameText(payload.recWeaponID)}}));
        buttonPrimary->SetVisibility(UIElement::VisibilityType::Visible);
    } else {
        show(*buttonPrimary, actions == Armory || actions == Armory_Proceed     ? "Armoury"
                             : actions == Upgrade || actions == Upgrade_Proceed ? "UpgradeWeapon"
                                                                                : "");
    }
    // The second button depends on the actions: for Equip_Proceed it starts the mission, for
    // Equip_Armory it leads to the armoury, and for Armory, Upgrade or Unknown it is collapsed.
    show(*buttonSecondary, canProceed ? "StartMission" : actions == Equip_Armory ? "Armoury" : "");
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Weapon_UpgradeWarning);
}

UIElement* ModalDialog_WeaponCriteria::GetUpgradeButton() const
{
    return IsBusy() ? nullptr : buttonPrimary->GetUI();
}

void ModalDialog_WeaponCriteria::Close(Answer value)
{
    // A click while the dialog is busy is ignored, so the first answer stands.
    if (IsBusy())
        return;
    answer = value;
    HideI();
}

#include "frontend/map/ModalDialog_WeaponCriteria.described.h"
