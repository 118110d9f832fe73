/*
 * Finds the record of an asset or a bundle in the joined lists of the packs. AddPack gathers the
 * records, and BuildAssetMaps must run after that, since the searches by path and by bundle use
 * its maps; those by hash and by short name go through the list itself. A path that isn't listed
 * is led on through the fallback sets, which BuildAssetFallbacks reads from lines of text.
 * StaysInFolder stands apart and judges a path by its text alone.
 */
#include "content/AssetList.h"

#include <algorithm>
#include <ranges>
#include <stdexcept>

#include "core/Hashes.h"
#include "core/StringHelper.h"

using StringHelper::ToLower;

namespace
{

constexpr std::string_view fallbackMark = "fallback:";

AssetList::Record Find(const std::unordered_map<std::string, AssetList::Record>& records, const std::string& key)
{
    const auto found = records.find(key);
    return found == records.end() ? nullptr : found->second;
}

/// The last one with that value.
template<class Value>
AssetList::Record Find(const std::vector<AssetList::Record>& records, Value AssetInfo::* member, const auto& value)
{
    // Searched from the back, so that a later record hides an earlier one, as in
    // assetPathToAssetMap.
    const auto found = std::find_if(records.rbegin(), records.rend(), [&](const auto& record) { return (*record).*member == value; });
    return found == records.rend() ? nullptr : *found;
}

/// What stands between the first colon and the next.
std::string GetValue(const std::string& line)
{
    const std::size_t colon = line.find(':');
    if (colon == std::string::npos)
        throw std::invalid_argument(fmt::format("A set of fallback assets has no value in \"{}\".", line));
    // For "root:ui/:x" the colons are at 4 and 8, so it takes 8 - 4 - 1 = 3 characters from 5 on:
    // "ui/". Without a second colon npos makes the length so large that substr takes the rest.
    return ToLower(std::string_view(line).substr(colon + 1, line.find(':', colon + 1) - colon - 1));
}

bool IsSetBegin(const std::string& line)
{
    return line.find(fallbackMark) != std::string::npos;
}

} // namespace

// The hash is made from the member sourcePath, not from the parameter, and so from lower case, as
// AssetAddressMap expects it. This needs sourcePath to be declared before sourcePathHash, since
// members are initialised in the order of their declaration.
AssetInfo::AssetInfo(std::string_view bundle, std::string_view source, std::string_view destination, std::string_view package,
                     const std::vector<std::string>& dependencies)
    : bundlePath(ToLower(bundle)), packageRoot(ToLower(package)), sourcePath(ToLower(source)), destinationPath(ToLower(destination)),
      sourcePathHash(StringHelper::GetHashCode(sourcePath))
{
    for (const std::string& dependency : dependencies)
        dependencyBundles.push_back(ToLower(dependency));
}

void AssetInfoList::AddPack(const std::string& id, AssetInfoList list)
{
    // A pack that is added twice keeps one ID, but its records are appended again.
    if (std::ranges::find(packListIDs, id) == packListIDs.end())
        packListIDs.push_back(id);
    std::ranges::move(list.assetInfoList, std::back_inserter(assetInfoList));
}

void AssetList::BuildAssetMaps()
{
    assetPathToAssetMap.clear();
    assetBundlePathToAssetMap.clear();
    assetBundleNormalisedNameToAssetMap.clear();
    assetPathToAssetMap.reserve(assetInfo.assetInfoList.size());
    const AssetInfo* previous = nullptr;
    for (const Record& record : assetInfo.assetInfoList) {
        // Replaces an earlier record of the same path, so the pack added last wins.
        assetPathToAssetMap.insert_or_assign(ToLower(record->sourcePath), record);
        // Neighbours from the same bundle would be turned down by try_emplace anyway. Skipping
        // them saves making their keys.
        if (!previous || previous->bundlePath != record->bundlePath || previous->packageRoot != record->packageRoot) {
            // Keeps the first record. If two packs have a bundle of the same file name, the bare
            // name means the one added first, and only the name with the folder reaches the other.
            assetBundlePathToAssetMap.try_emplace(ToLower(record->bundlePath), record);
            assetBundleNormalisedNameToAssetMap.try_emplace(ToLower(record->NormalisedBundlePath()), record);
        }
        previous = record.get();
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

AssetList::Record AssetList::FindAssetInfoByBundle(std::string_view name) const
{
    const std::string key = ToLower(name);
    // The bare file name goes first; the name with the pack's folder is tried only if that finds
    // nothing.
    const Record record = Find(assetBundlePathToAssetMap, key);
    return record ? record : Find(assetBundleNormalisedNameToAssetMap, key);
}

AssetList::Record AssetList::FindAsset(std::int32_t hash) const
{
    return Find(assetInfo.assetInfoList, &AssetInfo::sourcePathHash, hash);
}

AssetList::Record AssetList::FindAssetByShortName(std::string_view name) const
{
    // The name is compared as it is, so it must be in lower case already.
    return Find(assetInfo.assetInfoList, &AssetInfo::destinationPath, name);
}

std::vector<AssetList::Record> AssetList::FindAllAssetInfoByBundle(std::string_view name) const
{
    const std::string key = ToLower(name);
    // Decides once which kind of name this is. A bare name then gathers the records of that bundle
    // file from all packs.
    const bool isShort = assetBundlePathToAssetMap.contains(key);
    std::vector<Record> records;
    std::ranges::copy_if(assetInfo.assetInfoList, std::back_inserter(records), [&](const Record& record) {
        return ToLower(isShort ? record->bundlePath : record->NormalisedBundlePath()) == key;
    });
    return records;
}

void AssetList::BuildAssetFallbacks(const std::vector<std::string>& lines)
{
    // Filled apart and moved in at the end, so that an exception leaves the former sets in force.
    std::vector<AssetFallbackSet> sets;
    // Lines before the first mark are skipped.
    for (auto line = std::ranges::find_if(lines, IsSetBegin); line != lines.end();) {
        const auto end = std::find_if(line + 1, lines.end(), IsSetBegin);
        if (line + 1 == end)
            throw std::invalid_argument(fmt::format("A set of fallback assets ends after \"{}\".", *line));
        AssetFallbackSet& set = sets.emplace_back(GetValue(*line), GetValue(line[1]));
        // Whatever follows the root line is a pattern. A set without patterns is accepted, but
        // never matches, since any_of is false for an empty list.
        std::transform(line + 2, end, std::back_inserter(set.matchingPatterns), ToLower);
        line = end;
    }
    assetFallbacks = std::move(sets);
}

std::string AssetList::GetFallback(std::string_view path) const
{
    const auto isInPath = [&](const std::string& pattern) { return path.find(pattern) != std::string_view::npos; };
    // The first set that fits wins. With the root "ui/" and the patterns "icon" and "logo",
    // "ui/icon_a.png" fits, but "ui/map.png" doesn't. The path must be in lower case, as the
    // patterns are.
    const auto set = std::ranges::find_if(assetFallbacks, [&](const AssetFallbackSet& each) {
        return !each.fallbackAsset.empty() && isInPath(each.rootPattern) && std::ranges::any_of(each.matchingPatterns, isInPath);
    });
    return set == assetFallbacks.end() ? "" : set->fallbackAsset;
}

bool StaysInFolder(std::string_view path)
{
    // The length is given because the zero character would otherwise end the text after the
    // backslash.
    if (path.empty() || path.find_first_of(std::string_view("\\\0", 2)) != std::string_view::npos)
        return false;
    // Only a whole part counts: "a/../b" is refused, "a..b/c" isn't.
    return path[0] != '/' &&
           std::ranges::none_of(std::views::split(path, '/'), [](auto part) { return std::string_view(part.begin(), part.end()) == ".."; });
}

#include "content/AssetList.described.h"
