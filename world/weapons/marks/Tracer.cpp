/*
 * Flies a streak from the muzzle position to the hit distance and hands its four corners to the
 * shared trails in each frame. SetPosSpeed must follow the recycling, which clears the flight.
 * EachFrame then moves the head, draws through Show, and gives the object back to the pool at the
 * end.
 */
#include "world/weapons/marks/Tracer.h"

#include "core/ObjectPoolManager.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/graphics/Material.h"
#include "vfx/look/RenderTargetManager.h"

namespace
{

constexpr float trailSeconds = 0.1f; ///< the tail is where the head was that long ago

/// From the first of them at 0 to the last at 1.
template<class T>
T Blend(const std::vector<T>& values, float at)
{
    // Three values at 0.75 give place 1.5, halfway between the second and the third. At 1 the
    // upper index is held at the last value. The list must not be empty, or size() - 1 wraps
    // around.
    const float place = at * static_cast<float>(values.size() - 1);
    const auto below = static_cast<std::size_t>(place);
    const std::size_t above = std::min(below + 1, values.size() - 1);
    return Lerp(values[below], values[above], place - static_cast<float>(below));
}

} // namespace

void Tracer::WhenCreated()
{
    if (material)
        RenderTargetManager::Instance()->SetTrailMaterial(material);
}

void Tracer::PoolObject_Start()
{
    // With all three at zero, a tracer that gets no SetPosSpeed ends in its next EachFrame.
    distance = speed = hitDistance = 0;
}

void Tracer::SetPosSpeed(Vector3 position, Vector3 newDirection, float bulletSpeed, float newHitDistance)
{
    constexpr float sideways = 0.02f;
    const auto aside = [] { return Rand::RandomFastFloat(-sideways, sideways); };
    posStart = position;
    hitDistance = newHitDistance;
    distance = 0;
    speed = bulletSpeed * Rand::RandomFastFloat(0.3f, 0.4f);
    // Each axis shifts by up to 0.02, so at a distance of 50 the streak is up to 1 off its line on
    // each.
    direction = newDirection + Vector3{aside(), aside(), aside()};
}

void Tracer::EachFrame()
{
    distance = std::min(distance + Time::delta * speed, hitDistance);
    GetTransform().SetPosition(posStart + direction * distance);
    if (!colors.empty() && !widths.empty())
        Show();
    // Without speed it would never arrive, so that ends it too.
    if (distance >= hitDistance || speed <= 0)
        ObjectPoolManager::Destroy(&GetSceneObject());
}

void Tracer::Show() const
{
    // The streak grows out of its start: at a speed of 300 it reaches its full length of 30 after
    // 0.1 seconds.
    const float length = std::min(distance, speed * trailSeconds);
    // This is the tail's delay behind the head as a share of lifeTime: 0.1 / 0.15 is about 0.67.
    const float age = speed > 0 && lifeTime > 0 ? std::min(length / speed / lifeTime, 0.99f) : 0;
    const Color tailColour = colors.size() > 1 ? Blend(colors, age) : Lerp(colors.front(), Color::clear, age);
    RenderTargetManager& trails = *RenderTargetManager::Instance();
    const auto showEdge = [&](int corner, float at, float width, Color colour) {
        const Vector3 middle = posStart + direction * at, side = GetTransform().GetRotation() * Vector3{0, width / 2, 0};
        trails.SetVertexPosition(corner, middle + side);
        trails.SetVertexPosition(corner + 1, middle - side);
        trails.SetVertexColour(corner, colour);
        trails.SetVertexColour(corner + 1, colour);
    };
    showEdge(0, distance, widths.front(), colors.front());
    showEdge(2, distance - length, Blend(widths, age), tailColour);
    trails.NextTrail();
}

#include "world/weapons/marks/Tracer.described.h"
