// AIAction_PVPReplica.h: lets a figure do what another player's game tells of him.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Map.h"
#include "pvp/replicas/IPVPReplica.h"
#include "world/characters/AnimBoneID.h"

class CharController;
class Collider;
class WeaponController;

/// It has no mind of its own: it aims at the player whom he plays against, its scope glints while he looks through it, and it can fire his
/// last shot as a real one, which the kill camera follows. Of two figures of one player the second is hidden until it fires that shot.
class AIAction_PVPReplica : public AIAction, public IPVPReplica
{
    REFLECTED_OBJECT(AIAction_PVPReplica)

public:
    /// From now on it aims there, whatever it hears.
    void SetOverrideTargetPos(Vector3 position) { overrideTargetPos = position; }

    void InitialiseAction() override;
    void PostCharacterSetup() override;
    int EvaluateWeight() override { return Evaluation(ActionWeights::BACKGROUND, "DOES WHAT IT HEARS"); }
    void BrainUpdate() override;
    void OnRemove() override { Leave(); }
    void OnPoolObjectDestroy() override { Leave(); }

    void OnDeserializeLook(Vector2 look) override;
    void OnDeserializeTargetPosition(Vector3 position, bool force) override;
    void OnDeserializePosition(Vector3 position) override;
    void OnDeserializeRotation(Vector3 angles) override;
    void OnDeserializeRenderState(bool state) override;
    void OnDeserializeShotsReceived(std::span<const MetaPvPShot> shots) override;
    void OnDeserializeShotsTaken(std::span<const MetaPvPShot> shots) override;
    void OnDeserializeScopeZoomed(bool state) override { isScopeZoomed = state; }
    void OnDeserializeWeaponSwitch(int weapon) override;
    bool TakeKillShot(Vector3 target, AIBrain* targetBrain) override;
    bool TakeKillShot(Vector3 source, Vector3 target, AIBrain* targetBrain) override;
    AIBrain* Brain() const override { return HasBrain() ? &OwnerBrain() : nullptr; }
    const std::vector<Ref<WeaponController>>* Weapons() const override;
    void ShowTaggingID(std::string_view text, float seconds) override;
    bool IsDead() const override;

protected:
    /// What was fired at it.
    virtual void OnShotMiss(Vector3 /*origin*/) {}
    virtual void OnShotHit(const MetaPvPShot& /*shot*/) {}
    virtual void OnShotKill(const MetaPvPShot& /*shot*/) {}
    /// What it has fired.
    virtual void OnTakeShotKill(const MetaPvPShot& shot);
    /// Nobody hears of it any more. May come twice.
    virtual void Leave();

    CharController* Figure() const;
    WeaponController* Weapon() const;
    std::shared_ptr<IPVPReplica> AsReplica();
    /// Of a figure as others know it: that bone, or another one if it has none. Null without a figure.
    static Transform* FindBone(AIBrain& brain, int boneID, AnimBoneID otherwise);

private:
    /// Of the player whom he plays against. Null without one.
    CharController* FindOpposite() const;
    void SetCollidersShown(bool shown);
    void UpdateLook();
    Vector3 ChooseTarget();
    void UpdateTaggingID();
    void UpdateGlint();

    bool isScopeZoomed = false;
    double nextGlintTime = 0; ///< in seconds of real time
    float taggingIDTime = -1; ///< in seconds; below 0 for no text
    std::string taggingIDText;
    std::optional<Vector3> overrideTargetPos;
    bool isLookNew = false; ///< it was told since it last chose where to aim
    Vector3 lookTarget;
    std::vector<AnimBoneID> boneLot;      ///< that it has yet to aim at before it begins anew
    std::vector<Ref<Collider>> colliders; ///< none until it is first hidden or shown
    std::vector<int> colliderLayers;      ///< theirs while it shows
};
