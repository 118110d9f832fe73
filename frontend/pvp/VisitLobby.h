// VisitLobby.h: the way to the lobby of the match that is on.
#pragma once

#include <memory>

#include "engine/Task.h"

struct MissionWeaponSpec;

/// Loads what the lobby needs, and leads the player there. If it can't be had, or if no match is on any more, he is told and stays.
Task<> VisitLobby();

/// Whether the player has a rifle for matches. If not, a dialog offers what he can do about it.
bool CheckMatchWeapon(const std::shared_ptr<const MissionWeaponSpec>& requiredStats);
