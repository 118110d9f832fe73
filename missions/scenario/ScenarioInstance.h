// ScenarioInstance.h: loads the scenario of a session, and what it needs, and has its level built.
#pragma once

#include "flow/sessions/SessionScenario.h"

class MissionInstance;
class NavigationGraph;
class ZubYieldInstruction;
struct ScenarioData;

class ScenarioInstance final : public SessionScenario, public std::enable_shared_from_this<ScenarioInstance>
{
public:
    /// Nothing stands in the level if the id is empty. Each region has a folder. What was started before since the program began shows
    /// what is meant for who plays it again.
    ScenarioInstance(std::string region, std::string id, bool startScenario, bool mergeAssets, int playsSinceBoot = 0);
    /// That of the mission.
    ScenarioInstance(const MissionInstance& mission, bool startScenario, bool mergeAssets);

    /// Fails if the server can't send a file, and if one makes no sense. A second load waits for the first.
    std::shared_ptr<RequestHandleOf<ScenarioLoadStatus>> RequestLoadScenarioData(std::uint32_t assetFlags) override;
    void ConditionForPVE(const std::string& missionType, const std::string& variantKey) override;
    std::shared_ptr<ZubYieldInstructionOf<bool>> LoadScenarioAssets(std::uint32_t assetFlags, int maxAssetsPerEnemy,
                                                                    const std::string& variantKey) override;
    void ProcessEnableSets() override;
    bool StartScenario() const override { return startScenario; }
    void WarmUpObjectPools(int maxAssetsPerEnemy, const std::string& variantKey) override;
    Task<> UnloadScenarioAssets() override;

    /// Null until it is loaded, or if that has failed.
    const std::shared_ptr<ScenarioData>& GetScenarioData() const { return loadedScenarioData; }

    /// What missions have loaded is loaded anew, as there may be new content.
    static void ForgetFiles();
    /// The pack that has a file, such as "RegionMDE/sc_yard_6_10.wad" for "sc_yard7.json": each has five, by the number in their names.
    /// Throws std::invalid_argument for a file without a number from 0 to 100.
    static std::string BuildScenarioWadPath(std::string_view folder, std::string_view fileID);

private:
    using LoadRequest = std::shared_ptr<RequestHandleOf<ScenarioLoadStatus>>;

    static Task<> LoadScenarioData(std::shared_ptr<ScenarioInstance> self, LoadRequest request, std::uint32_t assetFlags);
    Task<ScenarioLoadStatus> LoadFiles(std::uint32_t assetFlags);
    static Task<> LoadAssets(std::shared_ptr<ScenarioInstance> self, std::shared_ptr<ZubYieldInstructionOf<bool>> handle,
                             std::vector<std::string> assets);

    const std::string region;
    const std::string id;
    const bool startScenario;
    const bool mergeAssets;
    const int playsSinceBoot;
    std::shared_ptr<ScenarioData> loadedScenarioData;
    std::shared_ptr<const NavigationGraph> loadedNavigation; ///< null if there is none
    const std::shared_ptr<ZubYieldInstruction> loading;      ///< waits while it loads
};
