/*
 * Turns the text entries of a skin into maps and lists that can be looked up, and joins several
 * skins into a compound. Work goes in two steps: OnDefinitionRegistered splits the entries, then
 * OnAllDefinitionsRegistered puts the tokens' values into the paths, which needs the tokens of the
 * other skins. A compound copies raw entries, so its components must have been through the first
 * step, and it needs both steps itself.
 */
#include "world/characters/CharacterSkinDefinition.h"

#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "world/characters/CharacterManager.h"

namespace
{

constexpr std::string_view idToken = "Token", idVariantKey = "VariantKey", idPoolToken = "Pool", idFlagToken = "Flag";

/// The first field names the variant, the others the part.
Map<std::string, std::vector<std::string>> ResolveVariantBodyParts(const std::vector<std::string>& parts,
                                                                   const std::vector<std::string>& variantParts)
{
    Map<std::string, std::vector<std::string>> variants;
    for (const std::string& entry : variantParts) {
        const auto fields = StringHelper::Split(entry, ":");
        if (fields.size() < 3)
            continue;
        // The first entry for a variant copies the whole list of parts, and later ones change that
        // same copy. With "Snow:Head:Furs.json", the "Head:" entry of Snow becomes
        // "Head:Furs.json" and the rest stays as it was. A part that the list lacks isn't added.
        std::vector<std::string>& ofVariant = variants.try_emplace(fields[0], parts).first->second;
        const auto replaced =
            std::ranges::find_if(ofVariant, [&](const std::string& part) { return StringHelper::Split(part, ":")[0] == fields[1]; });
        if (replaced != ofVariant.end())
            *replaced = fmt::format("{}:{}", fields[1], fields[2]);
    }
    return variants;
}

} // namespace

std::string ResolveAssetTokens(std::string text, const Map<std::string, std::string>& tokens)
{
    // A value put in for one token is searched again for the tokens that come after it in the map,
    // but not for those before.
    for (const auto& [name, value] : tokens)
        StringHelper::ReplaceAll(text, name, value);
    return text;
}

CharacterSkinDefinition::CharacterSkinDefinition(std::string id, std::span<const std::shared_ptr<const CharacterSkinDefinition>> components)
    : friendlyID(std::move(id)), archetypeID(components.front()->archetypeID)
{
    // The first component that has a variant key decides for the whole compound. Each component,
    // that one included, then gives its list for this variant, or its plain list if it has no such
    // variant.
    const auto leader = std::ranges::find_if(components, [](const auto& component) { return !component->VariantKey().empty(); });
    const std::string variant = leader == components.end() ? "" : (*leader)->VariantKey();
    for (const auto& component : components) {
        const std::vector<std::string>& parts = component->BodyPartAssetMapVariants(variant);
        bodyPartAssetMapNew.insert(bodyPartAssetMapNew.end(), parts.begin(), parts.end());
        sourcePartRemaps.insert(sourcePartRemaps.end(), component->sourcePartRemaps.begin(), component->sourcePartRemaps.end());
    }
}

// Call this once for a definition: tokens and flags are appended, so a second call would double
// them.
void CharacterSkinDefinition::OnDefinitionRegistered()
{
    poolSize = CharacterManager::defaultPoolSize;
    for (const std::string& entry : bodyPartAssetMapNew) {
        const auto fields = StringHelper::Split(entry, ":");
        if (fields.size() < 2)
            continue;
        const std::string_view keyword = fields[0];
        if (keyword == idToken) {
            if (fields.size() == 3 && !fields[1].empty())
                assetTokens.push_back({std::string(fields[1]), std::string(fields[2])});
        } else if (keyword == idVariantKey) {
            if (fields.size() == 2)
                variantKey = fields[1];
        } else if (keyword == idPoolToken) {
            // Text that isn't a number leaves the size as it was. If there are several such
            // entries, as in a compound, the last readable one counts.
            poolSize = FromText<std::int32_t>(fields[1]).value_or(poolSize);
        } else if (keyword == idFlagToken) {
            userFlags.emplace_back(fields[1]);
        } else {
            // A later entry for the same part overwrites the earlier one, which is how the last
            // skin of a compound wins.
            resolvedBodyPartAssetMap[keyword] = fields[1];
        }
    }
    variantBodyPartAssets = ResolveVariantBodyParts(bodyPartAssetMapNew, variantPartAssetMap);
    for (const std::string& entry : sourcePartRemaps)
        if (const auto fields = StringHelper::Split(entry, ":"); fields.size() > 1)
            resolvedSourcePartRemaps[fields[0]] = fields[1];
}

void CharacterSkinDefinition::OnAllDefinitionsRegistered()
{
    // Only the resolved paths change. The raw entries, from which compounds are made, keep their
    // tokens.
    for (auto& [part, path] : resolvedBodyPartAssetMap)
        path = CharacterManager::Instance()->ResolveAssetTokens(path);
}

std::vector<std::string> CharacterSkinDefinition::BodyPartIDs() const
{
    // Materials are among these, too, under keys such as "Head|1".
    std::vector<std::string> ids;
    for (const auto& [part, path] : resolvedBodyPartAssetMap)
        ids.push_back(part);
    return ids;
}

const std::vector<std::string>& CharacterSkinDefinition::BodyPartAssetMapVariants(std::string_view variant) const
{
    const auto* ofVariant = variantBodyPartAssets.TryGet(variant);
    return ofVariant ? *ofVariant : bodyPartAssetMapNew;
}

std::vector<std::string> CharacterSkinDefinition::UserFlagsFiltered(std::string_view pattern, bool partial) const
{
    std::vector<std::string> found;
    // An empty pattern finds all flags if partial is set.
    for (const std::string& flag : userFlags)
        if (partial ? flag.find(pattern) != flag.npos : flag == pattern)
            found.push_back(flag);
    return found;
}

bool CharacterSkinDefinition::IsFemale() const
{
    return std::ranges::find(userFlags, "female") != userFlags.end();
}

#include "world/characters/CharacterSkinDefinition.described.h"
