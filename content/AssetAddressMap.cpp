/*
 * Turns a JSON table of path hashes and pack numbers into a lookup that names the pack of a given
 * path.
 */
#include "content/AssetAddressMap.h"

#include "core/Hashes.h"
#include "core/StringHelper.h"
#include "data/ZubJson.h"
#include "engine/Log.h"

AssetAddressMap AssetAddressMap::Parse(std::string_view json)
{
    auto map = ZubJson::ToObject<AssetAddressMap>(json, ZubJson::JsonLib::VantorJson);
    // Of entries with the same hash the last one wins.
    for (const AssetAddress& address : map.assetAddresses)
        map.assetHashToPackMap[address.h] = address.i;
    return map;
}

std::string AssetAddressMap::AssetPackID(const std::string& path) const
{
    const auto found = assetHashToPackMap.find(StringHelper::GetHashCode(StringHelper::ToLower(path)));
    // A negative number becomes huge as std::size_t, so this one comparison rejects it, too.
    if (found != assetHashToPackMap.end() && std::size_t(found->second) < indexedPackIDs.size())
        return indexedPackIDs[found->second];
    Log::Error(fmt::format("[AMGR] Failed to find asset hash for {} - have you got latest?", path));
    return "";
}

#include "content/AssetAddressMap.described.h"
