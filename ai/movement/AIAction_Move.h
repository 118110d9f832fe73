// AIAction_Move.h: knows the actions that move a figure, and leaves the moving to them.
#pragma once

#include "ai/brain/AIAction.h"

class AIAction_MoveAnim;
class AIAction_MoveTo;

/// Never wins, and no text can ask for it.
class AIAction_Move final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Move)

public:
    std::string_view ActionTokenName() override { return "move"; }
    std::string ActionStatus() override { return {}; }

    void LateInit() override;

    // Null if the brain lacks them.
    TRANSIENT AIAction_MoveAnim* actionMoveAnim = nullptr;
    TRANSIENT AIAction_MoveTo* actionMoveTo = nullptr;
};
