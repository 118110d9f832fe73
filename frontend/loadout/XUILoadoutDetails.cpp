/*
 * Shows one card in detail, with its progress, stats, upgrade button and ways to get more of it.
 * Connect comes first; Show opens the panel for a card, Refresh updates it while open, and Hide
 * clears it again. Show and Refresh both accept only cards that belong to a chain, store them in
 * card and end in Fill, which relies on that. Fill derives one progress state for the stars, stats
 * and upgrade button, then ShowOffer chooses between a direct purchase and a pack.
 */
#include "frontend/loadout/XUILoadoutDetails.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardProgress.h"
#include "cards/PurchaseItem.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUIPanelCardProgress.h"
#include "frontend/cards/XUIPanelCardStars.h"
#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/RewardLists.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

/// Null if there is none, or it's no step of a chain.
const EquippableBaseCardDefinition* FindStep(const SharedCard& card)
{
    const auto* definition = card ? CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID) : nullptr;
    return definition && definition->GetBaseDef() ? definition : nullptr;
}

/// A locked card gives nothing yet. The rows tell what it will give, and so must the words.
const EquippableBaseCardDefinition& FindUsableStep(const EquippableBaseCardDefinition& owned)
{
    const EquippableBaseCardDefinition* step = &owned;
    // With steps that rise by one rank, a card of rank 1 that unlocks at rank 3 is followed two
    // steps on. The walk ends early if the chain does.
    while (step->rank < owned.GetUnlockRank() && step->GetNext())
        step = step->GetNext();
    return *step;
}

} // namespace

void XUILoadoutDetails::Connect(Handlers newHandlers)
{
    handlers = std::move(newHandlers);
    buttonUpgrade->onClick = Bind(this, [](XUILoadoutDetails& self) { self.handlers.onUpgrade(); });
    // The id is read at the click, so it's the one from the latest ShowOffer.
    buttonBuy->onClick = Bind(this, [](XUILoadoutDetails& self) { self.handlers.onPurchase(self.purchaseID); });
    GetSceneObject().SetActive(false);
}

void XUILoadoutDetails::LetGo()
{
    handlers = {};
}

bool XUILoadoutDetails::Show(const SharedCard& newCard, int slot)
{
    const EquippableBaseCardDefinition* step = FindStep(newCard);
    if (!step)
        return false;
    // Set before the rest, since the title and Fill read it.
    card = newCard;
    GetSceneObject().SetActive(true);
    if (MenuOverlay_TopStrip* topStrip = MenuOverlay_TopStrip::GetInstance()) {
        // Ends the state from an earlier Show, so that going from card to card leaves only one on
        // the strip.
        strip.End();
        strip = topStrip->PushState(TextManager::Msg("TX_TOPSTRIP_Back"), topStrip->GetBackButtonAction());
        topStrip->SetupTitle("XUILoadoutDetails", {.text = CardLook::Of(card).name});
    }
    // Drawn from the base of the chain, so Refresh needn't draw it again when the card moves up a
    // step.
    ShowFace(*step->GetBaseDef());
    Fill(slot, false);
    return true;
}

void XUILoadoutDetails::Refresh(const SharedCard& newCard, int slot, bool isAnimated)
{
    if (!IsShown() || !FindStep(newCard))
        return;
    card = newCard;
    Fill(slot, isAnimated);
}

void XUILoadoutDetails::Hide()
{
    if (!IsShown())
        return;
    card = nullptr;
    strip.End();
    HideFace();
    progress->CleanUp();
    statSlider->CleanUp();
    fullScreenCardBuy->CleanUp();
    GetSceneObject().SetActive(false);
}

void XUILoadoutDetails::Fill(int slot, bool isAnimated)
{
    const EquippableBaseCardDefinition& step = *FindStep(card);
    CardProgress state = CardProgress::Create(card.get());
    // The card on show needn't be one of the player's own, so its iID is looked up among them.
    const bool isOwned = ProfileManager::Instance()->FindCard(card->iID) != nullptr;
    if (!isOwned && state.GetIsUnlocked())
        state = {.rank = state.rank, .unlockRank = state.unlockRank, .maxLevel = 1}; // The first card brings it, and nothing else.
    stars->Show(state.rank - 1, false);
    uiTextBlockDescription->SetText(Describe(FindUsableStep(step), slot));
    XUIPanelGearPerkStatSlider::Setup setup{.canUpgrade = state.GetIsReady(), .showUnlockStats = state.GetIsLocked(), .slotNumber = slot};
    // Comes before Populate, so that its choice is part of the setup handed over there.
    ChooseStats(setup);
    statSlider->Populate(card, setup);
    statSlider->ShowAlternateBackgrounds(true);
    if (isAnimated)
        progress->AnimateTo(state);
    else
        progress->Show(state);
    uiTextBlockLevelPrompt->SetText(
        state.cost.empty() ? "" : TextManager::Msg(state.GetIsLocked() ? "TX_GENERIC_UNLOCK" : "TX_GENERIC_UPGRADE"));
    // Two separate conditions: the button is there if it can show a cost, and can be pressed only
    // once the card is ready.
    buttonUpgrade->SetVisibility(buttonUpgrade->Show({.cost = state.cost}) ? UIElement::VisibilityType::Visible
                                                                           : UIElement::VisibilityType::Hidden);
    buttonUpgrade->Enable(state.GetIsReady());
    ShowOffer(step, isOwned);
    FillMore(state);
}

void XUILoadoutDetails::ShowOffer(const EquippableBaseCardDefinition& step, bool isOwned)
{
    const EquippableBaseCardDefinition& base = *step.GetBaseDef();
    const std::string name = CardLook::Of(card).name;
    // A player who owns the card gets an offer only while it still needs more cards.
    const bool isUseful = !isOwned || step.NeedsCards(*card);
    const PurchaseItem* item = isUseful ? MetaPurchaseManager::GetPurchaseItem(base.purchaseID) : nullptr;
    const bool isForSale = item && buttonBuy->Show({.cost = std::string(item->Commodity())});
    purchaseID = isForSale ? item->id : "";
    // A direct purchase wins over a pack: the pack shows only if the card is useful and not for
    // sale itself.
    ShowPack(isForSale || !isUseful ? "" : base.gachaID, name);
    uiElementBuy->GetSceneObject().SetActive(isForSale);
    if (!isForSale)
        return;
    uiTextBlockBuyAdditionalInfo->SetText(isOwned ? TextManager::Msg("TX_LOADOUT_BuyCards_AdditionalInfo", {{"<VALUE>", name}}) : "");
    fullScreenCardBuy->Populate(card, XUIFullScreenCard::Usage::Unknown);
    uiTextBlockBuyCount->SetText(TextManager::Msg("TX_MINICARD_Count", {{"<VALUE>", FormatNumber(ExtractRewards(item->items).cardCount)}}));
}

/// Empty for none.
void XUILoadoutDetails::ShowPack(const std::string& packID, const std::string& name)
{
    const auto pack = CardEventManager::Instance()->Find(packID);
    uiElementGacha->GetSceneObject().SetActive(pack.has_value());
    if (!pack)
        return;
    // Created on first need and reused for later packs.
    if (!packPanel)
        packPanel = &XUIPanelPurchaseCardPack::Create(uiElementGacha->GetTransform());
    packPanel->Populate(*pack, {}, TextManager::Msg("TX_LOADOUT_BuyGacha_AdditionalInfo", {{"<VALUE>", name}}));
}

#include "frontend/loadout/XUILoadoutDetails.described.h"
