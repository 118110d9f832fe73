// GameFlow.h: the way from the program's start to the menus, again after each restart.
#pragma once

#include "engine/GlobalState.h"
#include "engine/Task.h"

class ZubYieldInstruction;

class GameFlow
{
public:
    /// The boot that is running, or was the last one. They count from 0.
    static int ShellCycleCount() { return shellCycleCount; }

    /// The template with the game's sounds.
    static std::shared_ptr<ZubYieldInstruction> LoadAudio();

private:
    static inline Global<int> shellCycleCount = 0;
};
