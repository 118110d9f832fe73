#include "missions/data/MissionManager.h"

#include "missions/play/MissionInstance.h"

MissionInstance* MissionManager::Current()
{
    const MissionManager* manager = NullableInstance();
    return manager ? manager->currentMissionInstance.get() : nullptr;
}

void MissionManager::LoadDataBoot(IDataFileProvider& /*provider*/) {}

void MissionManager::LoadDataPostBoot(IDataFileProvider& /*provider*/) {}

std::shared_ptr<const MetaCampaignData> MissionManager::GetCampaign(std::string_view /*region*/)
{
    return nullptr;
}

std::shared_ptr<const MetaMissionData> MissionManager::MissionData(std::string_view /*region*/, std::string_view /*set*/,
                                                                   std::string_view /*mission*/)
{
    return nullptr;
}

std::shared_ptr<RequestHandle> MissionManager::LoadBootRegionData(std::string_view /*missionType*/)
{
    return nullptr;
}

std::string MissionManager::ProfileRegion(std::string_view /*missionType*/)
{
    return {};
}

std::shared_ptr<const EnemyScoringData> MissionManager::GetScoringData(std::string_view /*deck*/)
{
    return nullptr;
}

std::string_view MissionManager::GetProjectileCameraID()
{
    return {};
}

void MissionManager::IncKillingSpreeLevel() {}

#include "missions/data/MissionManager.described.h"
