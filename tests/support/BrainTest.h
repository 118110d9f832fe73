// BrainTest.h: for tests of what figures do. A text tells what a brain consists of: see ai/brain/BehaviourText.h.
//
//     AIBrain& guard = MakeBrain("sethealth aimandfire:range=20");
//     guard.FindAction<AIAction_AimAndFire>()->...
#pragma once

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/World.h"

class BrainTest : public testing::Test
{
protected:
    BrainTest() { World::Reset(); }

    /// On a new figure without bones, or on one that the test has made. The spawn point may be null.
    static AIBrain& MakeBrain(std::string_view behaviour, SceneObject& figure = SceneObject::Create("figure"),
                              std::shared_ptr<SMk_Spawn> spawn = nullptr)
    {
        // Without "PRESET:" the text would be the name of one.
        return *AIBrainManager::Instance()->CreateBrain(std::move(spawn), figure, fmt::format("PRESET: {}", behaviour));
    }
};
