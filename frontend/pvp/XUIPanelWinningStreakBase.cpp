/*
 * Shows the streak's length, its bonus and the row that protects it, and animates the change since
 * an earlier display. Populate writes the current numbers first and then, if asked to and if an
 * earlier state is remembered, plays from old to new through CountValue and CountBonus. The
 * remembered states lie in a static map, shared by all panels with the same analyticName.
 */
#include "frontend/pvp/XUIPanelWinningStreakBase.h"

#include <cmath>

#include "timeline/TimelineController.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

using enum UIElement::VisibilityType;

namespace
{

/// In seconds, for numbers that are so far from each other.
float GetDuration(std::int64_t from, std::int64_t to, float perStep)
{
    // Small changes still take 1.5 seconds. At 0.2 per step, 5 to 0 would need 1 second and gets
    // 1.5, while 20 to 0 takes 4.
    return std::max(1.5f, perStep * static_cast<float>(std::abs(to - from)));
}

} // namespace

void XUIPanelWinningStreakBase::Populate(bool playAnimation)
{
    // Tweens of an earlier call would go on writing over the numbers that are set below.
    valueCount.Cancel();
    bonusCount.Cancel();
    // Has to precede PopulateShieldState and IsOfUse, which go by the offer and the end time it
    // stores.
    FetchShield();
    uiTextBlockPrompt->SetText(TextManager::Msg("TX_PVP_Lobby_WinStreakBonus"));
    const std::optional<CardAmount> bonus = GetBonus();
    const Streak now{.value = GetValue(), .bonus = bonus ? std::optional(bonus->count) : std::nullopt};
    PopulatePromptValue(now.value);
    PopulateBonus();
    PopulateShieldState();
    uiElementProtect->SetVisibility(IsOfUse() ? Visible : Collapsed);

    const std::string shield = GetKind().analyticName;
    // The state is stored by a call without animation, or if there is none yet. An animated call
    // leaves it alone, so a second one starts from the same numbers again.
    if (!playAnimation || !preMatch->TryGet(shield)) {
        (*preMatch)[shield] = now;
        return;
    }
    const Streak before = *preMatch->TryGet(shield);
    if (before.value == now.value)
        return;
    // Without a bonus on both sides there is nothing to count between, and the text from
    // PopulateBonus stands.
    const bool bonusCounts = before.bonus && now.bonus;
    if (bonusCounts)
        ShowBonusValue(*before.bonus);
    // When the streak has grown, its new length is already on show and the timeline plays over it.
    // The bonus goes back to its old number and counts up after a second.
    if (before.value < now.value) {
        constexpr float delay = 1; // In seconds.
        if (timelineAnimation)
            timelineAnimation->PlayRange("NumberIncrease");
        if (bonusCounts)
            CountBonus(*before.bonus, *now.bonus, delay);
        return;
    }
    // A shorter streak counts down first, and the bonus follows when that is done. From 10 to 0
    // this takes 2 seconds.
    CountValue(before.value, now.value, Bind(this, [before, now, bonusCounts](XUIPanelWinningStreakBase& self) {
                   if (bonusCounts)
                       self.CountBonus(*before.bonus, *now.bonus, 0);
               }));
}

void XUIPanelWinningStreakBase::SetBonus(const std::string& newBonus)
{
    if (!CardAmount::Read(newBonus))
        return;
    bonusText = newBonus;
    PopulateBonus();
}

void XUIPanelWinningStreakBase::CountValue(std::int64_t from, std::int64_t to, const Callback<void()>& done)
{
    // Populate has already written the new length, so the old one is put back before the tween
    // begins.
    PopulatePromptValue(from);
    valueCount = Tween::Start<float>(
        GetSceneObject(),
        {.from = static_cast<float>(from),
         .to = static_cast<float>(to),
         .duration = GetDuration(from, to, 0.2f),
         .step = Bind(this, [](XUIPanelWinningStreakBase& self, float value) { self.PopulatePromptValue(std::lround(value)); }),
         .done = done});
}

void XUIPanelWinningStreakBase::CountBonus(std::int64_t from, std::int64_t to, float delay)
{
    bonusCount = Tween::Start<float>(GetSceneObject(), {.from = static_cast<float>(from),
                                                        .to = static_cast<float>(to),
                                                        .duration = GetDuration(from, to, 0.005f),
                                                        .delay = delay,
                                                        .step = Bind(this, [](XUIPanelWinningStreakBase& self, float value) {
                                                            // The tween runs through fractions, which are
                                                            // rounded so that whole numbers appear.
                                                            self.ShowBonusValue(std::lround(value));
                                                        })});
}

void XUIPanelWinningStreakBase::PopulatePromptValue(std::int64_t value)
{
    const std::int64_t limit = GetValueLimit();
    // With a limit of 10, a value of 3 gives 3/10 and 12 gives 10/10. With a limit of 0 the value
    // stands alone and uncut.
    uiTextBlockPromptValue->SetText(limit > 0 ? fmt::format("{}/{}", FormatNumber(std::min(value, limit)), FormatNumber(limit))
                                              : FormatNumber(value));
}

void XUIPanelWinningStreakBase::PopulateBonus()
{
    // A limit of 0 means that the streak doesn't count: the text says so, and the number is hidden
    // even if a bonus is set. With a limit but no bonus, both are collapsed.
    const bool isCounted = GetValueLimit() > 0;
    const std::optional<CardAmount> bonus = isCounted ? GetBonus() : std::nullopt;
    uiTextBlockBonus->SetText(
        !isCounted ? TextManager::Msg("TX_PVP_Lobby_WinStreak_NotCounted")
        : bonus    ? fmt::format("{} <?{}>", TextManager::Msg("TX_PVP_Lobby_WinStreak_Bonus"), GetCommodityAtlasSprite(bonus->friendlyID))
                   : "");
    uiTextBlockBonusValue->SetText(bonus ? FormatNumber(bonus->count) : "");
    uiTextBlockBonus->SetVisibility(bonus || !isCounted ? Visible : Collapsed);
    uiTextBlockBonusValue->SetVisibility(bonus ? Visible : Collapsed);
}

void XUIPanelWinningStreakBase::ShowBonusValue(std::int64_t value)
{
    uiTextBlockBonusValue->SetText(FormatNumber(value));
}

void XUIPanelWinningStreakBase::ShowProtected(std::chrono::milliseconds remaining)
{
    uiTextBlockProtect->SetText(TextManager::Msg("TX_PVP_Lobby_WinStreak_Protected"));
    // The button itself carries the countdown, which moves because EachFrame leads back here about
    // once a second.
    buttonProtect->ShowTime(remaining);
    buttonProtect->Enable(false);
}

void XUIPanelWinningStreakBase::ShowOffer()
{
    uiTextBlockProtect->SetText(TextManager::Msg("TX_PVP_Lobby_WinStreak_Protect", {{"<VALUE>", GetOfferedTime()}}));
    // The offer isn't tested, since PopulateShieldState comes here only if there is one.
    buttonProtect->Show({.cost = offer->cost});
    buttonProtect->Enable(AllowsInteraction());
}

#include "frontend/pvp/XUIPanelWinningStreakBase.described.h"
