// ResourceController.h: singletons that run tasks, and tell the game's flow whether they are still busy with them.
//
//     class LevelController final : public ResourceController<LevelController> { REFLECTED_OBJECT(LevelController) ... };
//     LevelController::Instance()->StartCoroutine("Exit", FadeOut());
//     while (LevelController::Instance()->ResourceBusy())
//         co_await NextFrame{};
#pragma once

#include <optional>

#include "core/CoroutineManager.h"
#include "core/Singletons.h"

/// What the two below have in common. Their tasks go on while their own object is inactive.
template<class Singleton>
class ResourceControllerBase : public Singleton, public ICoroutineManager
{
public:
    TaskHandle StartCoroutine(Task<> routine) { return GetCoroutineManager().StartManagedCoroutine(std::move(routine)); }
    /// The context is a name under which the tasks can be counted.
    TaskHandle StartCoroutine(std::string context, Task<> routine)
    {
        return GetCoroutineManager().StartManagedCoroutine(std::move(context), std::move(routine));
    }

    using ICoroutineManager::RunningCoroutines;
    int RunningCoroutines(std::string_view context) { return GetCoroutineManager().RunningCoroutines(context); }
    bool ResourceBusy() { return RunningCoroutines() > 0; }
    void TraceRunningCoroutines() { GetCoroutineManager().TraceRunningCoroutines(); }

    CoroutineManager& GetCoroutineManager() override
    {
        if (!myCoroutineManager)
            myCoroutineManager.emplace(this->GetSceneObject());
        return myCoroutineManager->GetCoroutineManager();
    }

private:
    std::optional<ICoroutineManagerImpl> myCoroutineManager;
};

/// Stands in a loaded scene.
template<class T>
class ResourceController : public ResourceControllerBase<MonoSingleton<T>>
{
};

/// Makes itself when it is first asked for.
template<class T>
class ResourceControllerAuto : public ResourceControllerBase<MonoSingletonAuto<T>>
{
};
