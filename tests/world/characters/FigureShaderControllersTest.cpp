/*
 * Takes the blood effect from its pool twice and expects the same course of sizes both times, so
 * nothing of the first use may remain in the second.
 */
#include "world/characters/FigureShaderControllers.h"

#include "core/ObjectPoolManager.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"

TEST(BloodShaderControllerTest, BeginsAnewFromItsPool)
{
    World::Reset();
    SceneObject& original = SceneObject::CreateTemplate("Blood");
    original.AddComponent<PoolObject>();
    original.AddComponent<BloodShaderController>();
    auto& skin = World::CreateAsset<Material>();
    const auto getSize = [&] { return skin.GetVector("_BloodCenter").w; };
    // The second round gets the effect that the first gave back. A kept size or material would
    // show in its first check, before SetSkinMaterials is called.
    for (int use = 0; use < 2; ++use) {
        SceneObject* effect = ObjectPoolManager::Instantiate(&original);
        World::Frame(1);
        EXPECT_EQ(getSize(), 0) << "Nobody was hit yet.";
        effect->RequireComponent<BloodShaderController>().SetSkinMaterials({&skin});
        World::Frame(0.1f);
        EXPECT_FLOAT_EQ(getSize(), 0.5f);
        World::Frame(1);
        EXPECT_FLOAT_EQ(getSize(), 0.6f);
        ObjectPoolManager::Destroy(effect);
        EXPECT_EQ(getSize(), 0) << "The spot ends with its effect.";
    }
}
