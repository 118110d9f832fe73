/*
 * Shows how far the player has come towards a row of rewards, and counts up from the amount he saw
 * last. Setup has to come before Show, as the settings choose the rewards and the key into
 * visibleDataTable. When the amount has risen, Show draws the old one; EachFrame waits until the
 * bar has slid in and starts the flash, and Count then raises the amount in the table until it
 * meets the new one. A touch goes to the nearest reward, whose popup can start Collect.
 */
#include "frontend/cards/XUIStarBar.h"

#include "core/EnumHelper.h"
#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "flow/LessonServices.h"
#include "frontend/cards/ModalDialog_StarBarPopup.h"
#include "frontend/cards/XUIButtonStarBarReward.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

// Star columns share the free width in proportion, so the ratio of the shares counts and not their
// sum.
UIGridColumn MakeColumn(float share)
{
    return {.width = {.unit = UIGridUnitType::Star, .value = share}};
}

// The name of the scene object whose enabling begins the count. EachFrame looks for it and
// OnTimelineEvent compares with it.
constexpr std::string_view countingThread = "AddNumbers";

} // namespace

void XUIStarBar::WhenBound()
{
    uiButtonBar->onReleaseEvent.Add(Bind<&XUIStarBar::OnClickBar>(this));
    // Without a timeline no event is needed, since EachFrame begins the count by itself.
    if (!timelineProgress)
        return;
    timelineProgress->forceUpdateOnEnable = true;
    timelineProgress->eventCallback.Add(Bind<&XUIStarBar::OnTimelineEvent>(this));
}

void XUIStarBar::Setup(Settings newSettings)
{
    // All settings are replaced, so a field that is left out gets its default and not its earlier
    // value.
    settings = std::move(newSettings);
    if (settings.visibleDataKey.empty())
        settings.visibleDataKey = EnumHelper::EnumName(settings.usage);
}

void XUIStarBar::CleanUp()
{
    if (uiImageProgress)
        uiImageProgress->CleanUp();
    if (uiImageStarDelta)
        uiImageStarDelta->CleanUp();
    if (uiElementLocalPositioner)
        Tween::Cancel(uiElementLocalPositioner->GetSceneObject());
    // Show doesn't bring these back, so whoever uses the bar again after a CleanUp has to set them
    // again.
    onAnimationFinished = {};
    onInteract = {};
}

UIElement& XUIStarBar::GetUI() const
{
    return GetSceneObject().RequireComponent<UIElement>();
}

// ---- Showing it

bool XUIStarBar::IsAllowed() const
{
    return settings.lesson.empty() || LessonServices::isLessonDone(settings.lesson) || LessonServices::isLessonAvailable(settings.lesson);
}

void XUIStarBar::Show(const Progress& newProgress)
{
    progress = newProgress;
    rewardCollectedFlag = isFlashDue = isCounting = false;
    // No rewards for the region leaves an empty list, for which PopulateProgress returns false and
    // the bar hides.
    const StarBarManager::Rewards* found = StarBarManager::GetForRegion(settings.usage, progress.region);
    rewards = found ? *found : StarBarManager::Rewards();
    // This makes an entry if there is none. Its collected is -1, so the first Show under a key
    // draws the amount at once, without counting.
    VisibleData& seen = (*visibleDataTable)[settings.visibleDataKey];
    const auto amount = double(progress.collected);
    // It counts only upwards and within the same region and total. Seen 12 of 30 and now 15 of 30,
    // it starts from 12; after a fall, or with another total, the new amount is drawn at once.
    isFlashDue = seen.region == progress.region && seen.total == progress.total && seen.collected >= 0 && seen.collected < amount;
    // Hiding here leaves the table as it was, so a later Show can still count from the old amount.
    if (!IsAllowed() || !PopulateProgress(isFlashDue ? seen.collected : amount)) {
        Hide();
        return;
    }
    if (settings.usage != Usage::WeaponDuplicate)
        uiImageProgress->Show(StarBarManager::GetCommodityAtlasSprite(settings.usage, settings.theme), "XUIStarBar:ProgressImage");
    // A count that was cut short leaves a fraction in the table. From 12.4 to 15 the gain is 2.6,
    // and "+2" is shown.
    ShowDelta(isFlashDue ? std::int64_t(std::floor(amount - seen.collected)) : 0);
    if (isFlashDue) {
        // A large gain counts faster, so that it never takes more than 3 seconds: 4 more take 0.25
        // each and 1 second in all, while 60 more take 0.05 each.
        constexpr double usualSecondsEach = 0.25;
        constexpr double maxSeconds = 3;
        secondsEach = float(std::min(usualSecondsEach, maxSeconds / (amount - seen.collected)));
    } else {
        // With nothing to count, the amount is seen as soon as it's drawn. Otherwise the entry
        // keeps the old amount, and Count moves it on.
        seen = {.region = progress.region, .collected = amount, .total = progress.total};
    }
    GetUI().SetVisibility(VisibilityType::Visible);
}

// What has been counted so far stays in the table, so the next Show goes on from there.
void XUIStarBar::Hide()
{
    GetUI().SetVisibility(hiddenVisibility);
    isFlashDue = isCounting = false;
    if (std::exchange(isFlashing, false) && timelineProgress) // Otherwise it would begin to count.
        timelineProgress->PlayRange("[rg:4]");
}

bool XUIStarBar::GetCanBeShown() const
{
    // This holds while the bar is still slid out, too. IsShowing also asks for its position.
    return GetUI().GetVisibility() == VisibilityType::Visible;
}

bool XUIStarBar::IsShowing() const
{
    return GetCanBeShown() && BarParts::IsSlidIn(uiElementLocalPositioner);
}

// The amount may lie between two numbers while it counts. At 12.6 the filled part has the width
// for 12.6, but the text and the rewards go by 12.
bool XUIStarBar::PopulateProgress(double amount)
{
    if (rewards.empty())
        return false;
    const auto whole = std::int64_t(std::floor(amount));
    const StarBarLayout layout = StarBarLayout::Make(StarBarManager::GetLayoutType(settings.usage), rewards, float(amount), progress.total,
                                                     settings.progressBarPrefill, progress.page);
    PopulateRewards(layout, whole);
    uiGridProgressLayout->SetColumnDefinitions({MakeColumn(layout.filled), MakeColumn(layout.rest)});
    uiGridProgressElements->SetColumn(0);
    uiGridProgressElements->SetColumnSpan(1);
    // Below 1 the filled part is hidden, however large its share is.
    uiGridProgressElements->SetVisibility(whole < 1 ? VisibilityType::Hidden : VisibilityType::Visible);
    PopulateTexts(whole);
    return true;
}

void XUIStarBar::PopulateRewards(const StarBarLayout& layout, std::int64_t amount)
{
    // Without a usable template no items are made, and the columns are still laid out.
    const bool canMake = goStarBarRewardUI && goStarBarRewardUI->GetComponent<XUIButtonStarBarReward>();
    std::vector<UIGridColumn> columns;
    for (std::size_t i = 0; i < layout.places.size(); ++i) {
        // A place without space before it gets no column for that, so the indices of the columns
        // don't simply follow from i.
        if (layout.places[i].space > 0)
            columns.push_back(MakeColumn(layout.places[i].space));
        if (i == rewardItemUIs.size() && canMake) {
            // Items are made on demand and kept for the next time, as this runs on each frame of a
            // count.
            rewardItemUIs.emplace_back(&Widget::Make<XUIButtonStarBarReward>(*goStarBarRewardUI, uiGridRewardLayout->GetTransform()));
            rewardItemUIs.back()->SetUsage(settings.usage);
        }
        // The size is the index of the Auto column that is added below. If the first place has
        // space before it, that is column 0 and the reward stands in column 1.
        if (i < rewardItemUIs.size())
            rewardItemUIs[i]->Show(int(columns.size()), layout.places[i].reward, amount);
        columns.push_back({.width = {.unit = UIGridUnitType::Auto}});
    }
    if (layout.spaceAfter > 0)
        columns.push_back(MakeColumn(layout.spaceAfter));
    uiGridRewardLayout->SetColumnDefinitions(columns);
    // Items left from a longer list are hidden, not destroyed, and serve again when the list
    // grows.
    for (std::size_t i = layout.places.size(); i < rewardItemUIs.size(); ++i)
        rewardItemUIs[i]->Hide();
}

void XUIStarBar::PopulateTexts(std::int64_t amount)
{
    std::string text;
    if (settings.usage != Usage::WeaponDuplicate) {
        // Points with a target stop at it in the text: 35 of 30 reads "30/30", while another usage
        // shows "35/30".
        const bool isLimited = settings.usage == Usage::PointsTarget && progress.total >= 0;
        text = FormatNumber(isLimited ? std::min(amount, progress.total) : amount);
        if (progress.total >= 0)
            text += "/" + FormatNumber(progress.total);
    }
    uiTextBlockProgressNumber->SetText(text);
    // For WeaponDuplicate the text stays empty, and the picture beside it is switched off as well.
    uiImageProgress->GetSceneObject().SetActive(!text.empty());
}

// Show calls this once and Count doesn't, so the whole gain stays in view while the number rises.
void XUIStarBar::ShowDelta(std::int64_t amount)
{
    const bool isShown = amount > 0 && settings.usage != Usage::WeaponDuplicate;
    if (isShown)
        uiImageStarDelta->Show(StarBarManager::GetCommodityAtlasSprite(settings.usage, settings.theme), "XUIStarBar:StarDeltaImage");
    else
        uiImageStarDelta->GetImage()->SetVisibility(VisibilityType::Hidden);
    uiTextBlockStarDelta->SetText(isShown ? "+" + FormatNumber(amount) : "");
}

// ---- Counting up

void XUIStarBar::EachFrame()
{
    // The flash waits until the bar is visible, slid in and at rest, so the player doesn't miss
    // the start of the count.
    if (isFlashDue && IsShowing() && !IsSliding()) {
        isFlashDue = false;
        isFlashing = true;
        XUIAudioHelper::Play(XUIAudioHelper::SFX::ProgressBar);
        const bool waits = timelineProgress && Helper::FindInChildren(timelineProgress.Get(), countingThread);
        // The count begins at once without a timeline or its thread, or if PlayRange returns
        // false. Otherwise it waits for OnTimelineEvent. That may already have come during
        // PlayRange, so isCounting is read last, or this assignment would undo it.
        isCounting = !waits || !timelineProgress->PlayRange("FlashBar", true) || isCounting;
    }
    if (isCounting)
        Count();
    glow.Follow(*uiGridProgressElements, {uiBorderProgressGlowStd});
}

TimelineEventCallbackData::ReturnType XUIStarBar::OnTimelineEvent(const TimelineEventCallbackData& event)
{
    if (event.eventType == TimelineEvent::EventTypes::OnEnable && event.thread->GetSceneObject().GetName() == countingThread)
        isCounting = true;
    return TimelineEventCallbackData::ReturnType::Continue;
}

void XUIStarBar::Count()
{
    VisibleData& seen = (*visibleDataTable)[settings.visibleDataKey];
    // Unscaled time keeps the pace when the game's time is slowed or stopped. The sum goes
    // straight into the shared table, so another bar with this key goes on from the same amount.
    seen.collected += Time::unscaledDelta / secondsEach;
    isCounting = seen.collected < double(progress.collected);
    if (!isCounting) {
        isFlashing = false;
        // The last step may overshoot, such as from 14.9 to 15.1. The exact amount replaces it
        // before it's drawn.
        seen = {.region = progress.region, .collected = double(progress.collected), .total = progress.total};
    }
    PopulateProgress(seen.collected);
    // A copy is called, so the running callback stays alive if it replaces onAnimationFinished.
    if (const Callback<void()> finished = isCounting ? Callback<void()>() : onAnimationFinished)
        finished(); // It may set another.
}

// ---- Sliding

bool XUIStarBar::IsSliding() const
{
    // While this is true, touches on the bar are ignored and a due flash waits.
    return BarParts::IsSliding(uiElementLocalPositioner);
}

void XUIStarBar::StartTransition(bool toVisible)
{
    BarParts::StartSlide(uiElementLocalPositioner, toVisible);
}

void XUIStarBar::SetTransition(bool visible)
{
    BarParts::SetSlide(uiElementLocalPositioner, visible);
}

// ---- Touching a reward

void XUIStarBar::OnClickBar(UIControl& control)
{
    constexpr float reach = 60; ///< in layout units

    const UIRoot* root = GetUI().GetRoot();
    if (IsSliding() || !root)
        return;
    const Vector2 touch = UIHelper::GetTouchPositionToControlPoint(*root, 0);
    XUIButtonStarBarReward* nearest = nullptr;
    // The search begins with the reach as the distance to beat, so a reward farther away can't be
    // chosen. It's scaled first: at a scalar of 2 it is 120. Of two at the same distance the
    // earlier one stays.
    float nearestDistance = reach * UIManager::GetDefinitionScalar();
    for (const Ref<XUIButtonStarBarReward>& reward : rewardItemUIs) {
        const float distance = Distance(UIHelper::GetRegionRect(reward->GetUI()).GetCenter(), touch);
        if (reward->GetState() == StarBarRewardState::Hidden || distance >= nearestDistance)
            continue;
        nearest = reward;
        nearestDistance = distance;
    }
    // A touch that hits no reward and has no tooltip to show ends here, before onInteract is
    // called.
    if (!nearest && settings.toolTipText.empty())
        return;
    if (onInteract)
        onInteract();
    if (nearest)
        OpenPopup(*nearest, false, {});
    else
        ModalDialog_ToolTip::Show({.uiFocus = &control,
                                   .texts = {settings.toolTipText},
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem,
                                   .fader = ModalDialog_ToolTip::FaderType::Dark});
}

void XUIStarBar::OpenPopup(XUIButtonStarBarReward& reward, bool force, const Callback<void()>& onDismiss)
{
    const StarBarRewardState state = reward.GetState();
    // With force, a hidden or collected reward opens too, but one without information never does.
    if (!reward.GetRewardInfo() || (!force && (state == StarBarRewardState::Hidden || state == StarBarRewardState::Collected)))
        return;
    // Another touch on the reward whose popup is open changes nothing, and doesn't play the sound
    // again.
    if (previewedRewardItemUI == &reward && ModalDialog_StarBarPopup::GetIsActive())
        return;
    previewedRewardItemUI = &reward;
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Select);
    const bool canCollect = state == StarBarRewardState::Unlocked;
    ModalDialog_StarBarPopup::Show(
        {.uiFocus = &reward.GetUI(),
         .criteriaImage = StarBarManager::GetCommodityAtlasSprite(settings.usage, settings.theme),
         .criteriaPrefix = std::string(StarBarManager::GetCriteriaPrefix(settings.usage)),
         .showCriteriaBorder = StarBarManager::GetCriteriaShowBorder(settings.usage),
         .rewardInfo = *reward.GetRewardInfo(),
         .canCollect = canCollect,
         .onClick = canCollect ? Bind(this, [reward = Ref(&reward)](XUIStarBar& self) { World::StartTask(self.Collect(reward)); })
                               : Callback<void()>(),
         .useHighestLayer = true,
         .onDismiss = onDismiss});
}

// The reward is passed by value, since the coroutine outlives the call that started it and needs
// its own reference.
Task<> XUIStarBar::Collect(Ref<XUIButtonStarBarReward> reward)
{
    // The state is asked again, as it may have changed since the popup was opened.
    if (!reward || !reward->GetRewardInfo() || reward->GetState() != StarBarRewardState::Unlocked)
        co_return;
    const bool hasCome = co_await CollectStarBarReward(settings.usage, *reward->GetRewardInfo());
    // A failure doesn't clear what an earlier success has set.
    rewardCollectedFlag = rewardCollectedFlag || hasCome;
    // The item may have gone while the server was asked, hence the second check.
    if (reward)
        reward->Refresh();
}

void XUIStarBar::ShowRewardPopup(std::int64_t stars, bool force, const Callback<void()>& onDismiss)
{
    for (const Ref<XUIButtonStarBarReward>& reward : rewardItemUIs)
        if (reward->GetRewardInfo() && reward->GetRewardInfo()->stars == stars) {
            // The conditions of OpenPopup still hold, so without force a collected reward opens
            // nothing and onDismiss isn't passed on.
            OpenPopup(*reward, force, onDismiss);
            return;
        }
}

Rect XUIStarBar::HideRewardPopup()
{
    return ModalDialog_StarBarPopup::Close();
}

int XUIStarBar::CanCollectCount() const
{
    // The items know their state from the last Show or Refresh. Before the first Show there are
    // none, and the count is 0.
    return int(std::ranges::count(rewardItemUIs, StarBarRewardState::Unlocked, &XUIButtonStarBarReward::GetState));
}

UIElement* XUIStarBar::GetRewardUI() const
{
    const auto found = std::ranges::find(rewardItemUIs, StarBarRewardState::Unlocked, &XUIButtonStarBarReward::GetState);
    return found == rewardItemUIs.end() ? nullptr : &(*found)->GetUI();
}

#include "frontend/cards/XUIStarBar.described.h"
