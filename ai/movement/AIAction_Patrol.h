// AIAction_Patrol.h: walks along a path of the level.
#pragma once

#include "ai/brain/AIAction.h"

class AIAction_Patrol : public AIAction
{
    REFLECTED_OBJECT(AIAction_Patrol)

public:
    /// From its first waypoint on. False if there is no such path, or if it has none.
    bool SetNewPath(std::string_view pathName);
};
