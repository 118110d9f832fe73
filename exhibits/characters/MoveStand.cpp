/*
 * Loads a character skin, hangs one figure of it under the stand and gives it either strafing or,
 * with a jetpack, a flight test with two orientations. WhenStarted gets the factory, Show waits
 * for its load and sets the figure up once, and WhenDestroyed unloads that same factory. EachFrame
 * draws its cross whether or not a figure has come of it.
 */
#include "exhibits/characters/MoveStand.h"

#include "content/GameAssetManager.h"
#include "devtools/DebugZub.h"
#include "devtools/Move_SimpleStrafe.h"
#include "devtools/TestJetpackAnims.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"

void MoveStand::WhenStarted()
{
    factory = GameAssetManager::Instance()->GetAssetFactory<CharacterSkinFactory>("SK:" + skin, "Figures");
    StartRoutine(Show());
}

Task<> MoveStand::Show()
{
    co_await factory->Load();
    IGameAssetInstance* figure = factory->Instantiate();
    Animator* animator = figure ? figure->GetAnimator() : nullptr;
    if (!animator)
        co_return;
    figure->GetRoot().GetTransform().SetParent(&GetTransform(), false);
    animator->SetController(controller);
    animator->logsWarnings = false; // Nobody listens to its steps.
    if (!jetPack) {
        animator->GetSceneObject().AddComponent<Move_SimpleStrafe>().smoothTime = 0.4f;
        co_return;
    }
    const SceneObject& worn = World::Instantiate(*jetPack, animator->bones.chest);
    worn.RequireComponent<Animator>().SetFlag(Animator::HashOf("Active"));
    auto& flight = animator->GetSceneObject().AddComponent<TestJetpackAnims>();
    flight.anim = animator;
    flight.rootTransform = &animator->GetTransform();
    flight.lookAtObject = lookAtObject;
    // Both orientations keep the stand's yaw and differ in the other two angles: a yaw of 90 gives
    // {-25, 90, 30} and {35, 90, -30}.
    const float yaw = GetTransform().GetRotation().GetEuler().y;
    flight.orientation1 = {-25, yaw, 30};
    flight.orientation2 = {35, yaw, -30};
}

void MoveStand::EachFrame()
{
    constexpr Color color{1, 0.3f, 0.1f, 1};
    constexpr float width = 0.3f;
    if (!jetPack)
        DebugZub::DrawDebugCross_Tall(GetTransform().GetPosition(), color, width, 1);
    else if (lookAtObject)
        DebugZub::DrawDebugCross(lookAtObject->GetPosition(), color, width);
}

void MoveStand::WhenDestroyed()
{
    // Null if the stand goes before it has started.
    if (factory)
        factory->Unload();
}

#include "exhibits/characters/MoveStand.described.h"
