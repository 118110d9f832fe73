// ParticleHelpers.h: components that each add something to the particle system beside them, for the authors of effects.
#pragma once

#include <unordered_map>

#include "core/ObjectPool.h"
#include "engine/particles/ParticleSystem.h"

class SkinnedMeshRenderer;

/// Emits a burst of particles that fly outwards, one from each vertex of a mesh.
class ParticleMeshSpawn final : public Component
{
    REFLECTED_OBJECT(ParticleMeshSpawn)

public:
    Ref<Mesh> myMesh;
    // Within a burst, all are alike.
    float sizemin = 0.1f;
    float sizemax = 0.2f;
    float alphamin = 0.1f;
    float alphamax = 1;

    CALLABLE void DoEmit();
};

/// Gives its object back to the pool when the last particle is gone.
class ParticlePoolHandler final : public Component, public IPoolRecycleable, public ParticleListener
{
    REFLECTED_OBJECT(ParticlePoolHandler)

public:
    Ref<ParticleSystem> mainPS; ///< is told to report its end; without one, the system beside it must do so by itself

    void PoolObject_Start() override;
    void WhenParticlesStopped() override;
};

/// Draws particles to an object as their life runs out.
class ParticlePositionAttractor final : public Component
{
    REFLECTED_OBJECT(ParticlePositionAttractor)

public:
    Ref<Transform> targetGO;
    bool linear = false; ///< evenly from where they began; else they fly freely, and are drawn in during their last second
    bool simple = false; ///< that last second begins a little earlier

    void WhenStarted() override;
    void EachFrame() override;

private:
    Ref<ParticleSystem> ps;
    std::unordered_map<std::uint32_t, Vector3> particleInitialPositionMap; ///< by the id of the particle
};

/// Keeps the particles moving in real time while the game stands still.
class ParticleUnscaledTime final : public Component
{
    REFLECTED_OBJECT(ParticleUnscaledTime)

public:
    void WhenEnabled() override;
    void EachFrame() override;

private:
    Ref<ParticleSystem> Psys;
};

/// Tells the shader of the particles where the object is and, as the second custom data, where it faces.
class PassParticleCentreToSystem final : public Component
{
    REFLECTED_OBJECT(PassParticleCentreToSystem)

public:
    void WhenEnabled() override;
    void EachFrameLate() override;

private:
    Ref<ParticleSystem> ps;
};

/// Has the particles bounce off a plane of their own.
class SetParticleCollision final : public Component
{
    REFLECTED_OBJECT(SetParticleCollision)

public:
    void WhenStarted() override;
};

/// Has the particles begin on the surface of another object.
class SetParticleMeshEmitter final : public Component
{
    REFLECTED_OBJECT(SetParticleMeshEmitter)

public:
    Ref<SceneObject> myMesh;

    void WhenEnabled() override;
};

/// An effect on the skin of a figure, as when one dies. Its object waits inactive.
class TransitionVFXController final : public Component
{
    REFLECTED_OBJECT(TransitionVFXController)

public:
    std::vector<Ref<ParticleSystem>> surfaceEmitParticles;

    /// Nothing happens for a figure without skin.
    void InitialiseTransitionVFX(SkinnedMeshRenderer* skinnedMeshRenderer);
};
