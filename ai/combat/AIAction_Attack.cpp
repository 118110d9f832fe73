#include "ai/combat/AIAction_Attack.h"

#include "engine/Transform.h"
#include "world/characters/CharController.h"

Transform* AIAction_Attack::GetTargetTrans(bool /*forceGet*/)
{
    return nullptr;
}

void AIAction_Attack::PostWeaponAdd() {}

void AIAction_Attack::SetNewTarget(std::string /*name*/) {} // NOLINT(performance-unnecessary-value-param): will keep it

Vector3 AIAction_Attack::UpdateTarget()
{
    return {};
}

#include "ai/combat/AIAction_Attack.described.h"
