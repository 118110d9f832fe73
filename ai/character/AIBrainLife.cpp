// From a brain's start to its end: its figure, its marker, and whose side it is on.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/hits/AIAction_CivilianToAlien.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Layers.h"
#include "core/SceneManager.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioManager.h"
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
    isFirstFrame = true;
    AIBrainManager::Instance()->AddBrain(*this);
    if (!GetMarkUpOwner())
        GetSceneObject().AddComponent<MarkUpOwner>();
    AIBrainStatus* status = BrainStatus();
    (status ? *status : GetSceneObject().AddComponent<AIBrainStatus>()).InitialiseBrainStatus();
    tagTime = EnemyTagManager::Instance()->GetTaggingTime();
    StartUpBody();
}

void AIBrain::OnSpawned()
{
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
    ClearOutActions();
    ForgetLife();
    GameHUDManager::Instance()->DetachEnemyHUD(*this); // Without health, or he could be marked again.
}

void AIBrain::PoolObject_OnDestroy()
{
    ForEachAction([](AIAction& action) { action.OnPoolObjectDestroy(); });
    DestroyBrainBits();
}

void AIBrain::LeaveSpawnPoint(bool autoSpawn)
{
    if (const auto spawner = std::exchange(markupSpawner, nullptr))
        spawner->BrainRemoved(*this, autoSpawn);
}

void AIBrain::ForgetLife()
{
    LeaveSpawnPoint(false);
    // The world would only end it with the frame, and the next life may begin before that.
    World::DestroyImmediate(std::exchange(aiPathBrain, nullptr));
    ForgetBody();
    if (linkedAnimator && !linkedAnimator->GetTransform().IsChildOf(&GetTransform()))
        linkedAnimator = nullptr; // It belongs to a vehicle.
    brainActive = true;
    stairSpeedMult = 1;
    remapBrainAudio.clear();
    isEnemy = true;
    spawnActive = true;
    weaponOwnerType = WeaponOwner::Enemy;
    numHitsOnNewShell = 0;
    aliveTime = 0;
    hasHitAction = false;
    isDisguised = false;
    replicaKey = {};
    hiddenTargetID.clear();
    targetTransform = nullptr;
    hasPathBrainHint = true;
    applyAnimatorMovement = true;
    overrides = {};
    healthRegeneration = 0;
    canTag = true;

    actionString.clear();
    activeMultiAction = "NONE";
    multiActionIndex = -1;
    previousMultiActionIndex = -1;
    isFirstFrame = false;
    currentMoveSpeed = 0;
    vPreviousPosition.reset();
    health = 0;
    maxHealth = 0;
    defence = 0;
    hasLived = false;
    hasDied = false;
    isDeathReported = false;
    isDeathTold = false;
    numHits = 0;
    lastHitShellID = -1;
    ownerChar = nullptr;
    layerHint.reset();
    tagTime = 0;
    enemyHUD = nullptr;
    lastScopeOverTime = 0;
    ForceTaggingRefresh();
    if (AIBrainStatus* status = BrainStatus())
        status->currentState = AIStatus::Unset;
}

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
    if (!ownerChar)
        ownerChar = GetSceneObject().GetComponent<CharController>();
    return ownerChar;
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
    if (!aiPathBrain && hasPathBrainHint) {
        aiPathBrain = GetSceneObject().GetComponent<AIPathBrain>();
        if (!aiPathBrain)
            aiPathBrain = &GetSceneObject().AddComponent<AIPathBrain>();
        aiPathBrain->SetCanMove(true);
        aiPathBrain->InitPathBrain(*this);
    }
    return aiPathBrain;
}

bool AIBrain::InitPathBrainPhysics()
{
    const auto* avatar = body.mapCollisionBody ? nullptr : GetSceneObject().GetComponentInChildren<CharacterAvatarRoot>();
    if (!avatar)
        return false;
    SceneObject& rig = avatar->GetSceneObject();
    rig.SetLayer(static_cast<int>(Layers::PuppetCollision));
    body.mapCollisionBody = rig.GetComponent<Rigidbody>();
    auto* capsule = rig.GetComponent<CapsuleCollider>();
    if (!body.mapCollisionBody || !capsule)
        return false;
    body.mapCollisionBody->SetUseGravity(true);
    capsule->SetEnabled(true);
    return true;
}

void AIBrain::KillPathSpeed()
{
    if (!aiPathBrain)
        return;
    aiPathBrain->pathSpeed = 0;
    aiPathBrain->StopDead();
}

int AIBrain::LayerHint() const
{
    constexpr int charHitZone = 10;
    return layerHint.value_or(charHitZone);
}

void AIBrain::SetLayerHint(int layer)
{
    if (!layerHint)
        layerHint = layer;
}

bool AIBrain::UnparentBrain(bool unparentLinkedAnimator, float heightAdjust, bool hide)
{
    const auto unparent = [heightAdjust](SceneObject& object) {
        Zub::SceneManager::AddToPartition(object, PartitionID::Spawned);
        object.GetTransform().SetPosition(object.GetTransform().GetPosition() + Vector3::up * heightAdjust);
    };
    unparent(GetSceneObject());
    if (unparentLinkedAnimator && linkedAnimator) {
        const Transform& place = linkedAnimator->GetTransform();
        body.unparentedFrom = {place.GetParent(), place.GetLocalPosition(), place.GetLocalRotation()};
        body.unparentedAnimator = std::exchange(linkedAnimator, nullptr);
        unparent(body.unparentedAnimator->GetSceneObject());
    }
    CharController* figure = OwnerChar();
    if (hide && figure)
        figure->SetSkinAndWeaponRenderState(false, false, true);
    return true;
}

// ---- Its marker

MarkUpOwner* AIBrain::GetMarkUpOwner() const
{
    return GetSceneObject().GetComponent<MarkUpOwner>();
}

void AIBrain::CleanUpMarkUps()
{
    if (MarkUpOwner* owner = GetMarkUpOwner())
        owner->ReleaseMarkups();
}

std::string AIBrain::GetMarkUpID() const
{
    return markupSpawner ? markupSpawner->markupID : std::string();
}

MarkUp* AIBrain::GetMarkUp() const
{
    return markupSpawner ? markupSpawner->MarkUpVal() : nullptr;
}

void AIBrain::SendToMarkUp(std::string_view message)
{
    MarkUp* marker = GetMarkUp();
    if (auto* messager = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr)
        messager->MessageSend(message);
}

void AIBrain::TellDeath()
{
    if (!std::exchange(isDeathTold, true))
        SendToMarkUp("DEATH");
}

std::shared_ptr<SMk_Player> AIBrain::GetPlayerSpawn() const
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    return scenario ? scenario->FindPlayerSpawn(GetMarkUp()) : nullptr;
}

// ---- Whose side it is on

bool AIBrain::IsPlayer() const
{
    return weaponOwnerType == WeaponOwner::Player;
}

bool AIBrain::IsBuddy() const
{
    return markupSpawner && markupSpawner->IsBuddy();
}

bool AIBrain::IsDestructible() const
{
    return FindAIAction("destructible");
}

bool AIBrain::IsEnemy(bool spawnClassCheck, bool spawnFriendlyFlagCheck)
{
    if (!isEnemy || GetTagType() == TagType::unknown)
        return false;
    return !markupSpawner ||
           !((spawnFriendlyFlagCheck && markupSpawner->isFriendly) || (spawnClassCheck && markupSpawner->classID == "friendly"));
}

void AIBrain::RemoveDisguise()
{
    auto* alien = FindAction<AIAction_CivilianToAlien>();
    if (!alien)
        return;
    alien->DisguiseCompromised();
    isDisguised = false;
}
