/*
 * Sells the perk boost of one slot level by level, in a dialog that stays open between purchases.
 * Ask opens it for a slot and ends with the number of purchases, which Purchase counts up in the
 * answer. Neither the card nor its level is kept in the dialog: ShowDetails and Purchase both
 * fetch the card anew by the slot index, so texts and price follow what the player has after a
 * purchase.
 */
#include "frontend/rewards/ModalDialog_PurchaseGoldSquare.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/BoostCardDefinition.h"
#include "cards/loadouts/PerkSlots.h"
#include "frontend/cards/Obtain.h"
#include "player/CardRequests.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

const BoostCardDefinition* FindDefinition(const SharedCard& card)
{
    // A null card gives a null definition, so callers that find a definition may dereference the
    // card without a check of its own.
    return card ? CardDefinitionManager::CardDefinition<BoostCardDefinition>(card->fID) : nullptr;
}

std::string FormatBoost(const char* key, float boost)
{
    return TextManager::Msg(key, {{"<VALUE>", FormatFPNumberAsPercentage(boost)}});
}

} // namespace

Task<std::int32_t> ModalDialog_PurchaseGoldSquare::Ask(std::int32_t slotIndex)
{
    if (!FindDefinition(GetPerkBoostCard(slotIndex)))
        co_return 0;
    co_return co_await Await<ModalDialog_PurchaseGoldSquare>(&UIPrefabContainer::prefabDialogPurchaseGoldSquare, {.slotIndex = slotIndex},
                                                             {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_PurchaseGoldSquare::WhenBound()
{
    buttonPurchase->onClick = Bind(this, [](ModalDialog_PurchaseGoldSquare& self) { self.StartRoutine(self.Purchase()); });
}

void ModalDialog_PurchaseGoldSquare::ShowDetails() const
{
    const SharedCard card = GetPerkBoostCard(payload.slotIndex);
    const BoostCardDefinition* boost = FindDefinition(card);
    if (!boost)
        return;
    const std::int32_t level = boost->GetPerkBoostLevel(*card);
    const std::string cost = boost->GetPerkBoostLevelUpCost(*card);
    // Level 0 is a boost not bought yet. The line for the current value then tells what the first
    // level would bring, and the lines for the level and the next value stay empty.
    const bool isBought = level >= 1;
    uiTextBlockLevel->SetText(isBought ? TextManager::Msg("TX_DIALOG_GoldenSquares_Level", {{"<VALUE>", FormatNumber(level)}}) : "");
    uiTextBlockValueCurrent->SetText(isBought ? FormatBoost("TX_DIALOG_GoldenSquares_Boost", boost->GetPerkBoost(*card))
                                              : FormatBoost("TX_DIALOG_GoldenSquares_Unlock", boost->GetNextPerkBoost(*card)));
    uiTextBlockValueNext->SetText(
        isBought && !cost.empty() ? FormatBoost("TX_DIALOG_GoldenSquares_BoostNext", boost->GetNextPerkBoost(*card)) : "");
    if (!buttonPurchase->Show({.cost = cost, .heading = TextManager::Msg(isBought ? "TX_GENERIC_UPGRADE" : "TX_GENERIC_BUY")}))
        buttonPurchase->ShowText(TextManager::Msg("TX_DIALOG_GoldSquares_MaxLevel"));
    // An empty cost means that there is no further level to buy.
    buttonPurchase->Enable(!cost.empty());
}

Task<> ModalDialog_PurchaseGoldSquare::Purchase()
{
    // The dialog may be gone by the time the request ends, so this reference is checked before a
    // member is touched again.
    const Ref<ModalDialog_PurchaseGoldSquare> self = this;
    const SharedCard card = GetPerkBoostCard(payload.slotIndex);
    const BoostCardDefinition* boost = FindDefinition(card);
    if (!boost)
        co_return;
    // The level and boost reported are those being bought: at level 2, goldLevel is 3.
    const auto rewards = co_await Obtain({.request = Bind([id = card->iID] { return RequestLevelUp(id, 1, false); }),
                                          .spent = {.purchase = "goldSquare",
                                                    .quantityPurchased = 1,
                                                    .goldSlot = payload.slotIndex,
                                                    .goldLevel = boost->GetPerkBoostLevel(*card) + 1,
                                                    .goldBoost = boost->GetNextPerkBoost(*card)}});
    // Without rewards nothing was bought, so neither the count nor the texts change.
    if (!rewards || !self)
        co_return;
    ++answer;
    ShowDetails();
}

#include "frontend/rewards/ModalDialog_PurchaseGoldSquare.described.h"
