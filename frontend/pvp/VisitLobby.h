// VisitLobby.h: the way to the lobby of the match that is on.
#pragma once

#include <any>
#include <memory>

#include "core/MenuModes.h"
#include "engine/Task.h"

struct ArmoryRequest;
struct MissionWeaponSpec;

/// Chooses the match that is on, and loads what its lobby needs. If it can't be had, or if none is on any more, the player is told.
Task<bool> SelectScheduledMatch();
/// Leads him there, or beyond it to a screen from where the way back leads over the lobby. Without a good rifle, or if there is no match,
/// he is told and stays. For the request see MenuController::RequestOf.
Task<> VisitLobby(MenuModes screen = MenuModes::pvp1v1Lobby, std::any request = {});

/// Whether the player has a rifle for matches. If not, a dialog offers what he can do about it.
bool CheckMatchWeapon(const std::shared_ptr<const MissionWeaponSpec>& requiredStats);
/// For the armoury: what the selected match asks of his weapon.
ArmoryRequest GetMatchDemands();
