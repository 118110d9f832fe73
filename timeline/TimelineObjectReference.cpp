#include "timeline/TimelineObjectReference.h"

#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/World.h"
#include "timeline/TimelineController.h"

void TimelineObjectReference::CreateInstance()
{
    const SceneObject* original = objectInstance ? nullptr : FindOriginal();
    if (!original)
        return;
    const Transform& place = GetTransform();
    SceneObject& instance = World::InstantiateInactive(*original, &GetTransform());
    objectInstance = &instance;
    instance.SetName(original->GetName());
    instance.GetTransform().SetPosition(place.GetPosition());
    instance.GetTransform().SetRotation(place.GetRotation());
    if (inheritLayer)
        Helper::SetLayer(instance, GetSceneObject().GetLayer(), true);

    auto* nested = instance.GetComponent<TimelineController>();
    auto* thread = GetSceneObject().GetComponent<TimelineThread>();
    if (const TimelineController* timeline = thread ? thread->GetTimelineController() : nullptr; timeline && nested) {
        nested->CopyDelegates(*timeline);
        nested->GetTimeModifierComponent().parentTimeModifier = thread;
    }
    instance.SetActive(true);
}

void TimelineObjectReference::DestroyInstance()
{
    World::Destroy(objectInstance);
    objectInstance = nullptr;
}

const SceneObject* TimelineObjectReference::FindOriginal()
{
    if (pathReference)
        return Assets::Load<SceneObject>(objectReferencePath);
    if (!objectReference)
        objectReference = World::FindSceneObject(objectReferencePath);
    return objectReference;
}

#include "timeline/TimelineObjectReference.described.h"
