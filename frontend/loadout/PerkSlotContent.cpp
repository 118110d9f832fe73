/*
 * Works out what each perk slot shows for a type of mission, and how a closed one explains itself.
 * GetPerkSlotContents combines the equipped perks with the flags of unlocked slots, and closed
 * slots get their words from GetClosedPerkSlotPrompt. ExplainClosedPerkSlot decides in the same
 * order: VIPs first, then the points needed. Both read the thresholds through GetNeededPoints.
 */
#include "frontend/loadout/PerkSlotContent.h"

#include "cards/CardDefinitionManager.h"
#include "cards/VIPManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "cards/loadouts/PerkSlots.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

/// How many points the squad needs. Nothing if no number of them opens it.
std::optional<std::int32_t> GetNeededPoints(int slot)
{
    // The cast also turns a negative slot into a huge number, so it fails the same range check as
    // one past the end.
    const std::vector<std::int32_t>& needed = MetaConstsManager::metaConsts->perkSlotUnlockGearRatings;
    return std::size_t(slot) < needed.size() ? std::optional(needed[std::size_t(slot)]) : std::nullopt;
}

} // namespace

std::string PerkSlotContent::GetIcon() const
{
    const auto* definition = perk ? CardDefinitionManager::CardDefinition<PerkCardDefinition>(perk->fID) : nullptr;
    return definition ? definition->GetIcon() : "";
}

std::vector<PerkSlotContent> GetPerkSlotContents(std::string_view missionType)
{
    using enum PerkSlotContent::State;

    const SharedCards perks = GetMissionPerks(missionType, CardStore::PerkCardType, true);
    const std::uint32_t open = GetUnlockedPerkSlotFlags();
    std::vector<PerkSlotContent> slots;
    for (int slot = 0; slot < perksPerMission; ++slot) {
        PerkSlotContent content{.slot = slot};
        // Bit n stands for slot n: with open = 5 (binary 101), slots 0 and 2 are open and slot 1
        // is closed.
        if ((open >> slot & 1) != 0) {
            content.state = Open;
            // There may be fewer perks than slots; the slots left over are open but empty.
            content.perk = std::size_t(slot) < perks.size() ? perks[std::size_t(slot)] : nullptr;
            content.prompt = content.perk ? "" : TextManager::Msg("TX_LOADOUT_Perk_EmptySlot_Prompt2");
        } else {
            content.state = slot == VIPManager::GetVIPPerkSlotIndex() ? ForVIPs : Locked;
            content.prompt = GetClosedPerkSlotPrompt(slot, content.state == ForVIPs);
        }
        slots.push_back(std::move(content));
    }
    return slots;
}

std::string GetClosedPerkSlotPrompt(int slot, bool isForVIPs)
{
    const std::optional<std::int32_t> needed = GetNeededPoints(slot);
    return isForVIPs ? VIPManager::GetVersionedUIText("TX_LOADOUT_Perk_LockedSlot_Prompt_VIP")
           : needed  ? TextManager::Msg("TX_LOADOUT_Perk_LockedSlot_Prompt", {{"<VALUE>", FormatNumber(*needed)}})
                     : TextManager::Msg("TX_LOADOUT_Buff_Locked");
}

void ExplainClosedPerkSlot(int slot, bool isForVIPs, UIControl& control)
{
    if (isForVIPs) {
        ShopServices::openVIPOffer();
    } else if (const std::optional<std::int32_t> needed = GetNeededPoints(slot)) {
        // With 1500 points needed and 1120 in the squad, the tooltip names 380. A slot that has no
        // threshold and isn't for VIPs gets no answer at all.
        const std::string missing = FormatNumber(*needed - ProfileManager::Instance()->SquadPoints());
        ModalDialog_ToolTip::Show({.uiFocus = &control,
                                   .texts = {TextManager::Msg("TX_LOADOUT_Perk_LockedSlot_ToolTip", {{"<VALUE>", missing}})},
                                   .layout = ModalDialog_ToolTip::Layout::RightItem});
    }
}
