// AIAction_Attack.h: what all attacks have in common: a target.
#pragma once

#include <optional>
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
    float maxArcAngle = -1;              ///< an arc across the world's forward accepts nothing
    bool doArcAndDistanceChecks = false; ///< gives up a target that leaves arc or range
    float missAim = 0;                   ///< how far it aims beside the target, in metres

    TRANSIENT Ref<CharController> targetChar;
    TRANSIENT Ref<Transform> targetTransform;
    TRANSIENT Vector3 vTargetPosition;

    Transform* GetTargetTrans(bool forceGet) override;
    void PostWeaponAdd() override;
    std::string ActionStatus() override;
    /// In place of all others.
    void SetNewTarget(std::string name);
    /// The brain's, too.
    void SetTargetTransform(Transform* target);
    void ClearTargets();
    /// Gives up the target that it has, and chooses one.
    void ForceRetarget();

    bool CheckFacingArcAttack(Vector3 point) const;
    bool CheckArcAndDistanceOK(Vector3 point) { return CheckFacingArcAttack(point) && TargetInRange(point); }
    /// Of its target. True without one.
    bool CheckArcAndDistanceOK();

protected:
    /// After SetNewTarget.
    virtual void Retargetted() {}
    virtual bool TargetInRange(Vector3 /*point*/) { return true; }
    /// Finds a target if there is none, and returns where to aim: straight ahead if it finds none either.
    virtual Vector3 UpdateTarget();
    virtual void DoAttack() {}
    virtual bool CheckAnimOkForAttack() { return true; }
    /// Whether its clips show that it is alert.
    bool UpdateAlertBlend() const;

private:
    void DropTarget();
    void ProcessTargetWildcards();
    /// One of the list that is there and in range, or else the player. Returns where that is; nothing if nobody is to be attacked.
    std::optional<Vector3> ChooseTarget();
    std::optional<Vector3> FindPlayer();
};
