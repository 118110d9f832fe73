/*
 * Keeps the lists of timelines and time modifiers that want to be updated, and the readings of the
 * clock by which they move. Both lists and the root modifier are global, so the static methods can
 * reach them without an instance. Whatever reads the clock between two turns of the manager gets
 * the same values.
 */
#include "timeline/TimeManager.h"

#include "core/Helper.h"
#include "engine/Time.h"
#include "timeline/TimelineController.h"
#include "timeline/UpdateList.h"

namespace
{

Global<Ref<TimeModifier>> rootTimeModifier;
Global<UpdateList<TimelineController>> timelines;
Global<UpdateList<TimeModifier>> timeModifiers;

} // namespace

std::int64_t TimeManager::SystemUptime()
{
    if (systemUpTime == 0)
        systemUpTime = Time::UptimeMilliseconds() * 1000;
    return systemUpTime;
}

TimeModifier* TimeManager::RootTimeModifier()
{
    if (!*rootTimeModifier) {
        const TimeManager* manager = Instance();
        if (!manager)
            return nullptr;
        auto& root = Helper::GetOrAddComponent<TimeModifier>(manager->GetSceneObject());
        rootTimeModifier = &root;
        // Local keeps it from looking for a parent: with none above, it would end up with the
        // root, which is itself.
        root.SetInheritMethod(TimeModifier::InheritMethods::Local);
        root.SetAutoUpdate(true);
    }
    return *rootTimeModifier;
}

void TimeManager::SetTimeModifierUpdateState(TimeModifier& modifier, bool isUpdated)
{
    // Leaving must work even when there is no manager any more.
    if (isUpdated && Instance())
        timeModifiers->Add(modifier);
    else
        timeModifiers->Remove(modifier);
}

void TimeManager::SetTimelineControllerUpdateState(TimelineController& timeline, bool isUpdated)
{
    if (isUpdated && Instance())
        timelines->Add(timeline);
    else
        timelines->Remove(timeline);
}

void TimeManager::WhenStarted()
{
    baseDeltaTime = Time::delta;
    baseTime = static_cast<float>(Time::time);
    realtimeDeltaTime = Time::delta;
    // One frame back, so that the first reading finds a normal length instead of the whole time
    // since the start.
    realTimePreviousTime = Time::RealtimeSinceStart() - Time::delta;
}

void TimeManager::EachFrame()
{
    timelines->Update();
    timeModifiers->Update();

    baseDeltaTime = Time::delta;
    baseTime = static_cast<float>(Time::time);
    if (!pausedState) {
        const double now = Time::RealtimeSinceStart();
        realtimeDeltaTime = static_cast<float>(now - std::exchange(*realTimePreviousTime, now));
    }
    // Time modifiers move once for each new number, so it changes together with the lengths above.
    frameCount = Time::frameCount;
    systemUpTime = 0;
}

void TimeManager::WhenPaused(bool paused)
{
    // A repeated message must not set the clock back again.
    if (paused == std::exchange(*pausedState, paused))
        return;
    // What passes in the background doesn't count.
    realtimeDeltaTime = Time::delta;
    realTimePreviousTime = Time::RealtimeSinceStart() - Time::delta;
}

#include "timeline/TimeManager.described.h"
