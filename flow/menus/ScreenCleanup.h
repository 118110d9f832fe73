// ScreenCleanup.h: for a screen that needs memory at once.
#pragma once

#include "core/MenuModes.h"
#include "engine/Task.h"

/// Its borders, texts and images that are active give back what they are drawn with, and what nobody uses then is unloaded. Nothing happens
/// if its template isn't loaded.
Task<> ForceCleanupUIElements(MenuModes screen);
