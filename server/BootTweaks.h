// BootTweaks.h: what the server tells of itself, and decides, before the game first talks to it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Reflect.h"

/// It stands in the same file as the server's other settings, of which the device keeps a copy from the last run.
struct BootTweak {
    REFLECTED(BootTweak)

    bool analytics = false; ///< whether to start these services
    bool attribution = false;
    bool adsLoadApi = false;
    std::vector<std::string> lowPerfDevices_iOS; ///< models whose players are warned that the game may run badly
    std::vector<std::string> adPlacementsRetailEarly;
    std::vector<std::string> adPlacementsRetail;

    /// For the remote log, which explains them.
    KEY("RlogIps") std::vector<std::string> rlogIps;
    KEY("RlogPorts") std::vector<std::int32_t> rlogPorts;
    KEY("RlogSvcMask") std::int32_t rlogSvcMask = 0;
    KEY("RlogTestAdrs") std::vector<std::string> rlogTestAdrs;
    KEY("RlogIds") std::vector<std::string> rlogIds;
    KEY("RlogInclude") std::vector<std::string> rlogInclude;
    KEY("RlogExclude") std::vector<std::string> rlogExclude;
    KEY("RlogFlags") std::int32_t rlogFlags = 0;
    KEY("RlogQSize") std::int32_t rlogQSize = 0;
    KEY("RlogQDrain") std::int32_t rlogQDrain = 0;
    KEY("RlogThreshold") float rlogThreshold = 0;
    KEY("RlogMem") bool rlogMem = false;

    std::int32_t requestTimeout = 10; ///< for requests to the game server, in seconds
    std::int32_t errTimeAnd = 0;      ///< how long the server will be away, in seconds; 0 if it is there
    std::string errUrlAnd;            ///< where players can read about that

    std::vector<std::string> gdprCountries;     ///< codes of the regions where players are asked for their consent, or "*" for all
    std::vector<std::string> gdprPrivacyURLMap; ///< "GB|https://..." for a region, "|https://..." for all others
    std::vector<std::string> gdprTermsURLMap;
    std::string languageInfo; ///< the list of languages, as JSON
};

class BootTweaks
{
public:
    /// Null until the file has been read. Nothing is sent to the game server before that.
    static const BootTweak* BootTweakData() { return bootTweakData->get(); }
    /// Throws JsonError, and changes nothing, for anything that isn't such a record.
    static void Deserialize(std::string_view json);
    /// Until the server's record comes: a device may have no copy yet, or a damaged one.
    static void UseDefaults();
    static bool HasOnlyDefaults() { return hasOnlyDefaults; }

    /// The page that a player in that region is to be shown: in one that gdprCountries names its own or else that of "GB", in others
    /// the one for all. Empty if there is none.
    static std::string GetPrivacyURLFromRegion(std::string_view region);
    static std::string GetTermsURLFromRegion(std::string_view region);

private:
    static inline Global<std::shared_ptr<const BootTweak>> bootTweakData;
    static inline Global<bool> hasOnlyDefaults = false;
};
