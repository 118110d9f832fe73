#include "frontend/challenges/ModalDialog_GetGoldPass.h"

#include "engine/sound/Sound.h"
#include "frontend/challenges/ChallengeManager.h"
#include "frontend/challenges/XUIChallengeRewardPanel.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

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
    const Callback<void()> onComplete = payload.onComplete;
    if (auto* dialog =
            ModalDialogPrefabBase::Show<ModalDialog_GetGoldPass>(prefab, std::move(payload), {.fader = DialogBasePayload::FaderType::Dark}))
        dialog->SetOnHideDelegate(onComplete);
}

void ModalDialog_GetGoldPass::WhenBound()
{
    if (buttonInfo)
        buttonInfo->WhenClicked(Bind(&ShowChallengeInfo));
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
    const ChallengeManager& manager = *ChallengeManager::Instance();
    SafeUI::SetText(uiTextBlockRank, std::to_string(manager.ChallengeRank()));
    if (!uiStackPanelGoldRewards)
        return;
    for (const ChallengeRewards::Rank& rank : ChallengeManager::GetRanks())
        for (const RewardTier& tier : rank.tiers)
            if (tier.vip && !tier.reward.empty() && tier.points <= manager.GetCurrent().score)
                Widget::Make<XUIChallengeRewardPanel>(*prefabRewardPanel, uiStackPanelGoldRewards->GetTransform()).Show(tier, nullptr);
}

void ModalDialog_GetGoldPass::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    if (const ChallengeSeason* season = uiTextBlockSeasonRemain ? ChallengeManager::GetSeason() : nullptr)
        uiTextBlockSeasonRemain->SetText(
            TextManager::Msg("TX_Chlng_Season_Remain", {{"<TIME>", FormatTimeShort(season->TimeRemaining())}}));
}

#include "frontend/challenges/ModalDialog_GetGoldPass.described.h"
