/*
 * Builds a brain from arbitrary behaviour text and presets, then runs it for ten frames of a tenth
 * of a second. There is no result to check: a crash or an endless loop is what would show.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/BehaviourText.h"
#include "data/DataTable.h"
#include "engine/World.h"
#include "tests/fuzz/Fuzz.h"

/// The first line is a behaviour, the others are the presets "a", "b" and so on.
FUZZ(Behaviour)
{
    World::Reset();
    std::vector<AIBehaviourData> presets;
    const std::string_view text = input.substr(0, input.find('\n'));
    // The position stands on the line break before the next preset, so "x\ny\nz" gives a = "y" and
    // b = "z". The limit of 26 keeps the names within the alphabet.
    for (std::size_t at = text.size(); at < input.size() && presets.size() < 26;) {
        const std::size_t end = std::min(input.find('\n', at + 1), input.size());
        presets.push_back({std::string(1, static_cast<char>('a' + presets.size())), std::string(input.substr(at + 1, end - at - 1))});
        at = end;
    }
    AIBehaviourData::presets.Set(std::move(presets));
    AIBrain* brain = AIBrainManager::Instance()->CreateBrain(nullptr, SceneObject::Create("figure"), text);
    brain->OnSpawned();
    brain->PostCharacterSetup();
    AIBrainManager::Instance()->SetActionParameters(*brain, text);
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
}
