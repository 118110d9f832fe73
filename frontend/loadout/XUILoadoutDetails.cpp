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
const EquippableBaseCardDefinition* FindBase(const SharedCard& card)
{
    const auto* definition = card ? CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID) : nullptr;
    return definition ? definition->GetBaseDef() : nullptr;
}

} // namespace

void XUILoadoutDetails::Connect(Handlers newHandlers)
{
    handlers = std::move(newHandlers);
    buttonUpgrade->onClick = Bind(this, [](XUILoadoutDetails& self) { self.handlers.onUpgrade(); });
    buttonBuy->onClick = Bind(this, [](XUILoadoutDetails& self) { self.handlers.onPurchase(self.purchaseID); });
    GetSceneObject().SetActive(false);
}

void XUILoadoutDetails::LetGo()
{
    handlers = {};
}

bool XUILoadoutDetails::Show(const SharedCard& newCard, int slot)
{
    const EquippableBaseCardDefinition* base = FindBase(newCard);
    if (!base)
        return false;
    card = newCard;
    GetSceneObject().SetActive(true);
    const std::string name = CardLook::Of(card).name;
    if (MenuOverlay_TopStrip* topStrip = MenuOverlay_TopStrip::GetInstance()) {
        strip.End();
        strip = topStrip->PushState(TextManager::Msg("TX_TOPSTRIP_Back"), topStrip->GetBackButtonAction());
        topStrip->SetupTitle("XUILoadoutDetails", {.text = name});
    }
    ShowOffer(*base, name);
    ShowFace(*base);
    Fill(slot, false);
    return true;
}

void XUILoadoutDetails::Refresh(const SharedCard& newCard, int slot, bool isAnimated)
{
    if (!IsShown() || !FindBase(newCard))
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
    CardProgress state = CardProgress::Create(card.get());
    const bool isOwned = ProfileManager::Instance()->FindCard(card->iID) != nullptr;
    if (!isOwned && state.GetIsUnlocked())
        state = {.rank = state.rank, .unlockRank = state.unlockRank, .maxLevel = 1}; // The first card brings it, and nothing else.
    stars->Show(state.rank - 1, false);
    XUIPanelGearPerkStatSlider::Setup setup{.canUpgrade = state.GetIsReady(), .showUnlockStats = state.GetIsLocked(), .slotNumber = slot};
    ChooseStats(setup);
    statSlider->Populate(card, setup);
    statSlider->ShowAlternateBackgrounds(true);
    if (isAnimated)
        progress->AnimateTo(state);
    else
        progress->Show(state);
    uiTextBlockLevelPrompt->SetText(
        state.cost.empty() ? "" : TextManager::Msg(state.GetIsLocked() ? "TX_GENERIC_UNLOCK" : "TX_GENERIC_UPGRADE"));
    buttonUpgrade->SetVisibility(buttonUpgrade->Show({.cost = state.cost}) ? UIElement::VisibilityType::Visible
                                                                           : UIElement::VisibilityType::Hidden);
    buttonUpgrade->Enable(state.GetIsReady());
    uiTextBlockBuyAdditionalInfo->SetText(
        isOwned ? TextManager::Msg("TX_LOADOUT_BuyCards_AdditionalInfo", {{"<VALUE>", CardLook::Of(card).name}}) : "");
    if (!CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID)->NeedsCards(*card))
        for (const Ref<UIElement>& offer : {uiElementBuy, uiElementGacha})
            offer->GetSceneObject().SetActive(false);
    FillMore(state);
}

void XUILoadoutDetails::ShowOffer(const EquippableBaseCardDefinition& base, const std::string& name)
{
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(base.purchaseID);
    const bool isForSale = item && buttonBuy->Show({.cost = std::string(item->Commodity())});
    purchaseID = isForSale ? item->id : "";
    ShowPack(isForSale ? "" : base.gachaID, name);
    uiElementBuy->GetSceneObject().SetActive(isForSale);
    if (!isForSale)
        return;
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
    if (!packPanel)
        packPanel = &XUIPanelPurchaseCardPack::Create(uiElementGacha->GetTransform());
    packPanel->Populate(*pack, {}, TextManager::Msg("TX_LOADOUT_BuyGacha_AdditionalInfo", {{"<VALUE>", name}}));
}

#include "frontend/loadout/XUILoadoutDetails.described.h"
