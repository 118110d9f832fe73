/*
 * Small components that feed or adjust a ParticleSystem, in general the one beside them. Some set
 * it up once, when started or enabled: a collision plane, a shape, or streams of custom data.
 * Others act in each frame and move particles, pass on the object's pose or step the simulation.
 * ParticlePoolHandler and TransitionVFXController cover the end and the beginning of an effect.
 */
#include "vfx/ParticleHelpers.h"

#include "core/ObjectPoolManager.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

void ParticleMeshSpawn::DoEmit()
{
    auto& ps = GetSceneObject().RequireComponent<ParticleSystem>();
    // Size and alpha are drawn once for each call, so the particles of one burst look alike.
    const float size = Rand::RandomFastFloat(sizemin, sizemax);
    // The half rounds to the nearest: an alpha of 0.5 gives 128.
    const auto alpha = std::uint8_t(std::clamp(Rand::RandomFastFloat(alphamin, alphamax), 0.f, 1.f) * 255 + 0.5f);
    ParticleEmitParams how{.startSize = Vector3::one * size, .startColor = Color32{255, 255, 255, alpha}};
    for (const Vector3 vertex : myMesh ? myMesh->GetVertices() : std::span<const Vector3>()) {
        how.position = vertex;
        // Away from the mesh's origin, and faster the further out the vertex is.
        how.velocity = Scale(vertex, GetTransform().GetLocalScale()) * 1.1f;
        ps.Emit(how, 1);
    }
    ps.Play();
}

void ParticlePoolHandler::PoolObject_Start()
{
    // Needed for WhenParticlesStopped to be called, which gives the object back to the pool.
    if (mainPS)
        mainPS->main.stopAction = ParticleMain::StopAction::Callback;
}

void ParticlePoolHandler::WhenParticlesStopped()
{
    GetSceneObject().SetActive(false);
    ObjectPoolManager::Destroy(&GetSceneObject());
}

void ParticlePositionAttractor::WhenStarted()
{
    ps = GetSceneObject().GetComponent<ParticleSystem>();
}

void ParticlePositionAttractor::EachFrame()
{
    if (!ps || !targetGO)
        return;
    // As an offset from this object, to be mixed with the particles' own positions.
    const Vector3 target = targetGO->GetPosition() - GetTransform().GetPosition();
    std::unordered_map<std::uint32_t, Vector3> living;
    for (Particle& particle : ps->GetParticles()) {
        if (linear) {
            const auto known = particleInitialPositionMap.find(particle.id);
            const Vector3 start = known == particleInitialPositionMap.end() ? particle.position : known->second;
            living.emplace(particle.id, start);
            // At birth the fraction is 1 and the particle is at its start; with a quarter of its
            // life left, it has gone three quarters of the way.
            particle.position = Lerp(target, start, particle.remainingLifetime / particle.startLifetime);
        } else {
            // Here the remaining lifetime itself is the weight, applied to the present position:
            // at 0.6, simple closes half the gap in this frame, otherwise a fifth. The pull grows
            // as the particle ages.
            particle.position = Lerp(target, particle.position, particle.remainingLifetime + (simple ? -0.1f : 0.2f));
        }
    }
    // Only particles met in this pass are carried over, so the map doesn't grow with dead ones.
    particleInitialPositionMap = std::move(living);
}

void ParticleUnscaledTime::WhenEnabled()
{
    Psys = GetSceneObject().GetComponent<ParticleSystem>();
}

void ParticleUnscaledTime::EachFrame()
{
    // Steps the system by real time only while the game nearly stands still; at normal speed that
    // would come on top of its usual progress.
    if (Psys && Time::scale < 0.01f)
        Psys->Simulate(Time::unscaledDelta, true, false);
}

void PassParticleCentreToSystem::WhenEnabled()
{
    ps = GetSceneObject().GetComponent<ParticleSystem>();
    if (!ps)
        return;
    ps->customData.enabled = true;
    for (ParticleCustomData::Stream& stream : ps->customData.streams) {
        stream.mode = ParticleCustomData::Mode::Vector;
        // Matches the x, y and z that EachFrameLate writes.
        stream.componentCount = 3;
    }
}

void PassParticleCentreToSystem::EachFrameLate()
{
    if (!ps)
        return;
    const auto pass = [&](std::size_t stream, Vector3 value) {
        auto& components = ps->customData.streams[stream].components;
        components[0] = value.x;
        components[1] = value.y;
        components[2] = value.z;
    };
    pass(0, GetTransform().GetPosition());
    pass(1, GetTransform().GetForward());
}

void SetParticleCollision::WhenStarted()
{
    auto& ps = GetSceneObject().RequireComponent<ParticleSystem>();
    Transform& plane = SceneObject::Create("Collider", &GetTransform()).GetTransform();
    // Set in world space after the parent, so it starts there wherever this object is, and moves
    // along with it later.
    plane.SetPosition({0, 0, 5});
    plane.SetRotation({});
    ps.collision.enabled = true;
    // The first entry must exist before it is replaced; further planes are kept.
    if (ps.collision.planes.empty())
        ps.collision.planes.emplace_back();
    ps.collision.planes[0] = &plane;
}

void SetParticleMeshEmitter::WhenEnabled()
{
    auto* ps = GetSceneObject().GetComponent<ParticleSystem>();
    if (!ps || !myMesh)
        return;
    ps->shape.enabled = true;
    ps->shape.shapeType = ParticleShape::Type::MeshRenderer;
    ps->shape.renderer = myMesh->GetComponent<MeshRenderer>();
}

void TransitionVFXController::InitialiseTransitionVFX(SkinnedMeshRenderer* skinnedMeshRenderer)
{
    if (!skinnedMeshRenderer)
        return;
    const auto forEach = [&](auto action) {
        for (ParticleSystem* system : surfaceEmitParticles)
            if (system)
                action(*system);
    };
    // The renderer comes first, so that no system starts to emit from an earlier surface when the
    // object becomes active.
    forEach([&](ParticleSystem& system) { system.shape.renderer = skinnedMeshRenderer; });
    GetSceneObject().SetActive(true);
    forEach([](ParticleSystem& system) { system.Play(); }); // Inactive ones can't.
}

#include "vfx/ParticleHelpers.described.h"
