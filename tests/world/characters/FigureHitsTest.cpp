// How shots meet the sample's figures.
#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "core/ObjectPoolManager.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "tests/support/ShotTest.h"
#include "tests/world/characters/SampleFigures.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/weapons/ProjectileManager.h"

namespace
{

// The parameter goes straight into useCharacterManualColliders: false runs the test against
// colliders on the bones, true against the spheres that replace them.
class FigureHitsTest : public ShotTest, public testing::WithParamInterface<bool>
{
};
INSTANTIATE_TEST_SUITE_P(ByPhysicsAndBySpheres, FigureHitsTest, testing::Bool());

// The caller gets the spawn point rather than the figure and reaches the brain through it. A
// failed spawn throws, so no test goes on without a victim.
std::shared_ptr<SMk_Spawn> SpawnFigure(const char* behaviour)
{
    GameAssetManager::Instance()->RegisterAssetFactory<CharacterSkinFactory>("SK");
    // The load is waited for here because Spawn below is asked once and its result is judged at
    // once.
    SampleFigures::Await(*EnemyManager::Instance()->GetEnemyAssetFactory("playerUI", "")->Load());
    auto point = std::make_shared<SMk_Spawn>();
    point->SetMarkUpVal(&SceneObject::Create("point").AddComponent<MarkUp>());
    point->MarkUpVal()->GetTransform().SetPosition({0, 0, 10});
    // The argument is the last word of the preset, so "testtarget" gives "PRESET:
    // addcomponent_charcontroller sethealth testtarget".
    point->aiPreset = fmt::format("PRESET: addcomponent_charcontroller sethealth {}", behaviour);
    if (!point->Spawn(nullptr, "playerUI"))
        throw std::logic_error("There is no figure.");
    return point;
}

} // namespace

TEST_P(FigureHitsTest, AFigureIsHitWhereItWasAimedAt)
{
    const SampleFigures sample;
    // This is set before the figure is spawned, so that its body is built under the chosen
    // setting.
    MetaConstsManager::metaConsts->useCharacterManualColliders = GetParam();
    const auto point = SpawnFigure("testtarget");
    AIBrain& victim = *point->GetBrain();
    victim.hasHitAction = true;
    victim.SetFullHealth(1000, 1000);
    CharController& body = *victim.OwnerChar();
    EXPECT_FALSE(body.GetSkinMaterials().empty());
    const auto* head = body.GetAnimBone(AnimBoneID::Head)->GetSceneObject().GetComponent<Collider>();
    // Without spheres the head must have an enabled collider. With them it may lack one or have it
    // disabled; both make the left side false.
    EXPECT_EQ(head && head->IsEnabled(), !GetParam()) << "Spheres stand for it.";
    World::Frame(0.01f);
    World::Frame(0.01f);

    // The offset is added to the bone's position to get the target, and an empty name stands for a
    // miss.
    struct Case {
        AnimBoneID bone;
        Vector3 beside;
        const char* hit;
    };
    const ProjectileTraits bullet{.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1};
    for (const Case& each : {Case{AnimBoneID::Head, {0, 0.18f, 0}, "Head"}, Case{AnimBoneID::Shoulders, {0, 0.1f, 0}, "Shoulders"},
                             Case{AnimBoneID::Head, {0, 1, 0}, ""}}) {
        // The three shots share one victim, so the last hit is forgotten first. Otherwise the miss
        // in the third case would be judged by the hit on the shoulders.
        Action(victim).lastHit = nullptr;
        const Vector3 target = body.GetAnimBone(each.bone)->GetPosition() + each.beside;
        WeaponController& weapon = MakeWeapon(bullet);
        // The weapon has the target's x and y but stands at z 0, while the figure is at z 10. The
        // shot thus runs along z, and an offset of 1 above the head bone passes over the figure.
        weapon.GetTransform().SetPosition({target.x, target.y, 0});
        Fire(weapon, target);
        for (int i = 0; i < 3; ++i)
            World::Frame(0.01f);
        const auto& hit = Action(victim).lastHit;
        const Collider* collider = hit ? hit->GetReceivingCollider(false) : nullptr;
        EXPECT_EQ(collider ? collider->GetName() : "", each.hit);
        // After a miss both sides are false, and a hit on the shoulders mustn't count as a head
        // shot.
        EXPECT_EQ(hit && hit->IsHeadShot(), std::string_view(each.hit) == "Head");
    }
}

TEST_F(ShotTest, TheSamplesShotsLeaveASpotOnTheDead)
{
    const SampleFigures sample;
    MetaConstsManager::isLoaded = true;
    PackageFileProvider provider("");
    ProjectileManager::LoadData(provider);
    provider.Finalize();
    World::Frame(0);
    World::StartTask(ProjectileManager::ForceLoadProjectileAssets("projectileBase"));
    const auto point = SpawnFigure("hit");
    AIBrain& victim = *point->GetBrain();
    victim.hasHitAction = true;
    // So little health lets a single shot kill him, which the rest of the test relies on.
    victim.SetFullHealth(10, 10);
    World::Frame(0.01f);
    World::Frame(0.01f);

    const ProjectileTraits& usual = *ProjectileManager::GetProjectileDef("projectileBase");
    // The definition is copied, so instantHit changes for this weapon only and the loaded one
    // stays as it was.
    ProjectileTraits bullet = usual;
    bullet.instantHit = true;
    WeaponController& weapon = MakeWeapon(bullet);
    const Vector3 head = victim.OwnerChar()->GetAnimBone(AnimBoneID::Head)->GetPosition(); // He wears a waistcoat that protects him.
    weapon.GetTransform().SetPosition({head.x, head.y, 0});
    Fire(weapon, head);
    for (int i = 0; i < 3; ++i)
        World::Frame(0.01f);
    ASSERT_TRUE(victim.IsDead());
    // The reference is taken while the victim is there, because the last check reads the same
    // material after he has gone back to his pool.
    const Ref<Material> skin = victim.OwnerChar()->GetSkinMaterials().front();
    EXPECT_GT(skin->GetVector("_BloodCenter").w, 0);
    const Color clothes = victim.GetFirstSkinnedMeshRenderer()->GetMaterial()->GetColor("_Color");
    for (const char* effect : {"Feathers", "Blood"}) { // They fly off, and drops fall below him.
        const auto* shown = AssetManager::FindAsset(fmt::format("templates/shots/{}.json", effect))->GetAsset<SceneObject>();
        const auto pool = ObjectPoolManager::GetPool(*shown);
        // One busy instance means that the shot started the effect exactly once, and it makes the
        // pool's first instance the one to look at.
        ASSERT_EQ(pool->BusyCount(), 1) << effect;
        EXPECT_EQ(pool->PoolInstances().front()->GetSceneObject().RequireComponent<ParticleSystem>().main.startColor.colorMin, clothes);
    }
    ObjectPoolManager::Destroy(&victim.GetSceneObject());
    World::Frame(0.01f);
    EXPECT_EQ(skin->GetVector("_BloodCenter").w, 0) << "His successor is clean.";
}
