// DRCM.h: finds the triangle of a figure that a shot hits.
//
//     DRCHitInfo hit;
//     if (mesh.RayCast(ray, 100, hit) && hit.hitDistance <= 100)
#pragma once

#include <limits>

#include "engine/Component.h"
#include "engine/Math.h"

class DRCM;
class Renderer;

struct DRCHitInfo {
    enum class ObjectType : std::int32_t { SkinnedMesh = 0, RigidMesh = 1, Collider = 2 };

    Ref<SceneObject> hitObject;
    Ref<Renderer> hitObjectRenderer;
    Ref<Transform> shapeTransform;
    Vector3 hitPoint;
    Vector3 hitNormal;
    float hitDistance = std::numeric_limits<float>::max(); ///< from the ray's origin; this stands for no hit
    Vector3 barycentricCoordinate;
    Vector2 textureCoordinates;
    int triangleIndex = 0;
    int drcTag = 0; ///< what the triangle belongs to: see HitInfo::drcCollisionTag
    std::string drcTagName;
    ObjectType hitObjectType = ObjectType::SkinnedMesh;
    Ref<DRCM> drcmObject; ///< null for a collider
};

/// A mesh that can be hit. There is one kind for meshes that bones move, and one for stiff ones.
class DRCM : public Component
{
    REFLECTED_OBJECT(DRCM)

public:
    /// The nearest front side. It may be farther away than the distance, which only saves work.
    virtual bool RayCast(const Ray& ray, float distance, DRCHitInfo& hit);
    /// The ray, and a ball that flies along it. Each has a hit of its own, which stays as it is if there is none.
    virtual bool RaySphereCast(const Ray& ray, float distance, float radius, DRCHitInfo& rayHit, DRCHitInfo& sphereHit);

    /// The figure has moved at once: the next question takes its new pose.
    void ResetTransformed();
};
