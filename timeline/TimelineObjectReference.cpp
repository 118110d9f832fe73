/*
 * Makes a copy of a referenced object below this one and removes it again. CreateInstance may run
 * twice for one copy: if the original's pack is still loading, the first call starts a routine and
 * gives up, and the routine calls it again afterwards. The asset is both the hold on the pack and
 * the sign that the copy is still wanted.
 */
#include "timeline/TimelineObjectReference.h"

#include "core/ContentAsset.h"
#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "timeline/TimelineController.h"

void TimelineObjectReference::CreateInstance()
{
    if (objectInstance)
        return;
    if (pathReference && !asset)
        BeginToLoad();
    SceneObject* original = asset && asset->KeepWaiting() ? nullptr : FindOriginal();
    if (!original)
        return;
    if (IsWithinCopyOf(*original)) {
        Log::Error(fmt::format("{}: The timeline {} contains a reference to itself.", GetName(), original->GetName()));
        return;
    }
    const Transform& place = GetTransform();
    // The copy stays inactive until its name, place, layer, listeners and parent time are set, so
    // that it doesn't begin to play without them.
    SceneObject& instance = World::InstantiateInactive(*original, &GetTransform());
    objectInstance = &instance;
    copied = original;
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
    objectInstance = copied = nullptr;
    // Emptying the member also tells a routine that still waits for the pack not to create
    // anything.
    if (const auto held = std::exchange(asset, nullptr))
        held->UnloadAsset();
}

void TimelineObjectReference::BeginToLoad()
{
    asset = ContentAsset::load(objectReferencePath);
    if (asset && asset->KeepWaiting())
        StartRoutine(CreateInstanceWhenLoaded(asset));
}

Task<> TimelineObjectReference::CreateInstanceWhenLoaded(std::shared_ptr<ContentAsset> awaited)
{
    co_await awaited;
    if (asset) // Otherwise the thread has ended meanwhile.
        CreateInstance();
}

// Walks up through the parents. If a copy of T holds a reference to T, the walk from that
// reference reaches the copy, whose parent has it as objectInstance and T as copied, so no second
// copy is made.
bool TimelineObjectReference::IsWithinCopyOf(const SceneObject& original) const
{
    for (const Transform* at = &GetTransform(); at; at = at->GetParent()) {
        const SceneObject& object = at->GetSceneObject();
        const auto* above = at->GetParent() ? at->GetParent()->GetSceneObject().GetComponent<TimelineObjectReference>() : nullptr;
        if (&object == &original || (above && above->objectInstance == &object && above->copied == &original))
            return true;
    }
    return false;
}

SceneObject* TimelineObjectReference::FindOriginal()
{
    if (asset)
        return CastTo<SceneObject>(asset->Asset());
    // Reached if ContentAsset::load gave nothing for the path.
    if (pathReference)
        return Assets::Load<SceneObject>(objectReferencePath);
    if (!objectReference)
        objectReference = World::FindSceneObject(objectReferencePath);
    return objectReference;
}

#include "timeline/TimelineObjectReference.described.h"
