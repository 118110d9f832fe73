#include "world/characters/DRCM.h"

#include "engine/SceneObject.h"

bool DRCM::RayCast(const Ray& /*ray*/, float /*distance*/, DRCHitInfo& /*hit*/)
{
    return false;
}

bool DRCM::RaySphereCast(const Ray& /*ray*/, float /*distance*/, float /*radius*/, DRCHitInfo& /*rayHit*/, DRCHitInfo& /*sphereHit*/)
{
    return false;
}

void DRCM::ResetTransformed() {}

#include "world/characters/DRCM.described.h"
