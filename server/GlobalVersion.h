// GlobalVersion.h: which version of the game this is.
#pragma once

#include <string_view>

struct GlobalVersion {
    static constexpr std::string_view Version = "21815";            ///< of the sources
    static constexpr std::string_view ClientVersion = "G_WW500061"; ///< by which the server knows it
};
