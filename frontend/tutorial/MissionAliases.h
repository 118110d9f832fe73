// MissionAliases.h: missions of the campaign that some players play as a match against a bot. The server's setting
// pvpOnboardingMissionAlias lists them.
#pragma once

#include <memory>
#include <string_view>

class GameSession;
class MissionInstance;

bool IsMissionAliased(std::string_view region, std::string_view mission, std::string_view stage);
/// That which the player is to play for the mission: the mission itself, or the match in its place.
std::shared_ptr<GameSession> MakeMissionSession(const MissionInstance& mission);
