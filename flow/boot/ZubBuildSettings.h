// ZubBuildSettings.h: what the build has decided about this program.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Reflect.h"
#include "server/BundleVersion.h"

/// From a file of the package. Without it, the defaults hold.
struct ZubBuildSettings {
    REFLECTED(ZubBuildSettings)

    std::int32_t androidBundleVersionCode = GetBundleVersionCode();
    bool useAPKExpansionFiles = false; ///< a large file comes beside the package: see DownloadObb
    std::vector<std::string>
        deployVariantToContentPackages; ///< for each variant of the build the packs that come with it: "full|common+island"

    static ZubBuildSettings& Instance();

    /// Empty for an unknown variant. Of two entries for one variant the last counts.
    std::vector<std::string> ContentPackGroups(std::string_view variant) const;
    void UpdateSerializedVariantPacks(const std::string& variant, const std::vector<std::string>& packs);
    /// Packs that aren't among all are dropped.
    void AddOrRemoveContentPack(const std::string& variant, const std::string& pack, const std::vector<std::string>& all, bool add);
};
