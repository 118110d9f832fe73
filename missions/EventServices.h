// EventServices.h: what the game asks of live events, and what these hear of it. See Hook.h.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Hook.h"

struct EventServices {
    static inline Hook<bool()> canPlayEvents{[] { return false; }};
    /// The regions in which events are played now.
    static inline Hook<std::vector<std::string>()> eventRegions{[] { return std::vector<std::string>(); }};
    /// Whether missions of the campaign hide targets now.
    static inline Hook<bool()> isHiddenTargetEventOn{[] { return false; }};
    static inline Hook<bool()> isRaidBossEventOn{[] { return false; }};
    static inline Hook<bool(std::string_view hiddenID)> canSpawnHiddenTarget{[](std::string_view) { return false; }};
};
