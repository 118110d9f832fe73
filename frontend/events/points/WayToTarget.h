// WayToTarget.h: from an event with hidden targets to the mission in which the player finds one.
#pragma once

#include <string>

#include "engine/Task.h"

struct EventItem;

/// The first in which he hasn't found one yet, such as "mdeRifle:2". Empty if there is none.
std::string FindMissionWithTarget(const EventItem& event);
/// Leads him to the screen of that mission, unless its region can't be loaded.
Task<> GoToMission(std::string mission);
