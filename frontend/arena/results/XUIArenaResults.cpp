/*
 * Shows how an arena match ended, then lets the three totals grow and pulse once. Populate takes
 * its sums from ReviewArena, fills the rows and leaves the totals at 0. Count only sets a flag,
 * and EachFrame does the rest from the time that has passed. Populate has to come before Count,
 * since it sets that time back and chooses how long the totals grow. CleanUp stops the counting
 * and puts the timeline back to its default range.
 */
#include "frontend/arena/results/XUIArenaResults.h"

#include <cmath>
#include <numbers>

#include "engine/Time.h"
#include "engine/World.h"
#include "engine/sound/Sound.h"
#include "frontend/arena/ArenaRows.h"
#include "frontend/arena/RewardPotUI.h"
#include "frontend/arena/XUICharacterArena.h"
#include "frontend/cards/XUIBuffedIcon.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/arena/ArenaMatch.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float pulseTime = 0.3f; // In seconds.

} // namespace

const ArenaResult& XUIArenaResults::Populate(const MissionInstance& mission)
{
    result = ReviewArena(mission);
    isCounting = false;
    rewardTotalsTime = 0;
    // Up to 100 cash is counted in one second, more in two.
    rewardTotalsMaxTime = result.cash < 101 ? 1 : 2;
    resultsHeaderUI->Show(GetArenaPlaceText(result.rank), UIPalette::cY);
    timelineResults->PlayRange(result.rank == 0 ? "ShowWIN" : "ShowLose", true);
    uiElementDeclined->SetVisibility(mission.isDeclined ? Visible : Collapsed);
    ShowPlayers(mission);
    ShowRewards();
    for (const auto& [icon, isDoubled, text] :
         {std::tuple(rosetteClanPoints, result.areClanPointsDoubled, "TX_Chlng_ClanPointsBoostInfo"),
          std::tuple(rosetteHeroPoints, result.areHeroPointsDoubled, "TX_Chlng_HeroPointsBoostInfo")}) {
        icon->SetVisibility(isDoubled ? Visible : Collapsed);
        icon->EnableToolTip(TextManager::Msg(text), DialogLayout::LeftItem);
    }
    rewardPotUI->ShowPaid(mission.arenaMatch->pot, result.cash);
    uiTextBlockResultPotEmpty->SetText(UIPalette::Expand("<C:G>" + TextManager::Msg("TX_ARENA_PotExhausted")));
    // With 500 in the pot and 500 paid nothing is left, so the text shows. With 501 in the pot it
    // doesn't.
    uiTextBlockResultPotEmpty->SetVisibility(mission.arenaMatch->pot <= result.cash ? Visible : Collapsed);
    // Undoes a pulse that was cut short: at 0 the texts have their usual size and colour.
    Pulse(0);
    ShowTotals(0);
    return result;
}

/// In the mission's order.
void XUIArenaResults::ShowPlayers(const MissionInstance& mission)
{
    const std::vector<MissionScorecardEntry>& card = mission.scorecard.GetMissionScorecard();
    for (std::size_t i = 0; i < players.size(); ++i) {
        XUICharacterArena& row = *players[i];
        // Rows beyond the end of the scorecard are hidden, or they would still show players of a
        // former match.
        if (i >= card.size()) {
            row.Hide();
            continue;
        }
        // A charID of 0 stands for the player himself, whose points also get a colour of their own
        // below.
        if (card[i].charID == 0)
            row.PopulateForPlayer("");
        else
            row.Populate(card[i].metaArenaScore);
        row.SetScoreBackground(card[i].GetBackgroundColour());
        row.ShowScore(card[i].rank);
        row.ShowPoints(card[i].score);
        row.uiTextBlockPoints->SetFontColour(card[i].charID == 0 ? UIPalette::cY : UIPalette::cW);
        row.Show();
    }
}

void XUIArenaResults::ShowRewards()
{
    rowRank->GetSceneObject().RequireComponent<UIElement>().SetVisibility(result.forRank ? Visible : Collapsed);
    if (result.forRank)
        rowRank->Populate(GetArenaPlaceText(result.rank), *result.forRank);
    Transform& list = uiStackPanelRewards->GetTransform();
    // A copy, so that the loop doesn't walk over the list's own children while it destroys them.
    const std::vector<Transform*> before(list.GetChildren().begin(), list.GetChildren().end());
    for (const Transform* row : before)
        World::Destroy(&row->GetSceneObject());
    for (const ArenaResult::Line& line : result.lines)
        XUIPanelArenaRewardsEntryItem::Create(true, list).PopulateReward(line.label, ProfileManager::commodityCashS, line.cash);
}

void XUIArenaResults::Count()
{
    isCounting = true;
}

void XUIArenaResults::CleanUp()
{
    isCounting = false;
    timelineResults->PlayRange("Default");
}

void XUIArenaResults::EachFrame()
{
    // The time stands still meanwhile, so the count later goes on from where it was.
    if (!isCounting || UIRoot::IsModalActive() || UIHelper::IsWaitingForServer())
        return;
    // Asked before the time moves on, so the frame that passes the end still shows the full totals
    // and plays the closing sound once. With a maximum of 1, going from 0.99 to 1.02 gives part 1,
    // and the pulse begins in the next frame.
    const bool wasGrowing = rewardTotalsTime < rewardTotalsMaxTime;
    rewardTotalsTime += Time::delta;
    if (wasGrowing) {
        const float part = std::min(rewardTotalsTime / rewardTotalsMaxTime, 1.f);
        ShowTotals(part);
        Sound::Play(part < 1 ? "Hud/Tally" : "Hud/SpendCash");
        return;
    }
    const float part = std::min((rewardTotalsTime - rewardTotalsMaxTime) / pulseTime, 1.f);
    Pulse(part);
    // At part 1 the pulse has sunk back to nothing, so the texts are left as usual. A further
    // Count without Populate would end here in its first frame.
    isCounting = part < 1;
}

void XUIArenaResults::ShowTotals(float part)
{
    const auto show = [part](UITextBlock& text, int total) {
        text.SetText("+" + FormatNumber(static_cast<std::int64_t>(RoundHalfToEven(part * static_cast<float>(total)))));
    };
    show(*uiTextBlockCashTotal, result.cash);
    show(*uiTextBlockClanPointsTotal, result.clanPoints);
    show(*uiTextBlockHeroPointsTotal, result.heroPoints);
}

void XUIArenaResults::Pulse(float part)
{
    // Half a sine wave: 0 at both ends and 1 in the middle, where the text has 1.5 times its size
    // and is wholly in cW.
    const float strength = std::sin(part * std::numbers::pi_v<float>);
    for (const auto& [text, commodity] : {std::pair(uiTextBlockCashTotal, "commodityCash"),
                                          {uiTextBlockClanPointsTotal, "commodityClanPoints"},
                                          {uiTextBlockHeroPointsTotal, "commodityArenaHero"}}) {
        const Color colour = GetCommodityTextColour(commodity);
        text->SetScale(Vector2::one * (1 + 0.5f * strength));
        text->SetFontColour(colour + (UIPalette::cW - colour) * strength);
    }
}

#include "frontend/arena/results/XUIArenaResults.described.h"
