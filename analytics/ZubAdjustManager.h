// ZubAdjustManager.h: the attribution service learns of a player's milestones, and tells which advertisement brought him.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

/// Which advertisement brought the player. What the service doesn't know is empty.
struct Attribution {
    std::string network;
    std::string trackerToken;
    std::string trackerName;
    std::string campaign;
    std::string adGroup;
    std::string creative;
    std::string clickLabel; ///< the invitation that he followed, if any
};

/// What knows how to speak with the service.
class AttributionClient
{
public:
    virtual ~AttributionClient() = default;
    /// The callbacks come on the main thread.
    virtual void Start(const std::string& appToken, Callback<void(const Attribution& attribution)> attributed,
                       Callback<void(const std::string& link)> linkFollowed) = 0;
    virtual void LogEvent(const std::string& token) = 0;
};

/// Off without a client, or without the setting "attributionAppToken". An event's token is a setting such as "attributionJoinClan"; one
/// without isn't sent.
class ZubAdjustManager
{
public:
    /// The server and the regions' data name them. AppToken and Count are no events.
    enum class EventInds : std::int32_t {
        AppToken,
        DeviceBlocked,
        FbSignup,
        RateGame,
        TutorialComplete,
        Zone1Complete,
        Zone2Complete,
        Zone3Complete,
        Zone4Complete,
        Zone5Complete,
        PvPleague1to5,
        PvPleague6to10,
        LegendLeague1,
        LegendLeague2,
        LegendLeague3,
        LegendLeague4,
        LegendLeague5,
        PlayerLevel10,
        PlayerLevel20,
        PlayerLevel30,
        JoinClan,
        Count
    };

    /// Once; others change nothing.
    static void Init();
    static void LogEvent(EventInds event);

    static inline Global<std::shared_ptr<AttributionClient>> client;

private:
    static bool CanLog(EventInds event);

    static inline Global<bool> initialised = false;
    static inline Global<bool> canUse = false;
};
