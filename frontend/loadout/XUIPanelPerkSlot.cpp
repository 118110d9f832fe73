/*
 * Shows a perk slot as open or closed, on top of what the base class shows for a card. Show asks
 * anew each time whether the slot is unlocked, and the perk, the alert, the boost's text and the
 * lock follow from that answer. ShowLock and the click on the locked button both ask IsForVIPs, so
 * the prompt and the explanation agree.
 */
#include "frontend/loadout/XUIPanelPerkSlot.h"

#include "cards/VIPManager.h"
#include "cards/loadouts/LoadoutCards.h"
#include "cards/loadouts/PerkSlots.h"
#include "engine/World.h"
#include "frontend/loadout/PerkSlotContent.h"
#include "frontend/rewards/ModalDialog_PurchaseGoldSquare.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelPerkSlot::WhenBound()
{
    buttonLocked->SetEventHandler(
        Bind(this, [](XUIPanelPerkSlot& self, UIControl& control) { ExplainClosedPerkSlot(self.slot, self.IsForVIPs(), control); }));
    buttonLocked->InstallEventHandlers();
    buttonGoVIP->WhenClicked(Bind([] { ShopServices::openVIPOffer(); }));
    buttonAlert->SetEventHandler(Bind([](UIControl& control) {
        ModalDialog_ToolTip::Show({.uiFocus = &control,
                                   .texts = {TextManager::Msg("TX_LOADOUT_Perk_AffinityAlert")},
                                   .fader = ModalDialog_ToolTip::FaderType::Dark});
    }));
    buttonAlert->InstallEventHandlers();
    buttonBoost->WhenClicked(Bind<&XUIPanelPerkSlot::OnClickBoost>(this));
}

void XUIPanelPerkSlot::Show(const SharedCard& newCard, const std::string& missionType)
{
    // One bit for each slot, the lowest for slot 0. With flags 5, slot 2 gives 5 >> 2 = 1 and is
    // open, while slot 1 gives 2, whose lowest bit is 0, and is closed.
    isOpen = (GetUnlockedPerkSlotFlags() >> slot & 1) != 0;
    const SharedCard counting = isOpen ? newCard : nullptr; // The slot keeps it until it's open again.
    XUILoadoutSlot::Show(counting, missionType);
    const bool isUnsuited = counting && !IsPerkAffinityOK(counting->fID, missionType).isOK;
    buttonAlert->SetVisibility(isUnsuited ? Visible : Collapsed);
    // A closed slot gets a default boost instead of its own. Whether the button is there at all is
    // decided apart from this, by IsPerkBoostOffered.
    const PerkBoost boost = isOpen ? GetPerkBoost(slot) : PerkBoost();
    buttonBoost->SetText(boost.level > 0 && boost.bonus > 0 ? "+" + FormatFPNumberAsPercentage(boost.bonus)
                                                            : TextManager::Msg("TX_LOADOUT_Perk_Boost_ButtonText"));
    buttonBoost->SetVisibility(IsPerkBoostOffered(slot) ? Visible : Collapsed);
    uiElementSectionLocked->SetVisibility(isOpen ? Collapsed : Visible);
    ShowLock();
}

// ---- While it's closed

bool XUIPanelPerkSlot::IsForVIPs() const
{
    // Two settings of the VIP system must hold as well as the index, so the same slot can be
    // closed without the VIP button.
    const VIPManager& vip = *VIPManager::Instance();
    return vip.GetIsEnabled() && vip.GetFourthPerkSlot(true) && slot == VIPManager::GetVIPPerkSlotIndex();
}

void XUIPanelPerkSlot::ShowLock() const
{
    uiTextBlockUnlockPrompt->SetText(GetClosedPerkSlotPrompt(slot, IsForVIPs()));
    buttonGoVIP->SetText(VIPManager::GetVersionedUIText("TX_LOADOUT_Perk_LockedSlot_ButtonText_VIP"));
    buttonGoVIP->SetVisibility(IsForVIPs() ? Visible : Collapsed);
}

void XUIPanelPerkSlot::OnClickBoost()
{
    // A further click while the dialog is open starts no second one.
    if (!ModalDialog_PurchaseGoldSquare::FindOpen<ModalDialog_PurchaseGoldSquare>())
        World::StartTask(ModalDialog_PurchaseGoldSquare::Ask(slot));
}

#include "frontend/loadout/XUIPanelPerkSlot.described.h"
