/*
 * Checks how CharacterCombiner merges the skinned parts of a figure into one mesh, and how it
 * draws random sprites and colours for them. The fixture sets up an atlas, a rig of two bones and
 * a combiner; its tests call AddParts, change single parts and then call Build or Randomize. The
 * last test takes whole civilians from a CharacterSkinFactory instead, and follows their meshes
 * from the first figure through the pool to the unload.
 */
#include "world/characters/CharacterCombiner.h"

#include "engine/Log.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterAtlas.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"

namespace
{

/// Each part is a triangle that hangs on one bone.
class CharacterCombinerTest : public testing::Test
{
protected:
    // Members are initialised before this body runs, so the log capture is already there when the
    // world is reset.
    CharacterCombinerTest()
    {
        World::Reset();
        combiner = &SceneObject::Create("Figure").AddComponent<CharacterCombiner>();
        auto& atlas = World::CreateAsset<CharacterAtlas>();
        atlas.characterMaterial = &World::CreateAsset<Material>(*Shader::Find("Zub/Characters/Figure"));
        atlas.characterMaterial->SetTexture("_MainTex",
                                            &World::CreateAsset<Texture2D>(Image{1024, 1024, std::vector<std::uint8_t>(1024 * 1024 * 4)}));
        // The size is read before the new sprite goes in, so none starts at x 0, a at 256, b at
        // 512 and c at 768, each a quarter of the atlas wide.
        for (const char* name : {"none", "a", "b", "c"})
            atlas.sprites.push_back({name, static_cast<std::int32_t>(atlas.sprites.size()) * 256, 0, 256, 256});
        // With a single colour in the list, a random draw from it has a known result.
        atlas.colorLists = {{"cloth", {{1, 0, 0, 1}}}};
        combiner->atlas = &atlas;
        SceneObject& rig = SceneObject::Create("Rig");
        rigRenderer = &rig.AddComponent<SkinnedMeshRenderer>();
        for (const char* name : {"Root", "Head"})
            rigRenderer->bones.emplace_back(&SceneObject::Create(name, &rig.GetTransform()).GetTransform());
    }

    void AddParts(int count)
    {
        combiner->bodyParts.clear();
        for (int i = 0; i < count; ++i) {
            auto& renderer = SceneObject::Create("Part").AddComponent<SkinnedMeshRenderer>();
            auto& mesh = World::CreateAsset<Mesh>();
            mesh.SetVertices(std::array<Vector3, 3>{{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}});
            mesh.SetUvs(std::array<Vector2, 3>{{{0, 0}, {0, 1}, {1, 1}}});
            mesh.SetBindPoses(std::array{Matrix4x4{}});
            // All three vertices put their full weight on bone 0 of the part's own list. The
            // combined mesh must turn that into the bone's number in the rig.
            mesh.SetBoneWeights(std::vector<BoneWeight>(3, {{0}, {1}}));
            mesh.SetTriangles(std::array{0, 1, 2});
            renderer.mesh = &mesh;
            // The first part hangs on Head, which is number 1 in the rig, and the others on Root,
            // number 0.
            renderer.bones = {rigRenderer->bones[i == 0 ? 1 : 0]};
            renderer.SetEnabled(false);
            combiner->bodyParts.push_back({&renderer, "a", "none", -1, {}});
        }
    }
    // Combines the parts against the bones of the rig's renderer. The result is read from the
    // renderer on the combiner's own object, not from the rig.
    Mesh& Build()
    {
        combiner->BuildBaseMesh({rigRenderer});
        return *combiner->GetSceneObject().GetComponent<SkinnedMeshRenderer>()->mesh;
    }

    const LogCapture log;
    Ref<CharacterCombiner> combiner;
    Ref<SkinnedMeshRenderer> rigRenderer;
};

TEST_F(CharacterCombinerTest, MakesOneMeshOfAllParts)
{
    AddParts(3);
    combiner->bodyParts[1].spriteName = "lost";
    combiner->bodyParts[2].color = {0, 1, 0, 1};
    Mesh& mesh = Build();
    EXPECT_TRUE(log.Has("Not found in character atlas: lost", LogLevel::Error));
    // Part 1 loses its triangle but keeps its three vertices, so part 2 still begins at vertex 6.
    EXPECT_TRUE(std::ranges::equal(mesh.GetTriangles(), std::array{0, 1, 2, 6, 7, 8})) << "The others stay whole.";
    // Sprite a spans 256 to 512 of 1024 pixels, so U runs from 0.25 to 0.5. It takes the top
    // quarter of the image, 0.75 to 1, and the expected V lies one whole unit above that.
    EXPECT_EQ(mesh.GetUvs()[0], Vector2(0.25f, 1.75f));
    EXPECT_EQ(mesh.GetUvs()[8], Vector2(0.5f, 2));
    // The second UV set follows the part's other sprite, none, whose right edge is at 256 / 1024 =
    // 0.25.
    EXPECT_EQ(mesh.GetUvs2()[8], Vector2(0.25f, 2));
    EXPECT_EQ(mesh.GetColors()[6], Color(0, 1, 0, 1));
    EXPECT_EQ(mesh.GetBoneWeights()[0].bones[0], 1) << "The head has its own bone.";
    EXPECT_EQ(mesh.GetBoneWeights()[6].bones[0], 0);

    // With a known sprite the part gets its triangle back: three parts make nine indices. They are
    // read through the reference taken before, so the rebuild must fill the same mesh.
    combiner->bodyParts[1].spriteName = "b";
    combiner->BuildMeshUVAndColors();
    EXPECT_EQ(mesh.GetTriangles().size(), 9);
}

TEST_F(CharacterCombinerTest, DrawsWhatBelongsTogether)
{
    combiner->headSprites = combiner->skinSprites = {"a", "b", "c"};
    combiner->colorLists = {"cloth", "lost"};
    // With five parts as with six, the first and the last one must share a sprite.
    for (const int parts : {5, 6}) {
        AddParts(parts);
        combiner->bodyParts[1].colorListIndex = 0;
        combiner->bodyParts[2].colorListIndex = 1;
        combiner->bodyParts[3].color = {0, 0, 1, 1};
        Set<std::string> skins;
        // If the three sprites are equally likely, 30 draws miss one of them about once in 64,000
        // runs.
        for (int i = 0; i < 30; ++i) {
            combiner->Randomize();
            EXPECT_EQ(combiner->bodyParts.front().spriteName, combiner->bodyParts.back().spriteName);
            skins.insert(combiner->bodyParts.front().spriteName);
        }
        EXPECT_EQ(skins.size(), 3);
        EXPECT_EQ(combiner->bodyParts[1].color, Color(1, 0, 0, 1));
        // Index 1 names the list lost, which the atlas doesn't have, so the part becomes clear.
        EXPECT_EQ(combiner->bodyParts[2].color, Color::clear);
        // A part with list index -1 doesn't keep the blue it was given but turns white.
        EXPECT_EQ(combiner->bodyParts[3].color, Color::white);
    }
    // AddParts gives each part the sprite a, and with four parts Randomize has to leave it so.
    AddParts(4);
    combiner->Randomize();
    EXPECT_EQ(combiner->bodyParts.front().spriteName, "a") << "It isn't made for that many.";
}

TEST(CivilianTest, EachGetsLooksOfHisOwn)
{
    const SampleFigures sample;
    const LogCapture log;
    const auto factory = std::make_shared<CharacterSkinFactory>("civilian");
    SampleFigures::Await(*factory->Load());
    // Writes down the sprite, red and green of each part, so that two figures can be compared as
    // text.
    const auto describe = [](const CharacterSkinInstance& figure) {
        std::string text;
        for (const auto& part : figure.GetSceneObject().GetComponentInChildren<CharacterCombiner>()->bodyParts)
            text += fmt::format("{} {} {} ", part.spriteName, part.color.r, part.color.g);
        return text;
    };
    Set<std::string> looks;
    Set<const Mesh*> meshes;
    std::vector<CharacterSkinInstance*> figures;
    for (int i = 0; i < 8; ++i) {
        figures.push_back(factory->Instantiate(0, ""));
        ASSERT_EQ(figures.back()->SkinnedMeshRenderers().size(), 1) << "The parts themselves aren't shown.";
        meshes.insert(figures.back()->GetFirstSkinnedMeshRenderer()->mesh);
        looks.insert(describe(*figures.back()));
    }
    EXPECT_EQ(meshes.size(), 8);
    // Looks are random and may repeat, so more than four different ones among eight will do.
    // Meshes may not be shared at all.
    EXPECT_GT(looks.size(), 4);

    // The returned figure goes to the pool, and the next request must bring back that same object,
    // not a copy.
    CharacterSkinFactory::Destroy(*figures.front());
    CharacterSkinInstance* next = factory->Instantiate(0, "");
    EXPECT_EQ(next, figures.front());
    EXPECT_TRUE(meshes.contains(next->GetFirstSkinnedMeshRenderer()->mesh)) << "It keeps its mesh.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0);

    // Counted while the eight figures still exist. Unloading must end their eight meshes and the
    // one of the template, nine in all.
    const std::size_t before = World::FindAllLoaded<Mesh>().size();
    SampleFigures::Await(*factory->Unload());
    EXPECT_LE(World::FindAllLoaded<Mesh>().size(), before - 9) << "Theirs and the template's have ended.";
}

} // namespace
