// MissionOutcome.h: where the player goes after a mission.
#pragma once

#include <any>

#include "core/MenuModes.h"

class GameSession;
class SessionMission;

struct MissionOutcome {
    bool win;
    MenuModes nextMode;
    std::any request = {}; ///< see MenuController::RequestOf

    /// Notes in the session which offer is due after a defeat. In an arena only the first has won.
    static MissionOutcome Decide(GameSession& session, SessionMission& mission, bool win);
};
