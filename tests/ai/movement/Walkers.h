// Walkers.h: figures that walk by the sample's clips through a scenario, but have no skins.
#pragma once

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "content/game/PrefabFactory.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/engine/navigation/MakeGround.h"
#include "tests/support/ScenarioLevel.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimatorMovement.h"

/// On squares of ten metres: see MakeGround.
inline void LoadScenario(ScenarioManager& scenario, std::string_view json, std::initializer_list<std::string_view> ground)
{
    // The graph is made from the same squares that the caller draws, and it comes in together with
    // the JSON, so markers have to lie where those squares are.
    scenario.LoadScenario(ScenarioData::Read(json, "test"), std::make_shared<NavigationGraph>(MakeGround(ground)), 0);
    // One short frame passes before anybody is made, so a walker never meets a level that has yet
    // to run its first update.
    World::Frame(0.01f);
}

/// Only while Files::packageFolder is that of the sample.
inline AIBrain& MakeWalker(Vector3 position, std::string_view actions, std::shared_ptr<SMk_Spawn> spawn = nullptr)
{
    // The figure carries the collision and the brain, the child "skeleton" the clips. The brain
    // comes last, when both are complete.
    SceneObject& figure = SceneObject::Create("walker");
    figure.GetTransform().SetPosition(position);
    figure.AddComponent<PrefabInstance>();
    SceneObject& skeleton = SceneObject::Create("skeleton", &figure.GetTransform());
    skeleton.AddComponent<AnimatorMovement>();
    skeleton.AddComponent<Animator>().SetController(Assets::Load<AnimatorController>("animations/Enemy.json"));
    figure.AddComponent<CharController>();
    // The given actions follow the four that each walker has: "hit passenger" makes a preset of
    // six. The spawn point is moved from here, so whoever needs it later has to keep a pointer of
    // his own.
    AIBrain& brain = *AIBrainManager::Instance()->CreateBrain(std::move(spawn), figure,
                                                              fmt::format("PRESET: sethealth moveto moveanim moveaniminplace {}", actions));
    // Setup goes before spawning, as in RiderTest::Come.
    brain.PostCharacterSetup();
    brain.OnSpawned();
    return brain;
}
