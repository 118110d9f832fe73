// CharacterManualColliders.h: lets shots find figures by plain spheres, which take less time than physics does.
#pragma once

#include "core/Singletons.h"
#include "engine/Math.h"

class Collider;
struct RCHit;

/// Stands for a collider of a figure.
struct CharManualCollider {
    explicit CharManualCollider(Collider& collider);

    Vector3 centre; ///< as the collider's object sees it, as is the radius
    float radius = 0.1f;
    Ref<Collider> sourceCollider;

    // Where it was when somebody last asked.
    Vector3 cachedPos;
    float cachedRadius = 0;
};

/// On a figure's template. If the server wants it so, its colliders are switched off, but for those of its ragdoll.
class CharacterManualColliderSet final : public Component
{
    REFLECTED_OBJECT(CharacterManualColliderSet)

public:
    // A sphere around all of them, as this object sees it.
    Vector3 boundsCentre;
    float boundsRadius = 2.5f;

    static bool ManualCollidersActive();

    /// Adds all spheres that the ray meets within the distance, in metres. What it begins in doesn't count.
    void Raycast(const Ray& ray, float distance, int blastIndex, std::vector<RCHit>& hits);
    /// What would be right for boundsCentre and boundsRadius. Nothing without spheres.
    std::optional<std::pair<Vector3, float>> CalculateBoundingSphere();

    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    void UpdateColliderCache();

    std::vector<CharManualCollider> manualColliders; ///< none while the server doesn't want it
    int lastCacheFrame = -1;
};

/// Knows the figures that are there.
class CharacterManualColliderManager final : public MonoSingletonAuto<CharacterManualColliderManager>
{
    REFLECTED_OBJECT(CharacterManualColliderManager)

public:
    void AddColliderSet(CharacterManualColliderSet& set);
    void RemoveColliderSet(const CharacterManualColliderSet& set);
    void Raycast(const Ray& ray, float distance, int blastIndex, std::vector<RCHit>& hits) const;
    /// Changes once in a frame, after figures have moved.
    int CacheFrame() const { return cacheFrame; }

    void EachFrameLate() override;

private:
    std::vector<Ref<CharacterManualColliderSet>> colliderSets;
    int cacheFrame = 0;
};
