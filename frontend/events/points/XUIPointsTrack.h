// XUIPointsTrack.h: the rewards of an event in a row, as far as the points go. Those that are reached are collected here.
#pragma once

#include "engine/Task.h"
#include "engine/Tween.h"
#include "frontend/events/EventItem.h"
#include "frontend/events/points/RewardTrack.h"
#include "ui/framework/lookup/Widget.h"

class UIScrollViewer;
class UIStackPanel;
class XUIPanelPointsEventReward;

class XUIPointsTrack final : public Widget
{
    REFLECTED_OBJECT(XUIPointsTrack)

public:
    /// Runs up from what the player has seen last. Without anything to win it's empty.
    void Populate(LiveEvent newEvent, std::int64_t points);

    Ref<UIScrollViewer> uiScrollViewerRewards;
    Ref<UIStackPanel> uiStackPanelRewards;

private:
    void Draw(float shownPoints);
    void OnClick(std::size_t index);
    Task<> Collect(std::size_t index);

    LiveEvent event;
    RewardTrack track;
    std::vector<Ref<XUIPanelPointsEventReward>> marks; ///< of all ranges but the first
    std::int64_t points = 0;
    Tween counting;
    TaskHandle collecting;
};
