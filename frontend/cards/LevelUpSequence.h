// LevelUpSequence.h: screens offer the player a new level when he leaves them.
#pragma once

#include "engine/Callback.h"
#include "engine/Task.h"

/// Opens the dialog if experience pays for a level, and the server wants such dialogs to open by themselves. Ends when all is over, and
/// returns whether there was a dialog. The callback comes before it.
Task<bool> CheckForAutoLevelUp(Callback<void()> beforeSequence = {});
/// Opens it in any case.
Task<> ShowLevelUpSequence();
