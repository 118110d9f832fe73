/*
 * Counts game time up to an interval, then switches a list of children, fetched once at the start,
 * off and on.
 */
#include "core/DelayedChildEnable.h"

#include "core/Helper.h"
#include "engine/Time.h"

namespace
{

constexpr float interval = 5;
constexpr float firstDelay = 1;

} // namespace

void DelayedChildEnable::EnableChildren(bool enable) const
{
    for (const Ref<SceneObject>& child : children)
        if (child)
            child->SetActive(enable);
}

void DelayedChildEnable::WhenStarted()
{
    // Starting at 5 - 1 = 4 leaves one second until the first switch.
    deltaTime = interval - firstDelay;
    children = Helper::FetchChildList(GetTransform());
    EnableChildren(false);
}

void DelayedChildEnable::EachFrame()
{
    deltaTime += Time::delta;
    if (deltaTime <= interval)
        return;
    deltaTime = 0;
    // Switching off first matters, as children already active wouldn't restart otherwise.
    EnableChildren(false);
    EnableChildren(true);
}

#include "core/DelayedChildEnable.described.h"
