/*
 * Keeps one list of hit meshes for all scenes and puts each question to those that are active and
 * in the groups asked for. Visit does the choosing, and each question hands it what to do with a
 * mesh. Rays and flying balls gather at most one hit from each mesh and sort them by distance, and
 * rays also ask physics for a collider. Answers to rays can be kept for the rest of the frame. Add
 * takes no mesh until a DRCS has been created, and the first one also lends its settings and loads
 * the names of the tags.
 */
#include "world/characters/hitmesh/DRCS.h"

#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Lines.h"
#include "engine/graphics/Renderer.h"
#include "engine/physics/Collider.h"

namespace
{

bool IsShown(const DRCM& mesh)
{
    return mesh.GetSceneObject().IsActive() && (!mesh.rootTransform || mesh.rootTransform->GetSceneObject().IsActive());
}

/// One that fails costs no other.
template<class Visitor>
void Visit(const std::vector<Ref<DRCM>>& meshes, const DRCS::Groups* groupIDs, const Visitor& visitor)
{
    // The list is walked in place, so a visitor must not add meshes to it or remove them.
    for (DRCM* mesh : meshes) {
        // Without a list of groups every mesh may answer, but an empty list lets none through.
        if (!mesh || !IsShown(*mesh) || (groupIDs && std::ranges::find(*groupIDs, mesh->DRCGroupID) == groupIDs->end()))
            continue;
        try {
            visitor(*mesh);
        } catch (const std::exception&) {
            Log::Exception("DRCS");
        }
    }
}

DRCHitInfo FromCollider(const CastHit& hit)
{
    SceneObject& object = hit.collider->GetSceneObject();
    return {.hitObject = &object,
            .hitObjectRenderer = object.GetComponent<Renderer>(),
            .shapeTransform = &object.GetTransform(),
            .hitPoint = hit.point,
            .hitNormal = hit.normal,
            .hitDistance = hit.distance,
            .barycentricCoordinate = hit.cornerWeights,
            .textureCoordinates = hit.uv,
            .triangleIndex = hit.triangle,
            .drcTagName = object.GetTag(),
            .hitObjectType = DRCM::ObjectType::Collider};
}

// The ray is taken by value because the task goes on after its caller has returned.
Task<> ShowRay(Ray ray, float rayLength, Color color, float seconds)
{
    for (const double end = Time::time + seconds; Time::time < end; co_await NextFrame{})
        Lines::Draw(ray.origin, ray.GetPoint(rayLength), color);
}

} // namespace

void DRCS::WhenCreated()
{
    addedInTheScene = true;
    if (!*instance)
        instance = this;
    // A failed read leaves the list empty, so the next DRCS to be created tries again.
    if (tags->empty())
        InitTags();
}

// ---- The meshes

void DRCS::Add(DRCM& mesh)
{
    if (addedInTheScene)
        DRCSObjects->emplace_back(&mesh);
}

void DRCS::Remove(const DRCM& mesh)
{
    std::erase(*DRCSObjects, &mesh);
}

std::vector<DRCM*> DRCS::GetObjects(DRCM::ObjectType type)
{
    std::vector<DRCM*> found;
    for (DRCM* mesh : *DRCSObjects)
        if (mesh && mesh->GetObjectType() == type)
            found.push_back(mesh);
    return found;
}

// ---- Questions

bool DRCS::RayCastAll(const Ray& ray, float distance, std::vector<DRCHitInfo>& hits, bool ignoreColliders, const Groups* groupIDs)
{
    hits.clear();
    if (distance == 0) {
        Log::Info("DRCS.WARNING: USE DISTANCES GREATER THAN ZERO.");
        return false;
    }
    const DRCS* settings = *instance;
    const bool isCaching = settings && settings->cachingRays;
    // A copy, as a kept answer must outlast the caller's list. It also tells no list from an empty
    // one, which have different answers.
    const auto groups = groupIDs ? std::optional(*groupIDs) : std::nullopt;
    // The exchange notes the current frame and yields the one before, so the first question of a
    // new frame drops all old answers. They would show figures where they no longer are.
    if (std::exchange(*cachedFrame, Time::frameCount) != Time::frameCount)
        cachedRaysSD->clear();
    for (const CachedObjects& known : *cachedRaysSD)
        if (isCaching && IsNear(known.ray.origin, ray.origin) && IsNear(known.ray.direction, ray.direction) && known.distance == distance &&
            known.ignoreColliders == ignoreColliders && known.groupIDs == groups) {
            // A kept miss counts as an answer, too: the list is empty, and no mesh is asked again.
            hits = known.hitInfos;
            return !hits.empty();
        }

    // Physics is asked even if colliders are ignored, as the collider's hit still goes to the end
    // of the list.
    const auto collider = Physics::Cast(ray, distance, settings ? settings->mask : Physics::allLayers);
    // With a distance of 100 and a collider at 12, a mesh hit at 15 is dropped, but it stays if
    // colliders are ignored.
    const float end = collider && !ignoreColliders ? collider->distance : distance;
    Visit(*DRCSObjects, groupIDs, [&](DRCM& mesh) {
        DRCHitInfo hit;
        // A mesh may report a triangle beyond the distance it was given, so the end has to be
        // tested here.
        if (mesh.RayCast(ray, distance, hit) && hit.hitDistance <= end)
            hits.push_back(std::move(hit));
    });
    std::ranges::stable_sort(hits, {}, &DRCHitInfo::hitDistance);
    // Added after sorting, so it is last even if it is nearer: with colliders ignored, a mesh at
    // 15 comes before a collider at 12. If no mesh is hit, the collider is the first and only hit,
    // also for RayCast.
    if (collider)
        hits.push_back(FromCollider(*collider));
    if (isCaching)
        cachedRaysSD->push_back({ray, distance, ignoreColliders, groups, hits});
    return !hits.empty();
}

bool DRCS::RayCast(const Ray& ray, float distance, DRCHitInfo& hit, bool ignoreColliders, const Groups* groupIDs)
{
    std::vector<DRCHitInfo> hits;
    const bool hasHit = RayCastAll(ray, distance, hits, ignoreColliders, groupIDs);
    // A miss resets the caller's hit, so nothing of an earlier question is left in it.
    hit = hasHit ? hits.front() : DRCHitInfo();
    return hasHit;
}

bool DRCS::SphereCast(float radius, Vector3 from, Vector3 to, std::vector<DRCHitInfo>& hits, const Groups* groupIDs)
{
    hits.clear();
    Visit(*DRCSObjects, groupIDs, [&](DRCM& mesh) {
        if (DRCHitInfo hit; mesh.SphereCast(radius, from, to, hit))
            hits.push_back(std::move(hit));
    });
    // Meshes at the same distance keep the order in which they were added.
    std::ranges::stable_sort(hits, {}, &DRCHitInfo::hitDistance);
    return !hits.empty();
}

bool DRCS::OverlapSphere(Vector3 center, float radius, std::vector<DRCM*>& overlapped, bool includeExcludedObjects, bool testTriangleMesh,
                         const Groups* groupIDs)
{
    overlapped.clear();
    Visit(*DRCSObjects, groupIDs, [&](DRCM& mesh) {
        if (mesh.OverlapSphere(center, radius, includeExcludedObjects, testTriangleMesh))
            overlapped.push_back(&mesh);
    });
    return !overlapped.empty();
}

bool DRCS::OverlapBox(const OBB& box, std::vector<DRCM*>& overlapped, bool includeExcludedObjects, bool testTriangleMesh,
                      const Groups* groupIDs)
{
    overlapped.clear();
    Visit(*DRCSObjects, groupIDs, [&](DRCM& mesh) {
        if (mesh.OverlapBox(box, includeExcludedObjects, testTriangleMesh))
            overlapped.push_back(&mesh);
    });
    return !overlapped.empty();
}

// ---- Tags

void DRCS::InitTags()
{
    const auto text = Assets::ReadFile("characters/DRCSTagsTXT.txt");
    if (!text) {
        Log::Info("DRCS.EXCEPTION: \"tagsTXT\" file is missing!");
        return;
    }
    // The number of a line is the number of its bit. Empty lines are therefore kept as empty
    // names, or the names after them would move to other bits.
    std::size_t begin = 0;
    for (std::size_t end; (end = text->find('\n', begin)) != std::string::npos; begin = end + 1)
        tags->push_back(text->substr(begin, end - begin));
    tags->push_back(text->substr(begin));
}

std::string DRCS::GetTag(int bit)
{
    return static_cast<std::size_t>(bit) < tags->size() ? (*tags)[bit] : std::string();
}

std::string DRCS::GetTagNamesFromFlags(int flags)
{
    std::string names;
    // Zero and negative flags give an empty text. Bit 30 is the highest that a positive int can
    // have.
    for (int bit = 0; flags > 0 && bit < 31; ++bit)
        if (flags & 1 << bit)
            names += ((flags & ((1 << bit) - 1)) != 0 ? "|" : "") + GetTag(bit);
    return names;
}

void DRCS::DrawRay(const Ray& ray, float rayLength, int hits)
{
    constexpr Color noHit{0.878f, 0.31f, 0.31f, 1}, singleHit{0.39f, 0.86f, 0.195f, 1}, multiHit{0, 0.625f, 0.9375f, 1};
    // A negative number of hits draws nothing.
    if (hits >= 0)
        World::StartTask(ShowRay(ray, rayLength, hits == 0 ? noHit : hits == 1 ? singleHit : multiHit, drawingTime));
}

#include "world/characters/hitmesh/DRCS.described.h"
