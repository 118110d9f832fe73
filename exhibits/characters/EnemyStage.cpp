/*
 * Plays a scenario's spawn points on a square of flat ground, with a stand-alone player object as
 * the attacker. Live reads the scenario, waits for the profile, loads the assets and the scenario,
 * and ends with BringBack, which also serves the key R later. Only then does isReady let the keys
 * through. Alarm and Shoot go over the brain manager's list instead of keeping one of their own,
 * so they reach whoever has been spawned by then.
 */
#include "exhibits/characters/EnemyStage.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/combat/AIAction_GatBot.h"
#include "ai/vehicles/TankDestructibles.h"
#include "content/GameAssetManager.h"
#include "core/ScratchList.h"
#include "engine/Files.h"
#include "engine/input/Input.h"
#include "engine/navigation/NavigationGraph.h"
#include "engine/physics/Collider.h"
#include "flow/sessions/GameSession.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioManager.h"
#include "player/ProfileManager.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponManager.h"

void EnemyStage::WhenStarted()
{
    SceneObject& player = SceneObject::Create("Player", &GetTransform());
    rifle = &player.AddComponent<WeaponController>();
    rifle->ownerType = WeaponOwner::Player;
    // The brain gets no marker, as no spawn point made it. Its owner type has to match that of the
    // rifle, which Shoot names as the attacking weapon.
    AIBrainManager::Instance()->CreateBrain(nullptr, player, "PRESET: brain:isEnemy=false")->weaponOwnerType = WeaponOwner::Player;
    StartRoutine(Live());
}

void EnemyStage::WhenDestroyed()
{
    if (assets)
        assets->UnloadAssets();
}

Task<> EnemyStage::Live()
{
    const std::optional<std::string> json = Files::Read(Files::packageFolder / scenario);
    if (!json)
        throw std::runtime_error(fmt::format("There is no scenario {}.", scenario));
    // The scenario is read and loaded only after a valid profile is there, however many frames
    // that takes.
    while (!ProfileManager::ProfileValid())
        co_await NextFrame{};
    const std::shared_ptr<ScenarioData> data = ScenarioData::Read(*json, scenario);
    co_await WeaponManager::LoadMiscWeaponsAsync();
    assets = GameAssetManager::Instance()->LoadFactoryAssets(GetName(), GameAssetManager::assetContextGameSessionAll,
                                                             data->GetSpawnPointEnemyAssets(GameSession::includeAllScenarioAssets, 0, ""));
    co_await assets;
    // With a size of 40, edge is 20, and the ground is a single polygon from -20 to 20 along x and
    // z at height 0.
    const float edge = size / 2;
    const NavigationData ground{.vertices = {{-edge, 0, -edge}, {-edge, 0, edge}, {edge, 0, edge}, {edge, 0, -edge}},
                                .polygons = {{0, 1, 2, 3}}};
    // BringBack takes its spawn points from this manager, so the scenario must be loaded before.
    ScenarioManager::Instance()->LoadScenario(data, std::make_shared<NavigationGraph>(ground), 0);
    co_await BringBack();
    isReady = true;
}

Task<> EnemyStage::BringBack()
{
    // A copy, because it is used again after the waits below, when the manager's own list might
    // have changed.
    const auto spawns = ScenarioManager::Instance()->spawnList;
    for (const auto& spawn : spawns) {
        spawn->RemoveSpawnedBrains();
        spawn->SMk_Update();
    }
    // Brains are removed inside the loop, so it runs over a separate list of references and skips
    // those that have become null. This clears the dead whom the spawn points didn't remove above.
    for (AIBrain* brain : ScratchList<Ref<AIBrain>>(AIBrainManager::Instance()->BrainList()))
        if (brain && brain->IsDead() && brain->OwnerChar())
            brain->RemoveBrainAndRagdoll();
    // The old brains are cleared two frames before the spawn points create anew, so the two steps
    // don't fall into one frame.
    co_await NextFrame{};
    co_await NextFrame{};
    for (const auto& spawn : spawns)
        spawn->CreateSpawnNode();
}

void EnemyStage::EachFrame()
{
    if (!isReady)
        return;
    if (Input::WentDown(KeyCode::A))
        Alarm(true);
    if (Input::WentDown(KeyCode::C))
        Alarm(false);
    if (Input::WentDown(KeyCode::K))
        Shoot();
    if (Input::WentDown(KeyCode::R))
        StartRoutine(BringBack());
}

void EnemyStage::Alarm(bool isAlert)
{
    for (AIBrain* brain : ScratchList<Ref<AIBrain>>(AIBrainManager::Instance()->BrainList())) {
        if (!brain || brain->IsDead() || !brain->GetSceneObject().IsActive())
            continue;
        brain->BrainStatus()->NotifyStatusChange(isAlert ? AIStatus::Alert : AIStatus::Passive, true);
        // Only an alarm touches this action. Calming changes the status but doesn't undo the
        // activation.
        if (auto* robot = isAlert ? brain->FindAction<AIAction_GatBot>() : nullptr)
            robot->ActivateMe();
    }
}

/// From the front, in the chest.
void EnemyStage::Shoot() const
{
    for (AIBrain* brain : ScratchList<Ref<AIBrain>>(AIBrainManager::Instance()->BrainList())) {
        // Dead figures aren't left out as in Alarm: whoever is still active and has a character is
        // hit.
        CharController* figure = brain && brain->GetSceneObject().IsActive() ? brain->OwnerChar() : nullptr;
        if (!figure)
            continue;
        const Transform& place = brain->GetTransform();
        const auto hit = std::make_shared<HitInfo>();
        hit->attackingWeapon = rifle;
        hit->damage = 1000;
        hit->hitPoint = place.TransformPoint({0, 1.3f, 0.2f});
        hit->hitFromDir = -place.GetForward();
        hit->receivingCollider = figure->FindNearestCollider(hit->hitPoint);
        if (brain->CanHitBrain(*hit))
            brain->HitBrain(*hit);
        // The destructible parts get the hit even if the brain refused it, since they are asked
        // separately.
        for (TankDestructibles* part : brain->GetSceneObject().GetComponentsInChildren<TankDestructibles>())
            part->OnProjectileHit(*hit);
    }
}

#include "exhibits/characters/EnemyStage.described.h"
