/*
 * Decides once for each result whether a film is offered, and for what, and then runs it. Populate
 * keeps that choice in type, on which the button, Watch and ShowAdUI all depend. A film that
 * brings its rewards sets it back to None, so each offer pays once. watchAdUIShown links the last
 * two: after a reminder or a try to watch, ShowAdUI no longer holds the player back.
 */
#include "frontend/missionflow/XUIMissionAdvert.h"

#include "cards/MissionWords.h"
#include "core/EventManager.h"
#include "flow/LessonServices.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/missionflow/XUIMissionTally.h"
#include "frontend/store/AdManager.h"
#include "frontend/store/Energy.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionInstance.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;

namespace
{

using Zone = AdManager::Zone;

Zone GetZone(XUIMissionAdvert::AdWatchType type)
{
    return type == XUIMissionAdvert::AdWatchType::FreeRetry ? Zone::MissionRetry : Zone::DoubleMissionRewards;
}

bool IsTurn(std::int32_t count, std::int32_t period)
{
    // With period 3 this holds at 3, 6, 9 and so on. A period below 1 means never, and keeps %
    // from dividing by 0.
    return period >= 1 && count % period == 0;
}

} // namespace

void XUIMissionAdvert::WhenBound()
{
    buttonAdAction->onClick = Bind(this, [](XUIMissionAdvert& self) {
        // A copy, so that the action can replace onClick while it runs.
        if (const Callback<void()> action = self.onClick)
            action();
    });
    timelineWatchAd->eventCallback.Add(Bind([](const TimelineEventCallbackData& event) {
        if (const auto* data = event.thread->GetSceneObject().GetComponent<TimelineEventData>())
            EventManager::BroadcastEvent(data->eventID);
        return TimelineEventCallbackData::ReturnType::Continue;
    }));
}

XUIMissionAdvert::AdWatchType XUIMissionAdvert::Choose(const MissionInstance& mission, bool canRetry, std::int64_t energyCost)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (mission.missionSuccess) {
        // The count goes up whatever the other conditions say, so a turn they spoil is gone until
        // a whole period later. A second call for the same result would count it twice.
        const bool isTurn = IsTurn(++*victories, consts.uiMissionsCompletedBeforeDoubleRewardsAd);
        const bool isFirstTime = !mission.CachedObjectiveState(0) && mission.GetMissionData()->GetObjectiveState(0);
        return isTurn && isFirstTime && mission.MissionType() != MissionWords::bossMissionType ? AdWatchType::DoubleRewards
                                                                                               : AdWatchType::None;
    }
    const bool isTurn = IsTurn(++*defeats, consts.uiMissionsFailedBeforeFreeRetryAd);
    // The cost must be 1 both as given and as adjusted for this type of mission; any other cost
    // gets no free try.
    return isTurn && canRetry && energyCost == 1 && GetAdjustedEnergyCost(1, GetEnergyUse(mission.MissionType())) == 1
               ? AdWatchType::FreeRetry
               : AdWatchType::None;
}

void XUIMissionAdvert::Populate(const MissionInstance& mission, bool canRetry, std::int64_t energyCost)
{
    const AdManager& adverts = *AdManager::Instance();
    type = Choose(mission, canRetry, energyCost);
    watchAdUIShown = false;
    cash = GetMissionCash(GetMissionRewards(mission));
    const bool isHiddenByLesson = !LessonServices::lessonValue("hideAds").empty();
    // Taken before type may be set to None below, so a film that is due but may not be viewed now
    // still shows its button, disabled.
    const bool isDue = type != AdWatchType::None && !mission.IsEvent() && adverts.GetHasItem(GetZone(type));
    // GetZone would take None for doubled rewards, but || stops before that, as isDue is false
    // then.
    if (!isDue || isHiddenByLesson || !adverts.AreViewCriteriaMet(GetZone(type)))
        type = AdWatchType::None;
    uiElementWatchAdsForReward->SetVisibility(Collapsed);
    buttonAdAction->SetVisibility(isDue || isHiddenByLesson ? Visible : Collapsed);
    buttonAdAction->ShowText(TextManager::Msg(type == AdWatchType::FreeRetry ? "TX_INGAME_Complete_AdWatch_FreeRetry"
                                                                             : "TX_INGAME_Complete_AdWatch_DoubleRewards_V2"),
                             XUIPurchaseButton::viewAd);
    buttonAdAction->Enable(type != AdWatchType::None);
}

Task<bool> XUIMissionAdvert::Watch()
{
    const Ref<XUIMissionAdvert> self = this;
    const AdWatchType watched = type;
    if (watched == AdWatchType::None)
        co_return false;
    watchAdUIShown = true; // He knows of it, however that ends.
    const auto rewards =
        co_await AdManager::Instance()->Play(GetZone(watched), &buttonAdAction->GetSceneObject().RequireComponent<UIElement>());
    // The widget may have gone while the film ran, so no member is touched between the wait and
    // this test.
    if (!rewards || !self)
        co_return false;
    type = AdWatchType::None;
    buttonAdAction->Enable(false);
    // For a free retry, the caller has to act on the true it gets.
    if (watched == AdWatchType::DoubleRewards)
        co_await ShowRewards({.packs = InOneChest(*rewards), .pack = {.mergeDuplicates = true}});
    co_return true;
}

bool XUIMissionAdvert::ShowAdUI()
{
    if (type != AdWatchType::DoubleRewards)
        return false;
    // The first call reminds; the next takes his leaving as a refusal. A film he broke off counts
    // as a reminder, too.
    if (std::exchange(watchAdUIShown, true)) {
        AdManager::Instance()->NoteRefusal();
        return false;
    }
    const auto getLine = [](const char* key, std::int64_t amount) {
        return UIPalette::Expand(TextManager::Msg(key, {{"<VALUE>", FormatNumber(amount)}, {"<ICON>", "<?MET_commodityCash>"}}));
    };
    uiTextBlockAds_CashTotalBefore->SetText(getLine("TX_INGAME_Complete_Adwatch_BasicPrefix", cash));
    uiTextBlockAds_CashTotalAfter->SetText(getLine("TX_INGAME_Complete_Adwatch_DoublePrefix", 2 * cash));
    uiElementWatchAdsForReward->SetVisibility(Visible);
    timelineWatchAd->PlayRange("Play", true);
    return true;
}

#include "frontend/missionflow/XUIMissionAdvert.described.h"
