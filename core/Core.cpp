#include "core/Core.h"

#include "core/Singletons.h"

void Core::Init()
{
    if (coreInitializeComplete)
        return;
    SingletonGlobals::Init();
    createManagers();
    coreInitializeComplete = true;
}

Task<> Core::UnloadUnusedAssets()
{
    unloadingUnusedAssets->Broadcast("Core::unloadingUnusedAssets");
    co_await EndOfFrame{}; // Destroyed objects go then, and may release more.
    co_await EndOfFrame{};
}
