/*
 * Builds the grid of reward tiles and road pieces for a visit, then moves fill, vehicle and scroll
 * position along it together. ModeBegin chooses the layout and the score to start from, and
 * Populate makes the tiles. OnGainFocus and UpdateScore start a drive, whose steps pass an
 * interpolated score to SetProgress, the one place that turns a score into what is seen. ModeEnd
 * stores shownScore and destroys the tiles, so each ModeBegin needs its ModeEnd before the next
 * one.
 */
#include "frontend/challenges/XUIChallengeRewardsPanel.h"

#include "data/PlayerPrefsHelper.h"
#include "engine/World.h"
#include "engine/graphics/Screen.h"
#include "engine/sound/Sound.h"
#include "frontend/challenges/ChallengeManager.h"
#include "frontend/challenges/MenuMode_Challenge.h"
#include "frontend/challenges/ModalDialog_GetGoldPass.h"
#include "frontend/challenges/XUIChallengeRewardPanel.h"
#include "frontend/challenges/XUIChallengeRewardProgressPanel.h"
#include "player/ProfileManager.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"

namespace
{

constexpr const char* audioVehicleMove = "Hud/Challenge_Slider_Start";
constexpr const char* audioVehicleStop = "Hud/Challenge_Slider_Stop";

// Rows of the grid: the road lies between them.
constexpr std::uint16_t firstRow = 0; ///< this and the last one only fill high screens
constexpr std::uint16_t upperRow = 1;
constexpr std::uint16_t lowerRow = 4;
constexpr std::uint16_t lastRow = 5;

} // namespace

// ---- A visit

void XUIChallengeRewardsPanel::ModeBegin(MenuMode_Challenge& parentMode, const std::vector<ChallengeRewards::Rank>& newRanks)
{
    host = &parentMode;
    ranks = newRanks;
    if (host->GetLayout().hasTabs) // He may have left while it was shown.
        GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Hidden);
    // Has to be set before Populate and SetProgress, as it decides both how many columns there are
    // and which of them belong to a rank.
    tiles = host->GetLayout().hasTabs ? TrackTiles::Gaps : TrackTiles::Rewards;
    thresholds.clear();
    for (const ChallengeRewards::Rank& rank : ranks)
        thresholds.push_back(rank.points);

    const ChallengeSeason* season = ChallengeManager::GetSeason();
    storageKey = season ? fmt::format("CHS:{}_PS", season->name) : "CHS:NONE";
    const ChallengeManager& manager = *ChallengeManager::Instance();
    const std::int32_t before = manager.GetPrevious().score, now = manager.GetCurrent().score;
    // If the score has changed, the drive starts at the previous one: with 300 before and 450 now,
    // it goes from 300 to 450. If both are equal, the stored score tells how far an earlier visit
    // got, and 0 stands in when nothing was stored.
    shownScore = before == now ? PlayerPrefsHelper::ReadInt(storageKey, 0) : before;
    if (shownScore > now) // As in a new season.
        shownScore = 0;

    Populate();
    // Puts the road at its beginning without unlock effects. The drive to the current score waits
    // for OnGainFocus.
    SetProgress(0, false);
}

void XUIChallengeRewardsPanel::Populate()
{
    // Without ranks no tile is made, yet the grids below still get one column definition.
    const std::size_t count = thresholds.empty() ? 0 : CountTiles(thresholds.size(), tiles);
    panelTypeCounts = {};
    const std::vector<UIGridColumn> columns(std::max<std::size_t>(count, 1), {.width = {.unit = UIGridUnitType::Auto}});
    uiGridRewardTiles->SetColumnDefinitions(columns);
    uiGridProgressTiles->SetColumnDefinitions(columns);
    constexpr float usualAspect = 1.7f; ///< of a screen which the two lines fill
    // At a height of 1080 the limit is a width of 1836, so 1920x1080 gets no fillers, while
    // 1920x1200 has a limit of 2040 and does.
    const bool isHigh = tiles == TrackTiles::Gaps && static_cast<float>(Screen::width) < usualAspect * static_cast<float>(Screen::height);
    for (std::size_t column = 0; column < count; ++column) {
        const bool hasRank = tiles == TrackTiles::Rewards || (column > 0 && column % 2 == 0);
        // With gaps, ranks stand on the even columns from 2 on: column 2 is rank 0 and column 4 is
        // rank 1. For columns 0 and 1 the subtraction wraps around, so the index may only be used
        // where hasRank is true.
        const std::size_t index = tiles == TrackTiles::Rewards ? column : column / 2 - 1;
        const RewardTier* free = nullptr;
        const RewardTier* pass = nullptr;
        // The first tier with a non-empty reward takes the place on its line. Further ones of the
        // same rank and line get no tile.
        if (hasRank)
            for (const RewardTier& tier : ranks[index].tiers)
                if (const RewardTier*& place = tier.vip ? pass : free; !place && !tier.reward.empty())
                    place = &tier;
        // The layouts put the pass on opposite sides. The road's rewardUp and rewardDown below
        // have to follow the same choice, or its marks would point to the wrong line.
        const bool isPassUp = tiles == TrackTiles::Gaps;
        AddTile(free, false, isPassUp ? lowerRow : upperRow, column);
        AddTile(pass, true, isPassUp ? upperRow : lowerRow, column);
        if (isHigh)
            for (const bool vip : {false, true})
                AddTile(nullptr, vip, vip ? firstRow : lastRow, column);

        auto& road = Widget::Make<XUIChallengeRewardProgressPanel>(ChooseRoadTile(column), uiGridProgressTiles->GetTransform());
        road.GetUIElement().SetColumn(static_cast<std::uint16_t>(column));
        // A rank gets a label even if neither line has a reward for it, and so counts as a reward
        // for ShowCompleted. With gaps it's the points needed, otherwise the rank's index from 0.
        road.Populate({.rewardUp = (isPassUp ? pass : free) != nullptr,
                       .rewardDown = (isPassUp ? free : pass) != nullptr,
                       .label = !hasRank ? "" : std::to_string(isPassUp ? thresholds[index] : static_cast<int>(index))});
        progressPanels.emplace_back(&road);
    }
}

void XUIChallengeRewardsPanel::AddTile(const RewardTier* tier, bool vip, std::uint16_t row, std::size_t column)
{
    const bool isOverscan = row == firstRow || row == lastRow;
    // The count before the increment is the tile's background number, so the first reward on the
    // free line gets 0 and the next one 1, whatever the pass line or the empty tiles have used.
    const std::size_t background = panelTypeCounts[tier ? 0 : isOverscan ? 2 : 1][vip ? 1 : 0]++;
    UIElement* element = nullptr;
    if (tier) {
        auto& panel =
            Widget::Make<XUIChallengeRewardPanel>(vip ? *prefabRewardVIP : *prefabRewardNormal, uiGridRewardTiles->GetTransform());
        panel.Show(*tier, host, background);
        rewardPanels.emplace_back(&panel);
        element = &panel.GetUIElement();
    } else {
        SceneObject& empty = World::Instantiate(ChooseEmptyTile(vip, isOverscan, column), &uiGridRewardTiles->GetTransform());
        if (const auto* tile = empty.GetComponent<XUIChallengeTile>())
            tile->ShowBackground(background);
        emptyTiles.emplace_back(&empty);
        element = &empty.RequireComponent<UIElement>();
    }
    element->SetRow(row);
    element->SetColumn(static_cast<std::uint16_t>(column));
}

const SceneObject& XUIChallengeRewardsPanel::ChooseEmptyTile(bool vip, bool isOverscan, std::size_t column) const
{
    // Stays null for a column inside the road, and also where an optional prefab isn't set. Both
    // cases end at the line's plain empty tile.
    const SceneObject* own = nullptr;
    if (isOverscan)
        own = vip ? prefabOverscanVIP : prefabOverscanNormal;
    else if (tiles == TrackTiles::Gaps && column == 0)
        own = vip ? prefabStartVIP : prefabStartNormal;
    else if (tiles == TrackTiles::Gaps && column > 2 * ranks.size())
        own = vip ? prefabEndVIP : prefabEndNormal;
    return own ? *own : vip ? *prefabEmptyVIP : *prefabEmptyNormal;
}

const SceneObject& XUIChallengeRewardsPanel::ChooseRoadTile(std::size_t column) const
{
    if (tiles != TrackTiles::Gaps)
        return *prefabProgress;
    // With three ranks this is 6: columns 2 and 4 are ordinary ranks, 6 is the last and 7 leads
    // out. Columns 0 and 6 are even as well, so they have to be tested before the general test for
    // even columns.
    const std::size_t lastRank = 2 * ranks.size();
    const SceneObject* own = column == 0          ? prefabProgressLeadIn
                             : column > lastRank  ? prefabProgressLeadOut
                             : column == lastRank ? prefabProgressRewardEnd
                             : column % 2 == 0    ? prefabProgressReward
                                                  : prefabProgressEmpty;
    return own ? *own : *prefabProgress;
}

void XUIChallengeRewardsPanel::ModeUpdate()
{
    const bool hasPass = host->HasPass();
    // Refreshes the tiles only when the cards or the pass have changed since the last call, as
    // this runs with each update of the mode.
    if (shownCards == ProfileManager::CardsVersion() && shownPass == hasPass)
        return;
    shownCards = ProfileManager::CardsVersion();
    shownPass = hasPass;
    for (XUIChallengeRewardPanel* panel : rewardPanels)
        panel->Refresh();
}

void XUIChallengeRewardsPanel::ModeEnd()
{
    // The drive has to end first, since its steps use the panels that are destroyed below.
    StopDriving();
    // Drive sets shownScore to its goal at the start, so leaving halfway stores the goal and not
    // the place the vehicle had reached.
    PlayerPrefsHelper::WriteInt(storageKey, shownScore);
    for (XUIChallengeRewardPanel* panel : rewardPanels)
        World::Destroy(&panel->GetSceneObject());
    for (SceneObject* tile : emptyTiles)
        World::Destroy(tile);
    for (XUIChallengeRewardProgressPanel* panel : progressPanels)
        World::Destroy(&panel->GetSceneObject());
    rewardPanels.clear();
    emptyTiles.clear();
    progressPanels.clear();
    // Otherwise the next visit could find its rank already shown, and SetProgress would return
    // before marking the new tiles.
    shownRank.reset();
    shownCards = -1;
}

void XUIChallengeRewardsPanel::OnGainFocus()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Visible);
    Drive(shownScore, ChallengeManager::Instance()->GetCurrent().score, false);
}

void XUIChallengeRewardsPanel::OnLoseFocus()
{
    StopDriving();
    // Jumps to the goal of a drive that was cut short, without unlock effects.
    SetProgress(static_cast<float>(shownScore), false);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Hidden);
}

void XUIChallengeRewardsPanel::UpdateScore()
{
    const std::int32_t now = ChallengeManager::Instance()->GetCurrent().score;
    // A score below the shown one can't be reached by driving forward, so the road starts again
    // from 0.
    if (now != shownScore)
        Drive(shownScore < now ? shownScore : 0, now, true);
}

// ---- The road

float XUIChallengeRewardsPanel::GetTileWidth() const
{
    // The first tile stands for all of them, so road tiles need equal widths. Without tiles it's
    // 0.
    return progressPanels.empty() ? 0 : progressPanels.front()->GetUIElement().GetWidth();
}

void XUIChallengeRewardsPanel::SetProgress(float score, bool showUnlock)
{
    // The point is measured in tiles, and the tile width turns it into layout units.
    const TrackPoint point = GetTrackPoint(thresholds, score, tiles);
    for (std::size_t i = 0; i < progressPanels.size(); ++i)
        progressPanels[i]->SetFill(GetTileFill(point, i));
    const float width = GetTileWidth();
    // The offset moves the left edge, so the front's distance is taken off: 1.5 tiles of 200 give
    // 300 - 48 = 252. Near the beginning it stays at 0.
    uiGridVehicle->SetOffset({std::max(point.vehicle * width - vehicleFront, 0.f), 0});

    const float scalar = UIManager::GetDefinitionScalar();
    // Negative if the road fits into the viewport. The lower bound of 0 in the clamp below keeps
    // its limits in order, which std::clamp requires.
    const float hidden = uiScrollViewerRewards->GetExtentSize().width - uiScrollViewerRewards->GetViewportSize().width;
    const float middle = point.view * width * scalar - uiScrollViewerRewards->GetViewportSize().width / 2;
    uiScrollViewerRewards->SetFocusPosition({std::clamp(middle, 0.f, std::max(hidden, 0.f)), 0});

    // Fill, vehicle and scrolling change with each step, but what follows is needed only when
    // another rank is reached.
    if (shownRank == point.reached)
        return;
    shownRank = point.reached;
    // Starts from rank 0 each time, since one step may pass several ranks. If reached is negative,
    // no rank is marked.
    for (int i = 0; i <= point.reached; ++i)
        progressPanels[tiles == TrackTiles::Rewards ? std::size_t(i) : 2 * std::size_t(i) + 2]->ShowCompleted();
    bool hasNew = false;
    for (XUIChallengeRewardPanel* panel : rewardPanels)
        if (panel->SetProgress(score, showUnlock)) {
            hasNew = true;
            Sound::Play("Hud/Challenge_ClaimDropDown");
        }
    if (hasNew)
        Sound::Play("Hud/Challenge_RewardUnlock");
}

void XUIChallengeRewardsPanel::StopDriving()
{
    drive.Cancel();
    Sound::Stop(audioVehicleMove);
}

void XUIChallengeRewardsPanel::Drive(std::int32_t from, std::int32_t to, bool showRankUp)
{
    constexpr float secondsPerTile = 0.5f;

    StopDriving();
    shownScore = to;
    // The way is counted in tiles, not points, so the vehicle takes equally long per tile however
    // far apart the thresholds are: three tiles take 1.5 seconds.
    const float way =
        GetTrackPoint(thresholds, static_cast<float>(to), tiles).filled - GetTrackPoint(thresholds, static_cast<float>(from), tiles).filled;
    // Also the case when nothing has changed since the last visit. The road is just set, without
    // sound or dialog.
    if (way <= 0) {
        SetProgress(static_cast<float>(to), false);
        return;
    }
    Sound::Play(audioVehicleMove);
    const bool isNewRank = showRankUp && ChallengeManager::ChallengeRankFromScore(from) != ChallengeManager::ChallengeRankFromScore(to);
    drive =
        Tween::Start<float>(uiScrollViewerRewards->GetSceneObject(),
                            {.to = 1,
                             .duration = way * secondsPerTile,
                             .step = Bind(this, [from, to](XUIChallengeRewardsPanel& self, float part) { self.DriveStep(from, to, part); }),
                             .done = Bind(this, [isNewRank](XUIChallengeRewardsPanel& self) {
                                 // Runs at the end of the drive, so the dialog doesn't cover the
                                 // vehicle while it moves.
                                 if (isNewRank)
                                     ModalDialog_GetGoldPass::Show({.isLarge = !self.host->GetLayout().hasTabs, .showForRankUp = true});
                             })});
}

void XUIChallengeRewardsPanel::DriveStep(std::int32_t from, std::int32_t to, float part)
{
    constexpr float stopping = 0.95f; ///< from here on it's heard to stop

    SetProgress(static_cast<float>(from) + static_cast<float>(to - from) * Evaluate(Ease::InOutSine, part), true);
    // The value rises to 1 over the first quarter and falls over the last: 0.4 at a part of 0.1, 1
    // at 0.5, and 0.4 again at 0.9.
    Sound::SetParameter("Speed", std::clamp(4 * std::min(part, 1 - part), 0.f, 1.f));
    // Several steps may lie beyond the limit. Asking whether the moving sound still plays keeps
    // the stopping sound from starting with each of them.
    if (part > stopping && Sound::IsActive(audioVehicleMove)) {
        Sound::Stop(audioVehicleMove);
        Sound::Play(audioVehicleStop);
    }
}

#include "frontend/challenges/XUIChallengeRewardsPanel.described.h"
