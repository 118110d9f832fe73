// CharacterSkinDefinition.h: what figures are made of: a rig, which has the bones, and a skin of parts that hang on it.
//
// A skin lists its parts as "Head:characters/guard/Head.json". A material takes the place of one of a part's: "Head|1:materials/Red.json".
// Some entries are no parts:
//
//     "Token:$GUARD:characters/guard"   $GUARD in the paths of all skins stands for that
//     "VariantKey:Snow"                 in a compound, the other skins come in this variant, if they have it
//     "Pool:8"                          so many figures at most have this skin at once
//     "Flag:female"                     for whoever asks for it: see UserFlagsFiltered
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/Map.h"

/// Replaces the tokens in a path, one after the other.
std::string ResolveAssetTokens(std::string text, const Map<std::string, std::string>& tokens);

struct CharacterArchetypeDefinition {
    REFLECTED(CharacterArchetypeDefinition)

    std::string friendlyID;
    std::string avatarPrefab; ///< the path of the rig's template
    std::vector<std::string> bodyParts;
};

/// From 0 to 255: red, green and blue.
struct CharacterSkinColoursDefinition {
    REFLECTED(CharacterSkinColoursDefinition)

    std::string friendlyID;
    std::vector<std::int32_t> colour1;
    std::vector<std::int32_t> colour2;
};

/// CharacterManager has them. They never change once it gives them out.
struct CharacterSkinDefinition {
    REFLECTED(CharacterSkinDefinition)

    std::string friendlyID;
    std::string archetypeID; ///< its rig
    std::vector<std::string> bodyPartAssetMapNew;
    std::vector<std::string> variantPartAssetMap; ///< what a variant has in place of a part: "Snow:Head:characters/guard/Furs.json"
    std::vector<std::string> sourcePartRemaps;    ///< a skin that another one takes the place of, in the same compound: "HatRed:HatSmall"

    struct AssetToken {
        std::string name;
        std::string value;
    };

    CharacterSkinDefinition() = default;
    /// A compound: where several have the same part, the last one counts. It has the rig of the first, of which there must be one.
    CharacterSkinDefinition(std::string id, std::span<const std::shared_ptr<const CharacterSkinDefinition>> components);

    /// Asset paths by the names of the parts.
    const Map<std::string, std::string>& BodyPartAssetMap() const { return resolvedBodyPartAssetMap; }
    std::vector<std::string> BodyPartIDs() const;
    /// All entries as that variant has them, or as they are if there is no such variant.
    const std::vector<std::string>& BodyPartAssetMapVariants(std::string_view variant) const;
    const std::vector<AssetToken>& AssetTokens() const { return assetTokens; }
    /// Empty if it asks for none.
    const std::string& VariantKey() const { return variantKey; }
    int PoolSize() const { return poolSize; }
    const std::vector<std::string>& UserFlags() const { return userFlags; }
    /// Those that contain the pattern or, if not partial, equal it.
    std::vector<std::string> UserFlagsFiltered(std::string_view pattern, bool partial) const;
    bool IsFemale() const;
    const Map<std::string, std::string>& SourcePartRemaps() const { return resolvedSourcePartRemaps; }

    /// Once all fields are there: works out what the entries say.
    void OnDefinitionRegistered();
    /// Once the tokens of all skins are known.
    void OnAllDefinitionsRegistered();

private:
    TRANSIENT Map<std::string, std::string> resolvedBodyPartAssetMap;
    TRANSIENT std::vector<AssetToken> assetTokens;
    TRANSIENT std::string variantKey;
    TRANSIENT int poolSize = 0;
    TRANSIENT std::vector<std::string> userFlags;
    TRANSIENT Map<std::string, std::vector<std::string>> variantBodyPartAssets;
    TRANSIENT Map<std::string, std::string> resolvedSourcePartRemaps;
};
