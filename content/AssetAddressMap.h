// AssetAddressMap.h: which content pack holds an asset, for all packs, whether they are on this device or not.
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Reflect.h"

class AssetAddressMap
{
    REFLECTED(AssetAddressMap)

public:
    static constexpr const char* fileName = "assetaddr.json";

    struct AssetAddress {
        REFLECTED(AssetAddress)

        std::int32_t h = 0; ///< the hash of the asset's path in lower case
        std::int32_t i = 0; ///< the number of its pack
    };

    std::vector<std::string> indexedPackIDs;
    std::vector<AssetAddress> assetAddresses;

    /// Throws JsonError.
    static AssetAddressMap Parse(std::string_view json);

    /// The pack of an asset, whose path may be in any case. Empty, with an error in the log, if there is none.
    std::string AssetPackID(const std::string& path) const;

private:
    TRANSIENT std::unordered_map<std::int32_t, std::int32_t> assetHashToPackMap;
};
