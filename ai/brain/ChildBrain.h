// ChildBrain.h: a figure that another one carries, until it drops.
#pragma once

#include <vector>

#include "engine/Component.h"

class AIBrain;
class Collider;
class Rigidbody;
class TimelineController;

/// On the object of the carried brain.
class ChildBrain final : public Component
{
    REFLECTED_OBJECT(ChildBrain)

public:
    Ref<Transform> positioner;   ///< how it sits on its carrier
    Ref<Rigidbody> rigidbody;    ///< moves by itself once it has dropped
    Ref<Collider> collider;      ///< enabled then
    Ref<TimelineController> tlc; ///< its range "Disappear" plays at the end, and "Appear" when it drops
    bool useTimelineAppear = false;
    bool enableCollidersOnDrop = false;
    std::vector<Ref<Collider>> colliders;

    /// It vanishes after so many seconds, or never for 0 and less.
    void Drop(AIBrain* brain, float delay);

    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

private:
    void Enable(Collider* dropped);

    std::vector<Ref<Collider>> enabledColliders; ///< since it has dropped
    Ref<AIBrain> ownerBrain;
    float removeDelayTimer = -1; ///< in seconds
    bool disappearing = false;
};
