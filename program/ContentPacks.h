// ContentPacks.h: brings the content packs up to date before the game begins. The boot flow will take its place.
#pragma once

#include <string>

#include "engine/GlobalState.h"
#include "engine/Task.h"

/// Downloads what has changed of the packs that the server names, while a bar shows how far that is, and binds them.
Task<> UpdateContentPacks();
/// Whether that is done for the first time, be it with success or not.
inline Global<bool> areContentPacksReady = false;

/// Opens the bundles of a scene, if a pack has it. They stay open.
Task<> OpenSceneBundles(std::string scene);
