#include "core/Core.h"

#include "core/Singletons.h"

void Core::Init()
{
    if (coreInitializeComplete)
        return;
    SingletonGlobals::Init();
    if (*createManagers)
        (*createManagers)();
    coreInitializeComplete = true;
}
