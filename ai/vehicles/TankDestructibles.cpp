/*
 * Passes hits on the eye of a tank on to its AIAction_Tank, which RegisterTankAction has to set
 * first; until then a hit does nothing and there is no owner brain.
 */
#include "ai/vehicles/TankDestructibles.h"

#include "ai/brain/AIBrain.h"
#include "ai/vehicles/AIAction_Tank.h"
#include "timeline/TimelineController.h"
#include "world/weapons/HitInfo.h"

void TankDestructibles::RegisterTankAction(AIAction_Tank& newTankAction)
{
    // Held as a weak_ptr, so this part doesn't keep the action alive; each use has to lock it.
    tankAction = std::static_pointer_cast<AIAction_Tank>(newTankAction.shared_from_this());
}

void TankDestructibles::OnProjectileHit(HitInfo& hit)
{
    const auto tank = tankAction.lock();
    if (!hit.IsHitTestTypeNormal() || destructibleType != TankDestructibleType::Eye || !tank || !tank->HasBrain())
        return;
    if (tlc)
        tlc->PlayRange("Dead");
    tank->EyeDestroyed(hit);
}

AIBrain* TankDestructibles::GetOwnerBrain() const
{
    const auto tank = tankAction.lock();
    return tank && tank->HasBrain() ? &tank->OwnerBrain() : nullptr;
}

#include "ai/vehicles/TankDestructibles.described.h"
