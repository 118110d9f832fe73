/*
 * Tests rays against spheres computed here in place of a figure's physics colliders, if the tuning
 * constant asks for it. Each set turns its figure's colliders into spheres and disables them when
 * it is created, and signs on with the manager while it is enabled. The manager hands a ray to the
 * sets in its list, and each appends its hits to the caller's. Sphere positions are cached under a
 * frame number that the manager sets late in the frame, so many rays share one calculation.
 */
#include "world/characters/CharacterManualColliders.h"

#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PuppetController.h"
#include "tuning/MetaConsts.h"
#include "world/weapons/RCHit.h"

namespace
{

/// From its origin to the sphere, along the direction of length 1. Nothing if it doesn't come in from outside.
std::optional<float> FindEntry(const Ray& ray, Vector3 centre, float radius)
{
    // Solves for the distance at which the ray is one radius from the centre. From (0, 0, -5)
    // along (0, 0, 1) to a sphere of radius 1 at the origin, along is -5, outside 24 and the
    // discriminant 1, which gives 4. An along above 0 means that the ray leads away.
    const Vector3 way = ray.origin - centre;
    const float along = Dot(way, ray.direction);
    const float outside = SquaredLength(way) - radius * radius;
    const float discriminant = along * along - outside;
    if (outside < 0 || along > 0 || discriminant < 0)
        return {};
    // The smaller root is the near side. On the surface, rounding could make it slightly negative.
    return std::max(-along - std::sqrt(discriminant), 0.f);
}

/// Whether it touches the sphere, or begins in it.
bool Touches(const Ray& ray, Vector3 centre, float radius)
{
    // FindEntry alone would reject a ray that begins inside, yet such a ray can still meet the
    // smaller spheres within the bounds.
    return SquaredLength(ray.origin - centre) <= radius * radius || FindEntry(ray, centre, radius);
}

// Scale, then rotation, then position, as for a child point of the transform.
Vector3 PlaceOf(const Transform& transform, Vector3 local)
{
    return transform.GetPosition() + transform.GetRotation() * Scale(local, transform.GetWorldScale());
}

} // namespace

// The sphere encloses the shape and so also covers space beside it. A capsule of height 2 and
// radius 0.3 gets radius 1, and a box of 2 by 2 by 1 has a diagonal of 3 and gets 1.5. Both values
// are local; the scale comes in with the cache.
CharManualCollider::CharManualCollider(Collider& collider) : sourceCollider(&collider)
{
    if (const auto* sphere = CastTo<SphereCollider>(&collider)) {
        centre = sphere->GetCenter();
        radius = sphere->GetRadius();
    } else if (const auto* capsule = CastTo<CapsuleCollider>(&collider)) {
        centre = capsule->GetCenter();
        radius = std::max(capsule->GetHeight() / 2, capsule->GetRadius());
    } else if (const auto* box = CastTo<BoxCollider>(&collider)) {
        centre = box->GetCenter();
        radius = Length(box->GetSize()) / 2;
    } else {
        Log::Error(fmt::format("{} Collider type not supported: {}", collider.GetName(), collider.GetType().name));
    }
}

// ---- Of one figure

bool CharacterManualColliderSet::ManualCollidersActive()
{
    return MetaConstsManager::metaConsts->useCharacterManualColliders;
}

void CharacterManualColliderSet::WhenCreated()
{
    if (!ManualCollidersActive())
        return;
    // Includes inactive objects, whose colliders could otherwise come back later beside the
    // spheres.
    for (Collider* collider : GetSceneObject().GetComponentsInChildren<Collider>(true)) {
        if (collider->GetSceneObject().GetComponentInParent<PuppetController>(true))
            continue; // The dead would fall through the floor.
        manualColliders.emplace_back(*collider);
        collider->SetEnabled(false);
    }
}

void CharacterManualColliderSet::WhenEnabled()
{
    // The list is empty when manual colliders are off, and then the set doesn't sign on.
    if (!manualColliders.empty())
        CharacterManualColliderManager::Instance()->AddColliderSet(*this);
}

void CharacterManualColliderSet::WhenDisabled()
{
    // The manager may be gone already. Removing a set that never signed on does no harm.
    if (auto* manager = CharacterManualColliderManager::NullableInstance())
        manager->RemoveColliderSet(*this);
}

void CharacterManualColliderSet::UpdateColliderCache()
{
    const int frame = CharacterManualColliderManager::Instance()->CacheFrame();
    // Stores the new number and compares the old one in one step. If they are equal, the positions
    // are those of this number already.
    if (std::exchange(lastCacheFrame, frame) == frame)
        return;
    for (CharManualCollider& each : manualColliders) {
        if (!each.sourceCollider)
            continue;
        const Transform& place = each.sourceCollider->GetTransform();
        each.cachedPos = PlaceOf(place, each.centre);
        // A sphere has one radius, so x stands for the whole scale. It fits only where the scale
        // is even.
        each.cachedRadius = each.radius * place.GetWorldScale().x;
    }
}

// First tries the bounding sphere at the figure's present place, which spares most misses the
// update of the cache. One ray can hit several spheres of a figure, and the hits are in the order
// of the colliders, not of distance.
void CharacterManualColliderSet::Raycast(const Ray& ray, float distance, int blastIndex, std::vector<RCHit>& hits)
{
    const Transform& place = GetTransform();
    if (!Touches(ray, PlaceOf(place, boundsCentre), boundsRadius * place.GetWorldScale().x))
        return;
    UpdateColliderCache();
    for (const CharManualCollider& each : manualColliders) {
        const auto entry = each.sourceCollider ? FindEntry(ray, each.cachedPos, each.cachedRadius) : std::nullopt;
        // The range excludes its end: an entry at exactly the given distance is no hit.
        if (!entry || *entry >= distance)
            continue;
        const Vector3 point = ray.GetPoint(*entry);
        hits.push_back({.collider = each.sourceCollider,
                        .point = point,
                        .normal = Normalize(point - each.cachedPos),
                        .distance = *entry,
                        .blastIndex = blastIndex,
                        .aiBrain = each.sourceCollider->GetSceneObject().GetComponentInParent<AIBrain>()});
    }
}

// Takes the mean of the centres and the smallest radius around it that holds the spheres whole.
// Two of radius 1 at x = 0 and x = 4 give centre 2 and radius 3.
std::optional<std::pair<Vector3, float>> CharacterManualColliderSet::CalculateBoundingSphere()
{
    if (manualColliders.empty())
        return {};
    UpdateColliderCache();
    Vector3 centre;
    for (const CharManualCollider& each : manualColliders)
        centre += each.cachedPos / static_cast<float>(manualColliders.size());
    float radius = 0;
    for (const CharManualCollider& each : manualColliders)
        radius = std::max(radius, Distance(centre, each.cachedPos) + each.cachedRadius);
    // Back to local values, as Raycast applies place and scale again. Dividing by the x scale
    // undoes the multiplication there.
    return std::pair{GetTransform().InverseTransformPoint(centre), radius / GetTransform().GetWorldScale().x};
}

// ---- Of all

void CharacterManualColliderManager::AddColliderSet(CharacterManualColliderSet& set)
{
    colliderSets.emplace_back(&set);
}

void CharacterManualColliderManager::RemoveColliderSet(const CharacterManualColliderSet& set)
{
    // Also sweeps out entries that have become null, which the manager's Raycast has to skip until
    // then.
    std::erase_if(colliderSets, [&set](const auto& each) { return !each || each == &set; });
}

void CharacterManualColliderManager::Raycast(const Ray& ray, float distance, int blastIndex, std::vector<RCHit>& hits) const
{
    for (CharacterManualColliderSet* set : colliderSets)
        if (set)
            set->Raycast(ray, distance, blastIndex, hits);
}

void CharacterManualColliderManager::EachFrameLate()
{
    // Until this runs in a new frame, sets that are up to date go on using the positions cached
    // under the last number.
    cacheFrame = Time::frameCount;
}

#include "world/characters/CharacterManualColliders.described.h"
