// AIAction_Messaging.h: tells the level's script what becomes of a figure.
#pragma once

#include "ai/brain/AIAction.h"

/// By the messages "DEATH" and "ALERTED" to its marker, and those of its animations.
class AIAction_Messaging final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Messaging)

public:
    bool onDeath = true; ///< its death is still to be told

    void CheckForDeathMessage();

    int EvaluateWeight() override { return ActionWeights::BACKGROUND; }
    void BrainAwakeUpdate() override { CheckForDeathMessage(); }
    void ChangeOfBrainStatus(AIStatus status, bool initialisation) override;
    void OnAnimEvent_MessageRelay(std::string_view message) override;
    std::string ActionStatus() override;
};
