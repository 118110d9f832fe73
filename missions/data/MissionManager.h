// MissionManager.h: all missions that there are, and the one that is being played.
#pragma once

#include "core/Singletons.h"

class IDataFileProvider;
class MissionInstance;
class RequestHandle;
struct EnemyScoringData;
struct MetaCampaignData;
struct MetaMissionData;

class MissionManager final : public MonoSingletonAuto<MissionManager>
{
    REFLECTED_OBJECT(MissionManager)

public:
    /// The mission that is being played, or null.
    static MissionInstance* Current();

    void LoadDataBoot(IDataFileProvider& provider);
    void LoadDataPostBoot(IDataFileProvider& provider);

    // ---- What missions there are. Null if there is no such thing, or if its region isn't loaded.

    std::shared_ptr<const MetaCampaignData> GetCampaign(std::string_view region);
    std::shared_ptr<const MetaMissionData> MissionData(std::string_view region, std::string_view set, std::string_view mission);
    /// The missions of the region in which the player last played that type, and those of the running events.
    std::shared_ptr<RequestHandle> LoadBootRegionData(std::string_view missionType);
    std::string ProfileRegion(std::string_view missionType);
    /// What enemies of that deck are worth.
    std::shared_ptr<const EnemyScoringData> GetScoringData(std::string_view deck);

    // ---- While one is played

    /// Of the camera that follows its last shot.
    std::string_view GetProjectileCameraID();
    void IncKillingSpreeLevel();

    TRANSIENT std::shared_ptr<MissionInstance> currentMissionInstance;
};
