/*
 * Offers the season's gold pass in a dialog and buys it there. Populate fills in the texts and
 * rewards from the ChallengeManager, then OnShowStart has the store searched for an offer if the
 * player lacks the pass. FindOffer leaves its result in offerID, and while that is empty a click
 * on the button does nothing. The purchase runs as a task of the World with its own copy of the
 * offer's iD, so it doesn't depend on the dialog staying open.
 */
#include "frontend/challenges/ModalDialog_GetGoldPass.h"

#include "engine/sound/Sound.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/challenges/ChallengeManager.h"
#include "frontend/challenges/XUIChallengeRewardPanel.h"
#include "frontend/store/StoreOffers.h"
#include "player/CardRequests.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr const char* offerType = "GoldPass";

} // namespace

void ShowChallengeInfo()
{
    ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = "TX_DIALOG_CHLNG_Info_Title_B",
                                                            .prompts = {"TX_DIALOG_CHLNG_Info_B"},
                                                            .positivePrompt = "TX_GENERIC_OK",
                                                            .fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_GetGoldPass::Show(Payload payload)
{
    const auto prefab = payload.isLarge ? &UIPrefabContainer::prefabDialogGetGoldPass_B : &UIPrefabContainer::prefabDialogGetGoldPass;
    // Copied out first, because the payload is moved away in the next statement. If no dialog
    // comes of it, nothing here calls onComplete.
    const Callback<void()> onComplete = payload.onComplete;
    if (auto* dialog =
            ModalDialogPrefabBase::Show<ModalDialog_GetGoldPass>(prefab, std::move(payload), {.fader = DialogBasePayload::FaderType::Dark}))
        dialog->SetOnHideDelegate(onComplete);
}

void ModalDialog_GetGoldPass::WhenBound()
{
    if (buttonInfo)
        buttonInfo->WhenClicked(Bind(&ShowChallengeInfo));
    buttonGoldPass->onClick = Bind<&ModalDialog_GetGoldPass::Buy>(this);
}

void ModalDialog_GetGoldPass::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg("TX_miscCrown_GoldPass"));
    SafeUI::SetActive(uiElementRankUp, payload.showForRankUp);
    SafeUI::SetActive(uiElementGetNow, !payload.showForRankUp);
    if (TimelineController* timeline = payload.showForRankUp ? timelineRankUp : timelineGetNow)
        timeline->PlayRange("Play");
    if (payload.showForRankUp)
        Sound::Play("Hud/Challenge_RankUp");
    // OnShowStart skips FindOffer under the same condition, because that would make either the
    // button or the notice visible again.
    if (ChallengeManager::HasGoldPass()) { // He only comes for his new rank.
        buttonGoldPass->SetVisibility(Collapsed);
        uiTextBlockOffers->SetVisibility(Collapsed);
    }
    const ChallengeManager& manager = *ChallengeManager::Instance();
    SafeUI::SetText(uiTextBlockRank, std::to_string(manager.ChallengeRank()));
    if (!uiStackPanelGoldRewards)
        return;
    const std::vector<ChallengeRewards::Rank> ranks = ChallengeManager::GetRanks();
    // Points into ranks, so that vector must stay unchanged while this is in use. With pass
    // rewards at 100, 200 and 300 points, a score of 250 shows the first two. A score of 50 shows
    // only the one at 100, and the text below then names those 100 points.
    const RewardTier* first = nullptr; // Whoever has reached none sees that one.
    for (const ChallengeRewards::Rank& rank : ranks)
        for (const RewardTier& tier : rank.tiers) {
            if (!tier.vip || tier.reward.empty())
                continue;
            first = first ? first : &tier;
            if (&tier == first || tier.points <= manager.GetCurrent().score)
                Widget::Make<XUIChallengeRewardPanel>(*prefabRewardPanel, uiStackPanelGoldRewards->GetTransform()).Show(tier, nullptr);
        }
    if (first && first->points > manager.GetCurrent().score)
        SafeUI::SetText(uiTextBlockGoldRewards,
                        TextManager::Msg("TX_DIALOG_CHLNG_GoldPass_NoRewards", {{"<VALUE>", FormatNumber(first->points)}}));
}

void ModalDialog_GetGoldPass::OnShowStart()
{
    ModalDialogPrefabBase::OnShowStart();
    if (!ChallengeManager::HasGoldPass())
        StartRoutine(FindOffer());
}

Task<> ModalDialog_GetGoldPass::FindOffer()
{
    // The dialog may go while the store answers, so this is tested after the wait, before any
    // member is touched.
    const Ref<ModalDialog_GetGoldPass> self = this;
    const std::optional<MetaOffer> offer = (co_await GetStoreOffers({offerType})).front();
    if (!self)
        co_return;
    // The button has to accept the price too: if its Show returns false, the offer counts as not
    // for sale, offerID is left empty and the notice takes the button's place.
    const bool isForSale = offer && buttonGoldPass->Show({.cost = offer->cost});
    offerID = isForSale ? offer->iD : "";
    buttonGoldPass->SetVisibility(isForSale ? Visible : Collapsed);
    uiTextBlockOffers->SetVisibility(isForSale ? Collapsed : Visible);
}

void ModalDialog_GetGoldPass::Buy()
{
    // A second click can't buy again while the first purchase is still running.
    if (!offerID.empty() && !purchase.IsRunning())
        purchase = World::StartTask(Purchase(offerID, this)); // What he gets is shown even if this goes.
}

Task<> ModalDialog_GetGoldPass::Purchase(std::string offerID, Ref<ModalDialog_GetGoldPass> self)
{
    const auto rewards = co_await Obtain({.request = Bind([offerID] { return RequestOfferBuy(offerID); }),
                                          .spent = {.purchase = "offerPurchase", .quantityPurchased = 1, .offerId = offerID},
                                          .received = {.reason = "offerPurchase"}});
    // Without rewards the dialog stays open and keeps its offerID, so the player can try again.
    if (!rewards)
        co_return;
    ForgetStoreOffer(offerType);
    if (self)
        self->HideI();
    co_await ShowRewards({.packs = *rewards});
}

void ModalDialog_GetGoldPass::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // The season is asked for only if there is a text to fill. Without a season the text keeps
    // what it showed last.
    if (const ChallengeSeason* season = uiTextBlockSeasonRemain ? ChallengeManager::GetSeason() : nullptr)
        uiTextBlockSeasonRemain->SetText(
            TextManager::Msg("TX_Chlng_Season_Remain", {{"<TIME>", FormatTimeShort(season->TimeRemaining())}}));
}

#include "frontend/challenges/ModalDialog_GetGoldPass.described.h"
