// AIAction_ReactAttack.h: knows by what its figure can answer an attack.
#pragma once

#include "ai/brain/AIAction.h"

class AIAction_Attack;
class AIAction_MoveTo;

class AIAction_ReactAttack final : public AIAction
{
    REFLECTED_OBJECT(AIAction_ReactAttack)

public:
    bool doingReactAttack = false;

    /// The figure stands still and turns to its target.
    void BeginReact();
    /// Of its first attack. Without any, it stays what it was.
    void UpdateattackTargetTransform();
    Transform* AttackTarget() const { return attackTargetTransform; }

    void PostCharacterSetup() override;
    int EvaluateWeight() override;

private:
    AIAction_MoveTo* actionMoveTo = nullptr;
    AIAction_Attack* attack = nullptr; ///< by shots, as a sniper or by hand; null if it has none
    Ref<Transform> attackTargetTransform;
};
