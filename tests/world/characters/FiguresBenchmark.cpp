// A frame of thirty living figures takes at most 1.1 times as long as without what lets them carry weapons, fall and die.
#include <benchmark/benchmark.h>

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "core/Helper.h"
#include "core/LayerTable.h"
#include "engine/Assets.h"
#include "engine/physics/Collider.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/RagdollDeath2.h"

namespace
{

// The setup builds thirty figures outside the timed loop. Both runs build the same ones and differ
// only in whether the parts are enabled, so the parts' own work is what separates them.
void LetFiguresLive(benchmark::State& state)
{
    const SampleFigures sample;
    ApplyLayerTable();
    World::Instantiate(*Assets::Load<SceneObject>("menus/GameResources.json"));
    SceneObject::Create("floor").AddComponent<BoxCollider>().SetSize({100, 0.01f, 100});
    // The figures alternate between two skins, which makes 15 for each factory and stays below
    // that limit.
    std::vector<std::shared_ptr<CharacterSkinFactory>> factories; // A pool has no more than 16.
    for (const char* skin : {"guard_1", "guard_2"})
        SampleFigures::Await(*factories.emplace_back(std::make_shared<CharacterSkinFactory>(skin))->Load());
    std::vector<SceneObject*> figures;
    for (int i = 0; i < 30; ++i) {
        SceneObject& figure = factories[static_cast<std::size_t>(i % 2)]->Instantiate()->GetRoot();
        // This is a grid of six columns and five rows, 2 apart: figure 8 stands at x 4, z 2. The
        // floor of 100 by 100 reaches under them all.
        figure.GetTransform().SetPosition({static_cast<float>(i % 6) * 2, 0, static_cast<float>(i / 6) * 2});
        AIBrain& brain = *AIBrainManager::Instance()->CreateBrain(nullptr, figure, "PRESET: addcomponent_charcontroller sethealth hit");
        Helper::SetLayer(figure, static_cast<int>(Layers::CharHitZone), static_cast<int>(Layers::PuppetCollision), true);
        brain.PostCharacterSetup();
        brain.OnSpawned();
        figures.push_back(&figure);
    }
    // The figures' first frames pass here, before parts are switched off and before the measuring
    // starts.
    World::Frame(0.02f);
    World::Frame(0.02f);
    const bool isWhole = state.range(0);
    for (SceneObject* figure : figures) {
        figure->RequireComponent<CharController>().SetEnabled(isWhole);
        for (RagdollDeath2* part : figure->GetComponentsInChildren<RagdollDeath2>())
            part->SetEnabled(isWhole);
        for (DeathAnimatorController* part : figure->GetComponentsInChildren<DeathAnimatorController>())
            part->SetEnabled(isWhole);
    }
    // The world isn't set up again between iterations, so the figures simply live on.
    for (auto _ : state)
        World::Frame(0.02f);
}
// The results appear as whole:0 and whole:1, the two sides of the ratio named at the top.
BENCHMARK(LetFiguresLive)->ArgName("whole")->Arg(false)->Arg(true)->Unit(benchmark::kMicrosecond);

} // namespace
