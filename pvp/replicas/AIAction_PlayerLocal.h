// AIAction_PlayerLocal.h: tells others what a figure of this device does in a match: the player's own, or a bot.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class PlayerController;
struct AttackerWeaponPreFireEvent;

class AIAction_PlayerLocal : public AIAction
{
    REFLECTED_OBJECT(AIAction_PlayerLocal)

public:
    int EvaluateWeight() override { return Evaluation(ActionWeights::BACKGROUND, "TELLS WHAT IT DOES"); }

protected:
    /// In degrees: up or down, and to the side.
    void ReplicateTargetLook(Vector2 look) const;
    /// A shot that kills is fired by the body that others see, if there is one.
    void OnAttackerWeaponPreFire(AttackerWeaponPreFireEvent& shot) const;
    /// Null for another figure.
    PlayerController* Player() const;
    /// What is in front of him now. Nothing without a camera.
    static std::optional<Vector3> FindAimPoint(PlayerController& player);
};
