// BundleVersion.h: the version of the game by which stores and players know it. GlobalVersion.h has that of its sources.
#pragma once

#include <cstdint>
#include <string_view>

inline constexpr std::string_view bundleVersion = "1.40.2";

/// Its digits: 1402. Of two versions that a store is given, the later one must have the higher code.
constexpr std::int32_t GetBundleVersionCode()
{
    std::int32_t code = 0;
    for (const char character : bundleVersion)
        if (character != '.')
            code = code * 10 + (character - '0');
    return code;
}
