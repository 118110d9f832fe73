// BootSettings.h: switches of this build and for its developers, in the scene "Boot".
#pragma once

#include "core/Singletons.h"

class BootSettings final : public MonoSingleton<BootSettings>
{
    REFLECTED_OBJECT(BootSettings)

public:
    // ---- What the scene says. It counts from the creation of the services on.

    bool useLocalMiniScripts = false;         ///< see MiniScriptManager
    bool useLocalCompiledMiniScripts = false; ///< the same
    bool useLocalUIDeserialize = false;       ///< see XSceneDeserializer
    bool enableTutorial = true;
    bool pvpInfiniteRounds = false; ///< a match goes on until somebody leaves it

    // ---- What the game says

    TRANSIENT bool gdprCheck = true;       ///< whether players are asked for their consent where that is needed
    TRANSIENT bool gdprForceCheck = false; ///< everybody is asked, at each start of the program
    TRANSIENT bool supportGdpr = false;    ///< whether the options offer what depends on the player's consent

    /// Hands the settings to the services that are made by then.
    static void OnCoreInit();
};
