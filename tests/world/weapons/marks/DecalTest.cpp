/*
 * Checks that a mark takes on the shape of the level's surfaces inside its box. The fixture makes
 * walls, which it registers with the DecalManager, and marks, whose place, direction and size set
 * the box. BuildDecal(true) hands the result to meshes below the manager, which GetMarks collects;
 * BuildDecal(false) leaves it in a mesh of the mark's own object.
 */
#include "world/weapons/marks/Decal.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Shader.h"
#include "engine/physics/Collider.h"
#include "world/weapons/marks/DecalManager.h"

namespace
{

class DecalTest : public testing::Test
{
protected:
    DecalTest()
    {
        // Comes first, because the material has to belong to the new world.
        World::Reset();
        material = &MakeMaterial();
    }

    // Each call makes another material, even though the shader is the same, so marks can be told
    // apart by it.
    static Material& MakeMaterial() { return World::CreateAsset<Material>(*Shader::Find("LitMark")); }

    /// Two by two metres, seen from the front, with its middle there.
    static SceneObject& MakeWall(Vector3 place, Quaternion rotation = {}, Vector3 scale = Vector3::one)
    {
        auto& mesh = World::CreateAsset<Mesh>();
        mesh.SetVertices(std::array<Vector3, 4>{Vector3{-1, -1, 0}, Vector3{-1, 1, 0}, Vector3{1, 1, 0}, Vector3{1, -1, 0}});
        // Two triangles along one diagonal, clockwise when seen from the front, so the wall faces
        // against forward.
        mesh.SetTriangles(std::array{0, 1, 2, 0, 2, 3});
        SceneObject& wall = SceneObject::Create("wall");
        wall.GetTransform().SetPosition(place);
        wall.GetTransform().SetRotation(rotation);
        wall.GetTransform().SetLocalScale(scale);
        wall.AddComponent<MeshFilter>().mesh = &mesh;
        auto& renderer = wall.AddComponent<MeshRenderer>();
        wall.AddComponent<MeshCollider>().SetSharedMesh(&mesh);
        // Marks look for surfaces among the registered renderers.
        DecalManager::Instance()->AddLevelRenderer(renderer);
        return wall;
    }
    Decal& MakeMark(Vector3 place, float size = 0.2f, Vector3 direction = Vector3::forward) const
    {
        SceneObject& object = SceneObject::Create("mark");
        object.GetTransform().SetPosition(place);
        object.GetTransform().SetRotation(Quaternion::LookRotation(direction));
        object.GetTransform().SetLocalScale({size, size, size});
        auto& mark = object.AddComponent<Decal>();
        // Taken when the mark is made, so a test that wants another material has to change the
        // field before.
        mark.material = material;
        return mark;
    }
    static std::vector<Mesh*> GetMarks()
    {
        std::vector<Mesh*> meshes;
        for (const auto* filter : DecalManager::Instance()->GetSceneObject().GetComponentsInChildren<MeshFilter>())
            meshes.push_back(filter->mesh);
        return meshes;
    }

    Ref<Material> material;
};

} // namespace

TEST_F(DecalTest, CoversWhatLiesInItsBox)
{
    MakeWall({0, 0, 5});
    Decal& mark = MakeMark({0.3f, 0.2f, 5});
    // The right half of the texture: from 0.5 on, 0.5 wide and of full height.
    mark.picture = {0.5f, 0, 0.5f, 1};
    mark.BuildDecal(true);
    ASSERT_EQ(GetMarks().size(), 1);
    const Mesh& mesh = *GetMarks()[0];
    const Bounds bounds = mesh.GetBounds();
    // The mark is lifted off the wall towards the viewer, by a distance that grows with its size
    // of 0.2.
    EXPECT_NEAR(Distance(bounds.center, {0.3f, 0.2f, 5 - 0.2f * mark.pushDistance}), 0, 1e-4);
    EXPECT_NEAR(bounds.GetSize().x, 0.2f, 1e-4);
    EXPECT_NEAR(bounds.GetSize().y, 0.2f, 1e-4);
    for (const Vector3 normal : mesh.GetNormals())
        EXPECT_NEAR(Distance(normal, -Vector3::forward), 0, 1e-4);
    for (std::size_t i = 0; i < mesh.GetUvs().size(); ++i) {
        // The mark reaches from 0.2 to 0.4 across. Half the texture over 0.2 makes 2.5 for each
        // unit, so x = 0.4 gives 0.5 + 0.2 * 2.5 = 1.
        EXPECT_NEAR(mesh.GetUvs()[i].x, 0.5f + (mesh.GetVertices()[i].x - 0.2f) * 2.5f, 1e-4);
        EXPECT_NEAR(mesh.GetUvs()[i].y, (mesh.GetVertices()[i].y - 0.1f) * 5, 1e-4);
    }
}

TEST_F(DecalTest, GoesRoundCornersInOnePiece)
{
    // Far from the origin, and stretched.
    MakeWall({99, 0, 50}, {}, {1, 3, 1});
    // The first wall ends at x = 100 and this one begins at z = 50, so they meet in an edge right
    // at the middle of the mark.
    MakeWall({100, 0, 51}, Quaternion::Euler(0, -90, 0));
    Decal& mark = MakeMark({100, 0, 50}, 0.4f);
    mark.BuildDecal(false);
    // The reference is used again after the second build, which has to refill this mesh and not
    // replace it.
    const Mesh& mesh = *mark.GetSceneObject().GetComponent<MeshFilter>()->mesh;
    // In the mark's own space the edge lies at 0 and the outer ends at 0.2 from it, so this counts
    // the vertices on the edge: one above and one below. Four would mean that each side has its
    // own.
    const auto atCorner = std::ranges::count_if(mesh.GetVertices(), [](Vector3 vertex) { return vertex.x > -0.1f && vertex.z < 0.1f; });
    EXPECT_EQ(atCorner, 2) << "The sides share their edge.";
    // The second wall stands at 90 degrees to the mark's direction, which is now too much.
    mark.maxAngle = 45;
    mark.BuildDecal(false);
    EXPECT_LT(mesh.GetBounds().GetSize().z, 0.01f) << "Only the front is left.";
}

TEST_F(DecalTest, LeavesOthersAlone)
{
    MakeWall({0, 0, 5});
    SceneObject& hidden = MakeWall({0, 0, 7});
    hidden.SetActive(false);
    SceneObject& box = SceneObject::Create("box");
    box.GetTransform().SetPosition({0, 0, 9});
    box.AddComponent<BoxCollider>();
    // At 4 there is nothing within reach, at 7 the wall is inactive, and at 9 there is a collider
    // without a registered renderer.
    for (const float distance : {4.f, 7.f, 9.f})
        MakeMark({0, 0, distance}).BuildDecal(true);
    EXPECT_TRUE(GetMarks().empty());
}

TEST_F(DecalTest, EachMaterialHasItsMeshes)
{
    MakeWall({0, 0, 5});
    // More marks than one mesh takes, so a second is begun. The mark with the new material then
    // gets a third instead of joining it.
    for (int i = 0; i < 150; ++i)
        MakeMark({static_cast<float>(i % 10) * 0.1f - 0.5f, 0, 5}).BuildDecal(true);
    EXPECT_EQ(GetMarks().size(), 2);
    material = &MakeMaterial();
    MakeMark({0, 0, 5}).BuildDecal(true);
    EXPECT_EQ(GetMarks().size(), 3);
}
