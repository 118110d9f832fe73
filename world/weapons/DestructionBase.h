// DestructionBase.h: what else shots can hit than figures: things that break, and shields.
#pragma once

#include "engine/Component.h"
#include "world/weapons/IHealthCarrier.h"

class AIBrain;
class HitInfo;
enum class HitTestType : std::int32_t;

/// Its colliders are on objects below it.
class DestructionBase : public Component, public IHealthCarrier
{
    REFLECTED_OBJECT(DestructionBase)

public:
    int GetID() const override;
    /// 0 for what takes any number of hits.
    float GetHealth() const override { return 0; }

    virtual void OnProjectileHit(HitInfo& hit) = 0;
    /// Asked once for each hit: a real one may draw.
    virtual bool CanShootThrough(HitTestType test) = 0;
    /// Whose shield or vehicle it is. Null for scenery.
    virtual AIBrain* GetOwnerBrain() const = 0;
};
