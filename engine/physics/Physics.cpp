/*
 * Finds what a ray or a moving sphere hits, and keeps which layers pass through each other. A
 * query first checks its input and refreshes the chosen layers; then the simulation names
 * colliders along the way, and each of these is tested by itself. Without a simulation there are
 * no hits, and a step does nothing.
 */
#include "engine/physics/Physics.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/physics/Simulation.h"

namespace
{

/// Which layers each layer passes through.
Global<std::array<std::uint32_t, 32>> passing;

/// Beyond it, places along a ray aren't exact any more.
constexpr float farthest = 10'000;

/// Null if there can't be any hit.
Simulation* FindForRay(const Ray& ray, float& distance, std::uint32_t layers)
{
    // The negated comparisons also catch NaN, for which they are false before the negation. The
    // distance is cut in the caller's variable, so that hits are measured on the shortened ray.
    Simulation* simulation = Simulation::Find();
    if (!simulation || !(distance > 0) || !std::isfinite(SquaredLength(ray.origin)) || !(SquaredLength(ray.direction) > 0) ||
        !std::isfinite(SquaredLength(ray.direction)))
        return nullptr;
    distance = std::min(distance, farthest);
    simulation->RefreshLayers(layers);
    return simulation;
}

void Sort(std::vector<CastHit>& hits)
{
    // Which of two equally near ones comes first must not depend on the tree.
    std::ranges::sort(hits, {}, [](const CastHit& hit) { return std::pair(hit.distance, hit.collider->GetInstanceId()); });
}

} // namespace

std::optional<CastHit> Physics::Cast(const Ray& ray, float distance, std::uint32_t layers)
{
    std::optional<CastHit> nearest;
    if (Simulation* simulation = FindForRay(ray, distance, layers))
        simulation->VisitAlong(ray, distance, 0, layers, [&](const Collider& collider) {
            // Of equally near hits the lower instance number wins, as in Sort, so the answer
            // doesn't depend on the order of the visits.
            if (auto hit = collider.CastNow(ray, distance);
                hit && (!nearest || hit->distance < nearest->distance ||
                        (hit->distance == nearest->distance && hit->collider->GetInstanceId() < nearest->collider->GetInstanceId())))
                nearest = hit;
        });
    return nearest;
}

void Physics::CastAll(const Ray& ray, float distance, std::uint32_t layers, std::vector<CastHit>& hits)
{
    // The list is emptied even when the ray can't hit anything.
    hits.clear();
    if (Simulation* simulation = FindForRay(ray, distance, layers))
        simulation->VisitAlong(ray, distance, 0, layers, [&](const Collider& collider) {
            if (const auto hit = collider.CastNow(ray, distance))
                hits.push_back(*hit);
        });
    Sort(hits);
}

void Physics::SweepAll(float radius, const Ray& ray, float distance, std::uint32_t layers, std::vector<CastHit>& hits)
{
    hits.clear();
    if (Simulation* simulation = FindForRay(ray, distance, layers))
        simulation->VisitAlong(ray, distance, radius, layers, [&](const Collider& collider) {
            if (const auto hit = collider.SweepNow(radius, ray, distance))
                hits.push_back(*hit);
        });
    Sort(hits);
}

bool Physics::DoLayersCollide(int a, int b)
{
    // A set bit means passing through, so an entry of 0 collides with all layers.
    return !((*passing).at(a) >> b & 1);
}

void Physics::SetLayersCollide(int a, int b, bool collide)
{
    // Both directions are kept alike: parting layers 3 and 5 sets bit 5 of entry 3 and bit 3 of
    // entry 5.
    const auto set = [&](int from, int to) {
        std::uint32_t& layers = (*passing).at(from);
        layers = collide ? layers & ~(1u << to) : layers | 1u << to;
    };
    set(a, b);
    set(b, a);
}

void Physics::Step()
{
    if (Simulation* simulation = Simulation::Find(); simulation && isRunning)
        simulation->Step(Time::delta);
}

// Unlike Step, it doesn't ask whether physics is running.
void Physics::MakeShapes()
{
    if (Simulation* simulation = Simulation::Find())
        simulation->MakeShapes();
}
