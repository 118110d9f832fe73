// From a brain's start to its end, and its figure.
#include "ai/body/BrainBody.h"
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/brain/BrainTurn.h"
#include "ai/character/BrainHealth.h"
#include "ai/character/BrainMarker.h"
#include "ai/character/BrainOverrides.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Layers.h"
#include "core/SceneManager.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/death/RagdollManager.h"
#include "world/player/PlayerController.h"
#include "world/weapons/WeaponController.h"

// ---- Its life

void AIBrain::StartUpBrain()
{
    // Marks the first frame before the manager takes the brain on. Mark-up owner and status are
    // added only if the object lacks them, so one that is used again keeps its own.
    turn->isFirstFrame = true;
    AIBrainManager::Instance()->AddBrain(*this);
    if (!GetMarkUpOwner())
        GetSceneObject().AddComponent<MarkUpOwner>();
    AIBrainStatus* status = BrainStatus();
    (status ? *status : GetSceneObject().AddComponent<AIBrainStatus>()).InitialiseBrainStatus();
    marker->tagTime = EnemyTagManager::Instance()->GetTaggingTime();
    StartUpBody();
}

void AIBrain::OnSpawned()
{
    // Brings back what RemoveBrainAndRagdoll or UnparentBrain may have hidden in an earlier life.
    if (CharController* figure = OwnerChar())
        figure->SetSkinAndWeaponRenderState(true, true, true);
    GetSceneObject().SetActive(true);
    ForEachAction([](AIAction& action) { action.OnSpawned(); });
}

void AIBrain::DestroyBrainBits()
{
    if (RagdollManager* deaths = RagdollManager::Instance()) // Its next life isn't among the dead.
        deaths->RemoveBrainFromDeathQueue(*this);
    CleanUpMarkUps();
    // The actions go before ForgetLife, while health, marker and overrides still hold the values
    // of the life that ends.
    ClearOutActions();
    ForgetLife();
    GameHUDManager::Instance()->DetachEnemyHUD(*this); // Without health, or he could be marked again.
}

void AIBrain::PoolObject_OnDestroy()
{
    // The actions must hear of it first, as DestroyBrainBits clears them out.
    ForEachAction([](AIAction& action) { action.OnPoolObjectDestroy(); });
    DestroyBrainBits();
}

void AIBrain::LeaveSpawnPoint(bool autoSpawn)
{
    // The spawner is taken out before it is told, so it hears of the removal once. After
    // SetReturnToPool the call from ForgetLife finds none, and the autoSpawn given first is the
    // one that counts.
    if (const auto spawner = std::exchange(marker->spawner, nullptr))
        spawner->BrainRemoved(*this, autoSpawn);
}

// Puts the brain back to its defaults, so that nothing of this life shows in the next. A field
// that a life can change has to be reset here too. LeaveSpawnPoint comes first, since the reset of
// the marker would drop the spawner without telling it.
void AIBrain::ForgetLife()
{
    LeaveSpawnPoint(false);
    // The world would only end it with the frame, and the next life may begin before that.
    World::DestroyImmediate(std::exchange(body->pathBrain, nullptr));
    ForgetBody();
    // An animator below the brain's own transform is part of it and is kept.
    if (linkedAnimator && !linkedAnimator->GetTransform().IsChildOf(&GetTransform()))
        linkedAnimator = nullptr; // It belongs to a vehicle.
    *health = {};
    *marker = {};
    *overrides = {};
    *turn = {};
    brainActive = true;
    stairSpeedMult = 1;
    remapBrainAudio.clear();
    isEnemy = true;
    spawnActive = true;
    weaponOwnerType = WeaponOwner::Enemy;
    hasHitAction = false;
    isDisguised = false;
    replicaKey = {};
    hiddenTargetID.clear();
    targetTransform = nullptr;
    hasPathBrainHint = true;
    applyAnimatorMovement = true;
    // The status component outlives the life; only its state is reset.
    if (AIBrainStatus* status = BrainStatus())
        status->currentState = AIStatus::Unset;
}

// Only flags the figure and frees the spawn point. The state of this life is left for
// DestroyBrainBits to clear.
void AIBrain::SetReturnToPool(bool autoSpawn)
{
    if (CharController* figure = OwnerChar())
        figure->SetFlaggedForRemoval();
    CleanUpMarkUps();
    LeaveSpawnPoint(autoSpawn);
}

void AIBrain::WhenDisabled()
{
    CharController* figure = OwnerChar();
    // A weapon that is still firing would otherwise go on, and be heard, after its owner is
    // switched off.
    if (WeaponController* weapon = figure ? figure->GetWeapon() : nullptr) {
        weapon->StopFiring(true);
        weapon->StopAudio();
    }
}

void AIBrain::WhenDestroyed()
{
    ClearOutActions();
    ClearPropObjects();
}

// ---- Its figure

CharController* AIBrain::OwnerChar() const
{
    // The lookup is repeated as long as it finds nothing, so a figure that is added later is still
    // found.
    if (!body->figure)
        body->figure = GetSceneObject().GetComponent<CharController>();
    return body->figure;
}

PlayerController* AIBrain::OwnerPlayerController() const
{
    return CastTo<PlayerController>(OwnerChar());
}

AIBrainStatus* AIBrain::BrainStatus() const
{
    return GetSceneObject().GetComponent<AIBrainStatus>();
}

SkinnedMeshRenderer* AIBrain::GetFirstSkinnedMeshRenderer() const
{
    const CharacterSkinInstance* skin = GetSkin();
    return skin ? skin->GetFirstSkinnedMeshRenderer() : nullptr;
}

void AIBrain::TurnOffHeadElements()
{
    if (CharacterSkinInstance* skin = GetSkin())
        skin->Show(false, {"Head", "Helmet", "Face", "Hat"});
}

AIPathBrain* AIBrain::PathBrain()
{
    // Made at the first call that needs it. Without the hint none is made, and the result is null
    // unless one is there already, so callers must expect null.
    if (!body->pathBrain && hasPathBrainHint) {
        // One that is already on the object is taken over. This is why ForgetLife destroys the old
        // one at once: it could be found here again.
        body->pathBrain = GetSceneObject().GetComponent<AIPathBrain>();
        if (!body->pathBrain)
            body->pathBrain = &GetSceneObject().AddComponent<AIPathBrain>();
        body->pathBrain->SetCanMove(true);
        body->pathBrain->InitPathBrain(*this);
    }
    return body->pathBrain;
}

bool AIBrain::InitPathBrainPhysics()
{
    // True only for the call that does the setup. Once the body is known, later calls return
    // false, just as when the rig lacks a part, so false alone doesn't mean failure.
    const auto* avatar = body->mapCollisionBody ? nullptr : GetSceneObject().GetComponentInChildren<CharacterAvatarRoot>();
    if (!avatar)
        return false;
    SceneObject& rig = avatar->GetSceneObject();
    rig.SetLayer(static_cast<int>(Layers::PuppetCollision));
    body->mapCollisionBody = rig.GetComponent<Rigidbody>();
    auto* capsule = rig.GetComponent<CapsuleCollider>();
    if (!body->mapCollisionBody || !capsule)
        return false;
    body->mapCollisionBody->SetUseGravity(true);
    capsule->SetEnabled(true);
    return true;
}

void AIBrain::KillPathSpeed()
{
    // Asks the field and not PathBrain(), which might create a path brain merely to stop it.
    if (!body->pathBrain)
        return;
    body->pathBrain->pathSpeed = 0;
    body->pathBrain->StopDead();
}

int AIBrain::LayerHint() const
{
    // The same number as the default layer of AIAction_SetBrainProperties.
    constexpr int charHitZone = 10;
    return body->layerHint.value_or(charHitZone);
}

void AIBrain::SetLayerHint(int layer)
{
    // The first hint wins; later ones are ignored while it is held.
    if (!body->layerHint)
        body->layerHint = layer;
}

bool AIBrain::UnparentBrain(bool unparentLinkedAnimator, float heightAdjust, bool hide)
{
    const auto unparent = [heightAdjust](SceneObject& object) {
        Zub::SceneManager::AddToPartition(object, PartitionID::Spawned);
        // Raises the object from where it stands after the move: a height of 2 with an adjustment
        // of 0.5 becomes 2.5.
        object.GetTransform().SetPosition(object.GetTransform().GetPosition() + Vector3::up * heightAdjust);
    };
    unparent(GetSceneObject());
    if (unparentLinkedAnimator && linkedAnimator) {
        const Transform& place = linkedAnimator->GetTransform();
        // Parent and local place have to be noted before unparent changes them. The animator then
        // moves from linkedAnimator to unparentedAnimator, so a second call doesn't unparent it
        // again.
        body->unparentedFrom = {place.GetParent(), place.GetLocalPosition(), place.GetLocalRotation()};
        body->unparentedAnimator = std::exchange(linkedAnimator, nullptr);
        unparent(body->unparentedAnimator->GetSceneObject());
    }
    CharController* figure = OwnerChar();
    if (hide && figure)
        figure->SetSkinAndWeaponRenderState(false, false, true);
    return true;
}
