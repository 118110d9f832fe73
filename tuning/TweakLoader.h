// TweakLoader.h: fetches the settings that the game must have before it can talk to its server in earnest.
#pragma once

#include <string>

#include "engine/GlobalState.h"
#include "engine/Task.h"

class TweakLoader
{
public:
    /// Brings the copy of that file in the DataFileCache up to date. If the server can't be reached in time, or the disk is full, the copy
    /// stays as it is. Only a reply that makes no sense is an error.
    static Task<> CacheTweakAsync(std::string tweakfile);

    static inline Global<double> patience = 5; ///< in seconds
};
