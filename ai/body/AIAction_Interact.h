// AIAction_Interact.h: the things that a figure uses where its path has something to do for it.
#pragma once

#include <memory>

#include "ai/brain/AIAction.h"

class SceneObject;
class SMk_Interact;

/// Its clips show them, plant them there and take them back.
class AIAction_Interact final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Interact)

public:
    bool hideProp = true;                                ///< until a clip shows it
    TRANSIENT std::shared_ptr<SMk_Interact> smkInteract; ///< where it is busy, or null

    void PostCharacterSetup() override;
    int EvaluateWeight() override { return ActionWeights::BACKGROUND; }
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    void OnAnimEvent_MessageRelay(std::string_view message) override;
    std::string ActionStatus() override;

private:
    void Attach(Transform* parent);

    Ref<SceneObject> propObject; ///< the last of them
    Ref<Transform> propBone;
};
