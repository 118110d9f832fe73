// CoroutineManager.h: runs tasks for an owner that wants to know whether it is busy.
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

class CoroutineManager : public Component
{
    REFLECTED_OBJECT(CoroutineManager)

public:
    /// Runs the task up to its first wait. mayGoOn is asked before each step; when it says no, the task ends for good.
    TaskHandle StartManagedCoroutine(Task<> routine, Callback<bool()> mayGoOn = {});
    /// The context is a name under which the owner can count its tasks.
    TaskHandle StartManagedCoroutine(std::string context, Task<> routine, Callback<bool()> mayGoOn = {});

    int RunningCoroutines() const;
    int RunningCoroutines(std::string_view context) const;
    /// Logs the function of each running task.
    void TraceRunningCoroutines() const;

private:
    struct Managed {
        TaskHandle task;
        std::string context;
    };

    std::vector<Managed> managed; ///< in order of start; those that have ended leave with the next start
};

/// Something that is busy while its tasks run.
class ICoroutineManager
{
public:
    virtual ~ICoroutineManager() = default;
    virtual CoroutineManager& GetCoroutineManager() = 0;
    int RunningCoroutines() { return GetCoroutineManager().RunningCoroutines(); }
};

/// Stands at an owner whose manager stands beside it, so that both end together.
class CoroutineOwner final : public Component
{
    REFLECTED_OBJECT(CoroutineOwner)

public:
    TRANSIENT Ref<CoroutineManager> manager;

private:
    void LetGo() override;
};

/// Makes a manager beside the owner when it is first needed, so that tasks go on while the owner is inactive. They end with it.
class ICoroutineManagerImpl : public ICoroutineManager
{
public:
    explicit ICoroutineManagerImpl(SceneObject& owner) : owner(&owner) {}
    CoroutineManager& GetCoroutineManager() override;

private:
    Ref<SceneObject> owner;
    Ref<CoroutineManager> manager;
};
