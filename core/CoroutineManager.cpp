#include "core/CoroutineManager.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"

TaskHandle CoroutineManager::StartManagedCoroutine(Task<> routine, Callback<bool()> mayGoOn)
{
    return StartManagedCoroutine("", std::move(routine), std::move(mayGoOn));
}

TaskHandle CoroutineManager::StartManagedCoroutine(std::string context, Task<> routine, Callback<bool()> mayGoOn)
{
    TaskHandle task = StartRoutine(std::move(routine), std::move(mayGoOn));
    std::erase_if(managed, [](const Managed& earlier) { return !earlier.task.IsRunning(); });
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

CoroutineManager& ICoroutineManagerImpl::GetCoroutineManager()
{
    if (!manager)
        manager =
            &SceneObject::Create(owner->GetName() + "CoroutineProxy", owner->GetTransform().GetParent()).AddComponent<CoroutineManager>();
    return *manager;
}

#include "core/CoroutineManager.described.h"
