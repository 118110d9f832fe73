/*
 * Starts tasks and keeps their handles, so that an owner can count those still running, in all or
 * by context. The manager sits on a proxy object made on first request, and a CoroutineOwner on
 * the owner ties the proxy's life to the owner's.
 */
#include "core/CoroutineManager.h"

#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"
#include "engine/World.h"

TaskHandle CoroutineManager::StartManagedCoroutine(Task<> routine, Callback<bool()> mayGoOn)
{
    return StartManagedCoroutine("", std::move(routine), std::move(mayGoOn));
}

TaskHandle CoroutineManager::StartManagedCoroutine(std::string context, Task<> routine, Callback<bool()> mayGoOn)
{
    TaskHandle task = StartRoutine(std::move(routine), std::move(mayGoOn));
    // Ended tasks are dropped only here, which is why the counts and the trace test IsRunning for
    // each entry.
    std::erase_if(managed, [](const Managed& earlier) { return !earlier.task.IsRunning(); });
    // A task that ended in its first step is never listed.
    if (task.IsRunning())
        managed.push_back({task, std::move(context)});
    return task;
}

int CoroutineManager::RunningCoroutines() const
{
    return static_cast<int>(std::ranges::count_if(managed, [](const Managed& each) { return each.task.IsRunning(); }));
}

int CoroutineManager::RunningCoroutines(std::string_view context) const
{
    return static_cast<int>(
        std::ranges::count_if(managed, [&](const Managed& each) { return each.task.IsRunning() && each.context == context; }));
}

void CoroutineManager::TraceRunningCoroutines() const
{
    for (const Managed& each : managed)
        if (each.task.IsRunning())
            Log::Error(fmt::format("[CO] {}", each.task.GetKind()));
}

void CoroutineOwner::LetGo()
{
    // The whole proxy object goes, not just its manager. During a reset of the world it is left
    // alone.
    if (manager && !World::IsResetting())
        World::DestroyImmediate(&manager->GetSceneObject());
}

CoroutineManager& ICoroutineManagerImpl::GetCoroutineManager()
{
    if (!manager) {
        // The proxy becomes a sibling of the owner, not its child, so switching off the owner
        // doesn't switch it off.
        Transform* parent = owner->GetTransform().GetParent();
        SceneObject& proxy = SceneObject::Create(owner->GetName() + "CoroutineProxy", parent);
        if (Scene* scene = parent ? nullptr : owner->GetScene())
            scene->Adopt(proxy); // The owner's may be another one than the active.
        manager = &proxy.AddComponent<CoroutineManager>();
        // Without this component nothing here would destroy the proxy when its owner goes.
        owner->AddComponent<CoroutineOwner>().manager = manager;
    }
    return *manager;
}

#include "core/CoroutineManager.described.h"
