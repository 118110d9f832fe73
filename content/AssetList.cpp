#include "content/AssetList.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "core/Hashes.h"
#include "core/StringHelper.h"

using StringHelper::ToLower;

namespace
{

constexpr std::string_view fallbackMark = "fallback:";

template<class Records, class Key>
typename Records::mapped_type Find(const Records& records, const Key& key)
{
    const auto found = records.find(key);
    return found == records.end() ? typename Records::mapped_type() : found->second;
}

/// What stands between the first colon and the next.
std::string GetValue(const std::string& line)
{
    const std::size_t colon = line.find(':');
    if (colon == std::string::npos)
        throw std::invalid_argument(fmt::format("A set of fallback assets has no value in \"{}\".", line));
    return ToLower(std::string_view(line).substr(colon + 1, line.find(':', colon + 1) - colon - 1));
}

bool IsSetBegin(const std::string& line)
{
    return line.find(fallbackMark) != std::string::npos;
}

} // namespace

AssetInfo::AssetInfo(std::string_view bundle, std::string_view source, std::string_view destination, std::string_view package,
                     const std::vector<std::string>& dependencies)
    : bundlePath(ToLower(bundle)), packageRoot(ToLower(package)), sourcePath(ToLower(source)), destinationPath(ToLower(destination)),
      sourcePathHash(StringHelper::GetHashCode(sourcePath))
{
    for (const std::string& dependency : dependencies)
        dependencyBundles.push_back(ToLower(dependency));
}

void AssetInfoList::AddPack(const std::string& id, const AssetInfoList& list)
{
    if (std::ranges::find(packListIDs, id) == packListIDs.end())
        packListIDs.push_back(id);
    assetInfoList.insert(assetInfoList.end(), list.assetInfoList.begin(), list.assetInfoList.end());
}

void AssetList::BuildAssetMaps()
{
    assetPathToAssetMap.clear();
    assetNameToAssetMap.clear();
    assetHashToAssetMap.clear();
    assetBundlePathToAssetsMap.clear();
    assetBundleNormalisedNameToAssetsMap.clear();
    for (const Record& record : assetInfo.assetInfoList) {
        assetPathToAssetMap[ToLower(record->sourcePath)] = record;
        assetNameToAssetMap[record->destinationPath] = record;
        assetHashToAssetMap[record->sourcePathHash] = record;
        assetBundlePathToAssetsMap[ToLower(record->bundlePath)].push_back(record);
        assetBundleNormalisedNameToAssetsMap[ToLower(record->NormalisedBundlePath())].push_back(record);
    }
}

AssetList::Record AssetList::FindAsset(const std::string& path) const
{
    std::string name = ToLower(path);
    // A fallback may be missing itself and have one of its own, but none is asked for ever.
    for (std::size_t attempt = 0; attempt <= assetFallbacks.size() && !name.empty(); ++attempt) {
        if (Record found = Find(assetPathToAssetMap, name))
            return found;
        name = GetFallback(name);
    }
    return nullptr;
}

AssetList::Record AssetList::FindAsset(std::int32_t hash) const
{
    return Find(assetHashToAssetMap, hash);
}

AssetList::Record AssetList::FindAssetByShortName(const std::string& name) const
{
    return Find(assetNameToAssetMap, name);
}

AssetList::Record AssetList::FindAssetInfoByBundle(std::string_view name) const
{
    const std::vector<Record> records = FindAllAssetInfoByBundle(name);
    return records.empty() ? nullptr : records.front();
}

std::vector<AssetList::Record> AssetList::FindAllAssetInfoByBundle(std::string_view name) const
{
    const std::string key = ToLower(name);
    std::vector<Record> records = Find(assetBundlePathToAssetsMap, key);
    return records.empty() ? Find(assetBundleNormalisedNameToAssetsMap, key) : records;
}

void AssetList::BuildAssetFallbacks(const std::vector<std::string>& lines)
{
    std::vector<AssetFallbackSet> sets;
    for (auto line = std::ranges::find_if(lines, IsSetBegin); line != lines.end();) {
        const auto end = std::find_if(line + 1, lines.end(), IsSetBegin);
        if (line + 1 == end)
            throw std::invalid_argument(fmt::format("A set of fallback assets ends after \"{}\".", *line));
        AssetFallbackSet& set = sets.emplace_back(GetValue(*line), GetValue(line[1]));
        std::transform(line + 2, end, std::back_inserter(set.matchingPatterns), ToLower);
        line = end;
    }
    assetFallbacks = std::move(sets);
}

std::string AssetList::GetFallback(std::string_view path) const
{
    const auto isInPath = [&](const std::string& pattern) { return path.find(pattern) != std::string_view::npos; };
    const auto set = std::ranges::find_if(assetFallbacks, [&](const AssetFallbackSet& each) {
        return !each.fallbackAsset.empty() && isInPath(each.rootPattern) && std::ranges::any_of(each.matchingPatterns, isInPath);
    });
    return set == assetFallbacks.end() ? "" : set->fallbackAsset;
}

bool StaysInFolder(std::string_view path)
{
    if (path.empty() || path.find_first_of(std::string_view("\\\0", 2)) != std::string_view::npos)
        return false;
    const std::filesystem::path parts(path);
    return parts.is_relative() && std::ranges::find(parts, "..") == parts.end();
}

#include "content/AssetList.described.h"
