// Core.h: starts the program's services, once.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"

class Core
{
public:
    /// Makes the services in their order. The program says which: this layer knows only the list's place.
    static inline Global<Callback<void()>> createManagers;

    /// Later calls do nothing.
    static void Init();
    static bool IsInitialised() { return coreInitializeComplete; }

private:
    static inline Global<bool> coreInitializeComplete = false;
};
