/*
 * Hands the timeline its speed anew in each frame, so it follows changes of the player's
 * timeScalar, and searches for that timeline until it's found.
 */
#include "world/player/SetTimelineTimeScale.h"

#include "timeline/TimelineController.h"
#include "world/player/PlayerController.h"

void SetTimelineTimeScale::EachFrame()
{
    if (!timeline)
        timeline = GetSceneObject().GetComponent<TimelineController>();
    if (timeline)
        timeline->GetTimeModifierComponent().SetTimeScale(fromPlayer && player ? player->timeScalar : timeScale);
}

#include "world/player/SetTimelineTimeScale.described.h"
