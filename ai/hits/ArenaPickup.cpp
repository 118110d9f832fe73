/*
 * Switches on the child whose code fits the given letter, remembers its timeline, and plays that
 * when the pickup is collected, so SetPickupType has to come before Collected.
 */
#include "ai/hits/ArenaPickup.h"

#include "core/DestroyDelayed.h"
#include "timeline/TimelineController.h"

void ArenaPickup::SetPickupType(char type)
{
    for (const ArenaPickupData& each : pickupData) {
        if (!each.childObject)
            continue;
        // A code fits only if it is exactly this one character.
        const bool isShown = each.code == std::string_view(&type, 1);
        each.childObject->SetActive(isShown);
        if (isShown)
            timeline = each.childObject->GetComponentInChildren<TimelineController>(true);
    }
}

void ArenaPickup::Collected()
{
    if (!timeline)
        return;
    timeline->PlayRange("Pickup");
    if (dd)
        dd->GetSceneObject().SetActive(true);
}

#include "ai/hits/ArenaPickup.described.h"
