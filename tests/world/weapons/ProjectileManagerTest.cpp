/*
 * Sets up a small pack of assets and definitions and checks how projectile effects are looked up,
 * listed, loaded and created. A definition without an effect takes it from its base, and weapons,
 * bullet skins and buffs lead to definitions by name. Creating needs an asset that has been
 * loaded, and pooled assets can run out.
 */
#include "world/weapons/ProjectileManager.h"

#include "cards/buffs/BuffManager.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "content/AssetBlob.h"
#include "content/GameAssetManager.h"
#include "core/ObjectPoolManager.h"
#include "engine/Log.h"
#include "tests/content/game/InstalledPack.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"
#include "world/weapons/WeaponEffects.h"

namespace
{

std::vector<ProjectileDef> Read(std::string_view json)
{
    return FromJson<std::vector<ProjectileDef>>(json, {.handWritten = true});
}

class ProjectileManagerTest : public CardsTest
{
protected:
    ProjectileManagerTest()
    {
        for (const char* name : {"Spark", "Bullet", "Flash"})
            pack.WriteObject(fmt::format("shots/{}.json", name), name);
        pack.WriteObject("shots/Pooled.json", "Pooled", "PoolObject");
        // Comes after the objects are written, so that the pack contains them when it is bound.
        pack.Bind();
        Define<WeaponCardDefinition>(
            R"([{"friendlyID": "rifle", "projectileID": "slug"}, {"friendlyID": "pistol", "projectileID": "slug"}])");
        Define<BulletSkinCardDefinition>(R"([{"friendlyID": "own", "projectileID": "projectileNone"}])");
        UseDefinitions();
        // "slug" has a bullet of its own, Lost.json, which isn't in the pack, and inherits the
        // kill shot's bullet. "projectileNone" has no effects and no base.
        ProjectileManager::SetProjectileDefs(Read(R"([
            {"friendlyID": "projectileBase", "bullet": "PF:shots/Bullet.json", "bulletKillShot": "PF:shots/Bullet.json"},
            {"friendlyID": "slug", "baseID": "projectileBase", "muzzleFlash": "PF:shots/Flash.json", "bullet": "PF:shots/Lost.json",
                "hitEffect": "PF:shots/Pooled.json"},
            {"friendlyID": "projectileNone"},
            {"friendlyID": "projectileExplosiveRound", "hitEffect": "PF:shots/Spark.json"}
        ])"));
    }

    template<class T>
    static T Await(Task<T> task)
    {
        std::optional<T> result;
        // The lambda takes its values as parameters because those live in the coroutine. Captures
        // would go with the temporary lambda while the task still runs.
        World::StartTask(
            [](Task<T> task, std::optional<T>& result) -> Task<> { result = co_await std::move(task); }(std::move(task), result));
        for (int i = 0; i < 100 && !result; ++i)
            World::Frame(0.01f);
        // Throws if the task hasn't finished within the hundred frames.
        return result.value();
    }

    const InstalledPack pack{R"("shots")"};
};

TEST_F(ProjectileManagerTest, EffectsComeFromTheNearestBaseThatHasThem)
{
    const ProjectileDef& slug = *ProjectileManager::GetProjectileDef("slug");
    EXPECT_EQ(slug.GetAsset(&ProjectileDef::bulletKillShot), "PF:shots/Bullet.json");
    EXPECT_EQ(slug.GetAsset(&ProjectileDef::tracerEnemy), "");
    // Without the check for existing assets, the nearest name holds even if no pack has it.
    EXPECT_EQ(slug.GetAsset(&ProjectileDef::bullet), "PF:shots/Lost.json");

    MetaConstsManager::isLoaded = true;
    MetaConstsManager::metaConsts->projectileAssetExistsCheck = true;
    // With the check on, Lost.json gives way to the base's Bullet.json. An asset is listed once,
    // though two weapons use it, and unknown names add nothing.
    const std::vector<std::string> all{"PF:shots/Flash.json", "PF:shots/Bullet.json", "PF:shots/Pooled.json"};
    EXPECT_EQ(ProjectileManager::GetProjectileAssetList({"rifle", "pistol", "bow"}, {"own", "", "lost"}), all)
        << "From now on what no pack has is passed over.";
    BuffManager& buffs = *BuffManager::Instance();
    // This buff brings in the effects of "projectileExplosiveRound", even without weapons or
    // skins.
    buffs.SetBuffList({{.friendlyID = "boom", .modifyStats = {"EventExplosiveRound"}, .defaultValues = {1}, .effects = {"[0]"}}});
    buffs.EquipBuff("boom", {});
    EXPECT_EQ(ProjectileManager::GetProjectileAssetList({}, {}), std::vector<std::string>{"PF:shots/Spark.json"});
}

TEST_F(ProjectileManagerTest, CutsCirclesAndNamesWithoutAKind)
{
    const LogCapture log;
    ProjectileManager::SetProjectileDefs(Read(R"([
        {"friendlyID": "a", "baseID": "b"}, {"friendlyID": "b", "baseID": "c"}, {"friendlyID": "c", "baseID": "a", "bullet": "Bullet.json"}
    ])"));
    EXPECT_TRUE(log.Has("ProjectileDefs.JSON: c: its base a leads back to it", LogLevel::Error));
    EXPECT_TRUE(log.Has("ProjectileDefs.JSON: c: Bullet.json doesn't say what kind of asset it is", LogLevel::Error));
    // The circle is cut at c, so a and b still reach c. Its bullet was dropped for lacking a kind
    // such as "PF:", so they find nothing.
    for (const char* id : {"a", "b", "c"})
        EXPECT_EQ(ProjectileManager::GetProjectileDef(id)->GetAsset(&ProjectileDef::bullet), "") << id;
    EXPECT_EQ(ProjectileManager::Instantiate("Bullet.json"), nullptr);
}

TEST_F(ProjectileManagerTest, CreatesWhatTheMissionHasLoaded)
{
    const std::string pooled = "PF:shots/Pooled.json";
    EXPECT_EQ(ProjectileManager::Instantiate(pooled), nullptr) << "It isn't loaded yet.";
    // Loading runs as a task and needs some frames before anything can be created.
    World::StartTask(ProjectileManager::ForceLoadProjectileAssets("slug"));
    for (int i = 0; i < 10; ++i)
        World::Frame(0.01f);

    SceneObject* flash = ProjectileManager::InstantiateDisabled("PF:shots/Flash.json");
    ASSERT_TRUE(flash);
    EXPECT_FALSE(flash->IsActive());
    SceneObject& hand = SceneObject::Create("Hand");
    hand.GetTransform().SetPosition({5, 0, 0});
    const SceneObject* effect = ProjectileManager::CreateVFX(pooled, {1, 0, 0}, {}, false, &hand.GetTransform());
    ASSERT_TRUE(effect && effect->GetComponent<PoolObject>()->GetObjectPool());
    // The position is relative to the parent: 5 + 1 = 6.
    EXPECT_EQ(effect->GetTransform().GetPosition(), Vector3(6, 0, 0));
    SceneObject* spark = WeaponEffects::CreateVFX(pooled, {0, 1, 0}, {1, 0, 0}, nullptr);
    ASSERT_TRUE(spark);
    // The second vector is a direction, and the effect is turned to face along it.
    EXPECT_NEAR(spark->GetTransform().GetForward().x, 1, 1e-5f);

    // The effect and the spark have taken two of them. The flash isn't pooled and takes none.
    int left = 14; // The pool has 16.
    while (ProjectileManager::Instantiate(pooled))
        --left;
    EXPECT_EQ(left, 0);
    // When the pool is empty, the callback may free something. Giving back the spark makes room
    // for this one.
    EXPECT_TRUE(ProjectileManager::Instantiate(pooled, {}, {}, [&](const SceneObject&) { return ObjectPoolManager::Destroy(spark); }));
}

TEST_F(ProjectileManagerTest, ShowsTheUsualBulletsForASkinThatChangesNothing)
{
    // "own" leads to a definition without a bullet and "lost" to nothing, so the usual bullet is
    // loaded.
    const auto blob = Await(ProjectileManager::LoadAndCreateBulletSkinAsync({"own", "lost"}));
    EXPECT_TRUE(blob->Contains("shots/Bullet.json"));
    // The bullet and the kill shot's bullet are the same asset and count once.
    EXPECT_EQ(blob->NumAssets(), 1);
    blob->Unload();
    // The blob held the last reference, so unloading it must leave none.
    EXPECT_EQ(InstalledPack::References("shots/Bullet.json"), 0);
}

} // namespace
