// MissionOutcome.h: where the player goes after a mission.
#pragma once

#include "core/MenuModes.h"

class GameSession;
class SessionMission;

struct MissionOutcome {
    bool win;
    MenuModes nextMode;

    /// Prepares what is shown there, and notes in the session which offer is due after a defeat. In an arena only the first has won.
    static MissionOutcome Decide(GameSession& session, SessionMission& mission, bool win);
};
