/*
 * Fills the dialog with the old numbers first and lets the timeline decide when they become the
 * new ones. Populate shows the card one rank lower and picks the rows; OnShowStart then plays the
 * timeline. Its event raises the stars and starts a one-second tween that calls ShowValues until
 * progress is 1. shownStats and detailsStats share their index, so Populate has to fill the first
 * before anything calls ShowValues.
 */
#include "frontend/rewards/ModalDialog_CardLevelUp.h"

#include "cards/CardProgress.h"
#include "engine/Tween.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUIPanelUpgradeGearPerkCardStat.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

namespace
{

/// "10 +2", and in the end "12". Points begin with nothing.
std::string FormatChange(const UpgradeStatItem& item, float progress)
{
    // An ordinary stat counts up while its delta runs out: with value 10 and deltaValue 2,
    // progress 0.5 gives 11 and a rest of 1, so "11 +1". Points have no total, and their delta
    // grows from 0 instead.
    const bool showsOnlyDelta = item.commodityType == "commodityGearPts";
    const float left = showsOnlyDelta ? std::lerp(0.f, item.deltaValue, progress) : std::lerp(item.deltaValue, 0.f, progress);
    const std::string value = showsOnlyDelta ? "" : FormatValue(item.value + item.deltaValue * progress, item.displayType);
    // std::lerp gives exactly its end value at 1, so this comparison holds at the end and the
    // delta disappears. For points it holds at the start.
    if (left == 0)
        return value;
    const std::string delta = (left > 0 ? "+" : "") + FormatValue(left, item.displayType);
    return showsOnlyDelta ? delta : UIPalette::Expand(fmt::format("{} <C:G>{}", value, delta));
}

} // namespace

Task<> ModalDialog_CardLevelUp::Present(Payload payload)
{
    co_await Await<ModalDialog_CardLevelUp>(&UIPrefabContainer::prefabDialogCardLevelUp, std::move(payload),
                                            {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_CardLevelUp::WhenBound()
{
    cardUI = GetSceneObject().GetComponentInChildren<XUIFullScreenCard>(true);
    uiButtonDismiss->onReleaseEvent.Add(Bind(this, [](ModalDialog_CardLevelUp& self, UIControl&) { self.HideI(); }));
    timelineCardLevelUP->GetSceneObject().SetActive(false);
    timelineCardLevelUP->eventCallback.Add(Bind<&ModalDialog_CardLevelUp::OnTimelineEvent>(this));
}

void ModalDialog_CardLevelUp::Populate()
{
    uiTextBlockTitle->SetText(TextManager::Msg(payload.isUnlocking ? "TX_DIALOG_LevelUp_TitleUnlocked" : "TX_DIALOG_LevelUp_Title"));
    cardUI->Populate(payload.card, XUIFullScreenCard::Usage::Loadout);
    // The payload has the card after its upgrade, so the rank before it is one less.
    ShowCardRank(-1);
    shownStats.clear();
    // Rows are taken in the order of the list until they run out, so the order decides what is
    // left out.
    for (const UpgradeStatItem& item : payload.statList)
        if (!item.isReward && (item.deltaValue != 0 || payload.isUnlocking) && shownStats.size() < detailsStats.size())
            shownStats.push_back(item);
    for (std::size_t i = 0; i < detailsStats.size(); ++i)
        if (i < shownStats.size())
            detailsStats[i]->Show(shownStats[i], {});
        else
            detailsStats[i]->Hide();
    ShowValues(0);
}

void ModalDialog_CardLevelUp::OnShowStart()
{
    timelineCardLevelUP->GetSceneObject().SetActive(true);
    timelineCardLevelUP->PlayRange("CardLevelUpRange");
}

void ModalDialog_CardLevelUp::OnHideComplete()
{
    cardUI->CleanUp();
    for (const Ref<XUIPanelUpgradeGearPerkCardStat>& row : detailsStats)
        row->CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

void ModalDialog_CardLevelUp::ShowCardRank(int deltaRank) const
{
    const CardLook look = CardLook::Of(payload.card);
    // A card just unlocked at rank 3 would otherwise start with 2 stars, which it never had; the
    // maximum keeps it at 3.
    if (look.HasProgress())
        cardUI->ShowStars(std::max(look.progress.unlockRank, look.progress.rank + deltaRank));
}

void ModalDialog_CardLevelUp::ShowValues(float progress)
{
    for (std::size_t i = 0; i < shownStats.size(); ++i)
        detailsStats[i]->ShowValue(FormatChange(shownStats[i], progress));
}

TimelineEventCallbackData::ReturnType ModalDialog_CardLevelUp::OnTimelineEvent(const TimelineEventCallbackData& event)
{
    // Stars and numbers change on the same event. The tween runs in real time, so a paused or
    // slowed game doesn't hold it up.
    if (event.eventType == TimelineEvent::EventTypes::OnEnable && event.thread->GetSceneObject().GetName() == "NumberChangeEvent") {
        ShowCardRank(0);
        Tween::Start<float>(GetSceneObject(), {.to = 1,
                                               .duration = 1,
                                               .ease = Ease::OutQuad,
                                               .time = TweenTime::Real,
                                               .step = Bind<&ModalDialog_CardLevelUp::ShowValues>(this)});
    }
    return TimelineEventCallbackData::ReturnType::Continue;
}

#include "frontend/rewards/ModalDialog_CardLevelUp.described.h"
