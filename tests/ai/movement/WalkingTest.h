// WalkingTest.h: for tests of how figures walk.
#pragma once

#include "engine/Log.h"
#include "tests/ai/movement/Walkers.h"
#include "tests/support/BrainTest.h"

class WalkingTest : public BrainTest
{
protected:
    WalkingTest() : scenario(MakeScenarioLevel()) {}

    /// On squares of ten metres: see MakeGround.
    void Load(std::string_view json, std::initializer_list<std::string_view> ground = {"aaa", "aaa"}) const
    {
        LoadScenario(scenario, json, ground);
    }

    static void Run(float seconds, float frame = 1 / 60.f)
    {
        for (float time = 0; time < seconds; time += frame)
            World::Frame(frame);
    }

    ScenarioManager& scenario;

private:
    /// What is wrong with the clips is printed, as nobody listens to the log yet.
    struct Package {
        Package()
        {
            Files::packageFolder = "sample";
            Assets::Load<AnimatorController>("animations/Enemy.json");
        }
        ~Package() { Files::packageFolder.clear(); }
    };
    const Package package;

protected:
    const LogCapture log;
};
