// How shots meet the sample's figures.
#include "content/GameAssetManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "tests/support/ShotTest.h"
#include "tests/world/characters/SampleFigures.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinFactory.h"

namespace
{

class FigureHitsTest : public ShotTest, public testing::WithParamInterface<bool>
{
};
INSTANTIATE_TEST_SUITE_P(ByPhysicsAndBySpheres, FigureHitsTest, testing::Bool());

} // namespace

TEST_P(FigureHitsTest, AFigureIsHitWhereItWasAimedAt)
{
    const SampleFigures sample;
    MetaConstsManager::metaConsts->useCharacterManualColliders = GetParam();
    GameAssetManager::Instance()->RegisterAssetFactory<CharacterSkinFactory>("SK");
    SampleFigures::Await(*EnemyManager::Instance()->GetEnemyAssetFactory("playerUI", "")->Load());
    const auto point = std::make_shared<SMk_Spawn>();
    point->SetMarkUpVal(&SceneObject::Create("point").AddComponent<MarkUp>());
    point->MarkUpVal()->GetTransform().SetPosition({0, 0, 10});
    point->aiPreset = "PRESET: addcomponent_charcontroller sethealth testtarget";
    ASSERT_TRUE(point->Spawn(nullptr, "playerUI"));
    AIBrain& victim = *point->GetBrain();
    victim.hasHitAction = true;
    victim.SetFullHealth(1000, 1000);
    CharController& body = *victim.OwnerChar();
    EXPECT_FALSE(body.GetSkinMaterials().empty());
    World::Frame(0.01f);
    World::Frame(0.01f);

    struct Case {
        AnimBoneID bone;
        Vector3 beside;
        const char* hit;
    };
    const ProjectileTraits bullet{.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1, .blastDamageCount = 1};
    for (const Case& each : {Case{AnimBoneID::Head, {0, 0.18f, 0}, "Head"}, Case{AnimBoneID::Shoulders, {0, 0.1f, 0}, "Shoulders"},
                             Case{AnimBoneID::Head, {0, 1, 0}, ""}}) {
        Action(victim).lastHit = nullptr;
        const Vector3 target = body.GetAnimBone(each.bone)->GetPosition() + each.beside;
        WeaponController& weapon = MakeWeapon(bullet);
        weapon.GetTransform().SetPosition({target.x, target.y, 0});
        Fire(weapon, target);
        for (int i = 0; i < 3; ++i)
            World::Frame(0.01f);
        const auto& hit = Action(victim).lastHit;
        const Collider* collider = hit ? hit->GetReceivingCollider(false) : nullptr;
        EXPECT_EQ(collider ? collider->GetName() : "", each.hit);
        EXPECT_EQ(hit && hit->IsHeadShot(), std::string_view(each.hit) == "Head");
    }
}
