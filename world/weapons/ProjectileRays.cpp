// What lies in a bullet's way, and which of it counts.
#include "ai/brain/AIBrain.h"
#include "core/Layers.h"
#include "core/ScratchList.h"
#include "engine/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "missions/MatchServices.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterManualColliders.h"
#include "world/characters/hitmesh/DRCM.h"
#include "world/weapons/DestructionBase.h"
#include "world/weapons/DestructionCollider.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"

namespace
{

constexpr std::uint32_t Bit(Layers layer)
{
    return 1u << static_cast<int>(layer);
}

constexpr std::uint32_t figures = Bit(Layers::CharHitZone);
// Kept apart from the figures because a thick bullet looks for the two with different casts.
constexpr std::uint32_t blocking =
    Bit(Layers::Default) | Bit(Layers::User_Obstacles) | Bit(Layers::VehicleCollision) | Bit(Layers::ShieldCollision);

/// The triangle of a figure that a shot hits. Some of a body count more than others that lie before them.
struct MeshHit {
    Vector3 point, normal;
    float distance = std::numeric_limits<float>::max();
    int tag = 0;

    bool IsHit() const { return distance < std::numeric_limits<float>::max(); }
    int GetPriority() const { return HitInfo::GetBodyPartPriority(tag); }
    // Bare parts get 10 more: one of priority 3 is worth 13 and beats an armoured one of priority
    // 5.
    int GetValue() const { return GetPriority() + (tag & HitTag::Armour ? 0 : 10); }

    void Offer(const DRCHitInfo& hit, float reach)
    {
        if (hit.hitDistance >= reach)
            return;
        // Usually the nearest hit stays. But a head or an explosive part of higher priority
        // replaces a bare part in front of it: with the body held at 5 metres, a head at 5.3 takes
        // over. Armour that is held gives way only to something nearer.
        const bool matters = tag != 0 && !(tag & HitTag::Armour) && (hit.drcTag & (HitTag::Head | HitTag::Explosion)) &&
                             HitInfo::GetBodyPartPriority(hit.drcTag) > GetPriority();
        if (matters || hit.hitDistance < distance)
            *this = {hit.hitPoint, hit.hitNormal, hit.hitDistance, hit.drcTag};
    }
};

/// Nothing if the shot passes between its limbs.
std::optional<MeshHit> FindMeshHit(const std::vector<Ref<DRCM>>& meshes, const Ray& ray, float distance, float radius)
{
    // The thin ray and the thick one are judged apart, each over all meshes, and only compared at
    // the end.
    MeshHit thin, thick;
    for (DRCM* mesh : meshes) {
        if (!mesh || !mesh->IsEnabled())
            continue;
        DRCHitInfo rayHit, sphereHit;
        try {
            if (radius > 0)
                mesh->RaySphereCast(ray, distance, radius, rayHit, sphereHit);
            else
                mesh->RayCast(ray, distance, rayHit);
        } catch (...) {
            Log::Exception("hit mesh"); // The others can still be hit.
            continue;
        }
        thin.Offer(rayHit, distance);
        thick.Offer(sphereHit, distance);
    }
    if (!thin.IsHit() && !thick.IsHit())
        return {};
    if (!thin.IsHit() || !thick.IsHit())
        return thin.IsHit() ? thin : thick;
    // The value decides before the distance, so a bare part that one ray finds beats armour that
    // the other finds nearer. Only equals go by distance.
    if (thin.GetValue() != thick.GetValue())
        return thin.GetValue() > thick.GetValue() ? thin : thick;
    return thin.distance < thick.distance ? thin : thick;
}

} // namespace

bool ProjectileCore::ReachedTargetPos() const
{
    // Compares how far the shot has come from its start with how far the target is, whatever the
    // direction. Squares do for this and save the roots.
    return GetFlag(InstantHit) || SquaredLength(state.pos - initialState.pos) >= SquaredLength(targetPos - initialState.pos);
}

bool ProjectileCore::IsValidHit(std::vector<RCHit>* hits)
{
    // The result is also kept in updateValidHit. A shot that is meant to miss drops what it found,
    // and its life ends at the target position once it has come that far. Without a list nothing
    // else changes.
    updateValidHit = hits && !GetFlag(MissShot);
    if (hits && !updateValidHit) {
        hits->clear();
        if (ReachedTargetPos()) {
            state.life = 0;
            state.pos = targetPos;
        }
    }
    return updateValidHit;
}

void ProjectileCore::GatherRaycastHits(std::vector<RCHit>& hits, bool sort)
{
    const auto owner = shell.lock();
    if (GetFlag(UseLastRaycast) || (owner && owner->UsingCachedHits()))
        return;
    const Ray ray{prevState.pos, prevState.dir};
    // This list is for one step, so that a figure missed now can be tested again in the next.
    // brainsDRCHit isn't cleared here.
    brainsDRCTested.clear();
    FindColliders(ray, hits);
    // FindColliders empties the list, so what the last step ended in is added after it. The
    // distance is 0 because the bullet is already inside.
    if (!GetFlag(InstantHit))
        for (RCHit& hit : insideColliderHits) {
            hit.distance = 0;
            hits.push_back(hit);
        }
    insideColliderHits.clear();

    const std::uint32_t stopping = GetFlag(SceneryNonBlocking) ? blocking & ~Bit(Layers::Default) : blocking;
    for (RCHit& hit : hits) {
        // Shots of enemies skip the meshes; CheckAddEnemyTargetHit settles below whether they
        // reach their target.
        if (!IsEnemy()) {
            hit.drcValid = DRCCollisionTest(ray, hit);
            if (!MatchServices::conditionHit->IsEmpty())
                (*MatchServices::conditionHit)(hit);
            // This comes after the triangle is chosen, so armour still counts in that choice and
            // is only then taken off the result.
            if (GetFlag(IgnoreArmour))
                hit.collisionTag &= ~HitTag::Armour;
            StoreInsideColliderHits(hit, ray);
        }
        // Shifts the bit of the collider's layer down to the lowest place. Hits without a collider
        // keep the blockingHit that they came with.
        if (const Collider* collider = hit.collider)
            hit.blockingHit = stopping >> collider->GetSceneObject().GetLayer() & 1;
    }
    if (IsEnemy())
        CheckAddEnemyTargetHit(hits);
    if (sort) // They are few, and stable_sort would take memory for each shot and each look through the sights.
        for (auto hit = hits.begin(); hit != hits.end(); ++hit)
            std::rotate(std::ranges::upper_bound(hits.begin(), hit, hit->distance, {}, &RCHit::distance), hit, hit + 1);
}

bool ProjectileCore::SeesNothing(float seconds, std::vector<RCHit>& hits)
{
    // A figure that the last step ended in is still to be tested, though a ray from here might not
    // report it.
    if (!insideColliderHits.empty())
        return false;
    // Looks ahead from the present state, not back over the last step, and overwrites
    // updateRayDist as well as the list.
    updateRayDist = GetRayLength(seconds);
    FindColliders({state.pos, state.dir}, hits);
    return hits.empty();
}

void ProjectileCore::FindColliders(const Ray& ray, std::vector<RCHit>& hits) const
{
    hits.clear();
    // Only figures are swept with the bullet's thickness. Everything else gets a thin ray, so a
    // thick bullet doesn't catch on the edges of walls that its middle clears.
    if (raycastRadius > 0)
        DoRaycast(ray, raycastRadius, figures, hits);
    DoRaycast(ray, 0, raycastRadius > 0 ? blocking : blocking | figures, hits);
}

void ProjectileCore::DoRaycast(const Ray& ray, float radius, std::uint32_t layers, std::vector<RCHit>& hits) const
{
    ScratchList<CastHit> found;
    if (radius > 0)
        Physics::SweepAll(radius, ray, updateRayDist, layers, found);
    else
        Physics::CastAll(ray, updateRayDist, layers, found);
    for (const CastHit& cast : found) {
        const Collider* collider = cast.collider;
        if (!collider)
            continue;
        RCHit hit{
            .collider = cast.collider, .point = cast.point, .normal = cast.normal, .distance = cast.distance, .blastIndex = blastIndex};
        const SceneObject& object = collider->GetSceneObject();
        if (object.GetComponent<DestructionCollider>())
            hit.destruction = object.GetComponentInParent<DestructionBase>();
        else
            hit.aiBrain = object.GetComponentInParent<AIBrain>();
        if (CanHit(hit))
            hits.push_back(hit);
    }
    const auto* figuresAsSpheres = layers & figures ? CharacterManualColliderManager::NullableInstance() : nullptr;
    if (!figuresAsSpheres)
        return;
    // An index, because Raycast may add to the list and so make iterators invalid. Hits before it
    // have passed CanHit already.
    const auto first = static_cast<std::ptrdiff_t>(hits.size());
    figuresAsSpheres->Raycast(ray, updateRayDist, blastIndex, hits);
    hits.erase(std::remove_if(hits.begin() + first, hits.end(), [this](const RCHit& hit) { return !CanHit(hit); }), hits.end());
}

bool ProjectileCore::CanHit(const RCHit& hit) const
{
    const AIBrain* owner = hit.destruction ? hit.destruction->GetOwnerBrain() : hit.aiBrain.Get();
    if (hit.destruction && owner && ownerWeapon && ownerWeapon->GetOwnerBrain() == owner)
        return false; // Nobody shoots his own shield.
    // Scenery, which has neither a brain nor a destruction, can be hit even by shots meant for one
    // figure. Otherwise such a shot needs an owner, and that must be the target.
    if (!targetCharOnly || !targetChar || (!hit.destruction && !hit.aiBrain))
        return true;
    return owner && owner->OwnerChar() == targetChar;
}

/// Enemies hit what they aim at, whatever its colliders are like.
void ProjectileCore::CheckAddEnemyTargetHit(std::vector<RCHit>& hits)
{
    AIBrain* target = targetChar ? targetChar->GetAIBrain() : nullptr;
    if (!target)
        return;
    // A hit on the target stops the shot whatever the layer. If there is none, one without a
    // collider is made up at the target position, but not before the shot has come that far.
    const auto found = std::ranges::find_if(hits, [&](const RCHit& hit) { return hit.aiBrain == target; });
    if (found != hits.end())
        found->blockingHit = true;
    else if (ReachedTargetPos())
        hits.push_back({.point = targetPos,
                        .distance = Distance(prevState.pos, targetPos),
                        .blockingHit = true,
                        .blastIndex = blastIndex,
                        .aiBrain = target});
}

/// Whether it counts: a shot may pass through the colliders of a figure without touching it.
bool ProjectileCore::DRCCollisionTest(const Ray& ray, RCHit& hit)
{
    // Hits kept from the last step still have this set, and StoreInsideColliderHits relies on it.
    hit.drcAvailable = false;
    const Collider* collider = hit.collider;
    AIBrain* brain = hit.aiBrain;
    if (!collider)
        return false;
    if (!brain || collider->GetSceneObject().GetLayer() == static_cast<int>(Layers::ShieldCollision))
        return true;
    const std::int32_t id = brain->GetInstanceId();
    // A figure can have several colliders in the way. The first one tested answers for the whole
    // figure, and the rest don't count, so one shot doesn't hurt it twice.
    if (std::ranges::count(brainsDRCTested, id) > 0)
        return false;
    brainsDRCTested.push_back(id);
    if (std::ranges::count(brainsDRCHit, id) > 0)
        return false;
    CharController* figure = brain->OwnerChar();
    if (!figure || figure->DRCMs().empty())
        return true;

    hit.drcAvailable = true;
    const auto best = FindMeshHit(figure->DRCMs(), ray, updateRayDist, raycastRadius);
    if (!best)
        return false;
    // From here on the hit tells of the triangle, not of the collider around it, so sorting goes
    // by where the body itself was struck.
    hit.drcHit = true;
    hit.point = best->point;
    hit.normal = best->normal;
    hit.distance = best->distance;
    hit.collisionTag = best->tag;
    brainsDRCHit.push_back(id);
    return true;
}

/// A ray isn't told of what it begins in. So a figure in whose collider a step ends is looked at again in the next one.
void ProjectileCore::StoreInsideColliderHits(const RCHit& hit, const Ray& ray)
{
    if (GetFlag(InstantHit) || !hit.drcAvailable || hit.drcHit || !hit.collider)
        return;
    // Looks back from the end of the step. With a step of 2 metres, a collider from 0.5 to 1 is
    // met from behind and is done with. One from 1.5 to 3 holds the end, isn't met, and is kept
    // for the next step. Instant shots have no next step.
    const Ray back{ray.GetPoint(updateRayDist), -ray.direction};
    if (!hit.collider->Cast(back, updateRayDist))
        insideColliderHits.push_back(hit);
}
