// SessionScenario.h: what a session must know of the scenario in its level: enemies, player, dressing. Missions implement it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/Task.h"

template<class T>
class RequestHandleOf;
template<class T>
class ZubYieldInstructionOf;

/// Where the files of a scenario came from, if not from the server.
struct ScenarioLoadStatus {
    bool discCacheScenarioData = false;
    bool discCacheNavData = false;
    bool memCacheScenarioData = false;
    bool memCacheNavData = false;
};

/// The flags are those of GameSession. It is loaded in this order.
class SessionScenario
{
public:
    virtual ~SessionScenario() = default;

    virtual std::shared_ptr<RequestHandleOf<ScenarioLoadStatus>> RequestLoadScenarioData(std::uint32_t assetFlags) = 0;
    /// Makes what was loaded fit the type of the mission, see MissionWords, and its region.
    virtual void ConditionForPVE(const std::string& missionType, const std::string& variantKey) = 0;
    /// No limit for 0. The result is whether anything had to be loaded or unloaded.
    virtual std::shared_ptr<ZubYieldInstructionOf<bool>> LoadScenarioAssets(std::uint32_t assetFlags, int maxAssetsPerEnemy,
                                                                            const std::string& variantKey) = 0;
    /// Shows what its author has switched on at the beginning.
    virtual void ProcessEnableSets() = 0;
    /// Whether it is played, and not only looked at.
    virtual bool StartScenario() const = 0;
    virtual void WarmUpObjectPools(int maxAssetsPerEnemy, const std::string& variantKey) = 0;

    virtual Task<> UnloadScenarioAssets() = 0;
};
