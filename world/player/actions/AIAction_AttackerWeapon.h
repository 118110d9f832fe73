// AIAction_AttackerWeapon.h: what all that the player does with his weapons has in common.
#pragma once

#include "ai/brain/AIAction.h"
#include "world/player/ControlTrigger.h"

/// Has no token of its own.
class AIAction_AttackerWeapon : public AIAction
{
    REFLECTED_OBJECT(AIAction_AttackerWeapon)

public:
    /// One of them at a time has his hands.
    int GetActionGroup() override { return 1; }
    /// What a press of its control would do now.
    virtual ControlTrigger CanTrigger(bool /*pressed*/, bool /*held*/) { return {.canStart = true}; }
};
