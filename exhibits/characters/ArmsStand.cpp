/*
 * Loads a weapon and the player's arms in one routine, joins them into a figure and fits that
 * figure to the camera in every frame. Show sets player and hands without waiting in between, so
 * the frame methods find either neither or both. EachFrame turns the camera and moves the blend
 * towards the sights; EachFrameLate then brings the body to the camera before it solves the hands.
 */
#include "exhibits/characters/ArmsStand.h"

#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/ik/IKController.h"
#include "world/characters/ik/IKManager.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

constexpr const char* arms = "playerArmsFull";

} // namespace

void ArmsStand::WhenStarted()
{
    StartRoutine(Show());
}

Task<> ArmsStand::Show()
{
    GameAssetManager& assets = *GameAssetManager::Instance();
    const std::string model = WeaponFactory::EncodeAssetKey(weapon);
    // Leaving here keeps loader null, so WhenDestroyed has nothing to unload and the frame methods
    // return early.
    if (!view || model.empty() || !assets.GetAssetFactory(model, GameAssetManager::assetContextGameSessionAll))
        co_return;
    co_await assets.LoadAnimators();
    std::vector<std::string> needed = EnemyManager::Instance()->AllEnemyAssets(arms, 1, "");
    needed.push_back(model);
    loader = assets.LoadFactoryAssets("Arms", GameAssetManager::assetContextGameSessionAll, needed);
    co_await loader;

    IKManager::Instance()->RecordRefPoses();
    SceneObject* figure = EnemyManager::Instance()->InstantiateEnemy(arms, "", {}, {});
    const auto factory = loader->Factory(model);
    const IGameAssetInstance* gun = factory ? factory->Instantiate() : nullptr;
    if (!figure || !gun)
        co_return;
    player = &figure->AddComponent<PlayerController>();
    WeaponController* held = player->AddWeapon(&gun->GetRoot(), false);
    held->SetWeaponStats(WeaponStats::FromProfileWeapon(weapon, ""));
    held->SetRender(true);

    const std::string controller = held->GetAnimSetName(WeaponOwner::Player, "ARMS");
    Animator& animator = *figure->GetComponent<IGameAssetInstance>()->GetAnimator();
    animator.SetController(assets.AnimController(controller));
    hands = &animator.GetSceneObject().AddComponent<IKController>();
    hands->ikMode = held->GetIKMode();
    // EachFrameLate calls Solve itself, once the body has its place for the frame.
    hands->manualSolve = true;
    hands->SetCharController(player);
    hands->SetIKRefPose(controller);
    player->ikAimBlend = 1;
    Helper::SetLayer(*figure, Layers::Weapon, true);
    CameraManager::Instance()->RegisterCamera(CameraManager::cameraMainGame, view);
    view->GetSceneObject().SetActive(true);
}

void ArmsStand::EachFrame()
{
    constexpr float zoomSpeed = 4; // Per second, of the way between hip and sights.
    if (!player || !view)
        return;
    if (Input::WentDown(KeyCode::Z))
        usesSights = !usesSights;
    // The whole way from 0 to 1 takes a quarter of a second: with a delta of 0.02 a frame adds
    // 0.08. If Z is pressed midway, the blend turns back from the value it has reached.
    player->sightsZoomBlend = MoveTowards(player->sightsZoomBlend, usesSights ? 1.f : 0.f, zoomSpeed * Time::delta);
    // E alone gives 1, Q alone gives -1, and both together cancel out to 0.
    const int turn = Input::IsHeld(KeyCode::E) - Input::IsHeld(KeyCode::Q);
    Transform& eye = view->GetTransform();
    eye.SetRotation(Quaternion::Euler(0, static_cast<float>(turn) * turnSpeed * Time::delta, 0) * eye.GetRotation());
}

void ArmsStand::EachFrameLate()
{
    Transform* body = player ? player->GetYawRotationObject() : nullptr;
    const Transform* eye = player ? player->GetAnimBone(AnimBoneID::CameraProp) : nullptr;
    if (!body || !eye || !hands || !view)
        return;
    body->SetRotation(Quaternion::Euler(0, view->GetTransform().GetRotation().GetEuler().y, 0));
    // Shifts the body by the gap between bone and camera: with the bone at height 1.6 and the
    // camera at 2, the body rises by 0.4. This must follow the rotation, which swings the bone
    // around the body.
    body->SetPosition(body->GetPosition() + view->GetTransform().GetPosition() - eye->GetPosition());
    hands->PostAnimatePropRecord();
    hands->Solve();
}

void ArmsStand::WhenDestroyed()
{
    if (loader)
        loader->UnloadAssets();
}

#include "exhibits/characters/ArmsStand.described.h"
