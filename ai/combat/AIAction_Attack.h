// AIAction_Attack.h: what all attacks have in common: a target.
#pragma once

#include <vector>

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class CharController;

/// Has no token of its own.
class AIAction_Attack : public AIAction
{
    REFLECTED_OBJECT(AIAction_Attack)

public:
    std::string targetName;              ///< a "!" in it keeps an enemy from attacking the player instead
    std::vector<std::string> targetList; ///< one with "*" stands for all that contain the rest
    int targetIndex = -1;                ///< see AIBrain::GetTargetPosition
    bool orderTargets = false;           ///< the first in the list, not any
    bool playerFallback = true;          ///< an enemy without another target attacks the player
    float range = -1;                    ///< in metres; none below 0
    float minArcAngle = -1;              ///< in degrees from the world's forward towards its right, like the next; none below 0
    float maxArcAngle = -1;
    bool doArcAndDistanceChecks = false; ///< gives up a target that leaves arc or range
    float missAim = 0;                   ///< how far it aims beside the target, in metres

    TRANSIENT Ref<CharController> targetChar;
    TRANSIENT Ref<Transform> targetTransform;
    TRANSIENT Vector3 vTargetPosition;

    Transform* GetTargetTrans(bool forceGet) override;
    void PostWeaponAdd() override;
    void SetNewTarget(std::string name);

protected:
    /// After SetNewTarget.
    virtual void Retargetted() {}
    virtual bool TargetInRange(Vector3 /*point*/) { return true; }
    /// Finds a target if there is none, and returns where to aim.
    virtual Vector3 UpdateTarget();
    virtual void DoAttack() {}
    virtual bool CheckAnimOkForAttack() { return true; }
};
