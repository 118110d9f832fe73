/*
 * Passes on what happens to a figure at the wheel to its vehicle, which is looked up through the
 * spawner's parent object at each hit. A hit that isn't normal but would kill him can kill the
 * vehicle too. The first normal hit that finds him dead makes him leave the wheel, once only.
 */
#include "ai/brain/AIBrain.h"
#include "ai/vehicles/AIAction_PathVehicle.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"

namespace
{

/// Whoever sits at the wheel. When he is shot, the vehicle stops, and may end with him.
class AIAction_Driver final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Driver)

public:
    bool deathKillsVehicle = false;
    float deathDist = 5; ///< it still rolls so many metres. Below 0 it stops at once

    int EvaluateWeight() override { return OwnerBrain().IsDead() ? ActionWeights::INACTIVE : ActionWeights::BACKGROUND; }
    bool ActionProcessHit(HitInfo& hit) override
    {
        AIBrain* vehicle = GetVehicle();
        // Without the second check, a brain whose spawner hangs on its own object would pass the
        // hit on to itself.
        if (!vehicle || vehicle == &OwnerBrain())
            return false;
        // IsDead is asked before the exchange, so normal hits that he survives don't use up the
        // one time he leaves the wheel.
        if (!hit.IsHitTestTypeNormal()) {
            if (deathKillsVehicle && hit.attackingProjCore && !hit.attackingProjCore->shell.expired() && !vehicle->IsDead() &&
                hit.DoesThisHitKill(&OwnerBrain()))
                hit.attackingProjCore->DoManualKill(*CopyForVehicle(hit), *vehicle);
        } else if (OwnerBrain().IsDead() && !std::exchange(hasLeftWheel, true))
            LeaveWheel(*vehicle, hit);
        return false;
    }

private:
    /// Level scripts may seat him at any time.
    AIBrain* GetVehicle() const
    {
        const auto& spawner = OwnerBrain().MarkUpSpawner();
        return spawner && spawner->parentGO ? spawner->parentGO->GetComponent<AIBrain>() : nullptr;
    }
    static std::shared_ptr<HitInfo> CopyForVehicle(const HitInfo& hit)
    {
        // Clearing works on the copy, so the driver's own hit keeps its DRC info.
        auto copy = hit.CopyForAnother();
        copy->ClearDRCInfo();
        return copy;
    }
    void LeaveWheel(AIBrain& vehicle, const HitInfo& hit) const
    {
        if (deathKillsVehicle && !vehicle.IsDead()) {
            const auto kill = CopyForVehicle(hit);
            // DoManualKill needs a projectile to run on, so a hit without one gets a new one.
            const auto shot = kill->attackingProjCore ? kill->attackingProjCore : std::make_shared<ProjectileCore>();
            shot->DoManualKill(*kill, vehicle);
            vehicle.SetHealth(0); // Also if none of its actions takes hits.
            if (auto* driven = vehicle.FindAction<AIAction_PathVehicle>())
                driven->DeathByPilotKilled(*kill);
        }
        // Also after a kill, and then only once DeathByPilotKilled has been called.
        if (auto* driven = deathDist >= 0 ? vehicle.FindAction<AIAction_PathVehicle>() : nullptr)
            driven->RollOut(deathDist);
    }

    bool hasLeftWheel = false;
};
DESCRIBE(AIAction_Driver, AIAction){.fields = {FIELD(deathKillsVehicle), FIELD(deathDist), TRANSIENT_FIELD(hasLeftWheel)}};

const AIActionRegistration<AIAction_Driver> driver("driver");

} // namespace
