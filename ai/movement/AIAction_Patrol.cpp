#include "ai/movement/AIAction_Patrol.h"

bool AIAction_Patrol::SetNewPath(std::string_view /*pathName*/)
{
    return false;
}

#include "ai/movement/AIAction_Patrol.described.h"
