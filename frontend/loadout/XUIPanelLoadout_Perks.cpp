/*
 * Shows the perk slots with icon, prompt and boost, and leads a click to the choice of perks, to
 * the reason why a slot is closed, or to the offer of a boost. The panel gives each slot its
 * content and the mission type, which the slot keeps for later clicks and for drawing its boost
 * again. EachFrame fills the slots anew when the VIP cache version differs from the one that
 * Populate noted, until CleanUp ends the watch.
 */
#include "frontend/loadout/XUIPanelLoadout_Perks.h"

#include "cards/VIPManager.h"
#include "cards/loadouts/PerkSlots.h"
#include "flow/LessonServices.h"
#include "frontend/rewards/ModalDialog_PurchaseGoldSquare.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIGradient.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

// ---- A slot

void PerkSlotUI::WhenBound()
{
    imageLoader.Bind(buttonAction->GetImage(), true);
    buttonAction->SetEventHandler(Bind<&PerkSlotUI::OnClickAction>(this));
    buttonAction->InstallEventHandlers();
    for (XUIButtonHelper* button : {buttonActiveBoost.Get(), buttonInactiveBoost.Get()})
        if (button)
            button->WhenClicked(Bind(this, [](PerkSlotUI& self) { self.StartRoutine(self.OfferBoost()); }));
}

void PerkSlotUI::Populate(const PerkSlotContent& newContent, const std::string& newMissionType)
{
    constexpr float faint = 0.4f; // Without a perk.

    content = newContent;
    missionType = newMissionType;
    buttonAction->SetText(content.prompt);
    imageLoader.LoadFromPath(content.GetIcon());

    // Both backgrounds get the same alpha, since ShowBoost swaps one for the other without
    // touching their colours.
    const float alpha = content.perk ? 1 : faint;
    Color colour = uiBorderBackground->GetVertexColour();
    colour.a = alpha;
    uiBorderBackground->SetVertexColour(colour);
    colour = uiGradientBoostedBackground->GetTintColour();
    colour.a = alpha;
    uiGradientBoostedBackground->SetTintColour(colour);
    ShowBoost();
}

void PerkSlotUI::ShowBoost() const
{
    const bool canBoost = content.state == PerkSlotContent::State::Open && (*LessonServices::isLessonDone)("equipPerk");
    const PerkBoost boost = canBoost ? GetPerkBoost(content.slot) : PerkBoost();
    // Both have to be above 0: a boost of level 2 with a bonus of 0 counts as none, and the slot
    // may then offer one.
    const bool isBoosted = boost.level > 0 && boost.bonus > 0;
    if (isBoosted)
        buttonActiveBoost->SetText("+" + FormatFPNumberAsPercentage(boost.bonus));
    buttonActiveBoost->SetVisibility(isBoosted ? Visible : Collapsed);
    // Needs !isBoosted, so the two buttons are never visible together.
    buttonInactiveBoost->SetVisibility(canBoost && !isBoosted && IsPerkBoostOffered(content.slot) ? Visible : Collapsed);
    uiBorderBackground->SetVisibility(isBoosted ? Hidden : Visible);
    uiGradientBoostedBackground->SetVisibility(isBoosted ? Visible : Hidden);
}

void PerkSlotUI::OnClickAction(UIControl& control)
{
    if (content.state == PerkSlotContent::State::Open)
        XUIPanelLoadoutBase::OpenPerks(missionType, content.slot);
    else
        ExplainClosedPerkSlot(content.slot, content.state == PerkSlotContent::State::ForVIPs, control);
}

Task<> PerkSlotUI::OfferBoost()
{
    // A second click while the dialog is open ends here, so the slots don't stack up dialogs.
    if (ModalDialog_PurchaseGoldSquare::FindOpen<ModalDialog_PurchaseGoldSquare>())
        co_return;
    co_await ModalDialog_PurchaseGoldSquare::Ask(content.slot);
    // The boost is read afresh, whatever came of the dialog; icon and prompt stay as they were.
    ShowBoost();
}

// ---- All of them

void XUIPanelLoadout_Perks::Populate(std::string newMissionType)
{
    missionType = std::move(newMissionType);
    // Noted with each fill, or EachFrame would see the same change again and fill the slots in
    // every frame.
    vipVersion = VIPManager::Instance()->GetCacheVersion();
    const std::vector<PerkSlotContent> contents = GetPerkSlotContents(missionType);
    for (std::size_t i = 0; i < std::min(perkSlots.size(), contents.size()); ++i)
        perkSlots[i]->Populate(contents[i], missionType);
}

/// A slot offers him to become a VIP, which opens it.
void XUIPanelLoadout_Perks::EachFrame()
{
    if (vipVersion >= 0 && vipVersion != VIPManager::Instance()->GetCacheVersion())
        Populate(missionType);
}

void XUIPanelLoadout_Perks::CleanUp()
{
    // A negative version stops EachFrame from filling the slots again after they have been cleaned
    // up. The next Populate starts the watch anew.
    vipVersion = -1;
    for (PerkSlotUI* slot : perkSlots)
        slot->CleanUp();
}

#include "frontend/loadout/XUIPanelLoadout_Perks.described.h"
