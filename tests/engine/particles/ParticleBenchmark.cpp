// 10,000 particles that change colour and size: a step with their quads takes at most 4 times as long as a plain loop that moves as many
// points and writes their corners, and no memory.
#include <benchmark/benchmark.h>

#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/VertexBuffer.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/particles/ParticleSystemRenderer.h"
#include "tests/engine/Allocations.h"

namespace
{

constexpr int count = 10000;

// The plain loop to compare with: it does the least that any drawing of particles must do, one
// move and four corners for each point.
void MovePoints(benchmark::State& state)
{
    struct Point {
        Vector3 position;
        Vector3 velocity;
    };
    // Both buffers get their full size before the measurement, as the loop itself may not
    // allocate.
    std::vector<Point> points(count, {{0, 0, 5}, {1, 2, 3}});
    std::vector<Vertex> corners(count * 4);
    MeasureWithoutAllocating(state, [&] {
        for (int i = 0; i < count; ++i) {
            Point& point = points[i];
            point.position += point.velocity * 0.001f;
            const Vector3 right{0.5f, 0, 0}, up{0, 0.5f, 0};
            corners[i * 4] = {.position = point.position - right - up, .uv = {0, 0}};
            corners[i * 4 + 1] = {.position = point.position - right + up, .uv = {0, 1}};
            corners[i * 4 + 2] = {.position = point.position + right + up, .uv = {1, 1}};
            corners[i * 4 + 3] = {.position = point.position + right - up, .uv = {1, 0}};
        }
        // Nobody reads the corners, so without these two calls the compiler could drop the writes.
        benchmark::DoNotOptimize(corners.data());
        benchmark::ClobberMemory();
    });
}
BENCHMARK(MovePoints)->Unit(benchmark::kMicrosecond);

void MoveParticles(benchmark::State& state)
{
    World::Reset();
    const Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    SceneObject& object = SceneObject::Create("Fire");
    auto& system = object.AddComponent<ParticleSystem>();
    auto& renderer = object.AddComponent<ParticleSystemRenderer>();
    system.main.maxParticles = count;
    // A step lasts 0.001 seconds, so the first particle can end after a million steps at the
    // earliest. The number stays the same during the measurement.
    system.main.startLifetime = {1000, 2000};
    // Both modules have to be evaluated for each particle, which is the work that the plain loop
    // lacks.
    system.colorOverLifetime.enabled = system.sizeOverLifetime.enabled = true;
    system.colorOverLifetime.color = Gradient{.colorKeys = {{Color::white, 0}, {Color::black, 1}}};
    system.sizeOverLifetime.size = AnimationCurve::Linear(0, 0, 1, 1);
    // Fills the system up to its maximum at once. The maximum must be set before, or fewer might
    // fit.
    system.Emit(count);
    MeasureWithoutAllocating(state, [&] {
        system.Simulate(0.001f, false, false);
        renderer.FaceCamera(camera);
    });
    // With fewer particles the time would look better than it is, so the result is thrown away.
    if (system.GetParticleCount() != count)
        state.SkipWithError("Some have ended.");
}
BENCHMARK(MoveParticles)->Unit(benchmark::kMicrosecond);

} // namespace
