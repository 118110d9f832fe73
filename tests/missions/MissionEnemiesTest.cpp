/*
 * Plays the first mission and checks its enemies: when they come, how they die and are counted,
 * how they answer an alarm, and what barrels, shields and grenades do. The tests find enemies by
 * their spawn marker or in the list of brains, then harm them with the marksman, the player's
 * rifle or a hit made by hand. Game time has to run between an act and its check wherever the
 * effect takes a while. Kills are read from the mission's own number and from its objectives,
 * which have to agree.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/hits/AIAction_Destructible.h"
#include "ai/hits/ShieldDestruction.h"
#include "ai/movement/AIAction_InCover.h"
#include "cards/buffs/BuffManager.h"
#include "core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "exhibits/range/Marksman.h"
#include "levelscript/BeaconManager.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/support/MissionTest.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/weapons/DestructionCollider.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

class MissionEnemiesTest : public MissionTest
{
};

TEST_F(MissionEnemiesTest, AGuardStandsAtTheGateAndOthersFollow)
{
    ASSERT_TRUE(Play());
    // Looks the marker up by name at each call, and dereferences it unchecked, so the name must
    // exist in the scenario.
    const auto count = [](const char* spawn) { return ScenarioManager::Instance()->FindSpawnByMarkupID(spawn)->NumberActiveBrains(); };
    EXPECT_EQ(count("Guard"), 1);
    EXPECT_EQ(count("Left") + count("Right"), 0);
    // "Left" and "Right" come within these eight seconds. Later tests that need them wait as long.
    Run(8);
    EXPECT_EQ(count("Guard"), 1);
    EXPECT_EQ(count("Left"), 1);
    EXPECT_EQ(count("Right"), 1);
    EXPECT_EQ(count("Hidden"), 0);
    const AIBrain* guard = ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    ASSERT_TRUE(guard && guard->GetWeapon());
    EXPECT_EQ(guard->GetWeapon()->GetBaseID(), "weaponGuardPistol");
}

TEST_F(MissionEnemiesTest, WhoIsShotFallsAndCounts)
{
    ASSERT_TRUE(Play());
    Run(1);
    AIBrain& guard = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    CharController& figure = *guard.OwnerChar();
    auto* marksman = World::FindObject<Marksman>();
    const auto shoot = [&] {
        // The chest is looked up again for each shot, as the second one is meant for a man who
        // lies on the ground.
        const Vector3 chest = figure.GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
        marksman->Shoot({chest + Vector3{0, 0, -1.5f}, Vector3::forward});
    };
    const auto countKills = [] { return GetMission().objectives.GetCriteriaParameterValue("enemyKills"); };
    EXPECT_GT(figure.GetHeadPos().y, 1.2f);
    shoot();
    EXPECT_TRUE(guard.IsDead());
    Run(4);
    // The head was above 1.2 before the shot, so below 0.6 he no longer stands.
    EXPECT_LT(figure.GetHeadPos().y, 0.6f);
    EXPECT_EQ(countKills(), 1);
    shoot();
    // The dead man is harmed in two ways, by a bullet and by damage that kills outright, as
    // neither may count again.
    guard.HitBrainWithKillDamage(DamageType::ForceKill, nullptr);
    Run(0.1f);
    EXPECT_EQ(countKills(), 1) << "Nobody dies twice.";
    EXPECT_EQ(GetMission().numKills, 1);
}

TEST_F(MissionEnemiesTest, WithTheLastOfTheFiveTheMissionIsWon)
{
    ASSERT_TRUE(Play());
    auto* marksman = World::FindObject<Marksman>();
    // The limit of sixty rounds ends the test even if the mission is never decided.
    for (int second = 0; second < 60 && !GetMission().MissionEndRequested(); ++second) {
        for (const char* spawn : {"Guard", "Left", "Right"}) {
            // The brain is asked for anew each time, because a marker may bring another enemy
            // after the last one died: five have to fall, and there are only three markers.
            AIBrain* enemy = ScenarioManager::Instance()->FindSpawnByMarkupID(spawn)->GetBrain();
            // The mission may end with a shot at an earlier marker of this same round, and then
            // nobody else is shot at.
            if (!enemy || enemy->IsDead() || GetMission().MissionEndRequested())
                continue;
            // Checked before each shot, since the mission should have ended with the fifth kill.
            EXPECT_LT(GetMission().numKills, 5);
            marksman->Shoot({enemy->OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition() + Vector3{0, 0, -1}, Vector3::forward});
            Run(0.1f);
        }
        Run(1);
    }
    EXPECT_EQ(GetMission().numKills, 5);
    EXPECT_TRUE(GetMission().missionSuccess);
}

TEST_F(MissionEnemiesTest, ItIsAlsoWonIfTheLastOneDiesWithHisShield)
{
    ASSERT_TRUE(Play());
    // Leaves one kill to go, so that the shield's owner decides the mission.
    ShootEnemies(4);
    AIBrain* last = nullptr;
    ASSERT_TRUE(AwaitThat([&] {
        // Not every brain belongs to an enemy, as barrels have one, too, and a brain may have no
        // spawner. That is why the spawner is tested before its class is read.
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
            if (brain->GetSceneObject().IsActive() && !brain->IsDead() && brain->MarkUpSpawner() &&
                brain->MarkUpSpawner()->classID == "enemy")
                last = brain;
        return last;
    }));
    // The shield hangs 2 before the man's head and the rifle fires from another 2 before that, so
    // the bullet meets the shield first.
    const Vector3 place = last->OwnerChar()->GetHeadPos() + Vector3{0, 0, -2};
    SceneObject& object = SceneObject::Create("shield");
    object.SetLayer(static_cast<int>(Layers::ShieldCollision));
    object.GetTransform().SetPosition(place);
    object.AddComponent<BoxCollider>();
    object.AddComponent<DestructionCollider>();
    auto& shield = object.AddComponent<ShieldDestruction>();
    // The bullet only has to hit the shield: this passes the death on to the owner given below.
    shield.killOwnerOnHit = true;
    shield.InitialiseShield(1, last, nullptr, 0);
    Run(0.1f);
    WeaponController& rifle = *PlayerController::GetActivePlayer()->GetWeapon();
    rifle.SetSourcePosition(true, place + Vector3{0, 0, -2});
    rifle.SetTargetPosition(place);
    rifle.FireNow(*rifle.GetWeaponStats(), nullptr, HitTestType::Normal);
    EXPECT_TRUE(AwaitThat([] { return GetMission().MissionEndRequested(); }));
    EXPECT_TRUE(last->IsDead());
    EXPECT_TRUE(GetMission().missionSuccess);
}

TEST_F(MissionEnemiesTest, AShotAtOneBarrelSetsOffTheOtherAndWhoeverStandsThere)
{
    ASSERT_TRUE(Play());
    Run(1);
    const auto find = [](const char* spawn) { return ScenarioManager::Instance()->FindSpawnByMarkupID(spawn)->GetBrain(); };
    // The barrels are gone by the end of the test. A Ref can still be tested then, where a plain
    // pointer would dangle.
    const Ref<AIBrain> first = find("Fuel 1"), second = find("Fuel 2");
    ASSERT_TRUE(first && second);
    second->GetTransform().SetPosition(first->GetTransform().GetPosition() + Vector3{2.5f, 0, 0});
    AIBrain& guard = *find("Guard");
    // The guard is about 2.2 from the second barrel but 4.6 from the first, whose distance to the
    // second is 2.5. So the blast reaches him by way of the second one.
    guard.GetTransform().SetPosition(second->GetTransform().GetPosition() + Vector3{2, 0, 1});
    Run(0.05f);
    WeaponController& rifle = *PlayerController::GetActivePlayer()->GetWeapon();
    const Vector3 target = first->GetTransform().GetPosition() + Vector3{0, 0.5f, 0};
    rifle.SetSourcePosition(true, target + Vector3{0, 0, -2});
    rifle.SetTargetPosition(target);
    rifle.FireNow(*rifle.GetWeaponStats(), nullptr, HitTestType::Normal);
    Run(0.1f);
    EXPECT_TRUE(first->IsDead());
    EXPECT_TRUE(second->IsDead());
    EXPECT_TRUE(guard.IsDead());
    Run(4);
    // Either will do: the object no longer exists, or it's only switched off.
    EXPECT_FALSE(first && first->GetSceneObject().IsActive()) << "It has gone.";
    EXPECT_EQ(GetMission().objectives.GetCriteriaParameterValue("enemyKills"), 1) << "Barrels are no enemies.";
}

TEST_F(MissionEnemiesTest, WhoBleedsToDeathCountsOnce)
{
    ASSERT_TRUE(Play());
    Run(1);
    BuffManager& buffs = *BuffManager::Instance();
    // The buff has a single value, 2, for the damage that enemies take over time.
    buffs.SetBuffList({{.friendlyID = "bleed", .modifyStats = {"EnemyTimedDamage"}, .defaultValues = {2}, .effects = {"#[0]"}}});
    buffs.EquipBuff("bleed", {.sourceType = EquippedBuff::perk});
    AIBrain& guard = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    auto& rifle = SceneObject::Create("rifle").AddComponent<WeaponController>();
    // The hit is ascribed to a weapon of the player's, though nothing is fired.
    rifle.ownerType = WeaponOwner::Player;
    const auto hit = std::make_shared<HitInfo>();
    hit->attackingWeapon = &rifle;
    // With 60 percent of his health, the hit alone can't kill him. The other 40 percent have to go
    // through bleeding in the seconds below.
    hit->damage = guard.GetHealth() * 0.6f;
    guard.HitBrain(*hit);
    EXPECT_FALSE(guard.IsDead());
    Run(6);
    EXPECT_TRUE(guard.IsDead());
    EXPECT_EQ(GetMission().objectives.GetCriteriaParameterValue("enemyKills"), 1);
    EXPECT_EQ(GetMission().numKills, 1);
}

TEST_F(MissionEnemiesTest, TheAlarmedTakeCoverAndFireAtThePlayer)
{
    ASSERT_TRUE(Play());
    // By now all three markers have brought somebody, which the count of men in cover relies on,
    // as it dereferences each brain.
    Run(8);
    PlayerController* player = PlayerController::GetActivePlayer();
    ASSERT_TRUE(player);
    const AIBrain& brain = *player->GetAIBrain();
    EXPECT_EQ(brain.NormalisedHealth(), 1);
    BeaconManager::Instance()->CreateBeacon_AlertTimer();
    // Stops at the first wound, or after forty seconds without one.
    for (int second = 0; second < 40 && brain.NormalisedHealth() == 1; ++second)
        Run(1);
    EXPECT_LT(brain.NormalisedHealth(), 1);
    int inCover = 0;
    for (const char* spawn : {"Guard", "Left", "Right"})
        inCover += ScenarioManager::Instance()->FindSpawnByMarkupID(spawn)->GetBrain()->FindAction<AIAction_InCover>()->IsInCover();
    EXPECT_GT(inCover, 0);
}

TEST_F(MissionEnemiesTest, EnemiesOfUsualHealthLeaveTheBlastOfABarrelAsItIs)
{
    ASSERT_TRUE(Play());
    const MissionVariables& variables = GetMission().GetMissionData()->resolvedMissionVariables;
    // The comparison below holds only at the usual 100 percent, so with other data there is no
    // point in going on.
    ASSERT_EQ(variables.Var(MissionVariables::enemyHealthPercent), 100);
    AIBrain& barrel = *AIBrainManager::Instance()->CreateBrain(
        nullptr, SceneObject::Create("barrel"),
        "PRESET: destructible:splashDamageEnemyHealthOverride=true:splashDamageMult=0.5:useMissionMult=true");
    barrel.PostCharacterSetup();
    // The multiplier of 0.5 makes the blast half of an enemy's health. An enemy with 100 would
    // give a blast of 50, and twice that is 100 again.
    EXPECT_FLOAT_EQ(2 * barrel.FindAction<AIAction_Destructible>()->splashDamage,
                    static_cast<float>(variables.Var(MissionVariables::enemyHealth)));
}

TEST_F(MissionEnemiesTest, ThrownGrenadesFallShortAtFirst)
{
    ASSERT_TRUE(Play());
    // The projectile is loaded ahead, and the two seconds leave time for it, as the throws below
    // are checked without any wait.
    World::StartTask(ProjectileManager::ForceLoadProjectileAssets("projectileGrenade"));
    Run(2);
    AIBrain& guard = *ScenarioManager::Instance()->FindSpawnByMarkupID("Guard")->GetBrain();
    WeaponController& weapon = *guard.GetWeapon();
    // A copy, so that the stats which the weapon came with stay as they are.
    WeaponStats stats = *weapon.GetWeaponStats();
    stats.weaponType = WeaponStats::WeaponType::Lobbed;
    ProjectileInfo info;
    WeaponStats::OverrideProjectileInfo(info, nullptr, "projectileGrenade", true);
    stats.projectileInfo = std::make_shared<const ProjectileInfo>(info);
    WeaponController* const hands[] = {&weapon, weapon.GetAltWeapon()}; // The guard has a pair of them, which take turns.
    for (WeaponController* each : hands)
        each->SetWeaponStats(std::make_shared<WeaponStats>(stats));
    // With hitAtCount=2, the first throw misses and the second one hits.
    guard.SetAIActions("sethealth attacklob:weaponBone=RightProp:hitAtCount=2:explodeRadius=2");
    guard.PostWeaponAdd();

    const Vector3 player = PlayerController::GetActivePlayer()->GetTransform().GetPosition();
    // The flag also picks the hand: false is 0, the weapon itself, and true is 1, the other of the
    // pair.
    for (const bool hits : {false, true}) {
        // The two events are sent by hand, in the order of a throw, so the test needn't wait for
        // an animation.
        guard.OnAnimEvent_AIBrainHandler("draw");
        guard.OnAnimEvent_AIBrainHandler("throw");
        const auto& shell = hands[hits]->lastFiredShell;
        ASSERT_TRUE(shell && shell->GetProjectile(0));
        const auto& body = shell->GetProjectile(0)->GetSceneObject().RequireComponent<Rigidbody>();
        const ProjectileCore& core = *shell->GetProjectileCore(0);
        EXPECT_EQ(core.splashDamage > 0, hits);
        // The first grenade is aimed 5 away from the player, well outside its radius of 2, and
        // does no splash damage either. The second is aimed at the player.
        EXPECT_NEAR(Distance(core.targetPos, player), hits ? 0 : 5, 0.1f);
        EXPECT_GT(Length(body.GetVelocity()), 5);
    }
}

} // namespace
