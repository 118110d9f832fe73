// TweakLoader.h: fetches the settings that the game must have before it can talk to its server in earnest.
#pragma once

#include <string>

#include "engine/Task.h"

class TweakLoader
{
public:
    /// Brings the copy of that file in the DataFileCache up to date. The server has five seconds; if it can't be reached in them, or
    /// the disk is full, the copy stays as it is. Only a reply that makes no sense is an error.
    static Task<> CacheTweakAsync(std::string tweakfile);
};
