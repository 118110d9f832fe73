// ArmedPlayer.h: the player's arms with weapons, and his camera, without a level.
#pragma once

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "content/GameAssetManager.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "tests/world/characters/SampleFigures.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraCollection.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"

// Sets up the player with a brain, an animator and a first weapon, so that tests and benchmarks
// can start from a figure at rest.
class ArmedPlayer
{
public:
    // The step of Run, in seconds.
    static constexpr float frame = 1 / 60.f;

    /// With a gun that zooms from 4 to 8.
    explicit ArmedPlayer(std::string_view behaviour = "PRESET: sethealth")
    {
        // Animators and the figure's assets are awaited before anything is made from them.
        GameAssetManager& assets = *GameAssetManager::Instance();
        assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
        MetaConstsManager::isLoaded = true;
        MetaConstsManager::metaConsts->animContentPacks = {"common"};
        SampleFigures::Await(*assets.LoadAnimators());
        SampleFigures::Await(*EnemyManager::Instance()->GetEnemyAssetFactory("playerArmsFull", "")->Load());

        // The camera is a child of the rig, and its CameraTransform refers to the rig, so the two
        // can be moved as one.
        SceneObject& rig = SceneObject::Create("rig");
        camera = &SceneObject::Create("camera", &rig.GetTransform()).AddComponent<Camera>();
        camera->GetSceneObject().AddComponent<CameraTransform>().cameraTransform = &rig.GetTransform();
        CameraManager::Instance()->RegisterCamera(CameraManager::cameraMainGame, camera);

        SceneObject& figure = *EnemyManager::Instance()->InstantiateEnemy("playerArmsFull", "", {}, {});
        player = &figure.AddComponent<PlayerController>();
        brain = AIBrainManager::Instance()->CreateBrain(nullptr, figure, behaviour);
        animator = figure.GetComponent<IGameAssetInstance>()->GetAnimator();
        animator->SetController(assets.AnimController("ARMS_rifle"));
        AddWeapon("gun", WeaponStats::WeaponType::Rifle);
        // By now the figure has its controller, its brain and a weapon, and these calls find it
        // complete.
        brain->PostCharacterSetup();
        player->PostSpawn();
        // A second for the pose to settle, since tests take the view right after this as their
        // starting point.
        Run(1);
    }

    // Also for tests that have destroyed his weapons and give him a new one. The id names both the
    // object and the stats. Gadgets get their own set of animations, and other types share that of
    // the rifle.
    WeaponController& AddWeapon(const std::string& id, WeaponStats::WeaponType type)
    {
        SceneObject& object = SceneObject::Create(id);
        auto& weapon = object.AddComponent<WeaponController>();
        player->AddWeapon(&object, false);
        const auto stats = std::make_shared<WeaponStats>();
        stats->baseID = id;
        stats->weaponTypeSettings = std::make_shared<WeaponTypeSettings>();
        stats->weaponType = type;
        stats->opticalZoomMin = 4;
        stats->opticalZoomMax = 8;
        stats->SetAnimSetSuffixes("", "", type == WeaponStats::WeaponType::Gadget ? "gadget" : "rifle");
        weapon.SetWeaponStats(stats);
        return weapon;
    }

    // Goes in whole frames and rounds up: 0.11 seconds take 7 of them, and 0 takes none. The time
    // is a sum of floats, so a test shouldn't count on an exact number of frames.
    static void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += frame)
            World::Frame(frame);
    }

    // Built before the constructor's body, which needs it.
    const SampleFigures sample;
    // These aren't owned. In a const ArmedPlayer only the pointers are const, so the benchmarks
    // can still advance what they point to.
    PlayerController* player;
    AIBrain* brain;
    Animator* animator;
    Camera* camera;
};
