// WalkingTest.h: figures that walk by the sample's clips through a scenario, but have no skins.
#pragma once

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
#include "tests/support/BrainTest.h"
#include "tests/support/ScenarioLevel.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimatorMovement.h"

class WalkingTest : public BrainTest
{
protected:
    WalkingTest() : scenario(MakeScenarioLevel()) { Files::packageFolder = "sample"; }
    ~WalkingTest() override { Files::packageFolder.clear(); }

    /// On squares of ten metres: see MakeGround.
    void Load(std::string_view json, std::initializer_list<std::string_view> ground = {"aaa", "aaa"}) const
    {
        scenario.LoadScenario(ScenarioData::Read(json, "test"), std::make_shared<NavigationGraph>(MakeGround(ground)), 0);
        World::Frame(0.01f);
    }

    static AIBrain& MakeWalker(Vector3 position, std::string_view actions, std::shared_ptr<SMk_Spawn> spawn = nullptr)
    {
        SceneObject& figure = SceneObject::Create("walker");
        figure.GetTransform().SetPosition(position);
        figure.AddComponent<PrefabInstance>();
        SceneObject& skeleton = SceneObject::Create("skeleton", &figure.GetTransform());
        skeleton.AddComponent<AnimatorMovement>();
        skeleton.AddComponent<Animator>().SetController(Assets::Load<AnimatorController>("animations/Enemy.json"));
        figure.AddComponent<CharController>();
        AIBrain& brain = MakeBrain(fmt::format("sethealth moveto moveanim moveaniminplace {}", actions), figure, std::move(spawn));
        brain.PostCharacterSetup();
        brain.OnSpawned();
        return brain;
    }

    static void Run(float seconds, float frame = 1 / 60.f)
    {
        for (float time = 0; time < seconds; time += frame)
            World::Frame(frame);
    }

    ScenarioManager& scenario;
    const LogCapture log;
};
