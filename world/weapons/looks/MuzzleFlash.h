// MuzzleFlash.h: what one sees at the muzzle when a weapon fires.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "vfx/VFXTimeControlContainer.h"

class Animator;
class ParticleMeshSpawn;
class Renderer;

/// Lies on the template of a flash, of which each weapon keeps a copy. It follows slow motion.
class MuzzleFlashControllerBase : public Component
{
    REFLECTED_OBJECT(MuzzleFlashControllerBase)

public:
    Ref<Transform> targetTransform; ///< the far end of a beam; null for other flashes
    float targetHoldTime = 0;       ///< in seconds: how long the beam stays where the last shot went
    Vector3 scopedOffset;           ///< where it is, seen from the muzzle, while the player looks through a scope
    TRANSIENT bool isPlayer = false;

    virtual void Start() {}
    virtual void Stop() {}
    /// In the world. Unless that is forced, it may wait until the end of the frame.
    virtual void SetTargetTransform(Vector3 pos, bool force);
    virtual void SetTimeScalar(float /*scalar*/) {}
    void SetRender(bool visible);
    void SetScoped(bool scoped);

    void WhenCreated() override;
    void WhenStarted() override { Start(); }
    void WhenDestroyed() override;
    void EachFrame() override { vfxContainer.Update(isPlayer); }

protected:
    TRANSIENT VFXTimeControlContainer vfxContainer;

private:
    std::vector<Ref<Renderer>> renderers; ///< empty until it is needed
};

/// An animator shows it while its parameter "bFire" is on.
class MuzzleFlashAnimController final : public MuzzleFlashControllerBase
{
    REFLECTED_OBJECT(MuzzleFlashAnimController)

public:
    float muzzleFlashTime = 0.5f; ///< in seconds

    void Start() override;
    void Stop() override;
    void SetTimeScalar(float scalar) override;

    void WhenCreated() override;
    void EachFrame() override;

private:
    Ref<Animator> animator;
    float aliveTimer = 0;
};

/// Switches on what is below it, for a moment.
class MuzzleFlashController final : public MuzzleFlashControllerBase
{
    REFLECTED_OBJECT(MuzzleFlashController)

public:
    std::vector<Ref<SceneObject>> muzzleRotateObjList; ///< look different each time
    float muzzleFlashTime = -1;                        ///< in seconds; below 0 for the usual time

    void Start() override;
    /// For that time, unless it has one of its own.
    void Flash(float flashTime);
    void ForceOff();
    void SetTargetTransform(Vector3 pos, bool force) override;

    void WhenCreated() override;
    void EachFrame() override;
    void EachFrameLate() override;

private:
    void SetActiveState(bool state);
    void Emit();

    std::vector<Ref<SceneObject>> allNonParticles;
    std::vector<Ref<ParticleMeshSpawn>> allParticlesDoemit;
    float aliveTimer = 0;
    bool isSlow = false; ///< was since the last flash: its particles come again with normal time
    std::optional<Vector3> worldTargetPos;
};
