#include "timeline/TimelineThread.h"

#include "engine/World.h"
#include "timeline/TimelineController.h"

TimelineController* TimelineThread::GetTimelineController()
{
    if (controllerObject)
        return controllerObject;

    const Transform* parent = GetTransform().GetParent();
    TimelineController* found = parent ? parent->GetSceneObject().GetComponentInParent<TimelineController>(true) : nullptr;
    for (const Transform* above = parent; above && !found; above = above->GetParent())
        found = above->GetSceneObject().GetComponentInChildren<TimelineController>();
    if (!found)
        found = World::FindObject<TimelineController>();
    // A timeline below its own thread would switch itself off.
    if (found && found->GetTransform().IsChildOf(&GetTransform()))
        found = nullptr;
    SetTimelineController(found);
    return found;
}

void TimelineThread::SetTimelineController(TimelineController* timeline)
{
    controllerObject = timeline;
    animationIndex = -1;
}

TimelineThreadAnimation* TimelineThread::GetThreadAnimation()
{
    TimelineController* timeline = GetTimelineController();
    if (!timeline)
        return nullptr;
    if (animationIndex < 0)
        animationIndex = timeline->ValidateThreadID(*this);
    return &timeline->threadAnimations[animationIndex];
}

void TimelineThread::SetThreadID(std::int32_t id)
{
    threadID = id;
    animationIndex = -1;
    GetThreadAnimation();
}

void TimelineThread::SetIsHidden(bool isHidden)
{
    if (TimelineThreadAnimation* animation = GetThreadAnimation()) {
        animation->isHidden = isHidden;
        controllerObject->UpdateThreads();
    }
}

bool TimelineThread::Animate(float timelineTime)
{
    const TimelineThreadAnimation* animation = GetThreadAnimation();
    if (!animation)
        return false;
    const bool isActive = animation->IsActiveAt(timelineTime);
    if (isActive != isLocalActive) {
        using CallbackTypes = TimelineThreadCallbackData::CallbackTypes;
        const auto& ask = controllerObject->threadCallback;
        if (!ask.IsEmpty() && !ask({{*controllerObject, this}, isActive ? CallbackTypes::OnEnable : CallbackTypes::OnDisable}))
            return false;
        SetIsLocalActive(isActive);
    }
    isActiveInHierarchy = isActive && GetSceneObject().IsActive();
    return isActive;
}

void TimelineThread::SetIsLocalActive(bool active)
{
    isLocalActive = active;
    GetSceneObject().SetActive(active);
}

void TimelineThread::WhenCreated()
{
    TimeModifier::WhenCreated();
}

void TimelineThread::WhenDisabled()
{
    isActiveInHierarchy = isLocalActive = false;
    TimeModifier::WhenDisabled();
}

void TimelineThread::PoolObject_Start()
{
    TimeModifier::PoolObject_Start();
}

#include "timeline/TimelineThread.described.h"
