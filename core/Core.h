// Core.h: starts the program's services, once, and has them clean up.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Task.h"

class Core
{
public:
    /// Makes the services in their order. The program says which: this layer knows only the list's place.
    static inline Hook<void()> createManagers{[] {}};

    /// Later calls do nothing.
    static void Init();
    static bool IsInitialised() { return coreInitializeComplete; }

    /// Who loads assets and counts their users listens, and destroys those that have none.
    static inline Global<Event<void()>> unloadingUnusedAssets;
    /// Ends when the unused assets are gone, with all that only they held. Between missions and menus there is time for it.
    static Task<> UnloadUnusedAssets();

private:
    static inline Global<bool> coreInitializeComplete = false;
};
