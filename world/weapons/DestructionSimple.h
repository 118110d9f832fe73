// DestructionSimple.h: scenery that breaks when it is shot at, such as a vase.
#pragma once

#include "world/weapons/DestructionBase.h"

class TimelineController;
class TimelineRange;

/// Each hit plays a range of a timeline. The author leaves that disabled; until the first hit, it shows its beginning.
class DestructionSimple final : public DestructionBase
{
    REFLECTED_OBJECT(DestructionSimple)

public:
    Ref<TimelineController> timelineController;
    Ref<TimelineRange> rangeDestroyed;
    bool shootThrough = false; ///< whether shots go on behind it

    void WhenStarted() override;

    void OnProjectileHit(HitInfo& hit) override;
    bool CanShootThrough(HitTestType /*test*/) override { return shootThrough; }
    AIBrain* GetOwnerBrain() const override { return nullptr; }
};
