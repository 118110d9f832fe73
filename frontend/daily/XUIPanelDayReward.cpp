/*
 * Draws one day of a calendar as a card with its label and state, and animates that card. Populate
 * builds everything anew from the calendar, either with the face up or as a mystery card. Turn
 * merely sets the angle of a card that lies face down. EachFrame then counts it down, swaps in the
 * face halfway and lets the open card pulse. As Populate resets all of this, Turn has to come
 * after the last Populate.
 */
#include "frontend/daily/XUIPanelDayReward.h"

#include <cmath>

#include "cards/FriendlyIDData.h"
#include "engine/Time.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/daily/DailyCalendar.h"
#include "player/MetaCard.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;
using enum DailyCalendar::RewardState;

void XUIPanelDayReward::Populate(const DailyCalendar& calendar, std::int64_t day, bool hidesNew, const Callback<void(UIControl&)>& onChoose)
{
    const DailyCalendar::RewardState state = calendar.GetState(day);
    const DailyPlan& plan = calendar.GetPlan();
    reward = calendar.GetReward(day);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(reward.empty() ? Hidden : Visible);
    // The panel is used again and again, so a turn, a scale or a glint of the day before has to
    // end, even if the panel is hidden now.
    isOpen = isFaceDown = false;
    angle = 0;
    card->StopTimeline();
    card->GetUIElementScaler()->SetScale(Vector2::one);
    card->GetUIElementScaler()->SetRotation({});
    if (reward.empty())
        return;
    // The first day of each week can't be chosen, and neither can days that are over or further
    // off than the next.
    const bool canChoose = day % DailyCalendar::daysOfWeek != 0 && plan.allowRewardChoice && (state == Available || state == Next);
    // Set even if null, to drop an earlier callback. ShowFace reads it, perhaps only in the middle
    // of a turn.
    onChooseReward = canChoose ? onChoose : Callback<void(UIControl&)>();
    // Only a card that is available can wait to be turned. An upcoming one is a mystery too, but
    // stays so and ignores Turn.
    isFaceDown = plan.hideUpcomingRewards && hidesNew && state == Available;
    if (isFaceDown || (plan.hideUpcomingRewards && state == Upcoming)) {
        card->PopulateAsMystery();
        card->DisableClick();
    } else {
        ShowFace();
        card->SetGreyedOut(state == Collected || state == Missed);
        isOpen = state == Available || state == Next;
        if (isOpen)
            card->PlayTimeline_Glint();
    }
    ShowState(calendar, day);
}

void XUIPanelDayReward::ShowFace()
{
    card->Populate(FriendlyIDData(reward));
    card->HideNew();
    card->HideEquipped();
    card->HideFooter();
    card->HideXP();
    if (card->GetMetaCard() && card->GetMetaCard()->IsCommodityCard()) // The card itself tells how much it is.
        card->HideCount();
    if (onChooseReward) {
        card->EnableClick(onChooseReward);
        card->EnableLongClick(onChooseReward);
    } else {
        card->EnablePreviewOnClick(XUIMiniCard::DisplayFlags::None);
        card->EnablePreviewOnLongClick(XUIMiniCard::DisplayFlags::None);
    }
}

void XUIPanelDayReward::ShowState(const DailyCalendar& calendar, std::int64_t day) const
{
    // Also runs for a card that lies face down, so label and state are readable before it turns.
    const DailyCalendar::RewardState state = calendar.GetState(day);
    uiImageCollected->SetVisibility(state == Collected || state == Missed ? Visible : Hidden);
    // Collected and missed days share one image, so both its sprite and its colour are set each
    // time.
    const char* const sprite = state == Missed ? "MET_Button_Close" : "Icon_Tick";
    SafeUI::SetSprite(uiImageCollected, sprite);
    uiImageCollected->SetVertexColour(state == Missed ? UIPalette::cR : Color::white);

    const bool isNow = state == Available;
    uiElementOpen->SetVisibility(isNow || state == Next ? Visible : Hidden);
    uiTextBlockLabel->SetText(calendar.GetResolvedDayLabel(day));
    uiTextBlockLabel->SetFontColour(isNow ? UIPalette::cY : UIPalette::cW);
    uiTextBlockState->SetText(calendar.GetStateText(day));
    uiTextBlockState->SetFontColour(isNow ? UIPalette::cY : UIPalette::cGyL);
}

void XUIPanelDayReward::Turn()
{
    if (isFaceDown)
        angle = 180;
}

void XUIPanelDayReward::ShowCard() const
{
    card->PreviewCardFullScreen(XUIMiniCard::DisplayFlags::None, {});
}

void XUIPanelDayReward::CleanUp()
{
    card->CleanUp();
}

void XUIPanelDayReward::EachFrame()
{
    constexpr float speed = 300; ///< degrees per second

    if (angle > 0) {
        // Half a turn takes 180 / 300 = 0.6 seconds. Crossing 90 happens once, even if a slow
        // frame leaps from 180 to 0. Above 90 the rotation is angle - 180: the back goes from 0 to
        // -90, then the face from 90 to 0.
        const float before = std::exchange(angle, std::max(angle - speed * Time::unscaledDelta, 0.f));
        if (before >= 90 && angle < 90) {
            ShowFace();
            card->PlayTimeline_Reveal();
        }
        // The back isn't mirrored.
        card->GetUIElementScaler()->SetRotation({0, angle >= 90 ? angle - 180 : angle, 0});
        if (angle > 0)
            return;
        isFaceDown = false;
        isOpen = true;
        card->PlayTimeline_Glint();
    }
    // The sine makes the factor swing between 1 and 1.1, so the card never gets smaller than its
    // usual size.
    if (isOpen)
        card->GetUIElementScaler()->SetScale(Vector2::one * (1 + 0.05f * (1 + static_cast<float>(std::sin(5 * Time::unscaledTime)))));
}

#include "frontend/daily/XUIPanelDayReward.described.h"
