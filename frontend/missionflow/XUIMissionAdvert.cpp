#include "frontend/missionflow/XUIMissionAdvert.h"

#include "cards/MissionWords.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/missionflow/XUIMissionTally.h"
#include "frontend/store/AdManager.h"
#include "frontend/store/Energy.h"
#include "missions/LessonServices.h"
#include "missions/play/MissionInstance.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

using Zone = AdManager::Zone;

Zone GetZone(XUIMissionAdvert::AdWatchType type)
{
    return type == XUIMissionAdvert::AdWatchType::FreeRetry ? Zone::MissionRetry : Zone::DoubleMissionRewards;
}

bool IsTurn(std::int32_t count, std::int32_t period)
{
    return period >= 1 && count % period == 0;
}

} // namespace

void XUIMissionAdvert::WhenBound()
{
    buttonAdAction->onClick = Bind(this, [](XUIMissionAdvert& self) {
        if (const Callback<void()> action = self.onClick)
            action();
    });
}

XUIMissionAdvert::AdWatchType XUIMissionAdvert::Choose(const MissionInstance& mission, bool canRestart, std::int64_t energyCost)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (mission.missionSuccess) {
        const bool isTurn = IsTurn(++*victories, consts.uiMissionsCompletedBeforeDoubleRewardsAd);
        const bool isFirstTime = !mission.CachedObjectiveState(0) && mission.ObjectivePass()[0];
        return isTurn && isFirstTime && mission.MissionType() != MissionWords::bossMissionType ? AdWatchType::DoubleRewards
                                                                                               : AdWatchType::None;
    }
    const bool isTurn = IsTurn(++*defeats, consts.uiMissionsFailedBeforeFreeRetryAd);
    return isTurn && canRestart && energyCost == 1 && GetAdjustedEnergyCost(1, GetEnergyUse(mission.MissionType())) == 1
               ? AdWatchType::FreeRetry
               : AdWatchType::None;
}

void XUIMissionAdvert::Populate(const MissionInstance& mission, bool canRestart, std::int64_t energyCost)
{
    const AdManager& adverts = *AdManager::Instance();
    type = Choose(mission, canRestart, energyCost);
    isReminded = false;
    cash = 0;
    for (const MissionReward& reward : GetMissionRewards(mission))
        cash += reward.cash;
    const bool isShown = type != AdWatchType::None && !mission.IsEvent() && adverts.GetHasItem(GetZone(type));
    const bool canWatch = isShown && (*LessonServices::lessonValue)("hideAds").empty() && adverts.AreViewCriteriaMet(GetZone(type));
    buttonAdAction->SetVisibility(isShown ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    buttonAdAction->ShowText(TextManager::Msg(type == AdWatchType::FreeRetry ? "TX_INGAME_Complete_AdWatch_FreeRetry"
                                                                             : "TX_INGAME_Complete_AdWatch_DoubleRewards_V2"),
                             XUIPurchaseButton::viewAd);
    buttonAdAction->Enable(canWatch);
    if (!canWatch)
        type = AdWatchType::None;
}

Task<bool> XUIMissionAdvert::Watch()
{
    const Ref<XUIMissionAdvert> self = this;
    const AdWatchType watched = type;
    if (watched == AdWatchType::None)
        co_return false;
    isReminded = true; // He knows of it, however that ends.
    const auto rewards =
        co_await AdManager::Instance()->Play(GetZone(watched), &buttonAdAction->GetSceneObject().RequireComponent<UIElement>());
    if (!rewards || !self)
        co_return false;
    type = AdWatchType::None;
    buttonAdAction->Enable(false);
    if (watched == AdWatchType::DoubleRewards)
        co_await ShowRewards({.packs = {{"1", GetVeryRawRewardsList(*rewards)}}, .pack = {.mergeDuplicates = true}});
    co_return true;
}

Task<> XUIMissionAdvert::Remind()
{
    if (type != AdWatchType::DoubleRewards || std::exchange(isReminded, true))
        co_return;
    const auto getLine = [](const char* key, std::int64_t amount) {
        return TextManager::Msg(key, {{"<VALUE>", FormatNumber(amount)}, {"<ICON>", "<?MET_commodityCash>"}});
    };
    if (co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_INGAME_Complete_Adwatch_Title",
                                                       .prompts = {getLine("TX_INGAME_Complete_Adwatch_BasicPrefix", cash),
                                                                   getLine("TX_INGAME_Complete_Adwatch_DoublePrefix", 2 * cash)},
                                                       .negativePrompt = "TX_INGAME_Complete_Continue",
                                                       .purchaseCommodity = std::string(XUIPurchaseButton::viewAd),
                                                       .fader = DialogBasePayload::FaderType::Dark,
                                                       .layout = ModalDialog_GenericConfirmation::Layout::Purchase}))
        co_await Watch();
}

#include "frontend/missionflow/XUIMissionAdvert.described.h"
