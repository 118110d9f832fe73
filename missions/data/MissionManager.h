// MissionManager.h: all missions that there are, and the one that is being played.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"
#include "missions/data/RegionMissions.h"
#include "missions/data/ScoringData.h"

class IDataFileProvider;
class MissionInstance;
class RequestHandle;
struct MetaUserStageData;

/// A region's missions come when the region is first needed, and stay until the next boot.
class MissionManager final : public MonoSingletonAuto<MissionManager>, public IGameFlow, public IGameSession
{
    REFLECTED_OBJECT(MissionManager)

public:
    /// The mission that is being played, or null.
    static MissionInstance* Current();

    void LoadDataBoot(IDataFileProvider& provider);
    void LoadDataPostBoot(IDataFileProvider& provider);

    // ---- What missions there are. Null if there is no such thing, or if its region isn't loaded.

    /// All regions, in the order of their file.
    const std::vector<std::shared_ptr<const MetaCampaignData>>& GetCampaignData() const { return metaCampaignData; }
    std::shared_ptr<const MetaCampaignData> GetCampaign(std::string_view region);
    /// Of those up to that number, the one with the highest.
    std::shared_ptr<const MetaCampaignData> GetCampaignRegionHighestLE(std::int64_t regionIndex) const;
    std::vector<std::string> RegionIDs() const;
    /// -1 if there is none.
    std::int32_t RegionIDToNum(std::string_view region);
    const RegionMissions* GetRegionMissions(std::string_view region) const { return regions.TryGet(region); }
    std::shared_ptr<const MetaMissionData> MissionData(std::string_view region, std::string_view set, std::string_view mission);
    /// The first loaded region that has the set, or "".
    std::string MissionHashToRegionID(std::string_view set) const;
    /// The player's results in it.
    static const MetaUserStageData* MissionUserStageData(std::string_view set, std::string_view mission);
    /// What enemies of that deck are worth.
    std::shared_ptr<const EnemyScoringData> GetScoringData(std::string_view deck);

    // ---- Loading regions. Whoever waits for a request acknowledges it, too. If it failed, an earlier copy of the region stays.

    std::shared_ptr<RequestHandle> LoadRegionData(const std::string& region);
    /// One after the other, until one fails.
    std::shared_ptr<RequestHandle> LoadRegionData(std::vector<std::string> wanted);
    /// The missions of the region in which the player last played that type, and those of the running events.
    std::shared_ptr<RequestHandle> LoadBootRegionData(std::string_view missionType);
    /// Throws a JsonError, and changes nothing, if the file is faulty.
    void OnRegionDataLoaded(const std::string& region, std::string_view json);

    // ---- The player's way through the regions

    /// Where he last played that type; at first it's the server's first region.
    std::string ProfileRegion(std::string_view missionType);
    static void WriteProfileMission(std::string_view missionType, std::string_view region);
    /// Asks the server to open the next region if the player meets its criterion. Whether it did.
    bool CheckUnlockRegion();
    TRANSIENT std::optional<std::int32_t> newRegion; ///< its number, once it was opened, until the player has seen it

    // ---- Killing sprees

    /// The last that so many kills reach, or null. The player's buffs add to the kills.
    const KillingSpreeData* GetKillingSpreeData(int kills) const;
    /// How many kills the next one takes; the same number if there is none.
    int GetNextKillingSpreeLevel(int currKills) const;
    /// How many of them so many kills reach.
    int GetKillingSpreeTier(int currKills) const;
    void IncKillingSpreeLevel();

    // ---- While one is played

    /// Of the camera that follows its last shot.
    std::string_view GetProjectileCameraID();
    /// What the loser reads, a key, and what analytics tell of it.
    struct FailText {
        std::string text;
        std::string reason;
    };
    static FailText GetObjectiveFailText(const MissionInstance& mission);
    /// Ends it if it's won or lost.
    static void OnObjectiveCriteriaChanged(MissionInstance& mission);
    /// The one that is being played, for that reason.
    static void LoseMission(const FailText& why);
    /// How often it was started since the program began.
    int PlaysSinceBoot(const MissionInstance& mission) const;

    TRANSIENT std::shared_ptr<MissionInstance> currentMissionInstance;

    void OnCreate() override;
    Task<> OnBootStart(int bootCount) override;
    void OnBootComplete(int bootCount) override;
    void OnMissionStart(SessionMission& mission) override;

private:
    static void EndMission(bool win, const std::string& reason);
    static Task<> LoadRegions(std::shared_ptr<RequestHandle> all, std::vector<std::string> regions);
    void ResetSounds(const MissionInstance& mission) const;

    std::vector<std::shared_ptr<const MetaCampaignData>> metaCampaignData;
    Map<std::string, RegionMissions> regions;
    Map<std::string, std::shared_ptr<const EnemyScoringData>> enemyScoringData;
    std::vector<KillingSpreeData> killingSpreeData;
    Map<std::string, int> playsSinceBoot; ///< by TrackingKey
};
