// MatchEffects.h: what shows in the level of a match, on the templates of its effects.
#pragma once

#include "core/ObjectPool.h"
#include "engine/Component.h"
#include "engine/Math.h"

class Camera;

/// While the other one's scope is close to the player's head: a beam from there, and a glow before the player's eyes on the side to which
/// it misses him.
class PVPPerkLaser final : public Component
{
    REFLECTED_OBJECT(PVPPerkLaser)

public:
    // In metres.
    float forwardOffset = 0.25f;  ///< of the glow from the camera
    float planarOffsetMax = 0.2f; ///< how far aside it may be
    Ref<Transform> beam;          ///< reaches as far as it is scaled along z. May be null

    /// The distance is that of the line of sight from his head. In real seconds.
    void Show(Camera& camera, Vector3 source, Vector3 target, Vector3 distance, float seconds);
    void Hide() { GetSceneObject().SetActive(false); }

    void EachFrame() override;

private:
    Ref<Transform> targetGlow; ///< the child "Target"
    Ref<Camera> seenBy;
    Vector3 fromDistance;
    Vector3 toDistance;
    Vector3 shownDistance = Vector3::one;
    float progress = 0; ///< from the first of these to the second, from 0 to 1
    float lifetime = 0; ///< in seconds
};

/// The sun on the lens of a scope, which one sees however far away it is.
class PVPScopeGlint final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(PVPScopeGlint)

public:
    Ref<Transform> root;  ///< what is scaled
    float duration = 0.5; ///< in seconds
    float baseScale = 4;
    float baseScaleZoomed = 1; ///< the same as the player's scope shows it
    float scalePerMeter = 0.01f;

    void EachFrameLate() override;
    void PoolObject_Start() override { time = 0; }
    void PoolObject_OnDestroy() override {}

private:
    float time = 0;
};

/// A shot that misses the player.
class PVPTracer final : public Component
{
    REFLECTED_OBJECT(PVPTracer)

public:
    /// It gets there in so many seconds, and is gone.
    void Initialise(Vector3 from, Vector3 to, float seconds);

    void EachFrame() override;

private:
    Vector3 source;
    Vector3 target;
    float duration = 0;
    float time = 0;
};
