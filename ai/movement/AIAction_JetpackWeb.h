// AIAction_JetpackWeb.h: flies from waypoint to waypoint where no curve leads, and what fliers wear.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Math.h"
#include "world/characters/Props.h"
#include "world/weapons/DestructionBase.h"

class AIAction_JetPack;
class AIAction_Patrol;
class AIAction_PatrolPause;

/// Belongs to an AIAction_JetPack, which takes off and lands.
class AIAction_JetpackWeb final : public AIAction
{
    REFLECTED_OBJECT(AIAction_JetpackWeb)

public:
    float speed = 5;         ///< in metres a second, on average: it sets off and arrives slowly
    float startDelay = 0.5f; ///< it hovers that long before each flight, in seconds
    float webMinDelay = 2;   ///< and that long at waypoints that let it wait, unless they say it themselves
    float webMaxDelay = 4;

    /// From now on it visits the waypoints of its path in any order.
    void InitialiseWebPath();

    void PostCharacterSetup() override;
    int EvaluateWeight() override;
    void BrainActiveUpdate() override;
    void DeactivateAction() override;
    void HandleLocationReached() override { timeToNextNode = -1; }
    std::string ActionName() override { return "AIAction_JetpackWeb"; }
    std::string ActionStatus() override;

private:
    AIAction_JetPack* actionJetPack = nullptr; ///< null if it has none, like the next ones
    AIAction_Patrol* actionPatrol = nullptr;
    AIAction_PatrolPause* actionPatrolPause = nullptr;
    Vector3 vVelocity;
    float timeToNextNode = -1; ///< in seconds; below 0 before it sets off
    int currentWaypoint = -1;  ///< to which it flies
    int reachedWaypoint = -1;
    float startDelayTimer = 0; ///< in seconds
};

/// On the jetpack: lets it run while somebody flies.
class JetPackTilt final : public PropAnimController
{
    REFLECTED_OBJECT(JetPackTilt)
};

/// On the jetpack: it stops all shots, and takes any number of them.
class JetPackDestruction final : public DestructionBase
{
    REFLECTED_OBJECT(JetPackDestruction)

public:
    void OnProjectileHit(HitInfo& hit) override;
    bool CanShootThrough(HitTestType /*test*/) override { return false; }
    AIBrain* GetOwnerBrain() const override;
    float GetHealth() const override { return std::numeric_limits<float>::max(); }
};
