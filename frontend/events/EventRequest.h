// EventRequest.h: which event the screen "eventMission" shows when it opens. Whoever leads the player there hands over a whole record:
//
//     nextEventRequest = EventRequest{.event = event, .stage = 2};
//     MenuController::TransitionToMode(MenuModes::eventMission);
#pragma once

#include <optional>

#include "engine/GlobalState.h"
#include "frontend/events/EventItem.h"

struct EventRequest {
    LiveEvent event;
    std::optional<int> stage = {}; ///< or a boss's slot; the overview without one
    bool beginsMission = false;    ///< he comes from the armoury, and wants to play
};

/// It stays until another one is set, as he comes back from missions and further screens.
inline Global<std::optional<EventRequest>> nextEventRequest;
