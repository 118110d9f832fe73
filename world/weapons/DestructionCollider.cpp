/*
 * Passes a hit on a collider up to the DestructionBase that it belongs to; if there is none,
 * nothing happens.
 */
#include "world/weapons/DestructionCollider.h"

#include "engine/SceneObject.h"
#include "world/weapons/DestructionBase.h"

void DestructionCollider::OnProjectileHit(HitInfo& hit) const
{
    if (auto* target = GetSceneObject().GetComponentInParent<DestructionBase>())
        target->OnProjectileHit(hit);
}

#include "world/weapons/DestructionCollider.described.h"
