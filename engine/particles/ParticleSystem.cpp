/*
 * Moves the particles of a system in short steps, gives birth to new ones, and keeps the trails
 * and lights that follow them. Play, Stop and Simulate change the state, while the late call of
 * each frame catches up a prewarm, advances by the frame's time and tells listeners once all is
 * over. Each step first reads the modules into tables and works out the matrices, then moves the
 * old particles, emits new ones, and updates trails and lights, in that order. Random values come
 * from a particle's id, so they needn't be stored and stay the same from step to step.
 */
#include "engine/particles/ParticleSystem.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/graphics/Light.h"
#include "engine/particles/ParticleNoise.h"
#include "engine/particles/ParticlePlaces.h"
#include "engine/physics/Physics.h"

namespace
{

/// In seconds. Longer ones would let fast particles jump.
constexpr float longestStep = 0.05f;
/// So that a long duration can't hold up the game where a system begins as if it had run already.
constexpr int maximumSteps = 400;

/// What particles draw random numbers for.
enum Purpose : std::uint32_t {
    // Vectors draw with the purpose itself, plus 1 and plus 2, so those that have three axes need
    // two free numbers behind them. Two purposes with the same number would draw the same value
    // for a particle.
    ForVelocity = 10,
    ForLimit = 20,
    ForInherited = 30,
    ForForce = 40,
    ForGravity = 50,
    ForColor = 60,
    ForColorBySpeed,
    ForSize = 70,
    ForSizeBySpeed = 80,
    ForRotation = 90,
    ForRotationBySpeed = 100,
    ForNoise = 110,
    ForRemap = 120,
    ForLight = 130,
    ForLightRange,
    ForLightIntensity,
    ForTrail = 140,
    ForTrailLifetime,
};

// The draw chooses between the two curves or gradients of a table. It depends on nothing but the
// particle and the purpose, so a particle keeps its place between them for life. Tables with a
// single one skip the draw.
template<class Table>
auto Look(const Table& table, float time, std::uint32_t particle, std::uint32_t purpose)
{
    return table.Evaluate(time, table.HasTwo() ? ParticleRandom::Of(particle, purpose) : 0);
}

struct AxisTables {
    CurveTable x, y, z;

    void Take(const MinMaxCurve& newX, const MinMaxCurve& newY, const MinMaxCurve& newZ)
    {
        x.Take(newX);
        y.Take(newY);
        z.Take(newZ);
    }
    Vector3 Look(float time, std::uint32_t particle, std::uint32_t purpose) const
    {
        return {::Look(x, time, particle, purpose), ::Look(y, time, particle, purpose + 1), ::Look(z, time, particle, purpose + 2)};
    }
};

// Take fills y and z only for separate axes, and Apply reads them only then, so both must go by
// the same flag.
struct SizeTables {
    bool separate = false;
    AxisTables axes; ///< x for all, if they aren't separate

    void Take(const ParticleSizeOverLifetime& module)
    {
        separate = module.separateAxes;
        separate ? axes.Take(module.x, module.y, module.z) : axes.x.Take(module.size);
    }
    Vector3 Apply(Vector3 size, float time, std::uint32_t particle, std::uint32_t purpose) const
    {
        return separate ? Scale(size, axes.Look(time, particle, purpose)) : size * Look(axes.x, time, particle, purpose);
    }
};

struct RotationTables {
    bool separate = false;
    AxisTables axes;

    void Take(const ParticleRotationOverLifetime& module)
    {
        separate = module.separateAxes;
        separate ? axes.Take(module.x, module.y, module.z) : axes.z.Take(module.z);
    }
    Vector3 Look(float time, std::uint32_t particle, std::uint32_t purpose) const
    {
        // The 2 is what the z axis draws with when the axes are separate, so a particle turns at
        // the same speed about z either way.
        return separate ? axes.Look(time, particle, purpose) : Vector3{0, 0, ::Look(axes.z, time, particle, purpose + 2)};
    }
};

// Where a speed lies in a range, as the time to look up in a table: 3 in the range from 1 to 5
// gives 0.5. Speeds outside end at 0 or 1, and an empty range doesn't divide by zero.
float GetPlace(float speed, Vector2 range)
{
    return std::clamp((speed - range.x) / std::max(range.y - range.x, 1e-5f), 0.f, 1.f);
}

// The added velocity counts too, so modules that go by speed see how fast the particle really
// moved.
float GetSpeed(const Particle& particle)
{
    return Length(particle.velocity + particle.addedVelocity);
}

Color32 ToBytes(Color color)
{
    // The 0.5 rounds to the nearest byte, as the conversion alone would cut off: 0.5 becomes 128,
    // not 127.
    const auto toByte = [](float part) { return std::uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    return {toByte(color.r), toByte(color.g), toByte(color.b), toByte(color.a)};
}

} // namespace

/// Of the curves that count for each particle in each frame.
struct ParticleSystem::Tables {
    // Limit and strength use x alone if their axes aren't separate; remap has all three filled in
    // any case.
    AxisTables velocity, limit, force, strength, remap;
    CurveTable inherited, gravity, trailLifetime, lightRange, lightIntensity;
    GradientTable color, colorBySpeed;
    SizeTables size, sizeBySpeed;
    RotationTables rotation, rotationBySpeed;
    std::vector<Plane> planes;

    void Take(const ParticleSystem& system);
};

// Runs in every step and on Emit, so that changes to modules take effect at once. Tables of
// modules that are off keep what they had, which is why whoever reads one must first ask whether
// its module is enabled.
void ParticleSystem::Tables::Take(const ParticleSystem& system)
{
    // Gravity has no module to turn it off, so its table is always filled.
    gravity.Take(system.main.gravityModifier);
    if (const auto& module = system.velocityOverLifetime; module.enabled)
        velocity.Take(module.x, module.y, module.z);
    if (const auto& module = system.limitVelocityOverLifetime; module.enabled)
        module.separateAxes ? limit.Take(module.limitX, module.limitY, module.limitZ) : limit.x.Take(module.limit);
    if (const auto& module = system.inheritVelocity; module.enabled)
        inherited.Take(module.curve);
    if (const auto& module = system.forceOverLifetime; module.enabled)
        force.Take(module.x, module.y, module.z);
    if (system.colorOverLifetime.enabled)
        color.Take(system.colorOverLifetime.color);
    if (system.colorBySpeed.enabled)
        colorBySpeed.Take(system.colorBySpeed.color);
    if (system.sizeOverLifetime.enabled)
        size.Take(system.sizeOverLifetime);
    if (system.sizeBySpeed.enabled)
        sizeBySpeed.Take(system.sizeBySpeed);
    if (system.rotationOverLifetime.enabled)
        rotation.Take(system.rotationOverLifetime);
    if (system.rotationBySpeed.enabled)
        rotationBySpeed.Take(system.rotationBySpeed);
    if (const auto& module = system.noise; module.enabled) {
        module.separateAxes ? strength.Take(module.strengthX, module.strengthY, module.strengthZ) : strength.x.Take(module.strength);
        // The noise looks up each axis in its own remap table, so a single curve is put into all
        // three.
        if (module.remapEnabled)
            module.separateAxes ? remap.Take(module.remapX, module.remapY, module.remapZ)
                                : remap.Take(module.remap, module.remap, module.remap);
    }
    if (system.trails.enabled)
        trailLifetime.Take(system.trails.lifetime);
    if (system.lights.enabled) {
        lightRange.Take(system.lights.range);
        lightIntensity.Take(system.lights.intensity);
    }
    // Emptied even if collision is off. MoveParticles asks only whether there are planes, so old
    // ones would go on stopping particles.
    planes.clear();
    for (const Transform* plane : system.collision.planes) {
        if (plane && system.collision.enabled)
            planes.push_back(Plane::Through(system.worldToSimulation.TransformPoint(plane->GetPosition()),
                                            Normalize(system.worldToSimulation.TransformDirection(plane->GetUp()))));
    }
}

// Constructor and destructor stand below Tables because unique_ptr needs the complete type to
// destroy it.
ParticleSystem::ParticleSystem() : tables(std::make_unique<Tables>()) {}
ParticleSystem::~ParticleSystem() = default;

// ---- Playing

void ParticleSystem::WhenEnabled()
{
    // Otherwise the way from where the object was when it was last enabled would count as
    // travelled in the first step.
    lastPlace.reset();
    if (main.playOnAwake)
        Play(false);
}

// Without awaitsEnd the late call does nothing more, so listeners aren't told of an end that comes
// from disabling.
void ParticleSystem::WhenDisabled()
{
    Stop(false);
    Clear(false);
    awaitsEnd = false;
}

void ParticleSystem::EachFrameLate()
{
    // A stopped system still advances while awaitsEnd is set: its last particles have to fly on,
    // and its listeners have to hear of the end.
    if (state == State::Paused || (state == State::Stopped && !awaitsEnd))
        return;
    Prewarm();
    Advance((main.useUnscaledTime ? Time::unscaledDelta : Time::delta) * main.simulationSpeed);
    EndIfOver();
}

// The action is called on single systems, so inside it methods must be called without children, or
// those further down would be treated repeatedly.
template<class Action>
void ParticleSystem::ForEachSystem(bool withChildren, Action action)
{
    if (!withChildren)
        return action(*this);
    for (ParticleSystem* system : GetSceneObject().GetComponentsInChildren<ParticleSystem>())
        action(*system);
}

void ParticleSystem::Play(bool withChildren)
{
    ForEachSystem(withChildren, [](ParticleSystem& system) {
        // A paused system goes on where it was, without a new delay or seed. One that is playing
        // and still emits is left alone, but one that has run out begins anew, even while its last
        // particles fly.
        if (system.state == State::Paused)
            system.state = State::Playing;
        else if (system.state == State::Stopped || !system.emits)
            system.Begin();
    });
}

void ParticleSystem::Pause(bool withChildren)
{
    ForEachSystem(withChildren, [](ParticleSystem& system) {
        if (system.state == State::Playing)
            system.state = State::Paused;
    });
}

// Leaves awaitsEnd as it is, so that EachFrameLate carries the remaining particles to their end.
void ParticleSystem::Stop(bool withChildren)
{
    ForEachSystem(withChildren, [](ParticleSystem& system) {
        system.state = State::Stopped;
        system.emits = false;
        system.time = 0;
    });
}

void ParticleSystem::Clear(bool withChildren)
{
    ForEachSystem(withChildren, [](ParticleSystem& system) {
        system.particles.clear();
        // The particles that held these trails are gone and can't mark them as left any more, so
        // they are given back here.
        for (Trail& trail : system.trailList)
            trail.isUsed = false;
        // With no particles left, this turns all the lights off.
        system.PlaceLights();
    });
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart)
{
    ForEachSystem(withChildren, [&](ParticleSystem& system) {
        if (restart) {
            // Must come before Begin, which sets the ids anew only if there are no particles. With
            // a fixed seed, each restart then begins with the same ids.
            system.Clear(false);
            system.Begin();
        }
        system.Prewarm();
        system.Advance(seconds * system.main.simulationSpeed);
    });
}

void ParticleSystem::Begin()
{
    static Global<std::uint32_t> starts = 0;
    // Particles that still live keep their ids, so counting must go on from there, or a new one
    // could get the id of an old one.
    if (particles.empty())
        nextId = ParticleRandom::Mix(useAutoRandomSeed ? ++*starts : randomSeed);
    state = State::Playing;
    emits = awaitsEnd = true;
    due = 0;
    // A prewarmed system looks as if it had been running already, so it has no start delay.
    awaitsPrewarm = main.loop && main.prewarm;
    startDelay = awaitsPrewarm ? 0 : main.startDelay.Evaluate(0, ParticleRandom::Of(nextId, 0));
    // Time runs from below 0 up to 0 during the delay, and EmitByRate counts only what lies above.
    time = -startDelay;
}

void ParticleSystem::Prewarm()
{
    // The exchange clears the flag in any case, so a system that was stopped before its prewarm
    // doesn't catch it up later.
    if (!std::exchange(awaitsPrewarm, false) || !emits)
        return;
    // Movement before the prewarm must not be spread over it as speed or emission by distance.
    lastPlace.reset();
    Advance(main.duration);
    // The steps add up to the duration only roughly, so the new loop is set to begin at exactly 0.
    time = 0;
}

bool ParticleSystem::IsAlive(bool withChildren) const
{
    const auto isAlive = [](const ParticleSystem& system) {
        // Trails can outlive their particles, so one that is still in use keeps the system alive.
        return system.emits || !system.particles.empty() || std::ranges::any_of(system.trailList, &Trail::isUsed);
    };
    return withChildren ? std::ranges::any_of(GetSceneObject().GetComponentsInChildren<ParticleSystem>(),
                                              [&](const ParticleSystem* system) { return isAlive(*system); })
                        : isAlive(*this);
}

void ParticleSystem::EndIfOver()
{
    // Its own state is the cheaper question, and the children are searched only once it has
    // nothing left itself.
    if (IsAlive(false) || IsAlive(true))
        return;
    // Set before the listeners are called, so that one that calls Play again isn't undone
    // afterwards.
    state = State::Stopped;
    awaitsEnd = false;
    if (main.stopAction != ParticleMain::StopAction::Callback)
        return;
    std::vector<Ref<ParticleListener>> listeners; // Any of them may end the others.
    for (Component* component : GetSceneObject().GetComponents()) {
        if (auto* listener = CastTo<ParticleListener>(component))
            listeners.emplace_back(listener);
    }
    for (ParticleListener* listener : listeners) {
        if (listener)
            listener->WhenParticlesStopped();
    }
}

// ---- Steps

void ParticleSystem::Advance(float seconds)
{
    // Written this way round, it also turns away a time that isn't a number.
    if (!(seconds > 0))
        return;
    // A time of 0.12 s takes 3 steps of 0.04 s. With 30 s, 600 steps would be needed, so 400 of
    // 0.075 s are made: beyond 20 s the steps grow longer instead of more.
    const int steps = int(std::clamp(std::ceil(seconds / longestStep), 1.f, float(maximumSteps)));
    for (int i = 0; i < steps; ++i)
        AdvanceStep(seconds / float(steps));
}

void ParticleSystem::AdvanceStep(float seconds)
{
    // Comes first, since the travelled way below and all that follows use its matrices and tables.
    Prepare();
    const Vector3 place = GetTransform().GetPosition();
    const bool isFree = main.simulationSpace != ParticleSpace::Local;
    // Particles in local space move with the object, so for them it has travelled nothing. Nor has
    // it in the first step, when there is no earlier place.
    travelled = isFree && lastPlace ? worldToSimulation.TransformDirection(place - *lastPlace) : Vector3::zero;
    lastPlace = place;
    // Before emission, because Add moves new particles through their part of the step itself; here
    // they would age twice.
    MoveParticles(seconds);
    const float before = time;
    time += seconds;
    if (emits)
        EmitByRate(seconds, before);
    // A loop keeps what went beyond its end: with a duration of 5, a time of 5.02 becomes 0.02.
    // Without a loop emission ends here, while the particles live on. A duration of 0 must not
    // reach fmod.
    if (emits && time >= main.duration) {
        emits = main.loop;
        time = main.loop && main.duration > 0 ? std::fmod(time, main.duration) : main.duration;
    }
    // After emission, so that new particles get the first point of their trail in the step of
    // their birth.
    MoveTrails(seconds);
    PlaceLights();
}

void ParticleSystem::Prepare()
{
    simulationToWorld = FromSpace(main.simulationSpace);
    // Must be known before the tables are filled, since the collision planes are brought into
    // simulation space with it.
    worldToSimulation = Inverse(simulationToWorld);
    tables->Take(*this);
}

Vector3 ParticleSystem::GetSizeScale() const
{
    switch (main.scalingMode) {
    case ParticleMain::ScalingMode::Hierarchy:
        return GetTransform().GetWorldScale();
    case ParticleMain::ScalingMode::Local:
        return GetTransform().GetLocalScale();
    // With the mode Shape, sizes stay as they are and Add scales only the place on the shape.
    default:
        return Vector3::one;
    }
}

// From that space to the world. A custom space without a transform counts as local. Only the mode
// Hierarchy takes the object's whole matrix; the others are built from its pose and the scale that
// counts for sizes.
Matrix4x4 ParticleSystem::FromSpace(ParticleSpace space) const
{
    if (space == ParticleSpace::World)
        return {};
    if (const Transform* custom = main.customSimulationSpace; custom && space == ParticleSpace::Custom)
        return custom->GetLocalToWorld();
    if (main.scalingMode == ParticleMain::ScalingMode::Hierarchy)
        return GetTransform().GetLocalToWorld();
    return Matrix4x4::FromPose(GetTransform().GetPosition(), GetTransform().GetRotation(), GetSizeScale());
}

void ParticleSystem::EmitByRate(float seconds, float before)
{
    // Only the part of the step after the delay and, without a loop, before the end emits. A step
    // of 0.05 s that begins at -0.02 emits from 0 to 0.03, a share of 0.6.
    const float begin = std::max(before, 0.f);
    const float share = std::max((main.loop ? time : std::min(time, main.duration)) - begin, 0.f) / seconds;
    if (!emission.enabled || share == 0)
        return;
    const float place = begin / std::max(main.duration, 1e-5f), random = ParticleRandom::Of(nextId, 1);
    const float added = emission.rateOverTime.Evaluate(place, random) * seconds * share +
                        emission.rateOverDistance.Evaluate(place, random) * Length(travelled) * share;
    if (!(added > 0))
        return;
    // Bounds the loop below for huge rates, and keeps a full system from saving up particles for
    // later.
    due = std::min(due + added, float(main.maxParticles) + 1);
    while (due >= 1) {
        // Taken off first, since what remains tells how long ago this one was due. If 0.2 was left
        // and 2.5 are added, the first has lived 1.7 / 2.5 = 0.68 of the emitting time and the
        // second 0.28, and 0.7 stays for the next step. So they are spread evenly, not born in
        // clumps.
        due -= 1;
        Add({}, std::min(due / added, 1.f) * share * seconds, seconds);
    }
}

void ParticleSystem::Emit(const ParticleEmitParams& how, int count)
{
    // May be called between steps, when the object or the modules have changed since the last one.
    Prepare();
    // These are born now and not along a way, so they inherit no speed from the object. With an
    // age of 0, the 1 below serves merely as a divisor.
    travelled = {};
    awaitsEnd = true;
    for (int i = 0; i < count; ++i)
        Add(how, 0, 1);
}

void ParticleSystem::Add(const ParticleEmitParams& how, float age, float seconds)
{
    // Whatever is too many is dropped without a sign and uses up no id.
    if (int(particles.size()) >= main.maxParticles)
        return;
    const std::uint32_t id = nextId++;
    // Seeded with the id alone, so the same id and settings give the same particle. The values
    // come one after another from this generator: a draw that is added or left out changes all
    // those behind it.
    ParticleRandom random(ParticleRandom::Mix(id));
    const float moment = std::clamp(time / std::max(main.duration, 1e-5f), 0.f, 1.f);
    const auto draw = [&](const MinMaxCurve& curve) { return curve.Evaluate(moment, curve.HasTwo() ? random.Next() : 0); };

    Particle particle{.id = id};
    particle.startLifetime = how.startLifetime ? *how.startLifetime : draw(main.startLifetime);
    particle.remainingLifetime = particle.startLifetime - age;
    // A particle that would have ended within this step isn't born. This has to come before
    // TakeTrail, or its trail would stay taken with nobody to give it back.
    if (!(particle.remainingLifetime > 0))
        return;

    const Matrix4x4 localToWorld = FromSpace(ParticleSpace::Local);
    const Matrix4x4 localToSimulation = worldToSimulation * localToWorld;
    // The inverse is needed just for shapes that lie on another object's surface, and is spared
    // otherwise.
    ParticlePlace place = FindParticlePlace(shape, shape.renderer ? Inverse(localToWorld) : Matrix4x4(), random);
    if (main.scalingMode == ParticleMain::ScalingMode::Shape)
        place.position = Scale(place.position, GetTransform().GetWorldScale());
    if (how.position) {
        particle.position = *how.position;
        if (how.applyShapeToPosition)
            particle.position += localToSimulation.TransformDirection(place.position);
    } else {
        // An object that moves leaves them along its way.
        particle.position = localToSimulation.TransformPoint(place.position) - travelled * (age / seconds);
    }
    particle.velocity = how.velocity ? *how.velocity : localToSimulation.TransformDirection(place.direction * draw(main.startSpeed));
    // The way travelled divided by the step's seconds is the object's speed. In the mode Initial
    // it is given once, at birth; GetAddedVelocity handles the mode Current.
    if (inheritVelocity.enabled && inheritVelocity.mode == ParticleInheritVelocity::Mode::Initial && !how.velocity)
        particle.velocity += travelled / seconds * Look(tables->inherited, 0, id, ForInherited);
    // Catches up the part of the step since its birth.
    particle.position += particle.velocity * age;

    if (how.startSize)
        particle.startSize = *how.startSize;
    else if (main.startSize3D)
        particle.startSize = {draw(main.startSizeX), draw(main.startSizeY), draw(main.startSizeZ)};
    else
        particle.startSize = Vector3::one * draw(main.startSize);

    if (how.rotation)
        particle.rotation = *how.rotation;
    else if (main.startRotation3D)
        particle.rotation = {draw(main.startRotationX), draw(main.startRotationY), draw(main.startRotationZ)};
    else
        particle.rotation = {0, 0, draw(main.startRotation)};
    particle.turnsBackwards = random.Next() < main.flipRotation;
    if (particle.turnsBackwards)
        particle.rotation = -particle.rotation;
    // Reads the velocity, so it must stay below everything that sets it.
    if (shape.enabled && shape.alignToDirection)
        particle.rotation += Quaternion::LookRotation(particle.velocity).GetEuler() * DegreesToRadians;

    particle.startColor = how.startColor ? *how.startColor : ToBytes(main.startColor.Evaluate(moment, random.Next()));
    // Of doesn't touch the generator above, so turning trails on leaves the rest of the particle
    // unchanged.
    if (trails.enabled && ParticleRandom::Of(id, ForTrail) < trails.ratio)
        particle.trail = TakeTrail();
    particles.push_back(particle);
}

void ParticleSystem::MoveParticles(float seconds)
{
    // Already multiplied by the step's seconds, so it is a change of velocity and not an
    // acceleration.
    const Vector3 gravity = worldToSimulation.TransformDirection(*Physics::gravity) * seconds;
    const bool isAdded = velocityOverLifetime.enabled || noise.enabled ||
                         (inheritVelocity.enabled && inheritVelocity.mode == ParticleInheritVelocity::Mode::Current);
    const bool isTurning = rotationOverLifetime.enabled || rotationBySpeed.enabled;
    const Tables& look = *tables;
    const Matrix4x4 forceToSimulation = worldToSimulation * FromSpace(forceOverLifetime.space);
    // Randomized forces draw anew in each frame, as the frame's number is part of the purpose.
    // Steps within one frame share their draws.
    const auto forcePurpose = std::uint32_t(forceOverLifetime.randomized ? ForForce + Time::frameCount * 1000 : ForForce);
    step.velocityToSimulation = worldToSimulation * FromSpace(velocityOverLifetime.space);
    // Summed up step by step, so that a change of the scroll speed doesn't make the noise jump.
    step.scroll += noise.enabled ? noise.scrollSpeed.Evaluate(GetTime() / std::max(main.duration, 1e-5f), 0) * seconds : 0;
    step.seconds = seconds;

    // Those that live on are moved up over those that ended, in one pass and in their order: if B
    // of A, B, C ends, C takes its place and the last entry is erased below.
    Particle* kept = particles.data();
    for (Particle& particle : particles) {
        particle.remainingLifetime -= seconds;
        if (!(particle.remainingLifetime > 0)) {
            // The trail may have to fade out without its particle, so it is marked here and given
            // back by MoveTrails.
            if (particle.trail >= 0)
                trailList[particle.trail].isLeft = true;
            continue;
        }
        const float age = particle.GetAge();
        particle.velocity += gravity * Look(look.gravity, age, particle.id, ForGravity);
        if (forceOverLifetime.enabled)
            particle.velocity += forceToSimulation.TransformDirection(look.force.Look(age, particle.id, forcePurpose)) * seconds;
        // Worked out anew in each step and kept apart from the velocity, where it would pile up.
        particle.addedVelocity = isAdded ? GetAddedVelocity(particle, age) : Vector3::zero;
        if (limitVelocityOverLifetime.enabled)
            LimitVelocity(particle, age);
        particle.position += (particle.velocity + particle.addedVelocity) * seconds;
        if (isTurning)
            Turn(particle, age);
        // After the move, so that a particle that went into a plane is pushed out before it is
        // shown.
        if (!look.planes.empty())
            Collide(particle);
        if (kept != &particle)
            *kept = particle;
        ++kept;
    }
    particles.erase(particles.begin() + (kept - particles.data()), particles.end());
}

Vector3 ParticleSystem::GetAddedVelocity(const Particle& particle, float age) const
{
    Vector3 velocity;
    if (velocityOverLifetime.enabled)
        velocity += step.velocityToSimulation.TransformDirection(tables->velocity.Look(age, particle.id, ForVelocity));
    // Follows the object's present speed, so the particle loses this part as soon as the object
    // stops.
    if (inheritVelocity.enabled && inheritVelocity.mode == ParticleInheritVelocity::Mode::Current)
        velocity += travelled / step.seconds * Look(tables->inherited, age, particle.id, ForInherited);
    if (noise.enabled)
        velocity += GetNoiseVelocity(particle, age);
    return velocity;
}

Vector3 ParticleSystem::GetNoiseVelocity(const Particle& particle, float age) const
{
    // Scroll shifts the place along z, so even a particle at rest gets changing noise.
    Vector3 place = particle.position * noise.frequency + Vector3{0, 0, step.scroll};
    Vector3 sum;
    float weight = 1, weights = 0;
    for (int octave = 0; octave < std::clamp(noise.octaveCount, 1, 4); ++octave) {
        sum += GetNoise(place) * weight;
        weights += weight;
        weight *= noise.octaveMultiplier;
        place *= noise.octaveScale;
    }
    // Dividing by the weights keeps more octaves from making the noise stronger: two with a
    // multiplier of 0.5 weigh 1 and 0.5, and their sum is divided by 1.5.
    sum /= std::max(weights, 1e-5f);
    if (noise.remapEnabled) {
        // Brings -1 to 1 into the 0 to 1 that the tables are asked with; no noise at all lies at
        // 0.5.
        const Vector3 share = (sum + Vector3::one) / 2;
        sum = {Look(tables->remap.x, share.x, particle.id, ForRemap), Look(tables->remap.y, share.y, particle.id, ForRemap + 1),
               Look(tables->remap.z, share.z, particle.id, ForRemap + 2)};
    }
    // Finer noise pushes less, so that a frequency of 2 halves the velocity.
    if (noise.damping)
        sum /= std::max(noise.frequency, 1e-5f);
    return noise.separateAxes ? Scale(sum, tables->strength.Look(age, particle.id, ForNoise))
                              : sum * Look(tables->strength.x, age, particle.id, ForNoise);
}

void ParticleSystem::LimitVelocity(Particle& particle, float age) const
{
    const ParticleLimitVelocity& module = limitVelocityOverLifetime;
    // The share of the excess that survives this step, made independent of the step's length: a
    // dampen of 0.5 leaves half after 1/30 s, whether in one step or two. A speed of 10 with a
    // limit of 4 then becomes 7.
    const float kept = std::pow(1 - std::clamp(module.dampen, 0.f, 1.f), step.seconds * 30);
    const auto limit = [&](float speed, float maximum) {
        const float excess = std::abs(speed) - std::max(maximum, 0.f);
        // Works for single axes too, where the speed can be negative and has to keep its sign.
        return excess > 0 ? std::copysign(std::abs(speed) - excess * (1 - kept), speed) : speed;
    };
    if (module.separateAxes) {
        // From simulation space to the one whose axes the limits are meant for; the inverse leads
        // back.
        const Matrix4x4 toLimits = Inverse(FromSpace(module.space)) * simulationToWorld;
        const Vector3 speeds = toLimits.TransformDirection(particle.velocity), limits = tables->limit.Look(age, particle.id, ForLimit);
        particle.velocity =
            Inverse(toLimits).TransformDirection({limit(speeds.x, limits.x), limit(speeds.y, limits.y), limit(speeds.z, limits.z)});
    } else if (const float speed = Length(particle.velocity); speed > 0) {
        particle.velocity *= limit(speed, Look(tables->limit.x, age, particle.id, ForLimit)) / speed;
    }
}

void ParticleSystem::Turn(Particle& particle, float age) const
{
    Vector3 speed;
    if (rotationOverLifetime.enabled)
        speed += tables->rotation.Look(age, particle.id, ForRotation);
    if (rotationBySpeed.enabled)
        speed += tables->rotationBySpeed.Look(GetPlace(GetSpeed(particle), rotationBySpeed.range), particle.id, ForRotationBySpeed);
    particle.rotation += speed * (particle.turnsBackwards ? -step.seconds : step.seconds);
}

void ParticleSystem::Collide(Particle& particle) const
{
    const float radius = GetSize(particle).x / 2 * collision.radiusScale;
    for (const Plane& plane : tables->planes) {
        // How deep the particle, taken as a ball, reaches into the plane. It is 0 or less while
        // the particle is clear of it.
        const float depth = radius - plane.GetDistance(particle.position);
        const float speed = -Dot(plane.normal, particle.velocity);
        if (depth <= 0)
            continue;
        particle.position += plane.normal * depth;
        // Already moving away or along the plane: pushing it out was enough, and turning its
        // velocity round would send it back in.
        if (speed <= 0)
            continue;
        // The first part of the factor stops the movement into the plane and the bounce adds some
        // back: 0 lets it slide along, 1 throws it back as fast as it came.
        particle.velocity += plane.normal * (speed * (1 + collision.bounce));
        particle.velocity *= 1 - collision.dampen;
        particle.remainingLifetime -= collision.lifetimeLoss * particle.startLifetime; // It ends in the next step.
    }
}

// ---- Looks

Vector3 ParticleSystem::GetSize(const Particle& particle) const
{
    // The modules multiply the size one after another, and the start size itself stays unchanged,
    // so it can be asked for at any time.
    Vector3 size = particle.startSize;
    if (sizeOverLifetime.enabled)
        size = tables->size.Apply(size, particle.GetAge(), particle.id, ForSize);
    if (sizeBySpeed.enabled)
        size = tables->sizeBySpeed.Apply(size, GetPlace(GetSpeed(particle), sizeBySpeed.range), particle.id, ForSizeBySpeed);
    return size;
}

Color ParticleSystem::GetColor(const Particle& particle) const
{
    const Color32 start = particle.startColor;
    // Back from bytes to the range from 0 to 1, so that the gradients can tint it by
    // multiplication.
    Color color = Color{float(start.r), float(start.g), float(start.b), float(start.a)} * (1 / 255.f);
    if (colorOverLifetime.enabled)
        color = color * Look(tables->color, particle.GetAge(), particle.id, ForColor);
    if (colorBySpeed.enabled)
        color = color * Look(tables->colorBySpeed, GetPlace(GetSpeed(particle), colorBySpeed.range), particle.id, ForColorBySpeed);
    return color;
}

// ---- Trails

int ParticleSystem::TakeTrail()
{
    // Trails are reused but not taken out of the list, because particles know theirs by its index.
    auto trail = std::ranges::find(trailList, false, &Trail::isUsed);
    if (trail == trailList.end())
        trail = trailList.emplace(trail);
    trail->points.clear();
    trail->isUsed = true;
    trail->isLeft = false;
    return int(trail - trailList.begin());
}

const Matrix4x4& ParticleSystem::GetTrailToWorld() const
{
    // Static, since a reference is returned and must outlive the call.
    static const Matrix4x4 identity;
    return trails.worldSpace ? identity : simulationToWorld;
}

void ParticleSystem::MoveTrails(float seconds)
{
    if (trailList.empty())
        return;
    for (const Particle& particle : particles) {
        if (particle.trail < 0)
            continue;
        Trail& trail = trailList[particle.trail];
        // A copy, so that the trail still knows its particle's looks after that has ended.
        trail.particle = particle;
        const Vector3 place = trails.worldSpace ? simulationToWorld.TransformPoint(particle.position) : particle.position;
        float lifetime = particle.startLifetime * Look(tables->trailLifetime, particle.GetAge(), particle.id, ForTrailLifetime);
        if (trails.sizeAffectsLifetime)
            lifetime *= GetSize(particle).x;
        std::vector<TrailPoint>& points = trail.points;
        // The last point rides with the particle. Once the one before it is far enough away, the
        // last stays where it was and a new one takes over; a trail with fewer than two points
        // gets one in any case.
        if (points.size() < 2 || Distance(points[points.size() - 2].position, place) >= trails.minVertexDistance)
            points.emplace_back();
        points.back() = {place, lifetime + seconds}; // All of them age below.
    }
    for (Trail& trail : trailList) {
        if (!trail.isUsed)
            continue;
        for (TrailPoint& point : trail.points)
            point.remainingLifetime -= seconds;
        std::erase_if(trail.points, [](const TrailPoint& point) { return !(point.remainingLifetime > 0); });
        // A trail whose particle lives stays in use even without points. Afterwards it fades out
        // until fewer than two points are left, which make no line, unless it has to die with the
        // particle.
        trail.isUsed = !trail.isLeft || (!trails.dieWithParticles && trail.points.size() >= 2);
    }
}

// ---- Lights

void ParticleSystem::PlaceLights()
{
    std::size_t count = 0;
    const Light* model = lights.enabled ? lights.light.Get() : nullptr;
    // Every how many ids one gets a light: a ratio of 0.3 gives 3. The lower bound keeps the
    // division finite, and a ratio of 0 is turned away below.
    const auto interval = std::uint32_t(1 / std::clamp(lights.ratio, 1e-6f, 1.f) + 0.5f);
    for (const Particle& particle : particles) {
        if (!model || int(count) >= lights.maxLights)
            break;
        // Both ways go by the id, so the choice doesn't jump between particles from step to step.
        if (lights.useRandomDistribution ? ParticleRandom::Of(particle.id, ForLight) >= lights.ratio
                                         : particle.id % interval != 0 || lights.ratio <= 0)
            continue;
        if (count == lightList.size())
            lightList.emplace_back();
        Ref<Light>& light = lightList[count++];
        // The entry is new, or its light has been destroyed in the meantime.
        if (!light)
            light = &SceneObject::Create("Particle light", &GetTransform()).AddComponent<Light>();
        const Color color = GetColor(particle);
        const float age = particle.GetAge();
        light->type = model->type;
        light->color = lights.useParticleColor ? model->color * color : model->color;
        light->intensity = model->intensity * Look(tables->lightIntensity, age, particle.id, ForLightIntensity) *
                           (lights.alphaAffectsIntensity ? color.a : 1);
        light->range =
            model->range * Look(tables->lightRange, age, particle.id, ForLightRange) * (lights.sizeAffectsRange ? GetSize(particle).x : 1);
        light->spotAngle = model->spotAngle;
        light->cullingMask = model->cullingMask;
        light->GetTransform().SetPosition(simulationToWorld.TransformPoint(particle.position));
        light->SetEnabled(true);
    }
    // Lights that aren't needed now are turned off and kept for later steps.
    for (Light* light : std::span(lightList).subspan(count)) {
        if (light)
            light->SetEnabled(false);
    }
}

#include "engine/particles/ParticleSystem.described.h"
