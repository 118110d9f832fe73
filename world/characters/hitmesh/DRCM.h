// DRCM.h: finds the triangle of a figure that a shot hits.
//
//     DRCHitInfo hit;
//     if (mesh.RayCast(ray, 100, hit) && hit.hitDistance <= 100)
#pragma once

#include <limits>

#include "engine/Component.h"
#include "world/characters/hitmesh/PosedTriangles.h"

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
    Vector3 barycentricCoordinate;                         ///< how much each corner of the triangle counts at the point
    Vector2 textureCoordinates;
    int triangleIndex = 0;
    int drcTag = 0;         ///< what the triangle belongs to: see HitTag
    std::string drcTagName; ///< see DRCS::GetTagNamesFromFlags. The tag of a collider's object
    ObjectType hitObjectType = ObjectType::SkinnedMesh;
    Ref<DRCM> drcmObject; ///< null for a collider
};

/// Triangles with corners of their own.
struct DRCTriangles {
    std::vector<Vector3> vertices;
    std::vector<int> triangles;
    std::vector<Vector2> uvs; ///< empty if the mesh has none
    std::vector<Vector3> normals;
};

/// A mesh that can be hit from the front. There is one kind for meshes that bones move, and one for stiff ones. Rays have a direction of
/// length 1. The hits that a question takes are emptied first.
class DRCM : public Component
{
    REFLECTED_OBJECT(DRCM)

public:
    using ObjectType = DRCHitInfo::ObjectType;

    /// Thin shots and flying balls pass through triangles with this tag, and no other. Thick shots don't.
    static constexpr std::int32_t passableTag = 1;

    Ref<Renderer> renderComponent; ///< whose mesh it is
    Ref<Transform> rootTransform;  ///< the top of what was hit then
    bool useLODMesh = false;
    Ref<Mesh> LODMesh; ///< is hit in place of the mesh that is shown
    /// One for each triangle, through all parts of the mesh: see HitTag.
    std::vector<std::int32_t> trianglesTags;
    std::string DRCGroupID = "default"; ///< for questions to DRCS that only concern some
    bool excludeFromSystem = false;     ///< nothing hits it
    bool aabbIntersectionTest = true;   ///< what misses the box around the renderer doesn't get as far as the triangles

    void WhenStarted() override;
    void WhenDestroyed() override;

    /// For one that no template has set up: no triangle has a tag.
    void Initialize(Renderer& renderer, Transform& root, Mesh* otherMesh = nullptr);
    /// Checks what it was given. A mistake is logged, and nothing hits it then.
    void Initialization();
    bool IsInitialized() const { return initialized; }
    virtual ObjectType GetObjectType() const = 0;

    /// The nearest triangle. It may be farther away than the distance, which only saves work. Works while the component is disabled, too.
    bool RayCast(const Ray& ray, float distance, DRCHitInfo& hit);
    /// The ray, and a ball that flies along it. Each has a hit of its own.
    bool RaySphereCast(const Ray& ray, float distance, float radius, DRCHitInfo& rayHit, DRCHitInfo& sphereHit);
    /// A ball on its way. Distances count from where it begins. Of a mesh that bones move, this is the first triangle that it touches in
    /// the order of the mesh, of a stiff one the nearest.
    bool SphereCast(float radius, Vector3 from, Vector3 to, DRCHitInfo& hit);
    /// All that it touches, in the order of the mesh, or just the first of them. The hit is the nearest.
    bool SphereCast(float radius, Vector3 from, Vector3 to, bool firstHitOnly, DRCHitInfo& hit, std::vector<DRCHitInfo>& hits);

    // ---- Rays and balls in three steps. The one in the middle may run beside the main thread, for many meshes at once

    void PreProcessRCMT(const Ray& ray, float distance);
    void RayCastRCMT();
    bool PostProcessRCMT(DRCHitInfo& hit) { return TakeNearest(hit); }
    void PreProcessSCMT(float radius, Vector3 from, Vector3 to);
    void SphereCastMT() { FindContacts(GetObjectType() == ObjectType::SkinnedMesh); }
    bool PostProcessSCMT(DRCHitInfo& hit) { return TakeNearest(hit); }
    /// Whether the next step has anything to do.
    bool ToProcess() const { return toProcess; }

    // ---- Whether it is within. Either the box around it counts, or its triangles

    bool OverlapSphere(Vector3 center, float radius, bool includeExcludedObjects, bool testTriangleMesh);
    bool OverlapBox(const OBB& box, bool includeExcludedObjects, bool testTriangleMesh);

    /// Those with exactly this tag, in the coordinates of the renderer.
    DRCTriangles GetTrianglesFromTag(int tag) const;

    /// The figure has moved at once: the next question takes its new pose.
    void ResetTransformed() { posedFrame = -1; }

protected:
    /// That which is hit, or null.
    Mesh* GetCollisionMesh() const;
    /// Their places among the vertices of that mesh. Empty if there is no such triangle.
    std::span<const int> GetCorners(int triangle) const;
    /// From the coordinates of the posed triangles to the world. Distances stay the same.
    virtual Matrix4x4 GetFrame() const;
    /// Brings the triangles up to date, if they aren't.
    virtual void TransformVertices() = 0;
    /// Empty if the renderer will do.
    virtual std::string_view FindMistake() const = 0;
    virtual Triangle GetTriangle(int triangle) const;

    TRANSIENT PosedTriangles triangles;
    TRANSIENT int posedFrame = -1; ///< -1 asks for a new pose

private:
    /// In the coordinates of the posed triangles.
    struct Contact {
        int triangle = 0;
        Vector3 point;
        float distance = std::numeric_limits<float>::max();

        bool IsHit() const { return distance < std::numeric_limits<float>::max(); }
    };

    void LogError(std::string_view mistake) const;
    std::int32_t GetTag(int triangle) const;
    bool CanBeHit() const { return initialized && renderComponent && !excludeFromSystem; }
    void Pose();
    void FindContacts(bool firstHitOnly);
    bool TakeNearest(DRCHitInfo& hit);
    DRCHitInfo MakeHit(const Contact& contact);

    STORED bool initialized = false;

    // What is asked, in the coordinates of the posed triangles, and the answer.
    bool toProcess = false;
    Matrix4x4 frame;
    Ray askedRay;
    float askedRadius = 0;
    Vector3 askedFrom, askedTo;
    std::vector<Contact> contacts;
};
