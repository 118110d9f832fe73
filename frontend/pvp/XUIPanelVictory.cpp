/*
 * Fills the panel from two lookups: VictoryTrophies::Find gives the trophies for the stake,
 * FetchWinStreak the numbers for the text that explains the streak's share. Populate writes all of
 * its texts anew and can be repeated for another stake; the tooltip is set once, when the widget
 * is bound.
 */
#include "frontend/pvp/XUIPanelVictory.h"

#include "frontend/cards/XUIBuffedIcon.h"
#include "player/ProfileManager.h"
#include "pvp/match/VictoryTrophies.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

namespace
{

// Equal ends give the plain number. Otherwise just the upper end is told, so 0 and 5 read as up to
// 5.
std::string FormatLuck(int low, int high)
{
    return high == low ? FormatNumber(low) : TextManager::Msg("TX_PVP_Lobby_Rewards_UpTo", {{"<VALUE>", FormatNumber(high)}});
}

} // namespace

void XUIPanelVictory::WhenBound()
{
    trophyBuffedRosette->EnableToolTip(TextManager::Msg("TX_PVP_Lobby_TrophyBoost_info"), DialogLayout::LeftItem);
}

void XUIPanelVictory::Populate(int stake)
{
    const VictoryTrophies trophies = VictoryTrophies::Find(stake);
    uiTextBlockBonusWinTotal->SetText(FormatNumber(trophies.GetSure()));
    trophyBuffedRosette->SetVisibility(trophies.isDoubled ? Visible : Collapsed);
    uiTextBlockBonusWinWeapon->SetText(FormatNumber(trophies.stake + trophies.weapon));
    // Region numbers start at 0, so region 0 is shown as 1.
    uiTextBlockBonusWinRegionDesc->SetText(TextManager::Msg(
        "TX_PVP_Lobby_RewardsPrompt_ZoneBonus", {{"<VALUE>", std::to_string(ProfileManager::Instance()->MaxUnlockedRegion() + 1)}}));
    uiTextBlockBonusWinRegion->SetText(FormatNumber(trophies.region));
    const WinStreak streak = FetchWinStreak();
    // With raw 12 and counted 10 the text about the limit is chosen and tells 12; with 8 and 8
    // it's the bonus text with 8.
    uiTextBlockBonusWinStreakDesc->SetText(TextManager::Msg(
        streak.raw > streak.counted ? "TX_PVP_Lobby_RewardsPrompt_WinStreakLimit" : "TX_PVP_Lobby_RewardsPrompt_WinStreakBonus",
        {{"<VALUE>", FormatNumber(std::max(streak.raw, streak.counted))}, {"<MAX>", FormatNumber(streak.max)}}));
    uiTextBlockBonusWinStreak->SetText(FormatNumber(trophies.streak));
    uiTextBlockBonusWinPerk->SetText(FormatLuck(trophies.perkLow, trophies.perkHigh));
    uiTextBlockBonusWinGear->SetText(FormatLuck(trophies.squadLow, trophies.squadHigh));
}

#include "frontend/pvp/XUIPanelVictory.described.h"
