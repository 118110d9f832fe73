// Rays among 30 figures of 16 colliders each, on a landscape of 20,000 triangles, against the physics library's own search. One
// collider moves before each ray. The limit is 1.2 times as long.
#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include "engine/World.h"
#include "engine/graphics/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

namespace
{

constexpr int columns = 100;
constexpr int figures = 30;
constexpr int parts = 16;

// Figures stand in rows of six, 3 m apart, each row 8 m behind the last. The integer division
// figure / 6 picks the row, so 30 figures fill five rows from z = 10 to z = 42. Figure 7, part 5
// comes to x = 3 - 8 + 0.2 = -4.8, y = 0.5, z = 18.
Vector3 GetPlace(int figure, int part)
{
    return {3.f * float(figure % 6) - 8 + 0.2f * float(part % 4), 0.4f * float(part) / 4, 10 + 8.f * float(figure / 6)};
}

// Depends on the number alone, so both benchmarks cast the same rays in the same order. They fan
// out from -0.5 to 0.475 sideways and from -0.05 to about 0.036 in height, and repeat after 280,
// the least common multiple of 40 and 7.
Ray GetRay(int number)
{
    return {{0, 1.5f, 0}, Normalize(Vector3{float(number % 40) / 40 - 0.5f, float(number % 7) / 70 - 0.05f, 1})};
}

struct Landscape {
    Landscape()
    {
        for (int z = 0; z <= columns; ++z)
            for (int x = 0; x <= columns; ++x)
                vertices.push_back({float(x - columns / 2), std::sin(float(x * z)) / 4, float(z)});
        for (int z = 0; z < columns; ++z)
            for (int x = 0; x < columns; ++x) {
                // A row holds columns + 1 vertices, as both edges count. For z = 1 and x = 2 the
                // corner is 1 * 101 + 2 = 103 and the one above it 204, which gives the triangles
                // 103, 204, 205 and 103, 205, 104.
                const int corner = z * (columns + 1) + x;
                const int above = corner + columns + 1;
                indices.insert(indices.end(), {corner, above, above + 1, corner, above + 1, corner + 1});
            }
    }
    std::vector<Vector3> vertices;
    std::vector<int> indices;
};

void CastRays(benchmark::State& state)
{
    World::Reset();
    const Landscape landscape;
    auto& mesh = World::CreateAsset<Mesh>();
    mesh.SetVertices(landscape.vertices);
    mesh.SetTriangles(landscape.indices);
    SceneObject::Create("ground").AddComponent<MeshCollider>().SetSharedMesh(&mesh);
    std::vector<Transform*> moving;
    for (int figure = 0; figure < figures; ++figure)
        for (int part = 0; part < parts; ++part) {
            auto& capsule = SceneObject::Create("part").AddComponent<CapsuleCollider>();
            capsule.SetRadius(0.1f);
            capsule.SetHeight(0.4f);
            capsule.GetTransform().SetPosition(GetPlace(figure, part));
            moving.push_back(&capsule.GetTransform());
        }
    std::vector<CastHit> hits;
    int number = 0;
    for (auto _ : state) {
        Transform& moved = *moving[++number % moving.size()];
        moved.SetPosition(moved.GetPosition() + Vector3{number % 2 == 0 ? 0.01f : -0.01f, 0, 0});
        Physics::CastAll(GetRay(number), 60, Physics::allLayers, hits);
        benchmark::DoNotOptimize(hits.data());
    }
    World::Reset();
}

void CastRaysByLibrary(benchmark::State& state)
{
    const Landscape landscape;
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btCollisionWorld world(&dispatcher, &broadphase, &configuration);
    // The library reads these arrays in place, so the landscape has to outlive the shape. It is
    // declared first and therefore goes last.
    btTriangleIndexVertexArray triangles(int(landscape.indices.size() / 3), const_cast<int*>(landscape.indices.data()), 3 * sizeof(int),
                                         int(landscape.vertices.size()), const_cast<float*>(&landscape.vertices[0].x), sizeof(Vector3));
    btBvhTriangleMeshShape groundShape(&triangles, true);
    // The library counts a capsule's height without its round ends: 0.4 - 2 * 0.1 = 0.2, the same
    // body as in CastRays.
    btCapsuleShape capsule(0.1f, 0.2f);
    std::vector<std::unique_ptr<btCollisionObject>> objects;
    const auto add = [&](btCollisionShape& shape, Vector3 place) {
        objects.push_back(std::make_unique<btCollisionObject>());
        objects.back()->setCollisionShape(&shape);
        objects.back()->setWorldTransform(btTransform(btQuaternion::getIdentity(), {place.x, place.y, place.z}));
        world.addCollisionObject(objects.back().get());
    };
    for (int figure = 0; figure < figures; ++figure)
        for (int part = 0; part < parts; ++part)
            add(capsule, GetPlace(figure, part));
    // The ground comes last so that indices 0 to 479 are the capsules and the modulo below leaves
    // it where it is.
    add(groundShape, {});
    int number = 0;
    for (auto _ : state) {
        btCollisionObject& moved = *objects[++number % (figures * parts)];
        moved.getWorldTransform().getOrigin() += btVector3(number % 2 == 0 ? 0.01f : -0.01f, 0, 0);
        // Writing to the transform doesn't tell the broadphase, so without this the ray would be
        // tested against the old box.
        world.updateSingleAabb(&moved);
        const auto [origin, direction] = GetRay(number);
        const btVector3 from(origin.x, origin.y, origin.z);
        const btVector3 to = from + btVector3(direction.x, direction.y, direction.z) * 60;
        btCollisionWorld::AllHitsRayResultCallback hits(from, to);
        world.rayTest(from, to, hits);
        benchmark::DoNotOptimize(hits.m_hitFractions.size());
    }
    // The world keeps bare pointers, so each object has to be taken out before it is freed.
    while (!objects.empty()) {
        world.removeCollisionObject(objects.back().get());
        objects.pop_back();
    }
}

/// After the frame in which the landscape came: a thousandth of what its shapes take.
void CastFirstRay(benchmark::State& state)
{
    const Landscape landscape;
    for (auto _ : state) {
        state.PauseTiming();
        World::Reset();
        auto& mesh = World::CreateAsset<Mesh>();
        mesh.SetVertices(landscape.vertices);
        mesh.SetTriangles(landscape.indices);
        SceneObject::Create("ground").AddComponent<MeshCollider>().SetSharedMesh(&mesh);
        // With 1 the shapes are made in this untimed frame; with 0 the timed ray below has to make
        // them first.
        if (state.range(0))
            World::Frame(0);
        state.ResumeTiming();
        benchmark::DoNotOptimize(Physics::Cast(GetRay(1), 60));
    }
    World::Reset();
}
BENCHMARK(CastFirstRay)->Arg(false)->Arg(true)->Unit(benchmark::kMicrosecond);

BENCHMARK(CastRays);
BENCHMARK(CastRaysByLibrary);

} // namespace
