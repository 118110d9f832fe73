// AIAction_EnergyShield.h: surrounds a figure with a shield that can be switched on and off.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class PropBoneTracker;
class SceneObject;
class ShieldDestruction;

/// The shield is part of the equipment of its spawn point. It ends with the figure.
class AIAction_EnergyShield final : public AIAction
{
    REFLECTED_OBJECT(AIAction_EnergyShield)

public:
    std::string shieldEQP;            ///< the id of more equipment, or empty
    std::string attachBone = "Spine"; ///< an AnimBoneID by name
    float xOffset = 0;                ///< from the bone, in metres, like the next two
    float yOffset = 0;
    float zOffset = 0;
    float shieldScale = -1; ///< on all axes, if it is above 0
    float shieldScaleX = 1;
    float shieldScaleY = 1;
    float shieldScaleZ = 1;
    bool keepUpright = true;

    float shieldHealthMultiplier = 1; ///< of the figure's own health
    float shieldHealthOverride = -1;  ///< in place of that, if it is above 0
    float destroyDelay = 0.2f;        ///< from the last hit to its end, in seconds
    bool activeOnCreation = true;

    void SetShieldActive(bool active);
    bool GetShieldActive();
    void SetShieldHealth(float health);
    /// Whether there was one.
    bool DropShield();

    void PostCharacterSetup() override;
    int EvaluateWeight() override { return Evaluation(ActionWeights::BACKGROUND, ""); }
    void BrainAwakeUpdate() override;
    std::string ActionName() override { return "AIAction_EnergyShield"; }
    std::string ActionStatus() override;

private:
    void Attach(SceneObject& prop);

    Ref<SceneObject> propObject; ///< the last one, which need not be the shield
    Ref<PropBoneTracker> tracker;
    Ref<SceneObject> shieldObject;
    Ref<ShieldDestruction> shieldDestruction;
    bool shieldActive = true;
    bool shieldAttached = false;
};
