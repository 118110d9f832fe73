/*
 * Gives a figure the props listed by its spawn point and hangs them on a bone. A prop with a
 * ShieldDestruction component becomes the shield and gets its health from the figure's.
 * PostCharacterSetup must have attached it before the switching and health calls can reach it;
 * until then they find no shield and at most remember the wish. BrainAwakeUpdate watches for the
 * figure's death and then lets the shield go.
 */
#include "ai/hits/AIAction_EnergyShield.h"

#include "ai/brain/AIBrain.h"
#include "ai/hits/ShieldDestruction.h"
#include "core/SceneManager.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "world/characters/CharController.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/Props.h"

static const AIActionRegistration<AIAction_EnergyShield> registration("energyshield");

void AIAction_EnergyShield::PostCharacterSetup()
{
    // A second setup would otherwise create all the props again.
    if (propObject)
        return;
    shieldActive = activeOnCreation;
    const std::shared_ptr<SMk_Spawn> spawn = OwnerBrain().MarkUpSpawner();
    if (!spawn)
        return;
    std::vector<std::string> equipment = spawn->GetEnemyEquipmentList();
    if (!shieldEQP.empty())
        equipment.push_back(shieldEQP);
    // Each prop goes through Attach, so with several shields the last one is the one that is
    // switched and destroyed.
    for (const std::string& id : equipment)
        if (SceneObject* prop = EnemyManager::Instance()->InstantiateProp(id, shieldActive))
            Attach(*prop);
}

void AIAction_EnergyShield::Attach(SceneObject& prop)
{
    AIBrain& brain = OwnerBrain();
    CharController* figure = brain.OwnerChar();
    Transform* bone = figure ? figure->GetAnimBone(attachBone) : nullptr;
    const Vector3 offset{xOffset, yOffset, zOffset};
    Transform& place = prop.GetTransform();
    // The parent comes first, because the local offset, rotation and scale below count from it.
    // Without the bone, the brain's own transform carries the prop.
    place.SetParent(bone ? bone : &brain.GetTransform(), false);
    place.SetLocalPosition(offset);
    place.SetLocalRotation(Quaternion::identity);
    place.SetLocalScale(shieldScale > 0 ? Vector3{shieldScale, shieldScale, shieldScale}
                                        : Vector3{shieldScaleX, shieldScaleY, shieldScaleZ});
    propObject = &prop;
    brain.RegisterPropObject(prop);
    tracker = prop.GetComponentInChildren<PropBoneTracker>(true);
    if (tracker) {
        // Reads the parent set above, so it is the bone, or the brain if there is none.
        tracker->trackerTransform = place.GetParent();
        tracker->rotTransform = &brain.GetTransform();
        tracker->keepUpright = keepUpright;
        tracker->vOffset = offset;
        tracker->track = true;
        Zub::SceneManager::AddToPartition(prop, PartitionID::Spawned);
    }
    if (auto* shield = prop.GetComponentInChildren<ShieldDestruction>(true)) {
        shieldDestruction = shield;
        shieldObject = &prop;
        // With 200 max health, a multiplier of 0.5 and no override the shield gets 100; an
        // override of 80 gives 80, whatever the figure has.
        shield->InitialiseShield(shieldHealthOverride > 0 ? shieldHealthOverride : brain.MaxHealth() * shieldHealthMultiplier, &brain,
                                 nullptr, destroyDelay);
    }
    shieldAttached = true;
}

void AIAction_EnergyShield::BrainAwakeUpdate()
{
    if (shieldAttached && OwnerBrain().IsDead())
        DropShield();
}

bool AIAction_EnergyShield::DropShield()
{
    // Clears the flag as it reads it, so the update after a death ends the shield once, and later
    // calls return false.
    if (!std::exchange(shieldAttached, false))
        return false;
    if (shieldDestruction)
        shieldDestruction->DestroyShield({}, {});
    if (tracker)
        tracker->StopTracking();
    return true;
}

void AIAction_EnergyShield::SetShieldActive(bool active)
{
    shieldActive = active;
    if (!shieldObject || !shieldDestruction)
        return;
    if (active) {
        shieldObject->SetActive(true);
        shieldDestruction->PlayTimelineIntro();
    } else if (!shieldDestruction->InShutdown()) {
        // Switching off only plays the outro; the object isn't deactivated here. A shield that is
        // already shutting down is left to finish.
        shieldDestruction->PlayTimelineOutro();
    }
}

bool AIAction_EnergyShield::GetShieldActive()
{
    // Asking also corrects the flag, since a shield that is shot down shuts itself down without
    // telling this action.
    if (shieldDestruction && shieldDestruction->InShutdown())
        shieldActive = false;
    return shieldActive;
}

void AIAction_EnergyShield::SetShieldHealth(float health)
{
    if (shieldDestruction)
        shieldDestruction->SetHealth(health);
}

std::string AIAction_EnergyShield::ActionStatus()
{
    const auto describe = [this](float (ShieldDestruction::*number)() const) {
        return shieldDestruction ? fmt::format("{}", (shieldDestruction.Get()->*number)()) : "NO SHIELD DESTRUCTION";
    };
    return fmt::format("{}\nShield Max Health:{}\nShield Current Health:{}", AIAction::ActionStatus(),
                       describe(&ShieldDestruction::CurrentHealth), describe(&ShieldDestruction::GetHealth));
}

#include "ai/hits/AIAction_EnergyShield.described.h"
