/*
 * Shows a boss of a raid slot with its health, its time and the attacks on it, and lets the player
 * leaf back to earlier ones. Show stores the situation and the slot, Leaf moves historicDelta,
 * where 0 is the present boss, and both end in ShowBoss, which draws from these three. The picture
 * and the contributions are compared with what was shown last, so that repeated calls don't load
 * or fill them again. CleanUp forgets the picture and returns to the present boss.
 */
#include "frontend/events/raid/RaidBossPanel.h"

#include "flow/menus/MenuController.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/events/raid/SeenRaidBosses.h"
#include "frontend/events/raid/XUIBossNews.h"
#include "frontend/raids/RaidSlots.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIProgressBar.h"

using enum UIElement::VisibilityType;

void RaidBossPanel::WhenBound()
{
    imageLoader.Bind(uiImageBoss, true);
    // Previous goes further into the past, so it adds to historicDelta, and next subtracts.
    buttonPrevious->WhenClicked(Bind(this, [](RaidBossPanel& self) { self.Leaf(1); }));
    buttonNext->WhenClicked(Bind(this, [](RaidBossPanel& self) { self.Leaf(-1); }));
}

void RaidBossPanel::Show(const EventSituation& newSituation, int newSlot)
{
    // Another slot begins with its present boss. An update of the same slot leaves him at the one
    // he has leafed to.
    if (newSlot != slot)
        historicDelta = 0;
    situation = newSituation;
    slot = newSlot;
    ShowBoss();
}

void RaidBossPanel::ShowPresent()
{
    // Draws no boss itself: the next call of ShowBoss uses the 0.
    historicDelta = 0;
    uiScrollViewerContributions->SetTargetPosition({}, true);
}

void RaidBossPanel::Leaf(int delta)
{
    // Also guards the index below, as a negative slot would become a huge one in the cast.
    if (slot < 0 || !situation.GetBoss(slot))
        return;
    // Three visible bosses allow 0 to 2. With none, last is -1, and the maximum keeps the upper
    // bound at 0, since std::clamp needs bounds in order.
    const int last = (*situation.slots)[static_cast<std::size_t>(slot)].GetVisibleBossCount() - 1;
    historicDelta = std::clamp(historicDelta + delta, 0, std::max(last, 0));
    ShowBoss();
}

void RaidBossPanel::ShowBoss()
{
    using enum RaidBossState;
    const RaidBoss* boss = situation.GetBoss(slot, historicDelta);
    // Without a boss the panel keeps what it showed before.
    if (!boss)
        return;
    const RaidBossDefinition* definition = FindRaidBoss(boss->code);
    if (definition && definition->cardIcon != picture) {
        picture = definition->cardIcon;
        imageLoader.LoadFromPath(picture);
    }
    uiTextBlockName->SetText(definition ? TextManager::Msg(definition->displayName) : "");
    // Levels count from 0, so level 0 is shown as 1.
    uiTextBlockLevel->SetText(fmt::format("{} {}", TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_Level"), FormatNumber(boss->level + 1)));
    const bool isFound = boss->state != Locked;
    // A bar is for bosses that are found and not yet history. One that is over but has something
    // to collect still has it.
    const bool hasHealth = isFound && boss->state != Historic_Defeated && boss->state != Historic_Escaped;
    progressBar->SetVisibility(hasHealth ? Visible : Hidden);
    progressBar->SetRange(0, static_cast<double>(boss->hpTotal));
    progressBar->SetValue(static_cast<double>(std::clamp<std::int64_t>(boss->hpCurrent, 0, boss->hpTotal)));
    uiTextBlockProgress->SetText(hasHealth ? fmt::format("{}/{}", FormatNumber(boss->hpCurrent), FormatNumber(boss->hpTotal)) : "");
    // The order of the tests matters. An active boss has a countdown, held at zero if its time is
    // up before its state has changed, and timeEscapes is read only for it. Of the rest, no health
    // left means defeated, and otherwise a found one has escaped. A locked one has no text.
    uiTextBlockTime->SetText(boss->state == Active
                                 ? FormatTimeCountdown(std::max(boss->timeEscapes->Time() - situation.now, DateTime::duration()))
                             : boss->hpCurrent <= 0 ? TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_Defeated")
                             : isFound              ? TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_Escaped")
                                                    : "");
    const int count = (*situation.slots)[static_cast<std::size_t>(slot)].GetVisibleBossCount();
    // With three bosses, previous is there at 0 and 1 and gone at 2, the oldest.
    buttonPrevious->SetVisibility(historicDelta + 1 < count ? Visible : Hidden);
    buttonNext->SetVisibility(historicDelta > 0 ? Visible : Hidden);
    const bool hasContributions = isFound && situation.event->cat == LeaderboardCategory::Cartel;
    uiElementContributions->SetVisibility(hasContributions ? Visible : Collapsed);
    if (hasContributions)
        ShowContributions(*boss);
    // The fight has ended, but tokens or XP are still to be collected. These are the states whose
    // outcome is announced.
    const bool isOver =
        boss->state == Escaped_XPToCollect || boss->state == Defeated_TokensToCollect || boss->state == Defeated_XPToCollect;
    if (isOver && news && !HasSeenRaidBoss(*boss))
        news->Play(boss->state == Escaped_XPToCollect ? "TX_EVENTMISSION_RAIDBOSS_Info_Escaped" : "TX_EVENTMISSION_RAIDBOSS_Info_Defeated");
    // Has to follow the check above, which asks what was noted before this drawing.
    NoteSeenRaidBoss(*boss);
}

void RaidBossPanel::ShowContributions(const RaidBoss& boss)
{
    // A text of all that the rows depend on, with ID, attempts and damage of each attack. If it
    // equals the last one, the rows are left alone.
    std::string attacks = boss.BuildRBPack();
    for (const RaidAttack& attack : boss.attacks)
        attacks += fmt::format(" {} {} {}", attack.profileID.Text(), attack.attempts, attack.damage);
    if (attacks == shownAttacks)
        return;
    shownAttacks = std::move(attacks);
    const std::int32_t percent = MetaConstsManager::metaConsts->raidBossMinRewardDamagePcnt;
    // With 5 percent and 200,000 health this is 10,000. An attack with 9,999 damage gets the note
    // on the least damage, one with exactly 10,000 its number of attempts.
    const float least = static_cast<float>(percent) / 100 * static_cast<float>(boss.hpTotal);
    std::int32_t position = 0;
    const auto fill = [&](XUIPanelLeaderboardEntryItem& row, const RaidAttack& attack) {
        row.Populate({.slot = {.name = {attack.name}, .profileID = attack.profileID, .value = attack.damage},
                      .position = ++position,
                      .eventType = LeaderboardEventType::RaidBoss,
                      .theme = situation.event->theme,
                      .showMenu = false,
                      .playerDataType = LoadoutPanelType::EventTheme});
        row.ShowCartelIcon(false);
        row.PopulateCommodityInfo(UIPalette::Expand(
            static_cast<float>(attack.damage) < least
                ? TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_MinDamage", {{"<VALUE>", FormatNumberAsPercentage(percent)}})
                : TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_Attempts", {{"<VALUE>", FormatNumber(attack.attempts)}})));
    };
    // The attacks keep the order they have in the boss, and the places are counted along with it.
    // Nothing is sorted here.
    rows.Show<XUIPanelLeaderboardEntryItem>(
        boss.attacks, *uiStackPanelContributions, *MenuController::uiPrefabs()->prefabPanelLeaderboardEntryItemMini,
        [](const RaidAttack& attack) { return attack.profileID.Text(); }, fill);
}

void RaidBossPanel::CleanUp()
{
    imageLoader.CleanUp();
    // Must go with the loader's clean-up: if the path stayed, ShowBoss would take the same picture
    // for shown and not load it again.
    picture.clear();
    historicDelta = 0;
    if (news)
        news->Stop();
}

#include "frontend/events/raid/RaidBossPanel.described.h"
