/*
 * Checks how CharacterManager reads archetypes and skins from JSON, joins skins into compounds,
 * numbers bones and ties skinned parts to a rig. Load writes the records into a temporary package
 * and runs them through the manager, and Parts turns the resulting part map into a line of text
 * that a test can compare. Several tests load twice, since what an earlier load brought in has to
 * outlast a later one that is smaller or broken.
 */
#include "world/characters/CharacterManager.h"

#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "tests/support/TemporaryFolder.h"
#include "world/characters/CharacterSkinDefinition.h"

namespace
{

class CharacterManagerTest : public testing::Test
{
protected:
    // The package folder and the log capture are members, so they exist before the world is reset
    // here.
    CharacterManagerTest() { World::Reset(); }

    /// As at a boot.
    void Load(std::string_view skins) const
    {
        // Both files must be in place before the provider is handed to the manager. The archetype
        // is the same in each load.
        Files::ReplaceInCache(package.path / "data/CharacterArchetypes.JSON", R"([{"friendlyID": "human", "avatarPrefab": "Rig.json"}])");
        Files::ReplaceInCache(package.path / "data/CharacterSkins.JSON", skins);
        PackageFileProvider provider("");
        CharacterManager::Instance()->LoadData(provider);
        provider.Finalize();
        // The frames come after Finalize, and the tests look at the manager only once both have
        // run.
        World::Frame(0);
        World::Frame(0);
    }

    /// "Head=Scarf.json Legs=Trousers.json", or "none".
    static std::string Parts(std::string_view id)
    {
        const auto skin = CharacterManager::Instance()->SkinDefinition(id);
        if (!skin)
            return "none";
        std::string parts;
        // Parts are listed in the order of the map, so the expected texts check the order as well
        // as the paths.
        for (const auto& [part, path] : skin->BodyPartAssetMap())
            parts += fmt::format("{}{}={}", parts.empty() ? "" : " ", part, path);
        return parts;
    }

    const TemporaryPackageFolder package;
    const LogCapture log;
};

TEST_F(CharacterManagerTest, ReadsWhatTheEntriesOfASkinSay)
{
    // The list mixes good entries with ones that are too short, too long or not a number. Repeated
    // keys show which of two entries counts.
    Load(R"([{"friendlyID": "a", "archetypeID": "human", "bodyPartAssetMapNew": [
        "Head:$CHARS/Old.json", "Legs:Legs.json:more", "Head:$CHARS/New.json", "alone", "Token:$CHARS:X:Y", "Token:$PART:part",
        "Pool:8", "Pool:x", "VariantKey:Snow", "VariantKey:Rain:Wind", "Flag:female:more", "Flag:cat=guard", "Flag:catx"]},
        {"friendlyID": "b", "bodyPartAssetMapNew": ["Token:$CHARS:$PART"]}])");
    const auto skin = CharacterManager::Instance()->SkinDefinition("a");
    // The later Head entry wins but keeps the first one's place. The token $CHARS comes from skin
    // b, so tokens are shared between skins. It brings in $PART, which isn't replaced again.
    EXPECT_EQ(Parts("a"), "Head=$PART/New.json Legs=Legs.json") << "Tokens are replaced one after the other.";
    // Pool:x isn't a number and leaves the 8 standing.
    EXPECT_EQ(skin->PoolSize(), 8);
    // The entry with a third piece, Rain:Wind, doesn't replace Snow.
    EXPECT_EQ(skin->VariantKey(), "Snow");
    EXPECT_TRUE(skin->IsFemale());
    // The flag catx lacks the equals sign, so this prefix doesn't find it.
    EXPECT_EQ(skin->UserFlagsFiltered("cat=", true), std::vector<std::string>{"cat=guard"});
    EXPECT_TRUE(skin->UserFlagsFiltered("cat=", false).empty());
    EXPECT_EQ(CharacterManager::Instance()->SkinDefinition("b")->PoolSize(), CharacterManager::defaultPoolSize);
    EXPECT_EQ(CharacterManager::Instance()->ArchetypeDefinition("human")->avatarPrefab, "Rig.json");
}

TEST_F(CharacterManagerTest, MakesCompoundsOfSkins)
{
    // The skin head asks for the variant Snow, and body says which of its parts change under it.
    // The remaps of bigMedal exchange skins of the compound it is added to.
    Load(R"([
        {"friendlyID": "head", "archetypeID": "human", "bodyPartAssetMapNew": ["Head:H", "VariantKey:Snow"]},
        {"friendlyID": "body", "archetypeID": "other", "bodyPartAssetMapNew": ["HatBand:B", "Hat:Cap", "Body:Coat"],
            "variantPartAssetMap": ["Snow:Hat:Furs", "Snow:Shoes:Boots", "Rain:Body:Cape"]},
        {"friendlyID": "medal", "bodyPartAssetMapNew": ["Medal:M"]},
        {"friendlyID": "bigMedal", "bodyPartAssetMapNew": ["Medal:Big"], "sourcePartRemaps": ["head:other", "body:medal", "x:head"]}])");
    // In head+body the Snow entry turns Cap into Furs, while Boots are left out because body has
    // no Shoes to replace. In body+body nothing asks for Snow, so the cap stays. Unknown skins are
    // passed over, but a compound needs at least one known skin, and SK: before a single skin
    // finds nothing.
    const std::pair<std::string, std::string> cases[] = {
        {"SK:head+body", "Head=H HatBand=B Hat=Furs Body=Coat"},
        {"body+body", "HatBand=B Hat=Cap Body=Coat"},
        {"medal+bigMedal", "Medal=Big"},
        {"head+body+bigMedal", "Head=H Medal=Big"}, // The medal takes the place of the body.
        {"head+unknown", "Head=H"},
        {"unknown+neither", "none"},
        {"SK:head", "none"},
    };
    for (const auto& [id, parts] : cases)
        EXPECT_EQ(Parts(id), parts) << id;
    EXPECT_TRUE(log.Has("There is no skin unknown"));
    const auto compound = CharacterManager::Instance()->SkinDefinition("head+body");
    // The prefix makes no second compound: both spellings lead to the same definition.
    EXPECT_EQ(compound, CharacterManager::Instance()->SkinDefinition("SK:head+body"));
    // The first skin's archetype counts, not the other of body.
    EXPECT_EQ(compound->archetypeID, "human");

    // This load has no body, yet the one read before still serves. The new head names no variant,
    // so the hat is Cap again, which also shows that Furs was never written into body itself.
    Load(R"([{"friendlyID": "head", "bodyPartAssetMapNew": ["Head:New"]}])");
    EXPECT_EQ(Parts("head+body"), "Head=New HatBand=B Hat=Cap Body=Coat") << "A later boot brings new parts.";
}

TEST_F(CharacterManagerTest, KeepsWhatItHasWhenAFileIsBroken)
{
    Load(R"([{"friendlyID": "head", "bodyPartAssetMapNew": ["Token:$CHARS:chars", "Head:$CHARS/H"]},
        {"friendlyID": "body", "bodyPartAssetMapNew": ["Body:$CHARS/B"]}])");
    // The text breaks off inside a key, so it can't be parsed. Skins and tokens of the load before
    // must remain.
    Load(R"([{"friendlyID": "head", "bodyPart)");
    EXPECT_EQ(Parts("head+body"), "Head=chars/H Body=chars/B");
}

TEST_F(CharacterManagerTest, NumbersTheBonesAsAllGamesDo)
{
    using Manager = CharacterManager;
    EXPECT_EQ(Manager::BoneIDFromName("Head"), 5);
    EXPECT_EQ(Manager::BoneIDFromName("R_Toe_End"), 28);
    EXPECT_EQ(Manager::BoneIDFromName("Pelvis"), 10);
    // These are the numbers just outside the range, below 0 and above the 28 of R_Toe_End.
    for (const int unknown : {-1, 29})
        EXPECT_EQ(Manager::BoneNameFromID(unknown), "Spine");
    EXPECT_EQ(Manager::HitRegionFromBoneID(11), Manager::HitRegion::Head);
    EXPECT_EQ(Manager::HitRegionFromBoneID(8), Manager::HitRegion::Arm);
}

TEST_F(CharacterManagerTest, HangsPartsOnTheBonesOfTheRig)
{
    // Makes an object named Skin whose bones are its children, in the order given. The name
    // matters, as the warning about a missing bone quotes it.
    const auto addSkin = [](std::initializer_list<const char*> bones) -> SkinnedMeshRenderer& {
        SceneObject& object = SceneObject::Create("Skin");
        auto& skin = object.AddComponent<SkinnedMeshRenderer>();
        for (const char* bone : bones)
            skin.bones.emplace_back(&SceneObject::Create(bone, &object.GetTransform()).GetTransform());
        return skin;
    };
    auto& rig = addSkin({"Root", "Spine", "Head", "Head"});
    auto& part = addSkin({"Hips", "Head", "Spine"});
    CharacterManager::RemapSkinParts(part, {&rig});
    // Hips isn't in the rig and falls back to the first bone, Root. Of the two bones named Head
    // the first is taken. The order of the part's list must stay, since bone weights refer to
    // bones by their index.
    EXPECT_EQ(part.bones, (std::vector<Ref<Transform>>{rig.bones[0], rig.bones[2], rig.bones[1]})) << "Each keeps its number.";
    EXPECT_TRUE(log.Has("The rig has no bone Hips for Skin"));
}

} // namespace
