// A mesh of 3,000 vertices brought into the pose of its 60 bones, as the first shot at a figure in a frame needs it, against the same sums
// over plain arrays. The limit is twice as long.
#include <benchmark/benchmark.h>

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

namespace
{

constexpr int vertexCount = 3000;
constexpr int boneCount = 60;

// The coordinates repeat with periods of 17, 31 and 7, so both benchmarks get the same scattered
// points without a random generator: number 20 gives (0.3, 1, 0.2).
Vector3 GetVertex(int number)
{
    return {float(number % 17) / 10, float(number % 31) / 20, float(number % 7) / 30};
}

// Spreads a vertex over three neighbouring bones with weights that add up to 1. The modulo wraps
// at the end, so vertex 59 uses bones 59, 0 and 1.
BoneWeight GetWeight(int number)
{
    return {{number % boneCount, (number + 1) % boneCount, (number + 2) % boneCount, 0}, {0.5f, 0.3f, 0.2f, 0}};
}

// Builds the figure outside the timed loop, so the measurement covers Bake and not the setup. The
// passes bake into the same mesh.
void BakeFigure(benchmark::State& state)
{
    World::Reset();
    std::vector<Vector3> vertices, normals;
    std::vector<BoneWeight> weights;
    std::vector<int> triangles;
    for (int i = 0; i < vertexCount; ++i) {
        vertices.push_back(GetVertex(i));
        normals.push_back(Vector3::up);
        weights.push_back(GetWeight(i));
        triangles.insert(triangles.end(), {i, (i + 1) % vertexCount, (i + 2) % vertexCount});
    }
    auto& mesh = World::CreateAsset<Mesh>();
    mesh.SetVertices(vertices);
    mesh.SetNormals(normals);
    mesh.SetBoneWeights(weights);
    mesh.SetTriangles(triangles);
    // Default bind poses, and bones left at the renderer's origin, leave just the rotations, which
    // match the matrices of the plain version.
    mesh.SetBindPoses(std::vector<Matrix4x4>(boneCount));
    auto& renderer = SceneObject::Create("figure").AddComponent<SkinnedMeshRenderer>();
    renderer.mesh = &mesh;
    for (int i = 0; i < boneCount; ++i) {
        Transform& bone = SceneObject::Create("bone", &renderer.GetTransform()).GetTransform();
        bone.SetLocalRotation(Quaternion::Euler(float(i), 0, 0));
        renderer.bones.emplace_back(&bone);
    }
    auto& baked = World::CreateAsset<Mesh>();
    for (auto _ : state) {
        renderer.Bake(baked);
        benchmark::DoNotOptimize(baked.GetVertices().data());
    }
    World::Reset();
}

// Does the sums by hand as the yardstick: places and normals are mixed by weight from matrices
// prepared in advance, with no scene or mesh involved.
void BakePlainArrays(benchmark::State& state)
{
    std::vector<Vector3> vertices, normals(vertexCount, Vector3::up), baked(vertexCount), bakedNormals(vertexCount);
    std::vector<BoneWeight> weights;
    std::vector<Matrix4x4> bones;
    for (int i = 0; i < vertexCount; ++i) {
        vertices.push_back(GetVertex(i));
        weights.push_back(GetWeight(i));
    }
    for (int i = 0; i < boneCount; ++i)
        bones.push_back(Matrix4x4::FromPose({}, Quaternion::Euler(float(i), 0, 0)));
    for (auto _ : state) {
        for (std::size_t i = 0; i < vertices.size(); ++i) {
            Vector3 place, normal;
            // The fourth influence has weight 0 but is still computed, so the work per vertex
            // stays the same.
            for (int k = 0; k < 4; ++k) {
                place += bones[weights[i].bones[k]].TransformPoint(vertices[i]) * weights[i].weights[k];
                normal += bones[weights[i].bones[k]].TransformDirection(normals[i]) * weights[i].weights[k];
            }
            baked[i] = place;
            // A weighted mix of differently turned unit vectors can be shorter than 1.
            bakedNormals[i] = Normalize(normal);
        }
        benchmark::DoNotOptimize(baked.data());
        benchmark::DoNotOptimize(bakedNormals.data());
        // Makes the compiler assume that the written arrays are read, or it could drop the stores.
        benchmark::ClobberMemory();
    }
}

BENCHMARK(BakeFigure)->Unit(benchmark::kMicrosecond);
BENCHMARK(BakePlainArrays)->Unit(benchmark::kMicrosecond);

} // namespace
