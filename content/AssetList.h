// AssetList.h: which asset lies in which bundle of which content pack.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/Reflect.h"

/// One asset of a pack. All its texts are in lower case.
struct AssetInfo {
    REFLECTED(AssetInfo)

    AssetInfo() = default;
    AssetInfo(std::string_view bundle, std::string_view source, std::string_view destination, std::string_view package,
              const std::vector<std::string>& dependencies);

    KEY("bp") std::string bundlePath;      ///< the bundle's file, in the folder of its pack
    KEY("pr") std::string packageRoot;     ///< that folder, beside those of the other packs
    KEY("sp") std::string sourcePath;      ///< by which the game knows the asset
    KEY("dp") std::string destinationPath; ///< its name in the bundle
    KEY("sh") std::int32_t sourcePathHash = 0;
    /// The bundles that must be open, too. Each is named by its file alone, or with the folder of its pack.
    KEY("db") std::vector<std::string> dependencyBundles;

    std::string NormalisedBundlePath() const { return packageRoot + "/" + bundlePath; }
};

struct AssetInfoList {
    REFLECTED(AssetInfoList)

    std::vector<std::shared_ptr<const AssetInfo>> assetInfoList;
    std::vector<std::string> packListIDs; ///< the packs from which they come, each once

    void AddPack(const std::string& id, AssetInfoList list);
};

class AssetList
{
    REFLECTED(AssetList)

public:
    using Record = std::shared_ptr<const AssetInfo>;

    std::int32_t dataVersion = 1;
    AssetInfoList assetInfo;

    /// The searches below find only what was there at the last call of this. Of records with the same key they find the last one.
    void BuildAssetMaps();

    /// By its source path, in any case. For one that isn't listed it may be the asset that a fallback names. Null if there is none, as
    /// for the other searches.
    Record FindAsset(const std::string& path) const;
    /// The first asset of a bundle, which is named as in AssetInfo::dependencyBundles.
    Record FindAssetInfoByBundle(std::string_view name) const;

    // These look through the whole list.

    Record FindAsset(std::int32_t hash) const;
    /// By its name in the bundle.
    Record FindAssetByShortName(std::string_view name) const;
    std::vector<Record> FindAllAssetInfoByBundle(std::string_view name) const;

    /// Which assets stand for missing ones. Each set is a line "fallback:" with the path of the asset to use, a line "root:" with a text
    /// that the missing path contains, and lines with texts of which it contains one. Throws std::invalid_argument if a set is cut off.
    void BuildAssetFallbacks(const std::vector<std::string>& lines);

private:
    struct AssetFallbackSet {
        std::string fallbackAsset;
        std::string rootPattern;
        std::vector<std::string> matchingPatterns;
    };

    std::string GetFallback(std::string_view path) const;

    // All keys are in lower case.
    TRANSIENT std::unordered_map<std::string, Record> assetPathToAssetMap;
    TRANSIENT std::unordered_map<std::string, Record> assetBundlePathToAssetMap; ///< the first one of each bundle, as in the next
    TRANSIENT std::unordered_map<std::string, Record> assetBundleNormalisedNameToAssetMap;
    TRANSIENT std::vector<AssetFallbackSet> assetFallbacks;
};

/// What a pack tells of itself, in a file in its folder.
struct ContentPackage {
    REFLECTED(ContentPackage)

    static constexpr const char* fileName = "contentinfo.txt";
    static constexpr std::int32_t currentSystemVersion = 1; ///< others are not for this game

    std::int32_t contentSystemVersion = -1;
    std::string packageID;
    std::string buildTime;
    std::string deployType;
    AssetList assetList;
};

/// Whether a path from outside can't lead out of the folder from which it is seen.
bool StaysInFolder(std::string_view path);
