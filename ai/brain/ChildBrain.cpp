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
}

void ChildBrain::Drop(AIBrain* brain, float delay)
{
    ownerBrain = brain;
    removeDelayTimer = delay;
    if (rigidbody)
        rigidbody->SetIsKinematic(false);
    if (collider)
        collider->SetEnabled(true);
    if (enableCollidersOnDrop)
        for (const Ref<Collider>& each : colliders)
            if (each)
                each->SetEnabled(true);
    if (useTimelineAppear && tlc)
        tlc->PlayRange("Appear");
    Zub::SceneManager::AddToPartition(GetSceneObject(), PartitionID::Spawned);
}

void ChildBrain::EachFrame()
{
    if (ownerBrain && ownerBrain->IsDead())
        return;
    bool isOver = false;
    if (disappearing && tlc && tlc->RangeComplete("Disappear")) {
        disappearing = false;
        isOver = true;
    }
    if (removeDelayTimer > 0) {
        removeDelayTimer -= Time::delta;
        if (removeDelayTimer <= 0 && tlc) {
            tlc->PlayRange("Disappear");
            disappearing = true;
        } else if (removeDelayTimer <= 0)
            isOver = true;
    }
    if (isOver && ownerBrain)
        ownerBrain->RemoveBrainAndRagdoll();
}

#include "ai/brain/ChildBrain.described.h"
