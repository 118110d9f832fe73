// ZubAdjustManager.h: the attribution service learns of a player's milestones, and tells which advertisement brought him.
#pragma once

#include <cstdint>
#include <string>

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

    static void LogEvent(EventInds event);
};
