/*
 * Passes on what a figure of this device does to the replicators, under the replica key of its
 * brain. A shot that kills goes to the replica registered under that same key, which may fire it
 * in place of the weapon.
 */
#include "pvp/replicas/AIAction_PlayerLocal.h"

#include "ai/brain/AIBrain.h"
#include "pvp/replicas/ReplicaManager.h"
#include "world/player/PlayerController.h"
#include "world/weapons/AttackerWeaponEvents.h"

void AIAction_PlayerLocal::ReplicateTargetLook(Vector2 look) const
{
    ReplicaManager::Instance()->Replicate(&IReplicator::ReplicateLook, OwnerBrain().replicaKey, look);
}

void AIAction_PlayerLocal::OnAttackerWeaponPreFire(AttackerWeaponPreFireEvent& shot) const
{
    // For a shot that doesn't kill body stays null, so the event goes on untouched.
    IPVPReplica* body = shot.isKillShot ? ReplicaManager::Instance()->ReplicaInterface(OwnerBrain().replicaKey) : nullptr;
    if (!body || !body->TakeKillShot(shot.fireSourcePos, shot.fireTargetPos, shot.killShotHit.aiBrain))
        return;
    // Set only once the body has fired; if it refuses, the event stays as it came.
    shot.eventProcessed = shot.eventReceiverProcessShot = true;
}

PlayerController* AIAction_PlayerLocal::Player() const
{
    return HasBrain() ? OwnerBrain().OwnerPlayerController() : nullptr;
}

std::optional<Vector3> AIAction_PlayerLocal::FindAimPoint(PlayerController& player)
{
    const std::optional<Ray> ray = player.GetAimRay();
    return ray ? std::optional(ray->GetPoint(PlayerController::playerSettings->aimRaycastDistance)) : std::nullopt;
}

#include "pvp/replicas/AIAction_PlayerLocal.described.h"
