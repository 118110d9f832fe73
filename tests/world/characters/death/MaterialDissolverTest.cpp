/*
 * Checks that a figure's parts dissolve together in the look of a given death. The set manager
 * sits on a child of the figure and passes each call on to the MaterialDissolver on the figure
 * itself, which changes the materials of the renderers below it. A run goes from StartDissolve
 * through OverrideCurveValue, which reports the end, to ResetDissolvers, after which the figure
 * can be used again.
 */
#include "world/characters/death/MaterialDissolver.h"

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "world/characters/death/DeathMatrixManager.h"

namespace
{

class MaterialDissolverTest : public testing::Test
{
protected:
    MaterialDissolverTest()
    {
        World::Reset();
        shared = &World::CreateAsset<Material>(*Shader::Find("Zub/Characters/Figure"));
        figure = &SceneObject::Create("Figure");
        dissolvers = &SceneObject::Create("Death", &figure->GetTransform()).AddComponent<MaterialDissolverSetManager>();
        Material& ice = World::CreateAsset<Material>(*Shader::Find("Zub/Characters/Figure"));
        ice.SetFloat("_FresnelPower", 7);
        using enum DeathMatrixManager::DeathOverrideTypes;
        SceneObject::Create("Deaths").AddComponent<DeathResources>().deathShaderInfo = {{Freeze, &ice, "FREEZE_ON"},
                                                                                        {Petrify, nullptr, "PETRIFY_ON"}};
        // Both parts start with the same material, so a change that leaked into it would show in
        // the test.
        for (MeshRenderer*& renderer : renderers) {
            renderer = &SceneObject::Create("Part", &figure->GetTransform()).AddComponent<MeshRenderer>();
            renderer->SetMaterial(shared);
        }
        figure->AddComponent<MaterialDissolver>();
    }
    Material& Shown(int part) const { return *renderers[static_cast<std::size_t>(part)]->GetMaterial(); }

    Ref<Material> shared;
    Ref<SceneObject> figure;
    std::array<MeshRenderer*, 2> renderers{};
    Ref<MaterialDissolverSetManager> dissolvers;
};

TEST_F(MaterialDissolverTest, AllPartsDissolveInTheWayOfTheDeath)
{
    int calls = 0;
    // PETRIFY_ON belongs to another death and has to go when FREEZE starts. WAVE_ON belongs to
    // none and stays.
    shared->SetKeywords({"WAVE_ON", "PETRIFY_ON"});
    dissolvers->StartDissolve("FREEZE", Bind([&] { ++calls; }), 0.2f);
    for (const int part : {0, 1}) {
        EXPECT_EQ(Shown(part).GetKeywords(), (std::vector<std::string>{"WAVE_ON", "FREEZE_ON"}));
        EXPECT_EQ(Shown(part).GetFloat("_DissolveValue"), 0.2f);
        EXPECT_EQ(Shown(part).GetFloat("_FresnelPower"), 7);
    }
    EXPECT_EQ(shared->GetFloat("_DissolveValue"), 0) << "Others show this one.";
    // The callback comes when the value reaches 1, not at 0.99, and a second 1 doesn't call it
    // again.
    for (const auto& [value, expected] : {std::pair(0.3f, 0), {0.99f, 0}, {1.f, 1}, {1.f, 1}}) {
        dissolvers->OverrideCurveValue(value);
        EXPECT_EQ(calls, expected) << value;
        EXPECT_EQ(Shown(1).GetFloat("_DissolveValue"), value);
    }

    // The keyword of the death goes, the old PETRIFY_ON doesn't return, and the value rests at
    // 0.01 instead of 0.
    dissolvers->ResetDissolvers();
    EXPECT_EQ(Shown(1).GetKeywords(), std::vector<std::string>{"WAVE_ON"});
    EXPECT_EQ(Shown(1).GetFloat("_DissolveValue"), 0.01f);

    // The figure comes back from its pool with materials as new.
    Material& fresh = World::CreateAsset<Material>(*shared);
    // The next start has to work on what the renderer shows now, not on a material remembered from
    // the last run.
    renderers[0]->SetMaterial(&fresh);
    dissolvers->StartDissolve("petrify", Bind([&] { ++calls; }), 1);
    EXPECT_EQ(calls, 1) << "It begins dissolved, which is not yet the end.";
    EXPECT_EQ(Shown(0).GetFloat("_DissolveValue"), 1);
    dissolvers->OverrideCurveValue(1);
    EXPECT_EQ(calls, 2);
}

TEST_F(MaterialDissolverTest, LeavesThoseAloneThatNameTheirMaterials)
{
    // With a list of its own the dissolver ignores the set manager. Called directly, it writes to
    // the listed material itself and passes over the null entry.
    figure->GetComponent<MaterialDissolver>()->dissolveMaterials = {shared, nullptr};
    dissolvers->StartDissolve("freeze", {}, 1);
    EXPECT_EQ(shared->GetFloat("_DissolveValue"), 0);
    figure->GetComponent<MaterialDissolver>()->OverrideCurveValue(0.5f);
    EXPECT_EQ(shared->GetFloat("_DissolveValue"), 0.5f);
}

} // namespace
