// DRCS.h: asks all hit meshes at once.
//
//     DRCHitInfo hit;
//     if (DRCS::RayCast(camera.ScreenToRay(touch.position), 100, hit, true))
#pragma once

#include "engine/physics/Physics.h"
#include "world/characters/hitmesh/DRCM.h"

/// One of these in a scene makes hit meshes that start from then on known here, also in later scenes. Shots don't need that, as they ask
/// the meshes of the figure whose collider they meet.
///
/// Questions pass over what is inactive. They may be limited to meshes of some groups.
class DRCS final : public Component
{
    REFLECTED_OBJECT(DRCS)

public:
    using Groups = std::vector<std::string>;

    std::uint32_t mask = Physics::allLayers; ///< of the colliders that rays meet, a bit for each layer
    bool cachingRays = false;                ///< the same ray has the same answer until the frame ends

    void WhenCreated() override;

    // ---- The meshes, in the order in which they started

    /// Does nothing while no scene has had a DRCS.
    static void Add(DRCM& mesh);
    static void Remove(const DRCM& mesh);
    static const std::vector<Ref<DRCM>>& GetObjects() { return *DRCSObjects; }
    static std::vector<DRCM*> GetSkinnedObjects() { return GetObjects(DRCM::ObjectType::SkinnedMesh); }
    static std::vector<DRCM*> GetRigidObjects() { return GetObjects(DRCM::ObjectType::RigidMesh); }

    // ---- Questions. They empty the list first, and answer whether there is anything in it

    /// The nearest hits of all meshes, the nearest first, and behind them what the ray meets of colliders. Colliders hide meshes, unless
    /// they are ignored.
    static bool RayCastAll(const Ray& ray, float distance, std::vector<DRCHitInfo>& hits, bool ignoreColliders,
                           const Groups* groupIDs = nullptr);
    /// The first of these.
    static bool RayCast(const Ray& ray, float distance, DRCHitInfo& hit, bool ignoreColliders, const Groups* groupIDs = nullptr);
    /// A hit for each mesh that a ball touches on its way, the nearest first.
    static bool SphereCast(float radius, Vector3 from, Vector3 to, std::vector<DRCHitInfo>& hits, const Groups* groupIDs = nullptr);
    /// Either the boxes around the meshes count, or their triangles.
    static bool OverlapSphere(Vector3 center, float radius, std::vector<DRCM*>& overlapped, bool includeExcludedObjects,
                              bool testTriangleMesh, const Groups* groupIDs = nullptr);
    static bool OverlapBox(const OBB& box, std::vector<DRCM*>& overlapped, bool includeExcludedObjects, bool testTriangleMesh,
                           const Groups* groupIDs = nullptr);

    // ---- What the bits of a triangle's tag are called

    /// In the order of the bits.
    static const std::vector<std::string>& Tags() { return *tags; }
    /// Empty for a bit without a name.
    static std::string GetTag(int bit);
    /// Of several with "|" between them.
    static std::string GetTagNamesFromFlags(int flags);

    /// Shows developers a ray for some time, in a colour that says how many hits it had.
    static void DrawRay(const Ray& ray, float rayLength, int hits);
    static inline Global<float> drawingTime = 1.f; ///< in seconds

private:
    struct CachedObjects {
        Ray ray;
        float distance;
        bool ignoreColliders;
        std::optional<Groups> groupIDs;
        std::vector<DRCHitInfo> hitInfos;
    };

    static std::vector<DRCM*> GetObjects(DRCM::ObjectType type);
    static void InitTags();

    static inline Global<std::vector<Ref<DRCM>>> DRCSObjects;
    static inline Global<std::vector<std::string>> tags;
    static inline Global<bool> addedInTheScene = false;
    static inline Global<Ref<DRCS>> instance; ///< whose settings count
    static inline Global<std::vector<CachedObjects>> cachedRaysSD;
    static inline Global<int> cachedFrame = 0;
};
