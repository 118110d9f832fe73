/*
 * Draws a random birth place and flight direction for a particle from the settings of its shape.
 * FindParticlePlace has FindPlace choose a helper by type, then scales the position and, if
 * wanted, bends the direction outwards. Meshes and renderers share one global table of summed
 * triangle areas, which is rebuilt when the source or the frame changes, so many draws in a row
 * from one source stay cheap. Places on renderers go through worldToLocal before they are scaled.
 */
#include "engine/particles/ParticlePlaces.h"

#include "engine/GlobalState.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/particles/ParticleRandom.h"

namespace
{

using Type = ParticleShape::Type;

/// On a circle that faces forward.
Vector3 Turn(const ParticleShape& shape, ParticleRandom& random)
{
    // Counts from the x axis towards y: with an arc of 90, a draw of 0.5 gives 45 degrees.
    const float angle = random.Next() * shape.arc * DegreesToRadians;
    return {std::cos(angle), std::sin(angle), 0};
}

ParticlePlace FindOnBall(const ParticleShape& shape, ParticleRandom& random)
{
    Vector3 direction = random.NextDirection();
    if (shape.arc < 360) {
        // The height z stays and only the turn around the axis is drawn anew, within the arc.
        // Width is the radius of the circle at that height: 0.8 where z is 0.6.
        const float width = std::sqrt(1 - direction.z * direction.z);
        direction = Turn(shape, random) * width + Vector3{0, 0, direction.z};
    }
    if (shape.shapeType == Type::Hemisphere || shape.shapeType == Type::HemisphereShell)
        direction.z = std::abs(direction.z);
    const bool isShell = shape.shapeType == Type::SphereShell || shape.shapeType == Type::HemisphereShell;
    // Volume grows with the cube of the radius, so the cube root spreads particles evenly: a draw
    // of 0.5 gives 0.79 of the radius, within which half of the ball lies.
    return {direction * (isShell ? shape.radius : shape.radius * std::cbrt(random.Next())), direction};
}

/// Those in the middle fly straight on, those at the edge along the side.
ParticlePlace FindInCone(const ParticleShape& shape, ParticleRandom& random)
{
    const bool isShell = shape.shapeType == Type::ConeShell || shape.shapeType == Type::ConeVolumeShell;
    const bool isFilled = shape.shapeType == Type::ConeVolume || shape.shapeType == Type::ConeVolumeShell;
    const Vector3 outwards = Turn(shape, random);
    // The square root spreads them evenly over the base. The same share then sets both the tilt
    // and the distance from the axis: a draw of 0.25 gives 0.5, so with an angle of 25 the
    // particle starts halfway out and tilts by 12.5 degrees.
    const float share = isShell ? 1 : std::sqrt(random.Next());
    const float angle = std::clamp(shape.angle, 0.f, 90.f) * DegreesToRadians * share;
    const Vector3 direction = outwards * std::sin(angle) + Vector3::forward * std::cos(angle);
    const Vector3 base = outwards * (share * shape.radius);
    // The length is measured along each particle's own direction, not along the axis.
    return {isFilled ? base + direction * (shape.length * random.Next()) : base, direction};
}

ParticlePlace FindInBox(const ParticleShape& shape, ParticleRandom& random)
{
    std::array<float, 3> place{random.Next() - 0.5f, random.Next() - 0.5f, random.Next() - 0.5f};
    // One axis held at its limit leaves a face of the box, two leave an edge.
    const int fixedAxes = shape.shapeType == Type::BoxShell ? 1 : shape.shapeType == Type::BoxEdge ? 2 : 0;
    // 2.999 keeps the index at 2 even for a draw of 1.
    const int first = int(random.Next() * 2.999f);
    // If first is 2, an edge fixes z and x, and y stays free. The box has sides of 1 here, as
    // FindParticlePlace applies the scale.
    for (int i = 0; i < fixedAxes; ++i)
        place[(first + i) % 3] = random.Next() < 0.5f ? -0.5f : 0.5f;
    return {{place[0], place[1], place[2]}, Vector3::forward};
}

/// Triangles that particles begin on, each as often as it is large.
struct Surface {
    std::pair<std::int32_t, std::int32_t> origin; ///< what it was measured for, and in which frame
    std::vector<float> areas;                     ///< of each triangle with all before it
    Ref<Mesh> bent;                               ///< a figure's, as it is in that frame
};
/// Most often many particles of one frame come from the same one.
Global<Surface> surface;

ParticlePlace FindOnMesh(const Mesh* mesh, const Object& owner, ParticleRandom& random)
{
    if (!mesh || !mesh->CanDraw(0))
        return {{}, Vector3::forward};
    const std::span<const Vector3> vertices = mesh->GetVertices();
    const std::span<const int> corners = mesh->GetTriangles();
    const auto cross = [&](std::size_t corner) {
        const Vector3 a = vertices[corners[corner]];
        return Cross(vertices[corners[corner + 1]] - a, vertices[corners[corner + 2]] - a);
    };
    std::vector<float>& areas = surface->areas;
    // The owner is the renderer where there is one, since figures share the bent mesh and its own
    // id couldn't tell them apart. The size check also catches a triangle count that changed
    // within the frame.
    if (const std::pair origin(owner.GetInstanceId(), Time::frameCount); surface->origin != origin || areas.size() != corners.size() / 3) {
        surface->origin = origin;
        areas.clear();
        // The cross product is twice as long as the triangle is large, which doesn't matter, as
        // only the proportions count.
        for (std::size_t corner = 0; corner < corners.size(); corner += 3)
            areas.push_back((areas.empty() ? 0 : areas.back()) + Length(cross(corner)));
    }
    // Finds the first sum that reaches the draw. With sums of 1, 3 and 6, a draw of 0.6 looks for
    // 3.6 and takes the third triangle, which owns half of the range.
    const auto found = std::ranges::lower_bound(areas, random.Next() * areas.back());
    const std::size_t corner = std::min<std::size_t>(found - areas.begin(), areas.size() - 1) * 3;
    float b = random.Next(), c = random.Next();
    // b and c span a parallelogram; a point in its far half is mirrored back into the triangle, so
    // 0.8 and 0.6 become 0.2 and 0.4. The spread stays even.
    if (b + c > 1) {
        b = 1 - b;
        c = 1 - c;
    }
    const Vector3 a = vertices[corners[corner]];
    return {a + (vertices[corners[corner + 1]] - a) * b + (vertices[corners[corner + 2]] - a) * c, Normalize(cross(corner))};
}

ParticlePlace FindOnRenderer(Renderer* renderer, const Matrix4x4& worldToLocal, ParticleRandom& random)
{
    if (!renderer)
        return {{}, Vector3::forward};
    const Mesh* mesh = renderer->GetMesh();
    const Transform& transform = renderer->GetTransform();
    Matrix4x4 matrix = worldToLocal * transform.GetLocalToWorld();
    if (auto* skin = CastTo<SkinnedMeshRenderer>(renderer)) {
        if (!surface->bent)
            surface->bent = &World::CreateAsset<Mesh>();
        // Bakes once for a run of draws from the same figure in a frame. This has to come before
        // FindOnMesh, which stores the new origin.
        if (surface->origin != std::pair(renderer->GetInstanceId(), Time::frameCount))
            skin->Bake(*surface->bent);
        mesh = surface->bent;
        // Baked vertices are placed by position and rotation alone, without the scale that
        // GetLocalToWorld would bring in.
        matrix = worldToLocal * Matrix4x4::FromPose(transform.GetPosition(), transform.GetRotation());
    }
    const auto [position, direction] = FindOnMesh(mesh, *renderer, random);
    // The matrix may stretch the direction, so it is normalized again.
    return {matrix.TransformPoint(position), Normalize(matrix.TransformDirection(direction))};
}

ParticlePlace FindPlace(const ParticleShape& shape, const Matrix4x4& worldToLocal, ParticleRandom& random)
{
    switch (shape.shapeType) {
    case Type::Sphere:
    case Type::SphereShell:
    case Type::Hemisphere:
    case Type::HemisphereShell:
        return FindOnBall(shape, random);
    case Type::Box:
    case Type::BoxShell:
    case Type::BoxEdge:
        return FindInBox(shape, random);
    case Type::Circle:
    case Type::CircleEdge: {
        const Vector3 direction = Turn(shape, random);
        return {direction * (shape.shapeType == Type::CircleEdge ? shape.radius : shape.radius * std::sqrt(random.Next())), direction};
    }
    case Type::SingleSidedEdge:
        return {{random.Next(-shape.radius, shape.radius), 0, 0}, Vector3::up};
    case Type::Donut: {
        const Vector3 ring = Turn(shape, random);
        const float angle = random.Next(0, 2 * std::numbers::pi_v<float>);
        const Vector3 direction = ring * std::cos(angle) + Vector3::forward * std::sin(angle);
        // The radius leads to the middle of the tube, and donutRadius is the most that a particle
        // lies away from there. The square root spreads them evenly over the tube's round section.
        return {ring * shape.radius + direction * (shape.donutRadius * std::sqrt(random.Next())), direction};
    }
    case Type::Rectangle:
        return {{random.Next() - 0.5f, random.Next() - 0.5f, 0}, Vector3::forward};
    case Type::Mesh:
        return shape.mesh ? FindOnMesh(shape.mesh, *shape.mesh, random) : ParticlePlace{{}, Vector3::forward};
    case Type::MeshRenderer:
    case Type::SkinnedMeshRenderer:
        return FindOnRenderer(shape.renderer, worldToLocal, random);
    case Type::Sprite:
    case Type::SpriteRenderer:
        return {{}, Vector3::forward};
    // The four cone types end up here.
    default:
        return FindInCone(shape, random);
    }
}

} // namespace

ParticlePlace FindParticlePlace(const ParticleShape& shape, const Matrix4x4& worldToLocal, ParticleRandom& random)
{
    if (!shape.enabled)
        return {{}, Vector3::forward};
    ParticlePlace place = FindPlace(shape, worldToLocal, random);
    // Scaled before the direction is bent, so that outwards is judged from the final place. The
    // shape's own direction isn't scaled.
    place.position = Scale(place.position, shape.scale);
    // At the origin there is no way outwards, so the particle keeps the direction of its shape.
    if (shape.sphericalDirectionAmount > 0 && place.position != Vector3::zero)
        place.direction = Normalize(Lerp(place.direction, Normalize(place.position), shape.sphericalDirectionAmount));
    return place;
}
