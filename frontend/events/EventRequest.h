// EventRequest.h: which event the screen "eventMission" shows when it opens, or "leaderboard":
//
//     MenuController::TransitionToMode(MenuModes::eventMission, EventRequest{.event = event, .stage = 2});
#pragma once

#include <optional>

#include "frontend/events/EventItem.h"

class MissionInstance;

struct EventRequest {
    LiveEvent event;
    std::optional<int> stage = {}; ///< or a boss's slot; the overview without one
};

/// Leads to where that mission is chosen. Without an event if it belongs to none that is still known.
EventRequest GetEventRequest(const MissionInstance& mission);
