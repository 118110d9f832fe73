/*
 * Bends a flat strip of triangles with two bones and checks the result as a picture, as baked
 * vertices and as bounds. The fixture builds the mesh, the bones and the renderer; the tests then
 * change the renderer's transform, the weights or the list of bones and look at where the vertices
 * end up.
 */
#include "engine/graphics/SkinnedMeshRenderer.h"

#include "engine/Json.h"
#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "tests/support/PictureTest.h"

namespace
{

/// An arm along x, 4 m long and 1 m wide, with the elbow in the middle: the lower half is bent upwards.
class SkinnedMeshRendererTest : public PictureTest
{
protected:
    SkinnedMeshRendererTest()
    {
        std::vector<Vector3> vertices;
        std::vector<BoneWeight> weights;
        std::vector<int> triangles;
        for (int column = 0; column <= 8; ++column) {
            // Columns 0 to 3 follow the upper bone, 5 to 8 the lower one, and column 4 at x = 2
            // gets half of both.
            const float lower = std::clamp((float(column) - 3) / 2, 0.f, 1.f);
            for (const float y : {-0.5f, 0.5f}) {
                vertices.push_back({float(column) / 2, y, 0});
                weights.push_back({{0, 1}, {1 - lower, lower}});
            }
            const int corner = column * 2;
            if (column > 0)
                triangles.insert(triangles.end(), {corner - 2, corner - 1, corner, corner, corner - 1, corner + 1});
        }
        mesh.SetVertices(vertices);
        mesh.SetBoneWeights(weights);
        mesh.SetTriangles(triangles);
        // The second bind pose moves the elbow to the origin, so the lower bone turns the arm
        // about it: the corner (4, 0.5) becomes (2, 0.5), turns to (-0.5, 2) and lands at (1.5,
        // 2).
        mesh.SetBindPoses(std::array{Matrix4x4{}, Matrix4x4::FromPose({-2, 0, 0}, {})});
        Transform& upper = SceneObject::Create("Upper").GetTransform();
        Transform& lower = SceneObject::Create("Lower", &upper).GetTransform();
        lower.SetLocalPosition({2, 0, 0});
        lower.SetLocalRotation(Quaternion::AngleAxis(90, Vector3::forward));
        renderer.mesh = &mesh;
        renderer.bones = {&upper, &lower};
    }

    Mesh& mesh = World::CreateAsset<Mesh>();
    SkinnedMeshRenderer& renderer = SceneObject::Create("Arm").AddComponent<SkinnedMeshRenderer>();
};

TEST_F(SkinnedMeshRendererTest, BendsInPictures)
{
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({1, 1, -10});
    camera.orthographic = true;
    camera.orthographicSize = 3;
    renderer.SetMaterial(&World::CreateAsset<Material>(*Shader::Find("Zub/Unlit/VertexColourAlpha")));
    ExpectFrame("engine/graphics/pictures/BentArm.png");
}

TEST_F(SkinnedMeshRendererTest, BakesWithoutItsScaleAndHoldsThePose)
{
    renderer.GetTransform().SetPosition({0, 0, 5});
    renderer.GetTransform().SetLocalScale({3, 3, 3});
    Mesh& baked = World::CreateAsset<Mesh>();
    renderer.Bake(baked);
    // The bent corner is at (1.5, 2, 0) in the world; baking takes off the renderer's position,
    // hence -5, but doesn't divide by its scale of 3.
    EXPECT_TRUE(IsNear(baked.GetVertices().back(), Vector3{1.5f, 2, -5}));
    const Bounds bounds = renderer.GetBounds();
    EXPECT_TRUE(IsNear(bounds.GetMinimum(), Vector3{0, -0.5f, 0}));
    EXPECT_TRUE(IsNear(bounds.GetMaximum(), Vector3{2.5f, 2, 0}));

    // Fixed bounds are moved and scaled with the renderer, until updateWhenOffscreen has them
    // measured from the pose again.
    renderer.localBounds = Bounds{{}, {1, 1, 1}};
    EXPECT_EQ(renderer.GetBounds(), (Bounds{{0, 0, 5}, {3, 3, 3}}));
    renderer.updateWhenOffscreen = true;
    EXPECT_EQ(renderer.GetBounds(), bounds);
}

TEST_F(SkinnedMeshRendererTest, BearsDamagedWeightsAndMissingBones)
{
    const float nan = std::numeric_limits<float>::quiet_NaN();
    // Bones 7 and -1 don't exist, and NaN and -2 are no usable weights, so no influence is left
    // and the vertex keeps its place.
    std::vector<BoneWeight> weights(mesh.GetVertices().size(), {{7, -1, 1, 0}, {1, 1, nan, -2}});
    // The share of the missing bone 9 is dropped and the remaining 0.5 counts as a full 1, so the
    // corner bends completely.
    weights.back() = {{9, 1}, {3, 0.5f}};
    mesh.SetBoneWeights(weights);
    Mesh& baked = World::CreateAsset<Mesh>();
    renderer.Bake(baked);
    EXPECT_TRUE(IsNear(baked.GetVertices()[0], mesh.GetVertices()[0]));
    EXPECT_TRUE(IsNear(baked.GetVertices().back(), Vector3{1.5f, 2, 0}));

    // Both survive a file.
    auto& stored = World::CreateAsset<Mesh>();
    ReadJson(ToJson(mesh.GetType(), &mesh), mesh.GetType(), &stored);
    EXPECT_EQ(stored.GetBindPoses()[1], mesh.GetBindPoses()[1]);
    EXPECT_THROW(ReadJson(R"({"bindPoses": [[1, 0, 0]]})", mesh.GetType(), &stored), JsonError);

    // Without the lower bone the last vertex has no valid influence left and stays unbent at (4,
    // 0.5, 0).
    renderer.bones.pop_back();
    renderer.Bake(baked);
    EXPECT_TRUE(IsNear(baked.GetVertices().back(), mesh.GetVertices().back()));
}

} // namespace
