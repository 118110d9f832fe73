// MissionResult.h: the end of the player's stay in a mission.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Task.h"

class MissionInstance;

/// "100 Cash" for "commodityCash:100", in the player's language.
std::string DescribeReward(std::string_view reward);
/// Tells him how it has ended and what he gets, and leads him to the map.
Task<> ShowMissionResult(std::shared_ptr<MissionInstance> mission);
