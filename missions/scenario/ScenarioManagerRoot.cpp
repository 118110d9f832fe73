/*
 * Switches a level's essentials on and off for whoever asks, and hides them at the start.
 */
#include "missions/scenario/ScenarioManagerRoot.h"

#include "flow/level/LevelController.h"

void ScenarioManagerRoot::EnableScenarioEssentials(bool state)
{
    const ScenarioManagerRoot* root = Instance();
    if (root && root->essentials)
        root->essentials->SetActive(state);
}

void ScenarioManagerRoot::WhenStarted()
{
    // If play has already begun, they stay as they are.
    if (LevelController::CurrentMode() != LevelController::Mode::playing)
        EnableScenarioEssentials(false);
}

#include "missions/scenario/ScenarioManagerRoot.described.h"
