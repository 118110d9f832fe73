/*
 * Turns the engine's colliders into Bullet shapes and answers questions about single ones.
 * Enabling a collider or changing its shape only marks it stale; MakeShape later builds the shape
 * with the object's scale in it, so the pose holds just place and rotation. The public questions
 * first have the simulation refresh this one collider, while CastNow and SweepNow leave that to
 * their caller and need a form. Closest points are worked out in the coordinates of the shape and
 * carried back to the world.
 */
#include "engine/physics/Collider.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include "engine/SceneObject.h"
#include "engine/graphics/Mesh.h"
#include "engine/physics/MeshTree.h"
#include "engine/physics/Simulation.h"

namespace
{

Vector3 Absolute(Vector3 v)
{
    return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}

float LargestOf(Vector3 v)
{
    return std::max({v.x, v.y, v.z});
}

/// Keeps the triangles as long as it needs them.
class HollowShape final : public btScaledBvhTriangleMeshShape
{
public:
    // The base only points at the shape inside the shared tree and adds this collider's scale. It
    // is built before the member, so the tree hasn't been moved away yet.
    HollowShape(std::shared_ptr<const MeshTree> tree, Vector3 scale)
        : btScaledBvhTriangleMeshShape(&tree->GetShape(), ToBullet(scale)), tree(std::move(tree))
    {
    }

    const std::shared_ptr<const MeshTree> tree;
};

struct NearestHit final : btCollisionWorld::RayResultCallback {
    NearestHit() { m_flags = btTriangleRaycastCallback::kF_FilterBackfaces; }
    // The fraction returned shortens the ray, so the library reports only nearer hits after this
    // one, and the last to arrive is the nearest.
    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool isNormalInWorld) override
    {
        m_collisionObject = result.m_collisionObject;
        normal = isNormalInWorld ? result.m_hitNormalLocal : m_collisionObject->getWorldTransform().getBasis() * result.m_hitNormalLocal;
        triangle = result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : -1;
        return m_closestHitFraction = result.m_hitFraction;
    }

    btVector3 normal{0, 0, 0};
    int triangle = -1;
};

// Tries the face first, then the edges. With corners (0, 0, 0), (1, 0, 0) and (0, 1, 0), the point
// (0.2, 0.2, 3) drops to (0.2, 0.2, 0), while (2, 0, 0) lies outside and ends at (1, 0, 0). A
// triangle without area has no usable normal, so only its edges count.
Vector3 ClosestOnTriangle(const std::array<Vector3, 3>& corners, Vector3 point)
{
    const auto& [a, b, c] = corners;
    const auto onEdge = [&](Vector3 from, Vector3 to) {
        const Vector3 edge = to - from;
        const float squaredLength = SquaredLength(edge);
        return squaredLength == 0 ? from : from + edge * std::clamp(Dot(point - from, edge) / squaredLength, 0.f, 1.f);
    };
    const Vector3 normal = Cross(b - a, c - a);
    const auto isInside = [&](Vector3 from, Vector3 to) { return Dot(Cross(to - from, point - from), normal) >= 0; };
    if (SquaredLength(normal) > 0 && isInside(a, b) && isInside(b, c) && isInside(c, a))
        return point - Project(point - a, normal);
    const std::array<Vector3, 3> candidates{onEdge(a, b), onEdge(b, c), onEdge(c, a)};
    return *std::ranges::min_element(candidates, {}, [&](Vector3 candidate) { return SquaredLength(candidate - point); });
}

/// In the coordinates of the shape. What is further away than the reach may not be found.
std::optional<Vector3> ClosestOnShape(const btCollisionShape& shape, Vector3 point, float reach = BT_LARGE_FLOAT)
{
    if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE) {
        const Vector3 half = FromBullet(static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin());
        return Bounds{{}, half}.GetClosestPoint(point);
    }
    if (shape.isConvex()) {
        // A sphere of radius 0 stands for the point. The shape stays at the origin, so the
        // library's world is the shape's own coordinates.
        btSphereShape dot(0);
        const auto& body = static_cast<const btConvexShape&>(shape);
        btVoronoiSimplexSolver simplex;
        btGjkPairDetector detector(&dot, &body, &simplex, nullptr);
        detector.setCachedSeparatingAxis({0, 1, 0});
        btGjkPairDetector::ClosestPointInput input;
        input.m_transformA = btTransform(btQuaternion::getIdentity(), ToBullet(point));
        input.m_transformB = btTransform::getIdentity();
        btPointCollector nearest;
        detector.getClosestPoints(input, nearest, nullptr);
        // A point inside gives no positive distance and is its own answer.
        return nearest.m_hasResult && nearest.m_distance > 0 ? FromBullet(nearest.m_pointInWorld) : point;
    }
    // A hollow mesh has no inside: even a point within it gets the nearest place on a triangle,
    // from whichever side.
    struct Nearest final : btTriangleCallback {
        explicit Nearest(Vector3 point) : point(point) {}
        void processTriangle(btVector3* corners, int, int) override
        {
            const Vector3 candidate = ClosestOnTriangle({FromBullet(corners[0]), FromBullet(corners[1]), FromBullet(corners[2])}, point);
            if (const float distance = SquaredLength(candidate - point); distance < bestDistance) {
                bestDistance = distance;
                best = candidate;
            }
        }
        const Vector3 point;
        std::optional<Vector3> best;
        float bestDistance = std::numeric_limits<float>::max();
    } nearest(point);
    const btVector3 center = ToBullet(point), sides(reach, reach, reach);
    static_cast<const HollowShape&>(shape).processAllTriangles(&nearest, center - sides, center + sides);
    return nearest.best;
}

} // namespace

Collider::Form::Form(Collider& collider) : simulation(Simulation::Get())
{
    // A void pointer forgets its type, so it must be read back as Component* and only then cast
    // further.
    object.setUserPointer(static_cast<Component*>(&collider));
}

Collider::Form::~Form()
{
    Leave();
    if (leaf)
        simulation->tree.remove(leaf);
}

void Collider::Form::Leave()
{
    if (!std::exchange(isLandscape, false))
        return;
    // Bodies that sleep against it must wake, or they would stay hanging in the air. This comes
    // before the removal, which drops their contacts.
    simulation->WakeNeighbours(object);
    simulation->world.removeCollisionObject(&object);
}

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::WhenEnabled()
{
    GetTransform().ListMoves();
    form = std::make_unique<Form>(*this);
    form->simulation->MarkStale(*this);
}

void Collider::WhenDisabled()
{
    // The body's shape contains this one, so it has to be made anew. Only the form knows the body,
    // hence the mark before the reset.
    if (form && form->body && form->body->form)
        form->simulation->MarkStale(*form->body);
    form.reset();
}

void Collider::ChangeShape()
{
    if (form)
        form->simulation->MarkStale(*this);
}

void Collider::SetIsTrigger(bool trigger)
{
    if (std::exchange(isTrigger, trigger) != trigger)
        ChangeShape();
}

Rigidbody* Collider::GetAttachedRigidbody() const
{
    return GetSceneObject().GetComponentInParent<Rigidbody>(true);
}

Bounds Collider::GetBounds() const
{
    if (form)
        form->simulation->RefreshOnly(const_cast<Collider&>(*this));
    // Without a shape, as when disabled or with an empty mesh, the box has no size and sits at the
    // object's position.
    if (!form || !form->shape)
        return {GetTransform().GetPosition(), {}};
    btVector3 low, high;
    form->shape->getAabb(form->object.getWorldTransform(), low, high);
    return Bounds::FromCorners(FromBullet(low), FromBullet(high));
}

Vector3 Collider::GetClosestPoint(Vector3 point) const
{
    if (form)
        form->simulation->RefreshOnly(const_cast<Collider&>(*this));
    if (!form || !form->shape)
        return point;
    const btTransform& pose = form->object.getWorldTransform();
    const std::optional<Vector3> closest = ClosestOnShape(*form->shape, FromBullet(pose.invXform(ToBullet(point))));
    return closest ? FromBullet(pose * ToBullet(*closest)) : point;
}

std::optional<CastHit> Collider::Cast(const Ray& ray, float distance) const
{
    if (form)
        form->simulation->RefreshOnly(const_cast<Collider&>(*this));
    return form ? CastNow(ray, distance) : std::nullopt;
}

std::optional<CastHit> Collider::CastNow(const Ray& ray, float distance) const
{
    if (!form->shape)
        return std::nullopt;
    const btTransform& pose = form->object.getWorldTransform();
    const btTransform from(btQuaternion::getIdentity(), ToBullet(ray.origin));
    const btTransform to(btQuaternion::getIdentity(), ToBullet(ray.GetPoint(distance)));
    NearestHit nearest;
    btCollisionWorld::rayTestSingle(from, to, &form->object, form->shape.get(), pose, nearest);
    if (!nearest.hasHit())
        return std::nullopt;
    CastHit hit{.collider = const_cast<Collider*>(this), .distance = distance * nearest.m_closestHitFraction};
    hit.point = ray.GetPoint(hit.distance);
    hit.normal = Normalize(FromBullet(nearest.normal));
    if (!form->shape->isConvex() && nearest.triangle >= 0)
        DescribeTriangle(nearest.triangle, hit);
    return hit;
}

// The library casts the ray in the unscaled coordinates of the mesh, so on an uneven object its
// normal is skewed. Hence the normal is computed again from the corners as they stand in the
// world.
void Collider::DescribeTriangle(int triangle, CastHit& hit) const
{
    const auto& hollow = static_cast<const HollowShape&>(*form->shape);
    const btTransform& pose = form->object.getWorldTransform();
    const Vector3 scale = FromBullet(hollow.getLocalScaling());
    std::array<Vector3, 3> corners = hollow.tree->GetCorners(triangle);
    for (Vector3& corner : corners)
        corner = FromBullet(pose * ToBullet(Scale(corner, scale)));
    const auto& [a, b, c] = corners;
    const Vector3 area = Cross(b - a, c - a);
    const float squaredArea = SquaredLength(area);
    if (squaredArea == 0)
        return;
    // An odd number of negative scales mirrors the triangle and flips the cross product. The sign
    // turns the normal back to the side that rays hit.
    const bool isMirrored = scale.x * scale.y * scale.z < 0;
    hit.triangle = triangle;
    hit.normal = area / (isMirrored ? -std::sqrt(squaredArea) : std::sqrt(squaredArea));
    // Each weight is the area opposite its corner as a share of the whole. With corners (0, 0, 0),
    // (1, 0, 0) and (0, 1, 0), the point (0.25, 0.5, 0) gives y = 0.25, z = 0.5 and x = 0.25.
    // Mirroring changes nothing, as the sign of the area cancels out.
    hit.cornerWeights.y = Dot(Cross(hit.point - a, c - a), area) / squaredArea;
    hit.cornerWeights.z = Dot(Cross(b - a, hit.point - a), area) / squaredArea;
    hit.cornerWeights.x = 1 - hit.cornerWeights.y - hit.cornerWeights.z;
    const Mesh* mesh = GetShapeMesh();
    const std::span<const int, 3> indices = hollow.tree->GetIndices(triangle);
    // A mesh may have fewer texture coordinates than vertices, or none; uv then keeps its default.
    if (!mesh || std::ranges::any_of(indices, [&](int index) { return std::size_t(index) >= mesh->GetUvs().size(); }))
        return;
    const std::span<const Vector2> uvs = mesh->GetUvs();
    hit.uv = uvs[indices[0]] * hit.cornerWeights.x + uvs[indices[1]] * hit.cornerWeights.y + uvs[indices[2]] * hit.cornerWeights.z;
}

std::optional<CastHit> Collider::SweepNow(float radius, const Ray& ray, float distance) const
{
    if (!form->shape)
        return std::nullopt;
    const btTransform& pose = form->object.getWorldTransform();
    const Vector3 origin = FromBullet(pose.invXform(ToBullet(ray.origin)));
    // A sphere that touches at the start is a hit at distance 0, with a normal against the ray.
    // The radius limits the search only by a box: a point 0.9 away along two axes is within the
    // box for a radius of 1, yet 1.27 away, so the distance is compared as well.
    if (const auto nearest = ClosestOnShape(*form->shape, origin, radius); nearest && Distance(*nearest, origin) <= radius)
        return CastHit{.collider = const_cast<Collider*>(this), .point = FromBullet(pose * ToBullet(*nearest)), .normal = -ray.direction};
    const btSphereShape sphere(radius);
    const btTransform from(btQuaternion::getIdentity(), ToBullet(ray.origin));
    const btTransform to(btQuaternion::getIdentity(), ToBullet(ray.GetPoint(distance)));
    btCollisionWorld::ClosestConvexResultCallback result(from.getOrigin(), to.getOrigin());
    btCollisionWorld::objectQuerySingle(&sphere, from, to, &form->object, form->shape.get(), pose, result, 0);
    if (!result.hasHit())
        return std::nullopt;
    return CastHit{.collider = const_cast<Collider*>(this),
                   .point = FromBullet(result.m_hitPointWorld),
                   .normal = Normalize(FromBullet(result.m_hitNormalWorld)),
                   .distance = distance * result.m_closestHitFraction};
}

// MakeShape doesn't use the centre, but the centre decides where the shape sits, so the collider
// is stale all the same.
void BoxCollider::SetCenter(Vector3 newCenter)
{
    center = newCenter;
    ChangeShape();
}

void BoxCollider::SetSize(Vector3 newSize)
{
    size = newSize;
    ChangeShape();
}

// The library wants half lengths, and a mirrored object must not make them negative: a size of (2,
// 1, 1) at a scale of (-1, 1, 3) gives (1, 0.5, 1.5).
std::unique_ptr<btCollisionShape> BoxCollider::MakeShape(Vector3 scale, bool) const
{
    return std::make_unique<btBoxShape>(ToBullet(Absolute(Scale(size, scale)) / 2));
}

void SphereCollider::SetCenter(Vector3 newCenter)
{
    center = newCenter;
    ChangeShape();
}

void SphereCollider::SetRadius(float newRadius)
{
    radius = newRadius;
    ChangeShape();
}

std::unique_ptr<btCollisionShape> SphereCollider::MakeShape(Vector3 scale, bool) const
{
    // A radius of 0.5 at a scale of (1, -3, 2) becomes 1.5.
    return std::make_unique<btSphereShape>(std::abs(radius) * LargestOf(Absolute(scale)));
}

void CapsuleCollider::SetCenter(Vector3 newCenter)
{
    center = newCenter;
    ChangeShape();
}

void CapsuleCollider::SetRadius(float newRadius)
{
    radius = newRadius;
    ChangeShape();
}

void CapsuleCollider::SetHeight(float newHeight)
{
    height = newHeight;
    ChangeShape();
}

void CapsuleCollider::SetDirection(int newDirection)
{
    direction = newDirection;
    ChangeShape();
}

std::unique_ptr<btCollisionShape> CapsuleCollider::MakeShape(Vector3 scale, bool) const
{
    const Vector3 size = Absolute(scale);
    const auto make = [&]<class T>(std::type_identity<T>, float along, float across) {
        const float wide = std::abs(radius) * across;
        // The library counts the height without the round ends: a radius of 0.5 and a height of 2
        // leave 1 between them. At three times the width the ends need more than the whole height,
        // so nothing is left and it becomes a sphere.
        return std::make_unique<T>(wide, std::max(std::abs(height) * along - 2 * wide, 0.f));
    };
    switch (direction) {
    case 0:
        return make(std::type_identity<btCapsuleShapeX>(), size.x, std::max(size.y, size.z));
    case 2:
        return make(std::type_identity<btCapsuleShapeZ>(), size.z, std::max(size.x, size.y));
    default:
        return make(std::type_identity<btCapsuleShape>(), size.y, std::max(size.x, size.z));
    }
}

void MeshCollider::SetSharedMesh(Mesh* mesh)
{
    sharedMesh = mesh;
    ChangeShape();
}

void MeshCollider::SetConvex(bool isConvex)
{
    convex = isConvex;
    ChangeShape();
}

std::unique_ptr<btCollisionShape> MeshCollider::MakeShape(Vector3 scale, bool mayBeHollow) const
{
    std::shared_ptr<const MeshTree> tree = sharedMesh ? MeshTree::Of(*sharedMesh) : nullptr;
    if (!tree)
        return nullptr;
    if (!convex && mayBeHollow)
        return std::make_unique<HollowShape>(std::move(tree), scale);
    auto hull = std::make_unique<btConvexHullShape>();
    // Passing false puts off the bounding box, which is computed once at the end, after the margin
    // that it includes.
    for (const Vector3 vertex : tree->GetVertices())
        hull->addPoint(ToBullet(Scale(vertex, scale)), false);
    hull->optimizeConvexHull();
    hull->setMargin(0.005f); // The library's own 4 cm can be seen.
    hull->recalcLocalAabb();
    return hull;
}

void MeshCollider::FindTriangles(const Bounds& box, std::vector<int>& triangles) const
{
    // Asks the tree of the mesh and not the form, so it works for disabled and convex colliders,
    // too. What is in the list already stays.
    if (const std::shared_ptr<const MeshTree> tree = sharedMesh ? MeshTree::Of(*sharedMesh) : nullptr)
        tree->VisitTriangles(box, [&](int triangle) { triangles.push_back(triangle); });
}

#include "engine/physics/Collider.described.h"
