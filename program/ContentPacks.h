// ContentPacks.h: brings the content packs up to date before the game begins. The boot flow will take its place.
#pragma once

#include <string>

#include "engine/Task.h"

/// Downloads what has changed of the packs that the server names, and binds them.
Task<> UpdateContentPacks();
/// Shows how far that is, until it has ended for the first time, be it with success or not.
Task<> WaitForContentPacks();
