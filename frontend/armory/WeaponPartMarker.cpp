/*
 * Shows one stat of a weapon in two places, a row and a mark that floats over the part, and keeps
 * them in step. Populate stores the record and hands it to the widgets. Colours and visibility
 * that depend on state, selection or flash are worked out afresh in Recolour from stats,
 * isSelected and flashTime, so other methods change a field and call it. Clicks on both halves end
 * in OnClick. An upgrade sequence holds one callback, which the timeline's event or
 * StopUpgradeSequence takes away.
 */
#include "frontend/armory/WeaponPartMarker.h"

#include "cards/WeaponStatValues.h"
#include "core/EnumHelper.h"
#include "engine/Time.h"
#include "frontend/armory/XUIPanelWeaponStat.h"
#include "frontend/armory/XUIWeaponPartProgressBars.h"
#include "frontend/cards/XUIBuffedIcon.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUICountdown.h"

using enum UIElement::VisibilityType;
using State = WeaponPartMarker::State;

namespace
{

constexpr Color colourDefaultBackground = detail::Rgb(0x475E73);
constexpr Color colourDefaultTitle = detail::Rgb(0x0EC2FD);

// The demand only tints the default colour: Required goes 30 % of the way to its own, Suggested 10
// %. Any other state keeps the default.
Color GetBackground(State state)
{
    switch (state) {
    case State::Required:
        return Lerp(colourDefaultBackground, ScaleValue(UIPalette::cRequired, 0.5f), 0.3f);
    case State::Suggested:
        return Lerp(colourDefaultBackground, UIPalette::cRecommended, 0.1f);
    default:
        return colourDefaultBackground;
    }
}

Color GetOutline(State state)
{
    return state == State::Required ? UIPalette::cRequired : state == State::Suggested ? UIPalette::cRecommended : UIPalette::cW;
}

} // namespace

void WeaponPartMarker::WhenBound()
{
    // Both fields are inherited. They make the base class float the mark in its own root, not the
    // row on which this object lies.
    uiRoot = uiRootMark;
    floatingTransform = &uiRootMark->GetTransform();
    const auto click = Bind<&WeaponPartMarker::OnClick>(this);
    buttonRectAction->WhenClicked(click);
    xuiPanelWeaponStat->button->WhenClicked(click);
    timelineUpgradeSequence->eventCallback.Add(Bind<&WeaponPartMarker::OnTimelineEvent>(this));
    StopUpgradeSequence();
    ShowSelected(false);
}

void WeaponPartMarker::OnClick() const
{
    // The copy keeps the handler alive while it runs, even if it calls SetEventHandler and so
    // replaces onClick. Without a handler a click does nothing.
    if (const auto action = onClick)
        action();
}

void WeaponPartMarker::Show(bool show)
{
    GetSceneObject().SetActive(show);
    // The mark's root is an object of its own, so hiding the row doesn't hide it. When shown again
    // it waits for the next Follow, which knows whether there is a part to float over.
    if (!show)
        uiRootMark->GetSceneObject().SetActive(false);
}

// The override of EachFrame handles just the flash and doesn't call the base, so the mark moves
// only when this is called.
void WeaponPartMarker::Follow()
{
    const bool hasMark = attachTransform && !isDimmed;
    uiRootMark->GetSceneObject().SetActive(hasMark);
    if (hasMark)
        FloatHUDBase::EachFrame();
}

// ---- What it tells

void WeaponPartMarker::Populate(const WeaponPartStats& newStats)
{
    // The record must have a part: ShowDelivery reads its id unchecked, and Find returns a null
    // part if the weapon has none of that type.
    stats = newStats;
    const WeaponStatID stat = stats.stat;
    const std::string bonus = stats.GetCopiesBonus();

    const bool isBuffed = stats.buff != 0;
    uiBuffedIcon->SetVisibility(isBuffed ? Visible : Collapsed);
    if (isBuffed)
        uiBuffedIcon->EnableToolTip(TextManager::Msg(fmt::format("TX_WEAPON_Buffed{}", EnumHelper::EnumName(stat)),
                                                     {{"<VALUE>", FormatFPNumber(stats.buff, "0.#")}}),
                                    DialogLayout::RightItem);

    uiTextBlockTitle->SetText(stats.title);
    const std::string now = FormatStatValue(stat, stats.value, true, true) + bonus;
    // At the last level nextValue is 0, so both texts are the same and SetValues shows one in the
    // middle. With 100 now and 120 next, they stand left and right.
    SetValues(now, stats.nextValue > 0 ? FormatStatValue(stat, stats.nextValue, false, true) + bonus : now);
    progressBars->Show({.level = stats.level, .indicatorLevel = stats.neededLevel, .state = stats.state});

    // A local copy, so clearing the next value keeps it from the row's panel while stats still has
    // it.
    CriteriaPanelData criteria = stats.GetCriteria();
    criteria.statValueNext = 0;
    xuiPanelWeaponStat->Show(criteria, stats.region, stats.missionType, stats.weapon);
    ShowDelivery();
    Recolour();
}

// Compares the finished texts, not the numbers: a gain that formatting rounds away counts as no
// change. The unused blocks are emptied, since they may hold texts of the previous record.
void WeaponPartMarker::SetValues(const std::string& left, const std::string& right) const
{
    const bool isSame = left == right;
    uiTextBlockValueLeft->SetText(isSame ? "" : left);
    uiTextBlockValueRight->SetText(isSame ? "" : right);
    uiTextBlockValueMid->SetText(isSame ? left : "");
}

void WeaponPartMarker::ShowDelivery()
{
    const SharedCard card = ProfileManager::Instance()->FindCard(stats.part->friendlyID);
    const bool isUpgrading = card && card->ValidTimeTillUpgrade();
    uiElementTimer->SetVisibility(isUpgrading ? Visible : Collapsed);
    // levelUpTime is dereferenced only after ValidTimeTillUpgrade has agreed. Otherwise Stop ends
    // a countdown that an earlier record may have started.
    if (isUpgrading)
        uiTextBlockTimer->Show({.end = *card->levelUpTime});
    else
        uiTextBlockTimer->Stop();
    xuiPanelWeaponStat->SetIsUpgrading(isUpgrading);
    progressBars->ShowAnimating(isUpgrading);
}

// ---- Its look

void WeaponPartMarker::ShowSelected(bool selected)
{
    isSelected = selected;
    Recolour();
}

void WeaponPartMarker::StartFlash()
{
    flashTime = 1;
}

void WeaponPartMarker::EachFrame()
{
    if (flashTime <= 0)
        return;
    // Clamped to exactly 0, so that the last Recolour blends in no white and drops the outline of
    // an unselected mark. From the next frame on, the test above ends the work.
    flashTime = std::max(flashTime - Time::delta, 0.f);
    Recolour();
}

void WeaponPartMarker::Recolour() const
{
    constexpr float alpha = 0.99f, selectedBrightness = 0.1f;

    Color background = GetBackground(stats.state);
    // Brightened before the flash is blended in, and capped: a channel of 0.95 becomes 1, not
    // 1.05.
    if (isSelected)
        for (float* part : {&background.r, &background.g, &background.b})
            *part = std::min(*part + selectedBrightness, 1.f);
    const Color title = stats.state == State::Required || stats.state == State::Suggested ? UIPalette::cW : colourDefaultTitle;
    // flashTime doubles as the share of white: 1 is all white, 0.25 a quarter. Alpha is set last,
    // so the blend can't change it.
    uiBorderBackground->SetVertexColour(SetAlpha(Lerp(background, Color::white, flashTime), alpha));
    uiTextBlockTitle->SetFontColour(SetAlpha(title, alpha));
    uiElementSelected->SetVertexColour(GetOutline(stats.state));
    uiElementSelected->SetVisibility(isSelected || flashTime > 0 ? Visible : Hidden);
    uiGridDetails->SetVisibility(isSelected ? Visible : Collapsed);
    buttonRectAction->SetVisibility(isSelected ? Hidden : Visible); // There, a touch leads back to the whole weapon.
}

// ---- The celebration of a new level

void WeaponPartMarker::PlayUpgradeSequence(Callback<void()> onEnd)
{
    // Replaces a callback that is still waiting, without calling it.
    onSequenceEnd = std::move(onEnd);
    uiTextBlockUpgradeSequence->SetText(xuiPanelWeaponStat->button->GetUITextBlock()->GetText());
    // Rewound before the object is switched on, or a second run could go on from where the last
    // one ended.
    timelineUpgradeSequence->SetLocalTime(0);
    uiElementUpgradeSequence->GetSceneObject().SetActive(true);
}

void WeaponPartMarker::StopUpgradeSequence()
{
    onSequenceEnd = {};
    uiElementUpgradeSequence->GetSceneObject().SetActive(false);
}

TimelineEventCallbackData::ReturnType WeaponPartMarker::OnTimelineEvent(const TimelineEventCallbackData& event)
{
    // The field is emptied before the call. So a repeated event finds nothing to call, and a
    // callback that starts another sequence doesn't lose the one it has just set.
    if (event.eventType == TimelineEvent::EventTypes::OnEnable && event.thread && event.thread->GetName() == "End")
        if (const auto action = std::exchange(onSequenceEnd, {}))
            action();
    return TimelineEventCallbackData::ReturnType::Continue;
}

#include "frontend/armory/WeaponPartMarker.described.h"
