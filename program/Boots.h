// Boots.h: brings the game to its server, again after each restart. The boot flow will take its place.
#pragma once

#include "engine/Task.h"

/// Never ends. Each boot loads the data files and logs the player in, and every IGameFlow hears of its steps.
Task<> RunBoots();

/// Until the data files are there for the first time, or can't be had now.
Task<> WaitForDataFiles();

/// Without a server: the data files come from the package, and there is no player.
Task<> LoadPackageFiles();
