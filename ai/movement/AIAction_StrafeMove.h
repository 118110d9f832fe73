// AIAction_StrafeMove.h: walks to the side or backwards, and keeps its eyes on its target.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class AIAction_AimAndFire;
class AIAction_MoveTo;

/// Only turns the figure. The others see that it is there, and strafe.
class AIAction_StrafeMove final : public AIAction
{
    REFLECTED_OBJECT(AIAction_StrafeMove)

public:
    float strafeTurnSpeed = 90; ///< in degrees a second

    void LateInit() override;
    void BrainUpdate() override;

private:
    /// Its target while it attacks, otherwise where it goes.
    Vector3 FindFacingPosition() const;

    TRANSIENT AIAction_AimAndFire* actionAimAndFire = nullptr;
    TRANSIENT AIAction_MoveTo* actionMoveTo = nullptr;
};
