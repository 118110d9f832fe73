// EventServices.h: what the game asks of live events, and what these hear of it. Whoever has an answer says so.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

/// Until then a callback has the answer that holds without them, and nobody listens to the events.
struct EventServices {
    static inline Global<Callback<bool()>> canPlayEvents{Bind(+[] { return false; })};
    /// The regions in which events are played now.
    static inline Global<Callback<std::vector<std::string>()>> eventRegions{Bind(+[] { return std::vector<std::string>(); })};
    /// Whether missions of the campaign hide targets now.
    static inline Global<Callback<bool()>> isHiddenTargetEventOn{Bind(+[] { return false; })};
    static inline Global<Callback<bool()>> isRaidBossEventOn{Bind(+[] { return false; })};
    static inline Global<Callback<bool(std::string_view hiddenID)>> canSpawnHiddenTarget{Bind(+[](std::string_view) { return false; })};
};
