/*
 * Shows on a star bar how far a weapon card has come along the steps of its level buff, with texts
 * for the level and for the value that the buff has reached. Show turns the buff into rewards for
 * the bar, fills the texts if asked to, and makes the panel visible; for a weapon without a buff
 * it hides the panel. The level can be given apart from the card, so a caller can show an older
 * one first and then call AnimateLevelTextToCurrent and AnimateRewardText. CleanUp stops the
 * tweens that the latter starts.
 */
#include "frontend/rewards/XUIPanelWeaponDuplicate.h"

#include "cards/CardDefinitionManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/Helper.h"
#include "engine/Tween.h"
#include "engine/sound/Sound.h"
#include "frontend/cards/XUIStarBar.h"
#include "player/MetaCard.h"
#include "timeline/TimelineController.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

// Levels and values are two lists that belong together by index. If one is longer, its surplus is
// ignored: five levels with four values make four steps.
std::size_t GetStepCount(const WeaponLevelBuff& buff)
{
    return std::min(buff.weaponLevels.size(), buff.buffValues.size());
}

std::string FormatValue(float value, const WeaponLevelBuff& buff)
{
    // Rounds down, so the fractions that a running count passes through show as whole numbers:
    // 12.9 is still 12.
    const std::string number = FormatNumber(std::int64_t(std::floor(value)));
    return buff.buffShowAsPercentage ? FormatAsPercentage(number) : number;
}

StarBarManager::Rewards MakeRewards(const WeaponLevelBuff& buff)
{
    StarBarManager::Rewards rewards;
    // Rewards name what a step adds and not the total. Values of 5, 12 and 20 become +5, +7 and
    // +8, the first counted from 0.
    float last = 0;
    for (std::size_t i = 0; i < GetStepCount(buff); ++i) {
        rewards.push_back(
            {.index = std::int32_t(i),
             .stars = buff.weaponLevels[i],
             .customMiniCardSetup = {{.icon = buff.buffCardIcon, .count = "+" + FormatValue(buff.buffValues[i] - last, buff)}},
             .showWidgetAsLevel = true});
        last = buff.buffValues[i];
    }
    return rewards;
}

} // namespace

// Null means that there is nothing to show for this weapon; callers have to check for it.
const WeaponLevelBuff* XUIPanelWeaponDuplicate::FindBuff(const MetaCard& weaponCard)
{
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponCard.fID);
    return weapon && !weapon->levelBuffID.empty() ? BuffManager::Instance()->GetWeaponLevelBuff(weapon->levelBuffID) : nullptr;
}

std::string XUIPanelWeaponDuplicate::GetIcon(const WeaponLevelBuff& buff)
{
    return fmt::format("<#{}><?{}:c></>", buff.buffIconColour, buff.buffIcon);
}

void XUIPanelWeaponDuplicate::WhenBound()
{
    SetVisibleDataKey("");
    Rest();
}

// Sets up the bar anew with its usage, and not just the key.
void XUIPanelWeaponDuplicate::SetVisibleDataKey(const std::string& key)
{
    starBarUI->Setup({.usage = StarBarManager::Usage::WeaponDuplicate, .visibleDataKey = key});
}

void XUIPanelWeaponDuplicate::Rest() const
{
    for (const auto& timeline : {timelineControllerProgress, timelineControllerProgressIcon, timelineControllerLevel})
        timeline->PlayRange("Default", true);
}

UIElement& XUIPanelWeaponDuplicate::GetUI() const
{
    return GetSceneObject().RequireComponent<UIElement>();
}

bool XUIPanelWeaponDuplicate::GetIsVisible() const
{
    return GetUI().GetVisibility() == VisibilityType::Visible;
}

void XUIPanelWeaponDuplicate::Hide()
{
    GetUI().SetVisibility(VisibilityType::Collapsed);
    Rest();
}

void XUIPanelWeaponDuplicate::CleanUp()
{
    // The count runs on the object of the number and the flight on that of the icons' origin, so
    // both have to be cancelled.
    Tween::Cancel(uiTextBlockProgress->GetSceneObject());
    Tween::Cancel(uiElementProgressAnimOrigin->GetSceneObject());
    starBarUI->CleanUp();
}

void XUIPanelWeaponDuplicate::Show(const SharedCard& weaponCard, const Options& options)
{
    const WeaponLevelBuff* buff = weaponCard ? FindBuff(*weaponCard) : nullptr;
    // These rewards are static and so shared between panels: the last Show decides them. They're
    // set before the bar is shown, and emptied if there is no buff.
    StarBarManager::weaponDuplicateRewards = buff ? MakeRewards(*buff) : StarBarManager::Rewards();
    starBarUI->onAnimationFinished = options.onBarCounted;
    if (!buff) {
        Hide();
        return;
    }
    // A level in the options goes before the card's own value, and a negative one counts as 0.
    const std::int64_t level = std::max<std::int64_t>(options.level.value_or(weaponCard->value), 0);
    if (options.showTexts)
        ShowTexts(*weaponCard, level, true, true);
    // Goes ahead of the bar's Show, so that a new card doesn't start from the state that an
    // earlier one left.
    if (options.asNew)
        starBarUI->ResetPreviousState();
    starBarUI->Show({.collected = level, .page = {.rewards = buff->buffValuesPerSBPage, .index = options.rewardsPage}});
    GetUI().SetVisibility(VisibilityType::Visible);
}

int XUIPanelWeaponDuplicate::GetRewardPage(std::int64_t level) const
{
    return starBarUI->GetRewardPage(level);
}

// The two flags let a caller leave the level or the reward as it is, for instance to animate it
// later.
void XUIPanelWeaponDuplicate::ShowTexts(const MetaCard& weaponCard, std::int64_t level, bool showLevel, bool showReward)
{
    const WeaponLevelBuff* buff = FindBuff(weaponCard);
    if (!buff)
        return;
    uiTextBlockTitle->SetText(UIPalette::Expand(TextManager::Msg("TX_WeaponDuplicate_StarBar_Title")));
    uiTextBlockSubTitle->SetText(UIPalette::Expand(
        TextManager::Msg(fmt::format("TX_WeaponDuplicate_StarBar_Prompt_{}", buff->weaponBuffID), {{"<ICON>", GetIcon(*buff)}})));
    if (showLevel)
        PopulateLevelText(level, "Default");
    if (showReward) {
        // A level for which the buff has no value shows as 0.
        PopulateRewardText(buff->GetValue(level).value_or(0), *buff);
        timelineControllerProgress->PlayRange("Default", true);
    }
}

void XUIPanelWeaponDuplicate::PopulateLevelText(std::int64_t level, std::string_view timelineRange)
{
    uiTextBlockLevel->SetText("+" + FormatNumber(level));
    timelineControllerLevel->PlayRange(timelineRange, true);
}

void XUIPanelWeaponDuplicate::PopulateRewardText(float value, const WeaponLevelBuff& buff)
{
    uiTextBlockProgress->SetText(GetIcon(buff) + FormatValue(value, buff));
}

// ---- A new copy

void XUIPanelWeaponDuplicate::AnimateLevelTextToCurrent(const MetaCard& weaponCard)
{
    // The text takes the card's own value at once; the movement comes from the timeline alone.
    if (!FindBuff(weaponCard))
        return;
    Sound::Play("Hud/Tally");
    PopulateLevelText(weaponCard.value, "Animate");
}

void XUIPanelWeaponDuplicate::AnimateRewardText(const MetaCard& weaponCard, std::int64_t level, Rect progressIconOrigin)
{
    const WeaponLevelBuff* buff = FindBuff(weaponCard);
    if (!buff)
        return;
    // Finds the value of the step reached and of the one before it. With levels 1, 3 and 6 and
    // values 5, 12 and 20, level 3 counts from 5 to 12, and so does level 4. Below the first step
    // both stay 0. The levels have to be in ascending order, as the last match wins.
    float before = 0;
    float now = 0;
    for (std::size_t i = 0; i < GetStepCount(*buff); ++i)
        if (buff->weaponLevels[i] <= level)
            before = std::exchange(now, buff->buffValues[i]);

    timelineControllerProgress->PlayRange("Animate", true);
    ShowIcons(*buff);
    FlyIcons(progressIconOrigin);

    SceneObject& text = uiTextBlockProgress->GetSceneObject();
    // An earlier count that still runs would write to the same text.
    Tween::Cancel(text);
    Tween::Start<float>(text, {.from = before,
                               .to = now,
                               .duration = 1,
                               .time = TweenTime::Real,
                               .step = Bind(this, [buff = *buff](XUIPanelWeaponDuplicate& self, float value) {
                                   // The step holds its own copy of the buff, so it doesn't depend
                                   // on the pointer found above while the count runs.
                                   self.PopulateRewardText(value, buff);
                                   Sound::Play("Hud/Tally");
                               })});
}

void XUIPanelWeaponDuplicate::ShowIcons(const WeaponLevelBuff& buff) const
{
    UIAtlas* atlas = UIAtlas::FindWithSprite(buff.buffIcon);
    for (const Ref<UIImage>& image : uiImageProgressAnims) {
        image->SetAtlas(atlas);
        image->SetAtlasSprite(buff.buffIcon);
        // A colour that can't be read becomes white.
        image->SetVertexColour(ConvertHexToColour(buff.buffIconColour).value_or(Color::white));
        // The icons take the layer of the number, to be drawn along with it.
        Helper::SetLayer(image->GetSceneObject(), uiTextBlockProgress->GetSceneObject().GetLayer(), true);
    }
}

/// They vanish where they arrive, which is the number.
void XUIPanelWeaponDuplicate::FlyIcons(Rect from) const
{
    constexpr float duration = 0.7f; // seconds
    // A rectangle without width means that there is nowhere to fly from: the icons are set up but
    // stay at rest.
    if (from.width <= 0)
        return;
    UIElement& origin = *uiElementProgressAnimOrigin;
    // The distance between the centres is measured as rendered, and the division turns it into
    // layout units: 200 at a scalar of 2 moves the offset by 100. It's added to the present
    // offset, since the present position is what was measured.
    const Vector2 way = from.GetCenter() - UIUtility::CalculateRenderRect2(origin, false).GetCenter();
    origin.SetOffset(origin.GetOffset() + way / UIManager::GetDefinitionScalar());
    timelineControllerProgressIcon->PlayRange("Play", TimelineController::EndAction::Loop, true);
    // Has to come before Start, or it would cancel the new flight as well.
    Tween::Cancel(origin.GetSceneObject());
    Tween::Start<Vector2>(origin.GetSceneObject(), {.from = origin.GetOffset(),
                                                    .duration = duration,
                                                    .ease = Ease::InCubic,
                                                    .time = TweenTime::Real,
                                                    .step = Bind<&UIElement::SetOffset>(&origin),
                                                    .done = Bind(timelineControllerProgressIcon.Get(), [](TimelineController& timeline) {
                                                        // The range "Play" loops, so it has to be ended here
                                                        // when the icons arrive.
                                                        timeline.PlayRange("Default", true);
                                                    })});
}

void XUIPanelWeaponDuplicate::ShowRewardPopup(std::int64_t level, bool force, const Callback<void()>& onDismiss)
{
    starBarUI->ShowRewardPopup(level, force, onDismiss);
}

Rect XUIPanelWeaponDuplicate::HideRewardPopup()
{
    // Called on the class and not on this panel's bar, so it isn't tied to the panel that opened
    // the popup.
    return XUIStarBar::HideRewardPopup();
}

#include "frontend/rewards/XUIPanelWeaponDuplicate.described.h"
