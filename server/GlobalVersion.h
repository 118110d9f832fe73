// GlobalVersion.h: which version of the game this is.
#pragma once

#include <string>
#include <string_view>

struct GlobalVersion {
    static constexpr std::string_view Version = "21815";            ///< of the sources
    static constexpr std::string_view ClientVersion = "G_WW500061"; ///< by which the server knows it

    /// Each version of the game has its own settings at the server.
    static std::string TweakFileName() { return "Tweak" + std::string(ClientVersion) + ".JSON"; }
    static std::string HotTweakFileName() { return "HotTweak" + std::string(ClientVersion) + ".JSON"; }
};
