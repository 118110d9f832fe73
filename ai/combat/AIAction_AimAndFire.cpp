#include "ai/combat/AIAction_AimAndFire.h"

#include "engine/Transform.h"
#include "world/characters/CharController.h"

namespace
{

const AIActionRegistration<AIAction_AimAndFire> aimAndFire("aimandfire");

} // namespace

void AIAction_AimAndFire::DoAwakeAiming() {}

#include "ai/combat/AIAction_AimAndFire.described.h"
