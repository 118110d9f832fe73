#include "ai/vehicles/AIAction_Turret.h"

bool AIAction_Turret::SetTarget(AIBrain* /*target*/, float /*newFireDelay*/)
{
    return false;
}

bool AIAction_Turret::SetTrackTarget(AIBrain* /*target*/)
{
    return false;
}

void AIAction_Turret::SetTurretProperties(float /*turnRate*/, float /*pitchRate*/, bool /*turnThenPitch*/) {}

#include "ai/vehicles/AIAction_Turret.described.h"
