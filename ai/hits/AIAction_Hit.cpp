#include "ai/hits/AIAction_Hit.h"

namespace
{

const AIActionRegistration<AIAction_Hit> hit("hit");

} // namespace

void AIAction_Hit::InitialiseAction() {}

void AIAction_Hit::LateInit() {}

int AIAction_Hit::EvaluateWeight()
{
    return 0;
}

bool AIAction_Hit::ActionProcessHit(HitInfo& /*hit*/)
{
    return false;
}

bool AIAction_Hit::DoDeathAnimAndVFX(HitInfo* /*hit*/)
{
    return false;
}

void AIAction_Hit::DoRagdoll(HitInfo& /*hit*/, float /*forceScale*/) {}

void AIAction_Hit::DoRagdoll_DAC(HitInfo& /*hit*/, float /*forceScale*/) {}

#include "ai/hits/AIAction_Hit.described.h"
