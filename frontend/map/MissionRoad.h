// MissionRoad.h: the steps from a chosen mission to its beginning. Each ends with whether the player goes on.
#pragma once

#include "engine/Ref.h"
#include "engine/Task.h"

class XUIPanelMissionLoadingScreen;

/// Loads what MenuController::gamePlayGameSession plays, while the screen tells of it, and leads the player there when he begins it. False
/// if it can't be loaded, of which he has been told: then there is no such session any more.
Task<bool> LoadAndBegin(Ref<XUIPanelMissionLoadingScreen> screen);
