/*
 * Takes a carried figure from being held, through its drop, to its removal. Drop hands over to
 * physics and starts a timer, EachFrame counts it down, plays "Disappear" if it can and then has
 * the owner brain remove itself. Disabling undoes the drop for the next use.
 */
#include "ai/brain/ChildBrain.h"

#include "ai/brain/AIBrain.h"
#include "core/SceneManager.h"
#include "engine/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "timeline/TimelineController.h"

void ChildBrain::WhenEnabled()
{
    if (rigidbody)
        rigidbody->SetIsKinematic(true);
    disappearing = false;
}

void ChildBrain::WhenDisabled()
{
    ownerBrain = nullptr;
    removeDelayTimer = -1;
    // From the pool, another figure carries it.
    for (const Ref<Collider>& each : std::exchange(enabledColliders, {}))
        if (each)
            each->SetEnabled(false);
    if (tlc)
        tlc->SetLocalTime(0);
}

void ChildBrain::Enable(Collider* dropped)
{
    // Colliders that were on already aren't recorded, so WhenDisabled switches off only those that
    // the drop enabled.
    if (!dropped || dropped->IsEnabled())
        return;
    dropped->SetEnabled(true);
    enabledColliders.emplace_back(dropped);
}

void ChildBrain::Drop(AIBrain* brain, float delay)
{
    ownerBrain = brain;
    removeDelayTimer = delay;
    if (rigidbody)
        rigidbody->SetIsKinematic(false);
    Enable(collider);
    if (enableCollidersOnDrop)
        for (const Ref<Collider>& each : colliders)
            Enable(each);
    if (useTimelineAppear && tlc)
        tlc->PlayRange("Appear");
    Zub::SceneManager::AddToPartition(GetSceneObject(), PartitionID::Spawned);
}

void ChildBrain::EachFrame()
{
    // Once the owner is dead, the timer and the removal stand still.
    if (ownerBrain && ownerBrain->IsDead())
        return;
    bool isOver = false;
    // Checked before the timer, so a range that starts in this frame is first asked about in the
    // next.
    if (disappearing && tlc && tlc->RangeComplete("Disappear")) {
        disappearing = false;
        isOver = true;
    }
    if (removeDelayTimer > 0) {
        removeDelayTimer -= Time::delta;
        if (removeDelayTimer <= 0) {
            // Without a timeline, or if the range doesn't start, removal follows in the same
            // frame.
            disappearing = tlc && tlc->PlayRange("Disappear");
            isOver = !disappearing;
        }
    }
    if (isOver && ownerBrain)
        ownerBrain->RemoveBrainAndRagdoll();
}

#include "ai/brain/ChildBrain.described.h"
