// MatchScenario.h: makes a level's scenario fit a match: who comes where, with what looks and weapons.
#pragma once

#include <vector>

#include "engine/Map.h"
#include "pvp/replicas/ReplicaHash.h"

class PVPMatch;
class SMk_Player;
struct ScenarioData;

/// The points at which each player may begin, by their numbers.
using MatchPlaces = Map<ReplicaKey, std::vector<int>>;

/// Before the scenario's assets are loaded. What the other player's game tells of him is used as far as this content has it. Who is beyond
/// the sixteen figures that there are is left out.
MatchPlaces ConditionForPVP(ScenarioData& scenario, const PVPMatch& match);

/// The spawn points of what comes and goes with a player, such as a crate: those that share the end of his point's name, from "_!" on.
std::vector<std::string> FindLinkedItems(const ScenarioData& scenario, const SMk_Player& point);
