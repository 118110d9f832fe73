// PrefabLinkGlobals.h: the texts that so many links record that none has to keep them itself.
#pragma once

#include <cstdint>
#include <string_view>

class PrefabLinkGlobals
{
public:
    /// Empty if it isn't one of them.
    static std::string_view FindString(std::int32_t hash);
};
