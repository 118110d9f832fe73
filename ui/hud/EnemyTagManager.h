// EnemyTagManager.h: which enemies the player has marked.
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"

class AIBrain;
class SMk_Spawn;

class EnemyTagManager final : public MonoSingletonAuto<EnemyTagManager>, public IGameSession
{
    REFLECTED_OBJECT(EnemyTagManager)

public:
    /// The one who has come there can be marked, if he is an enemy.
    void RegisterEnemy(SMk_Spawn& spawn);
    /// One who has come without a marker.
    void RegisterEnemy(AIBrain& brain);
    /// Nothing if he can't be marked.
    void TagEnemy(AIBrain& brain);
    bool IsTagged(const AIBrain& brain);
    /// Any, or the one who has waited longest. Null if there is none.
    AIBrain* GetUntaggedEnemy(bool getRandom);
    /// How long the scope must rest on an enemy to mark him, in seconds.
    float GetTaggingTime();

    /// His marker goes, and with it his mark.
    void OnDetachEnemyHUD(AIBrain& brain);
    void OnMissionEnd(SessionMission& mission) override;
    void OnRoundEnd(int round) override;

private:
    // In the order in which they came there.
    std::vector<Ref<AIBrain>> taggedEnemies;
    std::vector<Ref<AIBrain>> untaggedEnemies;
};
