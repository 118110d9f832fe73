/*
 * An endless routine moves the target between lying and standing, and shares the flag standing
 * with Hit. A hit clears it, which ends the wait early and makes the target fall.
 */
#include "exhibits/range/PopUpTarget.h"

#include "core/EventManager.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "timeline/TimelineController.h"

void PopUpTarget::WhenEnabled()
{
    StartRoutine(StandUpAndFall());
}

Task<> PopUpTarget::StandUpAndFall()
{
    const Ref<TimelineController> timeline = &GetSceneObject().RequireComponent<TimelineController>();
    standing = false;
    co_await NextFrame{}; // The timeline must have begun.
    timeline->SetToEndOfRange("Fall");
    for (;;) {
        co_await Seconds{secondsDown};
        standing = true;
        timeline->PlayRange("Rise");
        for (float time = 0; standing && time < secondsUp; time += Time::delta)
            co_await NextFrame{};
        standing = false;
        timeline->PlayRange("Fall");
    }
}

bool PopUpTarget::Hit(const Ray& /*line*/)
{
    // Clears the flag as it reads it, so a second hit during the same stand doesn't count.
    if (!std::exchange(standing, false))
        return false;
    EventManager::BroadcastEvent("Range_TargetHit", this);
    return true;
}

#include "exhibits/range/PopUpTarget.described.h"
