// ZubAdManager.h: the game's way to the device's advert network, if it has one.
#pragma once

#include <span>

#include "core/Singletons.h"
#include "engine/Map.h"
#include "platform/ZubAdProvider.h"

/// Nothing is loaded before the player has said whether adverts may be made for him.
class ZubAdManager final : public MonoSingletonAuto<ZubAdManager>
{
    REFLECTED_OBJECT(ZubAdManager)

public:
    /// With the network that there is now. From then on it does what it was told before.
    void Initialize(bool loadsOnRequest);
    void SetConsent(bool isGranted);
    void SetDebug(bool isEnabled);
    /// The early ones at once, the others one in each frame. Those in both lists count as early.
    void StartLoad(std::vector<std::string> earlyPlacements, std::vector<std::string> latePlacements);

    /// Disabled without a network.
    ZubPlacementState GetPlacementState(const std::string& placement);
    bool IsVideoAvailable(const std::string& placement) { return GetPlacementState(placement) == ZubPlacementState::Ready; }
    /// Loads it first if need be. Declined if the player has left it early. What hasn't begun after ten seconds has failed.
    Task<Outcome> Show(std::string placement, std::string player);
    /// Empty without a network.
    std::string GetNetwork() const { return provider ? provider->GetName() : ""; }

private:
    Task<> LoadAll();
    void Load(const std::string& placement) const;

    std::shared_ptr<ZubAdProvider> provider;
    bool loadsOnRequest = false;
    std::optional<bool> consent; ///< his answer, once there is one
    std::vector<std::string> earlyPlacements;
    std::vector<std::string> latePlacements;
    TaskHandle loading;
    Map<std::string, ZubPlacementState> loggedStates; ///< by placement, so that the log tells of each change once
};
