/*
 * Loads a scenario into a prepared level, runs a round for three frames, and clears it again. A
 * text that cannot be read returns early without cleaning up, which is why the world is reset at
 * the start.
 */
#include "engine/Json.h"
#include "flow/sessions/GameSession.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/fuzz/Fuzz.h"
#include "tests/support/ScenarioLevel.h"

/// The file of a scenario, and the level that is built of it.
FUZZ(Scenario)
{
    World::Reset();
    ScenarioManager& manager = MakeScenarioLevel();
    try {
        manager.LoadScenario(ScenarioData::Read(input, "scenario"), nullptr, 0);
    } catch (const JsonError&) {
        return;
    }
    manager.GetLoadedScenarioData()->ConditionForPVE("rifle", "");
    manager.GetLoadedScenarioData()->GetSpawnPointEnemyAssets(GameSession::includeAll, 1, "");
    manager.ProcessEnableSets(true);
    manager.OnRoundStart(0);
    for (int i = 0; i < 3; ++i)
        World::Frame(0.1f);
    manager.UpdateAutoRemoveSpawns({}, {1, 0, 0});
    manager.ClearScenario();
    World::Frame(0.1f);
}
