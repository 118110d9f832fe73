// MissionStart.h: begins a mission without the map, as ./play --mission does.
#pragma once

#include <string>

struct MetaMissionData;

/// Whether the player has done what comes before that mission.
bool IsMissionOpen(const std::string& region, const MetaMissionData& mission);
/// Leads the player from the menus into it. False if he can't leave his screen now, if there is no such mission, or if nobody could win it.
bool PlayMission(const std::string& region, const std::string& set, const std::string& mission);
