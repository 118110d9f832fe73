// EnemyDefinition.h: a figure that missions and menus know by name, and the looks that it has in turn.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"

/// EnemyManager has them. A variant changes the looks, such as for snow; its key is empty for the usual ones.
struct EnemyDefinition {
    REFLECTED(EnemyDefinition)

    std::string friendlyID;                     ///< with "TOKENS" in it, baseAssetInfo has entries such as "any:$HEAD:guardHead"
    std::vector<std::string> baseAssetInfo;     ///< a look each: keys of GameAssetManager, such as "SK:guard_1"
    std::vector<std::string> variantDecorators; ///< "Snow:furs": the skin that joins each look in this variant
    std::string aiString;                       ///< how it behaves, unless it is told otherwise

    void ResetAssetIndex() { assetInfoIndex = 0; }
    /// Begins anew. Empty if it has no looks.
    std::string FirstAssetInfo(std::string_view variantKey);
    /// All variants share one turn.
    std::string NextAssetInfo(std::string_view variantKey);
    /// All, or only the first so many if the number is above 0. From then on no others have their turn, as only these are loaded.
    const std::vector<std::string>& AllAssetInfo(int maxAssetInfo, std::string_view variantKey);
    void SetAssetInfo(std::vector<std::string> assetInfo);

    /// What stands for what in the looks of all. Only of a table of them.
    std::vector<std::pair<std::string, std::string>> AssetTokens() const;

    /// Without decorators of its own, it has those of the one before it in the file.
    void ResolveVariantDecorators(const EnemyDefinition* previous);

private:
    TRANSIENT std::size_t assetInfoIndex = 0;
    TRANSIENT Map<std::string, std::string> resolvedVariantDecorators;
    TRANSIENT Map<std::string, std::vector<std::string>> resolvedBaseAssetInfo; ///< by the keys of the variants that were asked for
};
