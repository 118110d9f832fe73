// PlayerPatchSettings.h: what a build of the game knows of content packs, from a file that comes with it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Reflect.h"

struct PlayerPatchSettings {
    REFLECTED(PlayerPatchSettings)

    static constexpr const char* fileName = "pps.json";

    std::vector<std::string> rawVersionMap;            ///< see ApplySession::ResolvePatchUpdatePaths
    std::string autoBuildVersion;                      ///< if given, the build goes with this version of its content alone
    std::vector<std::string> localPackages;            ///< packs that come with it, and are installed from there
    std::vector<std::string> localCompressionVariants; ///< of those: "pack:app"
    std::vector<std::string> bypassPackages;           ///< packs that are copied in place of being patched
};

class PlayerPatchSettingsManager
{
public:
    /// A build without the file has the defaults, and so has one whose file is damaged.
    static void LoadPatchSettings();
    static const PlayerPatchSettings& Get() { return *playerPatchSettings; }

    /// -1 for a pack that doesn't come with the build. Throws std::logic_error if the settings make no sense.
    static std::int32_t LocalPackCompressionVariant(const std::string& pack);

private:
    static inline Global<PlayerPatchSettings> playerPatchSettings;
};
