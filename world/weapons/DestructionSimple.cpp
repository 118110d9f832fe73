/*
 * Holds a timeline at its start while the thing is whole, and plays the range of its destruction
 * on a real hit.
 */
#include "world/weapons/DestructionSimple.h"

#include "timeline/TimelineController.h"
#include "world/weapons/HitInfo.h"

void DestructionSimple::WhenStarted()
{
    TimelineController* timeline = timelineController;
    // One that is enabled already keeps its playback and isn't set back to the beginning.
    if (!timeline || timeline->IsEnabled())
        return;
    // It waits at its beginning, as a disabled timeline hides what it shows.
    constexpr float moment = 0.001f;
    timeline->SetEnabled(true);
    timeline->PlayRange(timeline->startTime, timeline->startTime + moment, TimelineController::EndAction::Pause,
                        TimelineController::RangeFlags::None, true);
}

void DestructionSimple::OnProjectileHit(HitInfo& hit)
{
    // Shots that are only tried out must leave the scenery whole.
    if (!hit.IsHitTestTypeNormal() || !timelineController || !rangeDestroyed)
        return;
    timelineController->SetEnabled(true);
    timelineController->PlayRange(rangeDestroyed->identifier);
}

#include "world/weapons/DestructionSimple.described.h"
