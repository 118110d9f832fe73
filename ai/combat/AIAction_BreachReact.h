// AIAction_BreachReact.h: enemies in a room into which the player breaks.
#pragma once

#include "ai/brain/AIAction.h"

/// Until he comes they do nothing at all.
class AIAction_BreachReact final : public AIAction
{
    REFLECTED_OBJECT(AIAction_BreachReact)

public:
    bool waitingForBreach = true;

    /// He comes. The number chooses the clip of their fright.
    void BreachReact(int reactAnim);

    int EvaluateWeight() override;
};
