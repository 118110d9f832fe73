// AIAction_MeleeAttackNew.h: attacks with bare hands, or with what is in them.
#pragma once

#include "ai/combat/AIAction_Attack.h"

class AIAction_MoveTo;
class AIAction_SeekCover;
class HitInfo;

/// Draws the cover that its figure has chosen along to the target, so that the figure runs there. Its clips tell when a blow lands.
class AIAction_MeleeAttackNew : public AIAction_Attack
{
    REFLECTED_OBJECT(AIAction_MeleeAttackNew)

public:
    float attackDelayMin = 1; ///< between two blows, in seconds
    float attackDelayMax = 3;
    float autoPositionDistance = 1; ///< from the target, in metres
    bool allowInstantKill = true;   ///< for clips that want it

    void LateInit() override;
    void PostWeaponAdd() override;
    void OnRemove() override;
    void OnPoolObjectDestroy() override;
    void OnDeath() override { ReturnCover(); }
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    std::string ActionName() override { return "AIAction_MeleeAttack"; }
    std::string ActionStatus() override;

protected:
    Vector3 UpdateTarget() override;
    void DoAttack() override;
    /// Whether the time until the next blow is over. Then the next one begins.
    bool IsTimeToAttack();
    void Attack();
    /// Null if it attacks nobody who lives by a brain.
    AIBrain* GetVictim() const;
    /// Whether the player's buffs let him get away.
    static bool Misses(const AIBrain& victim);
    void Hit(AIBrain& victim);

    TRANSIENT AIAction_SeekCover* actionSeekCover = nullptr;
    TRANSIENT float attackTimer = 0; ///< until the next blow, in seconds

private:
    void AtTarget_Melee();
    float DistanceToTarget() const; ///< in metres
    void DrawCoverAlong();
    void ReturnCover();

    AIAction_MoveTo* actionMoveTo = nullptr;
    bool OKToAttack = false; ///< it has arrived
    float reach = 0;         ///< how far away, in metres, its target may be for a blow: as far as when it arrived, and a step
    bool attacking = false;  ///< it has found somebody
    Ref<AIBrain> currentTarget;
    Ref<AIBrain> attackedTarget; ///< last
    std::shared_ptr<HitInfo> meleeHitInfo;
    Ref<Transform> drawnCover; ///< null while none is out of its place
    Vector3 coverPlace;        ///< where that belongs
};

/// Doesn't see whether its victim is dead, and kills nobody outright.
class AIAction_ZombieMeleeAttack final : public AIAction_MeleeAttackNew
{
    REFLECTED_OBJECT(AIAction_ZombieMeleeAttack)

public:
    float initialAttackDelay = 0.25f; ///< before the first blow, in seconds
    bool addEquipment = true;         ///< that of its spawn point, in the left hand

    void LateInit() override;
    void PostWeaponAdd() override;
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    std::string ActionName() override { return "AIAction_ZombieMeleeAttack"; }

protected:
    void DoAttack() override;
};
