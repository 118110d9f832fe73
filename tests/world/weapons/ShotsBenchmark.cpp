// 50 shots in flight among 30 figures: a step takes at most three times as long as their rays alone, and no memory. A bullet hole takes at
// most twice as long in a mesh of 20,000 triangles as in one of 200, and the 1,000th at most twice as long as the 100th.
#include <benchmark/benchmark.h>

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "core/Layers.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "tests/engine/Allocations.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/marks/Decal.h"
#include "world/weapons/marks/DecalManager.h"

namespace
{

// A bullet goes 300 / 60 = 5 units in a step, which is far enough to pass all three rows of
// figures.
constexpr float frame = 1 / 60.f, bulletSpeed = 300;
constexpr int shotCount = 50;

// The lines run side by side at height 1, half a unit apart, from x = -12 to 12.5.
Ray GetLine(int shot)
{
    return {{static_cast<float>(shot) * 0.5f - 12, 1, 0}, Vector3::forward};
}

/// Each has colliders for head, body and legs, and stands between the lines of fire.
void MakeFigures()
{
    World::Reset();
    for (int i = 0; i < 30; ++i) {
        SceneObject& figure = SceneObject::Create("figure");
        // Ten figures in each of three rows, from x = -9.75 in steps of 2. The nearest lines are
        // 0.25 away and the colliders have a radius of 0.2, so bullets pass with 0.05 to spare and
        // hit nobody.
        figure.GetTransform().SetPosition({static_cast<float>(i % 10) * 2 - 9.75f, 0, static_cast<float>(i / 10) + 1});
        AIBrainManager::Instance()->CreateBrain(nullptr, figure, "PRESET: sethealth");
        for (const float height : {0.4f, 1.f, 1.6f}) {
            SceneObject& part = SceneObject::Create("part", &figure.GetTransform());
            part.SetLayer(static_cast<int>(Layers::CharHitZone));
            part.GetTransform().SetLocalPosition({0, height, 0});
            part.AddComponent<SphereCollider>().SetRadius(0.2f);
        }
    }
    World::Frame(frame);
}

// The measure for StepShots: the same lines over the length of one step, without any weapon logic.
// The list of hits is kept between rounds, so that its memory is used again.
void CastRaysOfShots(benchmark::State& state)
{
    MakeFigures();
    std::vector<CastHit> hits;
    for (auto _ : state)
        for (int i = 0; i < shotCount; ++i)
            Physics::CastAll(GetLine(i), bulletSpeed * frame, Physics::allLayers, hits);
}
BENCHMARK(CastRaysOfShots);

void StepShots(benchmark::State& state)
{
    MakeFigures();
    ProjectileInfo info;
    info.bulletSpeed = bulletSpeed;
    // Long enough that no bullet runs out of time, however many steps are measured.
    info.bulletLifetime = 1e9f;
    info.blastCount = info.blastDamageCount = 1;
    WeaponStats stats;
    stats.projectileInfo = std::make_shared<ProjectileInfo>(info);
    SceneObject& object = SceneObject::Create("weapon");
    auto& weapon = object.AddComponent<WeaponController>();
    weapon.weaponTipLocator = &object.GetTransform();
    weapon.ownerType = WeaponOwner::Player;
    weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
    ShellManager& manager = *ShellManager::Instance();
    std::vector<std::shared_ptr<ProjectileCore>> cores;
    for (int i = 0; i < shotCount; ++i) {
        const Ray line = GetLine(i);
        // One weapon fires all the shots: it is moved to the start of each line and aims at a
        // point straight ahead.
        object.GetTransform().SetPosition(line.origin);
        weapon.SetTargetPosition(line.GetPoint(100));
        weapon.FireNow(stats, nullptr, HitTestType::Normal);
        cores.push_back(weapon.lastFiredShell->GetProjectileCore(0));
    }
    const auto step = [&] {
        // Puts the bullets back at their start, so that each step covers the same 5 units among
        // the figures. Otherwise they would soon have left them behind, and later steps would be
        // cheaper.
        for (const auto& core : cores)
            core->state.pos = core->initialState.pos;
        manager.EachFrame();
    };
    World::Frame(frame);
    // Steps once before counting, so that lists which grow on first use don't appear as
    // allocations of the steady state.
    step();
    const std::size_t before = CountAllocations();
    for (auto _ : state)
        step();
    state.counters["allocations"] = static_cast<double>(CountAllocations() - before);
    // Shells that had ended would make the steps look fast while nothing was measured.
    if (!cores.back()->state.active)
        state.SkipWithError("They must still fly.");
}
BENCHMARK(StepShots);

/// With so many triangles, and so many marks already.
void AddMark(benchmark::State& state)
{
    World::Reset();
    // The wall has perSide squares each way and two triangles in each: 10 gives 200 triangles, and
    // 100 gives 20,000.
    const int perSide = state.range(0);
    std::vector<Vector3> vertices;
    std::vector<int> triangles;
    for (int y = 0; y <= perSide; ++y)
        for (int x = 0; x <= perSide; ++x) {
            const int here = static_cast<int>(vertices.size()), above = here + perSide + 1;
            vertices.push_back({static_cast<float>(x), static_cast<float>(y), 0});
            // The last row and column have vertices but begin no square, as its indices would lie
            // outside the grid. With 10 per side, the first square has 0 and 1 below, 11 and 12
            // above, and so the triangles 0, 11, 12 and 0, 12, 1.
            if (x < perSide && y < perSide)
                triangles.insert(triangles.end(), {here, above, above + 1, here, above + 1, here + 1});
        }
    auto& mesh = World::CreateAsset<Mesh>();
    mesh.SetVertices(vertices);
    mesh.SetTriangles(triangles);
    SceneObject& wall = SceneObject::Create("wall");
    wall.AddComponent<MeshFilter>().mesh = &mesh;
    DecalManager::Instance()->AddLevelRenderer(wall.AddComponent<MeshRenderer>());
    wall.AddComponent<MeshCollider>().SetSharedMesh(&mesh);
    Physics::MakeShapes();
    auto& mark = SceneObject::Create("mark").AddComponent<Decal>();
    mark.material = &World::CreateAsset<Material>();
    // Lies in the square from 5 to 6, which both sizes of wall have, and on the diagonal between
    // its two triangles. So the mark itself covers the same shapes in either.
    mark.GetTransform().SetPosition({5.3f, 5.3f, 0});
    mark.GetTransform().SetLocalScale({0.2f, 0.2f, 0.2f});
    for (int i = 0; i < state.range(1); ++i)
        mark.BuildDecal(true);
    for (auto _ : state)
        mark.BuildDecal(true);
}
// The number of rounds is fixed because each one leaves another mark: with 100 there already, the
// timed ones are the 101st to the 200th.
BENCHMARK(AddMark)->Args({10, 0})->Args({100, 0})->Args({100, 100})->Args({100, 1000})->Iterations(100);

} // namespace
