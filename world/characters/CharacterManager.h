// CharacterManager.h: what skins there are for figures, and the numbers by which all games call the bones.
#pragma once

#include <string_view>

#include "core/Singletons.h"
#include "engine/Map.h"

struct CharacterArchetypeDefinition;
struct CharacterSkinColoursDefinition;
struct CharacterSkinDefinition;
class IDataFileProvider;
class SkinnedMeshRenderer;

class CharacterManager final : public MonoSingletonAuto<CharacterManager>
{
    REFLECTED_OBJECT(CharacterManager)

public:
    enum class HitRegion : std::int32_t { Head = 0, Body = 1, Leg = 2, Arm = 3, Unknown = 4 };

    static constexpr std::string_view skinPart_BodyFP = "BodyFP"; ///< the player's body as he sees it himself
    static constexpr int defaultPoolSize = 16;

    /// Requests the files of rigs and skins.
    void LoadData(IDataFileProvider& provider);

    /// Several ids with "+" between them make a skin of all their parts; those that don't exist are left out. Null if there is none.
    std::shared_ptr<const CharacterSkinDefinition> SkinDefinition(std::string_view fid);
    std::shared_ptr<const CharacterArchetypeDefinition> ArchetypeDefinition(std::string_view fid) const;
    std::shared_ptr<const CharacterSkinColoursDefinition> SkinColourDefinition(std::string_view fid) const;
    /// Those of the file, in its order, then the compounds that somebody has asked for.
    using SkinMap = Map<std::string, std::shared_ptr<const CharacterSkinDefinition>>;
    const SkinMap& SkinDefinitions() const { return skins; }
    /// Which of these skins takes the place of each of them: itself, or one that any of them names.
    Map<std::string, std::string> BuildSkinPartIDRemaps(const std::vector<std::string>& ids);

    /// Replaces the tokens of all skins in a path.
    std::string ResolveAssetTokens(const std::string& text) const;

    /// Hangs a part on the bones of the same names of another figure. What it finds none for goes to that one's root bone.
    static void RemapSkinParts(SkinnedMeshRenderer& part, const std::vector<SkinnedMeshRenderer*>& targets);

    // ---- The numbers of bones travel between players. What is unknown counts as the spine

    static int BoneIDFromName(std::string_view name);
    static std::string_view BoneNameFromID(int id);
    static HitRegion HitRegionFromBoneID(int id);

    /// No file has any so far.
    TRANSIENT Map<std::string, std::shared_ptr<const CharacterSkinColoursDefinition>> skinColours;

private:
    void ReadArchetypes(const std::string& json);
    void ReadSkins(const std::string& json);
    std::shared_ptr<const CharacterSkinDefinition> AddCompoundSkinDefinition(const std::string& id);

    SkinMap skins;
    Map<std::string, std::shared_ptr<const CharacterArchetypeDefinition>> archetypes;
    Map<std::string, std::string> assetTokens;
};
