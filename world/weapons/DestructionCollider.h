// DestructionCollider.h: says of a collider that what breaks is there or above it.
#pragma once

#include "engine/Component.h"

class HitInfo;

class DestructionCollider final : public Component
{
    REFLECTED_OBJECT(DestructionCollider)

public:
    void OnProjectileHit(HitInfo& hit) const;
};
