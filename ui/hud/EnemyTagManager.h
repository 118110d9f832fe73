// EnemyTagManager.h: which enemies the player has marked.
#pragma once

#include "core/Singletons.h"

class AIBrain;
class SMk_Spawn;

class EnemyTagManager final : public MonoSingletonAuto<EnemyTagManager>
{
    REFLECTED_OBJECT(EnemyTagManager)

public:
    /// The one who has come there can be marked, if he is an enemy.
    void RegisterEnemy(SMk_Spawn& spawn);
    /// One who has come without a marker.
    void RegisterEnemy(AIBrain& brain);
    void TagEnemy(AIBrain& brain);
    bool IsTagged(const AIBrain& brain);
    /// Any, or the one who has waited longest. Null if there is none.
    AIBrain* GetUntaggedEnemy(bool getRandom);
    /// How long the scope must rest on an enemy to mark him, in seconds.
    float GetTaggingTime();
};
