// GameFlow.h: the way from the program's start to the menus, again after each restart.
#pragma once

#include <memory>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Task.h"

class IGameFlow;
class IProgress;
class ZubYieldInstruction;

/// Boots count from 0. A boot makes attempts until one succeeds, and those count from 0, too: after each failure the player is told, and
/// his answer begins the next one.
class GameFlow
{
public:
    /// Boots, shows the menus until the game is to restart, and boots again. Never ends.
    static Task<> GameShell();
    /// Logs the player in, and brings the content and all data up to date.
    static Task<> Boot(int bootCount);
    /// Ends when the game is to restart, and the menus are gone.
    static Task<> RunGame(int bootCount);

    /// For developers. Whether it does: then what it shows is there.
    static inline Hook<Task<bool>()> showInPlaceOfMenus{[]() -> Task<bool> { co_return false; }};

    /// Tells all, and waits for each before it tells the next. If one throws the others are told, and then this does.
    static Task<> Broadcast(Callback<Task<>(IGameFlow& listener)> step);

    /// The boot that is running, or was the last one.
    static int ShellCycleCount() { return shellCycleCount; }

    /// Whether the menus will lead a new player to his first mission.
    static bool CheckBootToTutorial();

    /// The template with the game's sounds.
    static std::shared_ptr<ZubYieldInstruction> LoadAudio();
    /// What all menus need. The boot begins with it, so that the bar goes on meanwhile, and the menus wait for the rest.
    static Task<> LoadForMenus(std::shared_ptr<IProgress> progress);
    /// The groups of that progress are in the context "LUI". This one is complete when the menus are ready.
    static constexpr const char* menusGroup = "msc";

private:
    static Task<> ShowMenus(int bootCount);
    static Task<> StayInPlaceOfMenus();

    static inline Global<int> shellCycleCount = 0;
};
