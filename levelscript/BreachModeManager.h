// BreachModeManager.h: slow motion while the player breaks into a room full of enemies.
#pragma once

#include "core/Singletons.h"

class AIBrain;

class BreachModeManager final : public MonoSingletonAuto<BreachModeManager>
{
    REFLECTED_OBJECT(BreachModeManager)

public:
    /// The breach lasts until he has fallen, too.
    void RegisterBreachEnemy(AIBrain& brain);
    /// Not 0 while there is a breach.
    int GetNumBreachEnemies();
    /// How far time has slowed down: from 0 to 1, and back at the end.
    float GetBreachTransitionTimerNormalised();
};
