// ParticleSystem.h: many small things that are born, fly and end: fire, smoke, sparks. A ParticleSystemRenderer beside it shows them.
#pragma once

#include "engine/Component.h"
#include "engine/particles/ParticleModules.h"

/// Positions and velocities are in the system's simulation space.
struct Particle {
    Vector3 position;
    Vector3 velocity;
    Vector3 addedVelocity; ///< what velocity over lifetime, noise and so on made it move beside that, in the last step
    Vector3 startSize;
    Vector3 rotation; ///< in radians; about z, a picture turns clockwise
    Color32 startColor;
    float startLifetime = 0; ///< in seconds
    float remainingLifetime = 0;
    std::uint32_t id = 0; ///< stays with the particle, and no other of the system has it
    int trail = -1;       ///< for the system's own use
    bool turnsBackwards = false;

    float GetAge() const { return 1 - remainingLifetime / startLifetime; } ///< from 0 to 1
};

/// Single particles that somebody wants otherwise than the modules say.
struct ParticleEmitParams {
    std::optional<Vector3> position = {}; ///< in the simulation space
    std::optional<Vector3> velocity = {};
    std::optional<Vector3> startSize = {};
    std::optional<Vector3> rotation = {};
    std::optional<Color32> startColor = {};
    std::optional<float> startLifetime = {};
    bool applyShapeToPosition = false; ///< the place on the shape is added to the position
};

/// A component beside a system with the stop action Callback.
class ParticleListener
{
public:
    /// The system and those below it emit nothing more, and the last particle is gone.
    virtual void WhenParticlesStopped() = 0;

protected:
    ~ParticleListener() = default;
};

/// All modules may change at any time.
class ParticleSystem final : public Component
{
    REFLECTED_OBJECT(ParticleSystem)

public:
    /// After everything that moves it.
    static constexpr int frameOrder = 1000;

    KEY("ars") bool useAutoRandomSeed = true; ///< looks different each time it starts
    std::uint32_t randomSeed = 0;             ///< if it doesn't
    ParticleMain main;
    ParticleEmission emission;
    ParticleShape shape;
    ParticleVelocityOverLifetime velocityOverLifetime;
    ParticleLimitVelocity limitVelocityOverLifetime;
    ParticleInheritVelocity inheritVelocity;
    ParticleForceOverLifetime forceOverLifetime;
    ParticleColorOverLifetime colorOverLifetime;
    ParticleColorBySpeed colorBySpeed;
    ParticleSizeOverLifetime sizeOverLifetime;
    ParticleSizeBySpeed sizeBySpeed;
    ParticleRotationOverLifetime rotationOverLifetime;
    ParticleRotationBySpeed rotationBySpeed;
    ParticleExternalForces externalForces;
    ParticleNoise noise;
    ParticleTextureSheet textureSheetAnimation;
    ParticleLights lights;
    ParticleTrails trails;
    ParticleCollision collision;
    ParticleCustomData customData;

    ParticleSystem();
    ParticleSystem(const ParticleSystem&) = delete;
    ~ParticleSystem() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrameLate() override;

    // With children, the same is done to all systems below.

    /// Begins, or goes on after a pause.
    CALLABLE void Play(bool withChildren = true);
    CALLABLE void Pause(bool withChildren = true);
    /// The particles that are there live on.
    CALLABLE void Stop(bool withChildren = true);
    CALLABLE void Clear(bool withChildren = true);
    /// Moves it by that time at once, whatever the game's time does; from its beginning, if it restarts. Then it goes on as before.
    void Simulate(float seconds, bool withChildren = true, bool restart = true);

    /// They fly on even if the system is stopped. There are never more than main.maxParticles.
    void Emit(int count) { Emit({}, count); }
    void Emit(const ParticleEmitParams& how, int count);

    CALLABLE bool IsPlaying() const { return state == State::Playing; }
    CALLABLE bool IsPaused() const { return state == State::Paused; }
    /// Whether it has particles, or may have some later.
    CALLABLE bool IsAlive(bool withChildren = true) const;
    /// For timelines.
    CALLABLE float GetEmissionRate() const { return emission.rateOverTime.constantMax; }
    CALLABLE void SetEmissionRate(float particlesPerSecond) { emission.rateOverTime = particlesPerSecond; }
    /// Since its beginning, or that of its current loop.
    CALLABLE float GetTime() const { return std::max(time, 0.f); }
    CALLABLE void SetTime(float seconds) { time = seconds; }
    /// By how much the start of this playing was delayed, in seconds.
    float GetStartDelay() const { return startDelay; }

    /// Those that live, the oldest first. They may be changed; none is added or removed until the next step or call.
    std::span<Particle> GetParticles() { return particles; }
    std::span<const Particle> GetParticles() const { return particles; }
    CALLABLE int GetParticleCount() const { return int(particles.size()); }

    // What the modules make of a particle, for whoever draws it.

    Vector3 GetSize(const Particle& particle) const;
    Color GetColor(const Particle& particle) const;
    /// From the simulation space.
    const Matrix4x4& GetSimulationToWorld() const { return simulationToWorld; }

    struct TrailPoint {
        Vector3 position;
        float remainingLifetime;
    };
    struct Trail {
        std::vector<TrailPoint> points; ///< the newest last, which is where the particle is
        Particle particle;              ///< as it was last
        float lifetime = 0;             ///< of each point
        bool isUsed = false;
        bool isLeft = false; ///< the particle has ended
    };
    std::span<const Trail> GetTrails() const { return trailList; }
    const Matrix4x4& GetTrailToWorld() const;

    /// How much larger the object makes its particles.
    Vector3 GetSizeScale() const;

private:
    enum class State { Stopped, Playing, Paused };
    struct Tables;
    /// What a step works out once for all particles.
    struct StepValues {
        float seconds = 1;
        float scroll = 0; ///< of the noise, since the beginning
        Matrix4x4 velocityToSimulation;
    };

    template<class Action>
    void ForEachSystem(bool withChildren, Action action);
    void Begin();
    /// Not before the first late call, since whoever makes the object may place it only then.
    void Prewarm();
    void EndIfOver();

    void Advance(float seconds);
    void AdvanceStep(float seconds);
    /// Follows the modules and the object.
    void Prepare();
    Matrix4x4 FromSpace(ParticleSpace space) const;
    void EmitByRate(float seconds, float before);
    /// The age tells how much of the step's seconds it has lived through already.
    void Add(const ParticleEmitParams& how, float age, float seconds);

    void MoveParticles(float seconds);
    Vector3 GetAddedVelocity(const Particle& particle, float age) const;
    Vector3 GetNoiseVelocity(const Particle& particle, float age) const;
    void LimitVelocity(Particle& particle, float age) const;
    void Turn(Particle& particle, float age) const;
    void Collide(Particle& particle) const;

    int TakeTrail();
    void MoveTrails(float seconds);
    void PlaceLights();

    State state = State::Stopped;
    bool emits = false;
    bool awaitsEnd = false; ///< it has begun or emitted since all was over last
    bool awaitsPrewarm = false;
    float startDelay = 0;
    float time = 0; ///< below 0 during the start delay
    float due = 0;  ///< the part of a particle that is still to be emitted
    std::uint32_t nextId = 0;
    std::vector<Particle> particles;
    std::vector<Trail> trailList;
    STORED std::vector<Ref<Light>> lightList; ///< a copy of the object takes its own copies of them over

    const std::unique_ptr<Tables> tables;
    StepValues step;
    Matrix4x4 simulationToWorld;
    Matrix4x4 worldToSimulation;
    std::optional<Vector3> lastPlace; ///< of the object in the world
    Vector3 travelled;                ///< by the object in this step, in the simulation space; nothing if particles move with it
};
