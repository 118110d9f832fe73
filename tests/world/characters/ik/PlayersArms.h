// PlayersArms.h: the player's hands as the sample has them, and a gun for these.
#pragma once

#include "content/GameAssetManager.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "tests/world/characters/SampleFigures.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/ik/IKController.h"
#include "world/characters/ik/IKManager.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"

/// At the world's origin, with his camera.
class PlayersArms
{
public:
    // Builds the figure in the order its parts need each other: assets, then the figure and its
    // animator, then the IKController on the animator's object, and last the camera, which is
    // placed at a bone of the figure.
    PlayersArms()
    {
        GameAssetManager& assets = *GameAssetManager::Instance();
        assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
        // No pack is named at first, so the first RecordRefPoses runs before the animators of
        // "common" are loaded. The second call then has to add to what the first one left.
        MetaConstsManager::metaConsts->animContentPacks = {};
        SampleFigures::Await(*EnemyManager::Instance()->GetEnemyAssetFactory("playerArmsFull", "")->Load());
        IKManager::Instance()->RecordRefPoses(); // A pack with more controllers may come before the next mission.
        MetaConstsManager::metaConsts->animContentPacks = {"common"};
        SampleFigures::Await(*assets.LoadAnimators());
        IKManager::Instance()->RecordRefPoses();

        SceneObject& figure = *EnemyManager::Instance()->InstantiateEnemy("playerArmsFull", "", {}, {});
        player = &figure.AddComponent<PlayerController>();
        player->SetEnabled(false); // The test does in his place what concerns the hands.
        animator = figure.GetComponent<IGameAssetInstance>()->GetAnimator();
        animator->SetController(assets.AnimController("ARMS_rifle"));
        animator->Play(Animator::HashOf("Aim"));
        // The controller goes on the animator's object, which needn't be the figure's own.
        ik = &animator->GetSceneObject().AddComponent<IKController>();
        ik->ikMode = IKMode::WeaponAiming;
        // The solver then runs when Frame or a test calls Solve, at a known point after the
        // animation.
        ik->manualSolve = true;
        ik->SetCharController(player);
        ik->SetIKRefPose("ARMS_rifle");

        camera = &SceneObject::Create("camera").AddComponent<Camera>();
        camera->GetTransform().SetPosition(player->GetAnimBone(AnimBoneID::CameraProp)->GetPosition());
        CameraManager::Instance()->RegisterCamera(CameraManager::cameraMainGame, camera);
    }

    // The locators are children of the gun, with places in its own space: the tip half a unit
    // ahead, the sights above, the right grip just below and behind the origin, the left one
    // ahead. The tests compare hands and sights with these, so changing a number here moves what
    // they measure.
    WeaponController& AddGun()
    {
        SceneObject& object = SceneObject::Create("gun");
        auto& gun = object.AddComponent<WeaponController>();
        const auto add = [&object](const char* name, Vector3 place) {
            Transform& locator = SceneObject::Create(name, &object.GetTransform()).GetTransform();
            locator.SetLocalPosition(place);
            return &locator;
        };
        gun.weaponTipLocator = add("tip", {0, 0.05f, 0.5f});
        gun.sightsLocator = add("sights", {0, 0.12f, 0.05f});
        gun.rightHandLocator = add("right", {0, -0.04f, -0.02f});
        gun.leftHandLocator = add("left", {0, 0, 0.2f});
        player->AddWeapon(&object, false);
        const auto settings = std::make_shared<WeaponTypeSettings>();
        // Both screen shapes get the same offsets, so the expected places don't depend on which
        // pair is read. The tests repeat these numbers: {0.15, -0.16, 0.3} from the hip and {0, 0,
        // 0.1} for the sights.
        settings->ikNormalOffset_16_9 = settings->ikNormalOffset_4_3 = {0.15f, -0.16f, 0.3f};
        settings->ikADSOffset_16_9 = settings->ikADSOffset_4_3 = {0, 0, 0.1f};
        const auto stats = std::make_shared<WeaponStats>();
        stats->weaponTypeSettings = settings;
        gun.SetWeaponStats(stats);
        return gun;
    }
    /// As the player does in each of his frames.
    void Frame(float yaw = 0, float seconds = 1 / 60.f)
    {
        // The order matters. The yaw is set before the world's frame, so that the bones are posed
        // with it. PostAnimatePropRecord comes after the clips have posed the bones and before
        // Solve moves them. The camera is put to its bone in between, so the solver works with
        // this frame's eye and not with the last one's.
        player->GetYawRotationObject()->SetRotation(Quaternion::Euler(0, yaw, 0));
        World::Frame(seconds);
        ik->PostAnimatePropRecord();
        camera->GetTransform().SetPosition(player->GetAnimBone(AnimBoneID::CameraProp)->GetPosition());
        camera->GetTransform().SetRotation(Quaternion::Euler(0, yaw, 0));
        ik->Solve();
    }
    // A place as the camera has it, with z as the depth ahead of the eye and {0, 0, z} in the
    // middle of the view.
    Vector3 See(const Transform& object) const { return camera->GetTransform().InverseTransformPoint(object.GetPosition()); }

    // Being a member, it's built before the constructor's body runs, which already relies on the
    // managers.
    const SampleFigures sample;
    // This and the pointers below refer to components of objects in the world. The class doesn't
    // own them, so they dangle once a test destroys such an object.
    PlayerController* player;
    Animator* animator;
    IKController* ik;
    Camera* camera;
};
