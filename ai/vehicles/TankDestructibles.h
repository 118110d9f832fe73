// TankDestructibles.h: a part of a tank that shots can destroy.
#pragma once

#include <memory>

#include "world/weapons/DestructionBase.h"

class AIAction_Tank;
class TimelineController;

/// Its colliders need a DestructionCollider.
class TankDestructibles final : public DestructionBase
{
    REFLECTED_OBJECT(TankDestructibles)

public:
    enum class TankDestructibleType : std::int32_t { None = 0, Eye = 1, FuelTanks = 2 };

    TankDestructibleType destructibleType = TankDestructibleType::None; ///< only the eye can be destroyed
    Ref<TimelineController> tlc;                                        ///< has the range "Dead"; may be null

    /// Whose part it is.
    void RegisterTankAction(AIAction_Tank& newTankAction);

    void OnProjectileHit(HitInfo& hit) override;
    bool CanShootThrough(HitTestType /*test*/) override { return false; }
    AIBrain* GetOwnerBrain() const override;

private:
    std::weak_ptr<AIAction_Tank> tankAction;
};
