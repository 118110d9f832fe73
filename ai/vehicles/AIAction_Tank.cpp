#include "ai/vehicles/AIAction_Tank.h"

void AIAction_Tank::ActivateGunner() {}
void AIAction_Tank::SetGunnerProperties(bool /*autoActivate*/, float /*appearDelay*/) {}
void AIAction_Tank::SetActiveComponents(const std::vector<std::string>& /*names*/) {}
void AIAction_Tank::HandleArriveAtNode(bool /*isTankTurnNode*/) {}
void AIAction_Tank::EyeDestroyed(HitInfo& /*hit*/) {}

#include "ai/vehicles/AIAction_Tank.described.h"
