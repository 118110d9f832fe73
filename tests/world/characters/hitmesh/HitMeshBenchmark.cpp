// A figure of 3,000 triangles in its pose, with eight rays through it. At most twice as long as SkinnedMeshRenderer::Bake alone.
#include <benchmark/benchmark.h>

#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "world/characters/hitmesh/DRCMesh.h"

namespace
{

/// A tube with 30 corners around it, 2 m high, that 20 bones bend.
class Tube
{
public:
    Tube()
    {
        constexpr int around = 30, rings = 50, boneCount = 20;
        std::vector<Vector3> vertices, normals;
        std::vector<BoneWeight> weights;
        std::vector<int> triangles;
        // One ring more than there are bands: 50 bands of 30 squares with two triangles each make
        // the 3,000.
        for (int ring = 0; ring <= rings; ++ring)
            for (int side = 0; side < around; ++side) {
                const float angle = side * 2 * std::numbers::pi_v<float> / around;
                normals.push_back({std::cos(angle), 0, std::sin(angle)});
                vertices.push_back(normals.back() * 0.25f + Vector3{0, ring * 2.f / rings, 0});
                // This goes from 0 to 18, so that bone + 1 is at most 19, the last of the 20.
                const int bone = ring * (boneCount - 2) / rings;
                weights.push_back({{bone, bone + 1}, {0.6f, 0.4f}});
                // The remainder joins the last side to the first and closes the tube.
                const int here = ring * around + side, next = ring * around + (side + 1) % around;
                if (ring < rings)
                    triangles.insert(triangles.end(), {here, here + around, next, next, here + around, next + around});
            }
        auto& mesh = World::CreateAsset<Mesh>();
        mesh.SetVertices(vertices);
        mesh.SetNormals(normals);
        mesh.SetBoneWeights(weights);
        mesh.SetTriangles(triangles);
        mesh.SetBindPoses(std::vector<Matrix4x4>(boneCount));
        renderer.mesh = &mesh;
        for (int i = 0; i < boneCount; ++i) {
            Transform& bone = SceneObject::Create("bone", &renderer.GetTransform()).GetTransform();
            // Each bone is shifted 5 mm further than the one before, up to 95 mm, so the pose
            // differs from the mesh at rest.
            bone.SetLocalPosition({i * 0.005f, 0, 0});
            renderer.bones.emplace_back(&bone);
        }
    }

    // This is created before the body of the constructor runs, so the world must have been reset
    // before a Tube is made.
    SkinnedMeshRenderer& renderer = SceneObject::Create("tube").AddComponent<SkinnedMeshRenderer>();
};

void BakeTube(benchmark::State& state)
{
    World::Reset();
    const Tube tube;
    // One mesh takes every result, so creating it isn't measured.
    auto& baked = World::CreateAsset<Mesh>();
    for (auto _ : state) {
        tube.renderer.Bake(baked);
        benchmark::DoNotOptimize(baked.GetVertices().data());
    }
}
BENCHMARK(BakeTube);

void PoseAndShootTube(benchmark::State& state)
{
    World::Reset();
    const Tube tube;
    auto& mesh = tube.renderer.GetSceneObject().AddComponent<DRCMesh>();
    mesh.Initialize(tube.renderer, tube.renderer.GetTransform());
    for (auto _ : state) {
        // Without this the pose of the first round would be kept, and the others would measure
        // nothing but rays.
        mesh.ResetTransformed();
        for (int i = 0; i < 8; ++i) {
            DRCHitInfo hit;
            // The rays go from x = 0 to 0.14 and from 0.1 to 1.5 m up, well within the radius of
            // 0.25 m. A miss would make the time meaningless, so it is reported as an error.
            if (!mesh.RayCast({{0.02f * i, 0.2f * i + 0.1f, -5}, {0, 0, 1}}, 100, hit))
                state.SkipWithError("It must hit.");
        }
    }
}
BENCHMARK(PoseAndShootTube);

} // namespace
