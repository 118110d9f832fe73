// RaidChance.h: how likely the player finds a raid boss, with all that he takes along.
#pragma once

#include <string_view>

#include "frontend/events/EventItem.h"

enum class RaidBossDiscoveryLocation : std::int32_t;

/// In per cent, up to 100; 0 if there's none to be found in that place. An event that names no chances has those of the boss of that code.
float GetDiscoveryChance(const EventItem& event, std::string_view bossCode, RaidBossDiscoveryLocation where);
