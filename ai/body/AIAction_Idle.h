// AIAction_Idle.h: what a figure does while it stands there.
#pragma once

#include "ai/brain/AIAction.h"

/// Now and then it does more than breathe: "enemyidle:extIdleMin=4:extIdleMax=8".
class AIAction_Idle : public AIAction
{
    REFLECTED_OBJECT(AIAction_Idle)

public:
    // Seconds from one such moment to the next. Never below 0.
    float extIdleMin = -1;
    float extIdleMax = -1;
    int initialIdle = -1;    ///< the pose in which it appears; none for 0 or less
    float extIdleTimer = -1; ///< to the next one

    void InitialiseAction() override;
    void PostCharacterSetup() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    std::string ActionStatus() override;
};

/// For figures of menus, which do nothing else.
class AIAction_IdleUI final : public AIAction_Idle
{
    REFLECTED_OBJECT(AIAction_IdleUI)

public:
    /// Shows that number of its poses for success and failure.
    void SetSuccess(int success);

    int EvaluateWeight() override;
    void BrainAwakeUpdate() override {}
};
