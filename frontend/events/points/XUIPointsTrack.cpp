/*
 * Sets the marks of an event in a row and fills the bar between them. Populate makes the marks and
 * counts up from the points last seen, with a tween that calls Draw; a click then collects a
 * reward or explains it. The indices are shifted: marks[i] stands for track[i + 1] and for reward
 * i of the star bar, while OnClick and Collect get the index in the track.
 */
#include "frontend/events/points/XUIPointsTrack.h"

#include <cmath>

#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/StarBarRewards.h"
#include "frontend/events/points/SeenPoints.h"
#include "frontend/events/points/XUIPanelPointsEventReward.h"
#include "frontend/events/screen/EventBar.h"
#include "player/ProfileRegistration.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"

namespace
{

constexpr float markWidth = 140; ///< in layout units

// Outside the widget, so that it outlasts the screen. A reset of the profile empties it, or the
// next player would start from these points.
Global<SeenPoints> seen;
const ProfileResetRegistration forget([] { seen = SeenPoints(); });

} // namespace

void XUIPointsTrack::Populate(LiveEvent newEvent, std::int64_t newPoints)
{
    event = std::move(newEvent);
    points = newPoints;
    track = GetRewardTrack(*event);
    // Stopped before the marks are destroyed, as its steps call Draw, which goes through them.
    counting.Cancel();
    for (const XUIPanelPointsEventReward* mark : std::exchange(marks, {}))
        World::Destroy(&mark->GetSceneObject());
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    for (std::size_t i = 1; prefabs && i < track.size(); ++i) {
        auto& mark = Make<XUIPanelPointsEventReward>(*prefabs->prefabPanelPointsEventReward, uiStackPanelRewards->GetTransform());
        mark.Populate(track[i].min, track[i].rewards, Bind(this, [i](XUIPointsTrack& self) { self.OnClick(i); }));
        marks.emplace_back(&mark);
    }
    // If he has last looked at another event, this is points itself and nothing is counted. The
    // minimum does the same if the noted number is higher than the present one.
    const std::int64_t from = std::min(seen->Find(*event).value_or(points), points);
    // Noted before the count has run, so that it isn't repeated if he leaves halfway.
    seen->Note(*event, points);
    Draw(static_cast<float>(from));
    const auto last = static_cast<float>(track.empty() ? 0 : track.back().min);
    if (from < points && last >= 1) {
        // With the last mark at 10,000, 500 new points take 0.5 seconds. From 1,000 on it's a full
        // second, and below 100 it stays at 0.1. The check for last above keeps the division from
        // zero.
        const float duration = std::clamp(10 * static_cast<float>(points - from) / last, 0.1f, 1.f); // In seconds.
        counting = Tween::Start<float>(GetSceneObject(), {.from = static_cast<float>(from),
                                                          .to = static_cast<float>(points),
                                                          .duration = duration,
                                                          .time = TweenTime::Real,
                                                          .step = Bind<&XUIPointsTrack::Draw>(this)});
    }
}

void XUIPointsTrack::Draw(float shownPoints)
{
    using enum XUIPanelPointsEventReward::State;

    const float position = GetTrackPosition(track, static_cast<std::int64_t>(shownPoints));
    const EventBar bar = GetEventBar(*event);
    const StarBarManager::Rewards* rewards = StarBarManager::GetForRegion(bar.usage, bar.region); // Null for a chest, which is shared out.
    for (std::size_t i = 0; i < marks.size(); ++i) {
        // At position 2.5 the first two marks get 1, the third 0.5 and those after it 0.
        const float part = std::clamp(position - static_cast<float>(i), 0.f, 1.f);
        // Where the star bar has no reward to collect, a reached mark counts as collected, so that
        // it doesn't offer a button that would do nothing.
        const bool isCollected =
            !rewards || i >= rewards->size() || StarBarManager::GetHasRewardBeenCollected(bar.usage, bar.region, (*rewards)[i].index);
        marks[i]->ShowProgress(part, part < 1 ? Locked : isCollected ? Collected : Waiting);
    }
    // Position 2.5 scrolls by 1.5 marks, which is 210 layout units before scaling. Up to the first
    // mark the row stays at its beginning.
    const float scroll = std::max(0.f, position - 1) * markWidth * UIManager::GetDefinitionScalar();
    uiScrollViewerRewards->SetTargetPosition({scroll, 0}, true);
}

void XUIPointsTrack::OnClick(std::size_t index)
{
    if (collecting.IsRunning())
        return;
    const XUIPanelPointsEventReward& mark = *marks[index - 1];
    if (mark.GetState() == XUIPanelPointsEventReward::State::Waiting)
        collecting = StartRoutine(Collect(index));
    else if (!track[index].rewards.empty())
        ExplainReward(track[index].rewards.front(), mark.GetCardElement());
}

Task<> XUIPointsTrack::Collect(std::size_t index)
{
    const EventBar bar = GetEventBar(*event);
    const StarBarManager::Rewards* rewards = StarBarManager::GetForRegion(bar.usage, bar.region);
    // The list is fetched anew, so it's checked again. An index equal to its size is still valid,
    // as the reward is at index - 1.
    if (!rewards || index > rewards->size())
        co_return;
    // Draw asks StarBarManager again which rewards are collected, and that turns the mark from
    // Waiting to Collected.
    if (co_await CollectStarBarReward(bar.usage, (*rewards)[index - 1]))
        Draw(static_cast<float>(points));
}

#include "frontend/events/points/XUIPointsTrack.described.h"
