// Collider.h: shapes that rays hit and bodies bump into.
#pragma once

#include <memory>
#include <optional>

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/physics/CastHit.h"

class Mesh;
class Rigidbody;
class btCollisionShape;

/// It belongs to the body on its own object or on the nearest one above it, and is its shape, together with others. Without a body
/// it is part of the landscape. It follows its object also in size.
class Collider : public Component
{
    REFLECTED_OBJECT(Collider)

public:
    Collider();
    ~Collider() override;

    void WhenEnabled() override;
    void WhenDisabled() override;

    /// Rays hit a trigger as they hit all colliders, but bodies pass through it.
    CALLABLE bool GetIsTrigger() const { return isTrigger; }
    CALLABLE void SetIsTrigger(bool trigger);
    /// In metres: how near another collider counts as touching.
    CALLABLE float GetContactOffset() const { return contactOffset; }
    CALLABLE void SetContactOffset(float offset) { contactOffset = offset; }
    /// Null for a part of the landscape. Its body may be disabled.
    CALLABLE Rigidbody* GetAttachedRigidbody() const;
    /// The smallest box along the axes of the world around it.
    CALLABLE Bounds GetBounds() const;

    /// The point of the collider that is nearest to this one, which is the point itself if it lies inside.
    Vector3 GetClosestPoint(Vector3 point) const;
    /// Whether, and where, a ray hits this one. What the ray starts in isn't hit, but for meshes, whose triangles let it through from
    /// behind.
    std::optional<CastHit> Cast(const Ray& ray, float distance) const;

protected:
    /// What its shape is made of has changed.
    void ChangeShape();

private:
    friend class Physics;
    friend class Simulation;
    friend class Rigidbody;
    struct Form;

    /// Null if there is nothing, such as a mesh without triangles. The scale is that of the object in the world.
    virtual std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale, bool mayBeHollow) const = 0;
    /// They don't look whether anything has moved.
    std::optional<CastHit> CastNow(const Ray& ray, float distance) const;
    std::optional<CastHit> SweepNow(float radius, const Ray& ray, float distance) const;
    void DescribeTriangle(int triangle, CastHit& hit) const;

    /// In the coordinates of the object.
    virtual Vector3 GetShapeCenter() const { return {}; }
    virtual const Mesh* GetShapeMesh() const { return nullptr; }

    STORED bool isTrigger = false;
    STORED float contactOffset = 0.01f;
    std::unique_ptr<Form> form; ///< while it is enabled
};

class BoxCollider final : public Collider
{
    REFLECTED_OBJECT(BoxCollider)

public:
    CALLABLE Vector3 GetCenter() const { return center; }
    CALLABLE void SetCenter(Vector3 newCenter);
    CALLABLE Vector3 GetSize() const { return size; }
    CALLABLE void SetSize(Vector3 newSize);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale, bool mayBeHollow) const override;
    Vector3 GetShapeCenter() const override { return center; }

    STORED Vector3 center;
    STORED Vector3 size{1, 1, 1};
};

/// On an uneven object it is as large as the longest side wants it.
class SphereCollider final : public Collider
{
    REFLECTED_OBJECT(SphereCollider)

public:
    CALLABLE Vector3 GetCenter() const { return center; }
    CALLABLE void SetCenter(Vector3 newCenter);
    CALLABLE float GetRadius() const { return radius; }
    CALLABLE void SetRadius(float newRadius);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale, bool mayBeHollow) const override;
    Vector3 GetShapeCenter() const override { return center; }

    STORED Vector3 center;
    STORED float radius = 0.5f;
};

/// A cylinder with round ends.
class CapsuleCollider final : public Collider
{
    REFLECTED_OBJECT(CapsuleCollider)

public:
    CALLABLE Vector3 GetCenter() const { return center; }
    CALLABLE void SetCenter(Vector3 newCenter);
    CALLABLE float GetRadius() const { return radius; }
    CALLABLE void SetRadius(float newRadius);
    /// From end to end.
    CALLABLE float GetHeight() const { return height; }
    CALLABLE void SetHeight(float newHeight);
    /// Along which axis it lies: 0 for x, 1 for y, 2 for z.
    CALLABLE int GetDirection() const { return direction; }
    CALLABLE void SetDirection(int newDirection);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale, bool mayBeHollow) const override;
    Vector3 GetShapeCenter() const override { return center; }

    STORED Vector3 center;
    STORED float radius = 0.5f;
    STORED float height = 2;
    STORED int direction = 1;
};

/// The triangles of a mesh, hollow and hit from their front only; or the smallest convex body around them. Only a convex one can
/// move by physics: the others count as convex while their body does.
class MeshCollider final : public Collider
{
    REFLECTED_OBJECT(MeshCollider)

public:
    CALLABLE Mesh* GetSharedMesh() const { return sharedMesh; }
    CALLABLE void SetSharedMesh(Mesh* mesh);
    CALLABLE bool GetConvex() const { return convex; }
    CALLABLE void SetConvex(bool isConvex);

    /// Adds the numbers of all triangles that may lie in the box, which is in the coordinates of the mesh. Triangles are counted
    /// through all parts of the mesh.
    void FindTriangles(const Bounds& box, std::vector<int>& triangles) const;

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale, bool mayBeHollow) const override;
    const Mesh* GetShapeMesh() const override { return sharedMesh; }

    STORED KEY("mesh") Ref<Mesh> sharedMesh;
    STORED bool convex = false;
};
