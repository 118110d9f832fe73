// EventBar.h: the bar that an event fills. Its rewards are those of "ZombBar.JSON".
#pragma once

#include "cards/StarBarManager.h"
#include "frontend/events/EventItem.h"

struct EventBar {
    StarBarManager::Usage usage = StarBarManager::Usage::Unknown; ///< of an event that has none
    std::int32_t region = -1;                                     ///< by which its rewards are found
};
EventBar GetEventBar(const EventItem& event);
