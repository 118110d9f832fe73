#include "missions/play/MissionCriteriaUpdate.h"

#include "ai/brain/AIBrain.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

void MissionCriteriaUpdate::AddBrainKilled(AIBrain& /*brain*/, HitInfo& /*hit*/) {}

HitInfo* MissionCriteriaUpdate::GetBrainKilledEntry(const AIBrain& /*brain*/)
{
    return nullptr;
}

int MissionCriteriaUpdate::GetNumEnemyBrainsKilled()
{
    return 0;
}

int MissionCriteriaUpdate::GetMultiKillHitCount()
{
    return 0;
}

std::vector<MissionCriteriaUpdate::Kill> MissionCriteriaUpdate::GetKillCamBrainsKilled(const AIBrain* /*target*/, bool /*checkRendering*/)
{
    return {};
}

void MissionCriteriaUpdate::AddFromCriteriaUpdate(const MissionCriteriaUpdate& /*other*/, bool /*needsHitAction*/) {}
