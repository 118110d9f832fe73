/*
 * Deals out the looks of a figure in turn, each resolved for the variant that is asked for.
 * AllAssetInfo builds the list for a variant and stores it, and NextAssetInfo steps through that
 * list with one index for all variants. Decorators have to be resolved before the first look is
 * asked for, because stored lists aren't built again for them.
 */
#include "world/characters/EnemyDefinition.h"

#include "world/characters/EnemyManager.h"

std::string EnemyDefinition::FirstAssetInfo(std::string_view variantKey)
{
    ResetAssetIndex();
    return NextAssetInfo(variantKey);
}

std::string EnemyDefinition::NextAssetInfo(std::string_view variantKey)
{
    const std::vector<std::string>& looks = AllAssetInfo(0, variantKey);
    // This also keeps the remainder below from dividing by zero.
    if (looks.empty())
        return {};
    const std::size_t next = assetInfoIndex < looks.size() ? assetInfoIndex : 0; // Variants may have been cut to different numbers.
    assetInfoIndex = (next + 1) % looks.size();
    return looks[next];
}

const std::vector<std::string>& EnemyDefinition::AllAssetInfo(int maxAssetInfo, std::string_view variantKey)
{
    const auto most = static_cast<std::size_t>(std::max(maxAssetInfo, 0));
    const auto* known = resolvedBaseAssetInfo.TryGet(variantKey);
    // A limit of 0 or less takes the stored list as it is, even one cut short: after a call with
    // 2, NextAssetInfo turns among those two.
    if (known && (most == 0 || known->size() == most))
        return *known;

    const std::string* decorator = resolvedVariantDecorators.TryGet(variantKey);
    std::vector<std::string> looks;
    for (const std::string& look : baseAssetInfo) {
        if (most > 0 && looks.size() == most)
            break;
        // With the decorator "furs", "SK:guard_1" goes on as "SK:guard_1+furs".
        looks.push_back(EnemyManager::Instance()->TokenizeAssetInfo(decorator ? fmt::format("{}+{}", look, *decorator) : look));
    }
    return resolvedBaseAssetInfo[variantKey] = std::move(looks);
}

void EnemyDefinition::SetAssetInfo(std::vector<std::string> assetInfo)
{
    baseAssetInfo = std::move(assetInfo);
    // The stored lists come from the old looks. The turn isn't reset, but NextAssetInfo begins at
    // 0 if it is out of range.
    resolvedBaseAssetInfo.clear();
}

std::vector<std::pair<std::string, std::string>> EnemyDefinition::AssetTokens() const
{
    std::vector<std::pair<std::string, std::string>> tokens;
    if (friendlyID.find("TOKENS") == std::string::npos)
        return tokens;
    for (const std::string& entry : baseAssetInfo) {
        const std::size_t first = entry.find(':');
        const std::size_t second = entry.find(':', first + 1);
        // Only entries with exactly two colons and something between them count:
        // "any:$HEAD:guardHead" gives "$HEAD" and "guardHead". Without any colon, first + 1 wraps
        // to 0 and the second search fails as well.
        if (second == entry.npos || second == first + 1 || entry.find(':', second + 1) != entry.npos)
            continue;
        tokens.emplace_back(entry.substr(first + 1, second - first - 1), entry.substr(second + 1));
    }
    return tokens;
}

void EnemyDefinition::ResolveVariantDecorators(const EnemyDefinition* previous)
{
    // This copies what the previous one has resolved, so definitions must be resolved in the order
    // of the file.
    if (variantDecorators.empty() && previous)
        resolvedVariantDecorators = previous->resolvedVariantDecorators;
    for (const std::string_view entry : variantDecorators) {
        const std::size_t colon = entry.find(':');
        // "Snow:furs" maps "Snow" to "furs", and anything from a second colon on is cut off. If a
        // key comes twice, the later entry wins.
        if (colon != entry.npos)
            resolvedVariantDecorators[entry.substr(0, colon)] = entry.substr(colon + 1, entry.find(':', colon + 1) - colon - 1);
    }
}

#include "world/characters/EnemyDefinition.described.h"
