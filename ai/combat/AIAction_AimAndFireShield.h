// AIAction_AimAndFireShield.h: hides behind a shield, and comes up to fire.
#pragma once

#include "ai/combat/AIAction_AimAndFire.h"

class PropBoneTracker;
class Rigidbody;
class SceneObject;
class ShieldDestruction;

/// The shield is the equipment of its spawn point. It falls when its holder dies, or when it has taken too many shots.
class AIAction_AimAndFireShield final : public AIAction_AimAndFire
{
    REFLECTED_OBJECT(AIAction_AimAndFireShield)

public:
    bool useHide = true;    ///< it also hides before it is alert
    float hideDelayMin = 2; ///< it hides for so many seconds, up to the next number
    float hideDelayMax = 5;
    bool reloadOnHide = false; ///< it begins without hiding, and an empty clip is full again at once
    int clipMin = -1;          ///< with the next one: its clips have so many shots
    int clipMax = -1;          ///< or up to one less than that

    float shieldHealthMultiplier = 1; ///< of the holder's own health; it doesn't break for 0
    bool shieldInvulnerable = true;

    /// Where the shot hits it, and in which direction. Whether the shield falls.
    bool DropShield(Vector3 vHitPos, Vector3 vHitDir, float forwardThrust, bool dropByDestroyed);
    bool DropShield();

    void InitialiseAction() override;
    void PostCharacterSetup() override;
    void PostAnimSetup() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    std::string ActionName() override { return "AIAction_AimAndFireShield"; }
    std::string ActionStatus() override;

protected:
    void DoReload() override;

private:
    void GetNewDelay();
    bool HasClipRange() const { return clipMin >= 0 && clipMax >= 0; }
    void FillClip();
    void TakeShield(SceneObject& prop);

    float hideDelay = 0;         ///< of hiding that are left, in seconds
    float hideBlend = 0;         ///< from 0, up, to 1, hidden
    Ref<SceneObject> propObject; ///< the shield, until it lies beside the dead
    Ref<Rigidbody> rbShield;
    Ref<PropBoneTracker> tracker;
    Ref<ShieldDestruction> shieldDestruction;
};
