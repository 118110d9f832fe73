#include "levelscript/BreachModeManager.h"

void BreachModeManager::RegisterBreachEnemy(AIBrain& /*brain*/) {}

int BreachModeManager::GetNumBreachEnemies()
{
    return 0;
}

float BreachModeManager::GetBreachTransitionTimerNormalised()
{
    return 0;
}

#include "levelscript/BreachModeManager.described.h"
