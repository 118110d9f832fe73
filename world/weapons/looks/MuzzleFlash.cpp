/*
 * Shows the flash at a muzzle for a short time, either by a flag of an animator or by switching
 * objects and particles on and off. Both kinds share a base that collects the effects below the
 * object, and both count aliveTimer down by the time step of that container, so that the flash
 * lasts longer when its effects run slowly. Start lights it, and the frame in which the timer runs
 * out ends it.
 */
#include "world/weapons/looks/MuzzleFlash.h"

#include "core/Rand.h"
#include "engine/SceneObject.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Renderer.h"
#include "engine/particles/ParticleSystem.h"
#include "vfx/ParticleHelpers.h"

// ---- MuzzleFlashControllerBase

void MuzzleFlashControllerBase::WhenCreated()
{
    vfxContainer.Clear();
    vfxContainer.AddChildComponents(&GetSceneObject());
}

void MuzzleFlashControllerBase::WhenDestroyed()
{
    vfxContainer.RemoveChildComponents(&GetSceneObject());
}

void MuzzleFlashControllerBase::SetTargetTransform(Vector3 pos, bool /*force*/)
{
    if (targetTransform)
        targetTransform->SetPosition(pos);
}

void MuzzleFlashControllerBase::SetRender(bool visible)
{
    // Searched at the first call and then kept, so renderers that are added later are not
    // switched.
    if (renderers.empty()) {
        const auto found = GetSceneObject().GetComponentsInChildren<Renderer>(true);
        renderers.assign(found.begin(), found.end());
    }
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer)
            renderer->SetEnabled(visible);
}

void MuzzleFlashControllerBase::SetScoped(bool scoped)
{
    // Without a scope it returns to the origin of its parent, whatever local position it had
    // before.
    GetTransform().SetLocalPosition(scoped ? scopedOffset : Vector3());
}

// ---- MuzzleFlashAnimController

static const std::int32_t fireFlag = Animator::HashOf("bFire");

void MuzzleFlashAnimController::WhenCreated()
{
    MuzzleFlashControllerBase::WhenCreated();
    animator = GetSceneObject().GetComponent<Animator>();
}

void MuzzleFlashAnimController::Start()
{
    aliveTimer = muzzleFlashTime;
    if (animator)
        animator->SetFlag(fireFlag);
}

void MuzzleFlashAnimController::Stop()
{
    if (animator)
        animator->SetFlag(fireFlag, false);
}

void MuzzleFlashAnimController::SetTimeScalar(float scalar)
{
    if (animator)
        animator->speed = scalar;
}

void MuzzleFlashAnimController::EachFrame()
{
    MuzzleFlashControllerBase::EachFrame();
    // The first test lets Stop run once for each Start: 0.1 seconds in steps of 0.04 end in the
    // third frame. A muzzleFlashTime of 0 or less never gets here, and the flag stays until
    // somebody calls Stop.
    if (aliveTimer > 0 && (aliveTimer -= vfxContainer.GetLastTimeStep()) <= 0)
        Stop();
}

// ---- MuzzleFlashController

void MuzzleFlashController::WhenCreated()
{
    MuzzleFlashControllerBase::WhenCreated();
    GetSceneObject().VisitSubtree([&](SceneObject& object) {
        auto* spawn = object.GetComponent<ParticleMeshSpawn>();
        if (spawn && object.GetComponent<ParticleSystem>())
            allParticlesDoemit.emplace_back(spawn);
        else if (&object != &GetSceneObject())
            allNonParticles.emplace_back(&object);
    });
}

void MuzzleFlashController::SetActiveState(bool state)
{
    for (const Ref<SceneObject>& object : allNonParticles)
        if (object)
            object->SetActive(state);
    for (const Ref<ParticleSystem>& particles : vfxContainer.GetAllParticles())
        if (particles) {
            // Switching off only ends the emission; particles that are already out are not removed
            // here.
            particles->emission.enabled = state;
            if (state) {
                particles->SetTime(0);
                particles->Play();
            }
        }
    if (state)
        Emit();
}

void MuzzleFlashController::Emit()
{
    // A fresh burst needs no repetition for a slowdown that came before it.
    isSlow = false;
    for (const Ref<ParticleMeshSpawn>& spawn : allParticlesDoemit)
        if (spawn)
            spawn->DoEmit();
}

void MuzzleFlashController::Start()
{
    constexpr float usualTime = 0.1f;
    Flash(usualTime);
}

void MuzzleFlashController::Flash(float flashTime)
{
    SetActiveState(true);
    // A time of its own wins over the one passed in, and a negative one means that it has none. At
    // exactly 0 the timer never runs, and the flash stays until ForceOff.
    aliveTimer = muzzleFlashTime >= 0 ? muzzleFlashTime : flashTime;
    // One turn for all objects, added to the one they have, so that two flashes in a row do not
    // look alike.
    const Quaternion turn = Quaternion::Euler(0, 0, Rand::RandomFastFloat(10, 45));
    for (const Ref<SceneObject>& object : muzzleRotateObjList)
        if (object)
            object->GetTransform().SetLocalRotation(object->GetTransform().GetLocalRotation() * turn);
}

void MuzzleFlashController::ForceOff()
{
    // With the timer at 0, EachFrame does not emit again after the end of a slowdown.
    aliveTimer = 0;
    SetActiveState(false);
}

void MuzzleFlashController::SetTargetTransform(Vector3 pos, bool force)
{
    // Kept for EachFrameLate, which sets it again in each frame, after the weapon may have moved
    // and pulled the target along.
    worldTargetPos = pos;
    if (force)
        MuzzleFlashControllerBase::SetTargetTransform(pos, true);
}

void MuzzleFlashController::EachFrame()
{
    MuzzleFlashControllerBase::EachFrame();
    const float scalar = vfxContainer.GetLastTimeScalar();
    // Emits once more when a slowdown ends during the flash: with scalars of 1, 0.2, 0.2 and 1
    // that is in the fourth frame. A scalar of 0 ends a slowdown just as 1 does.
    if (scalar != 0 && scalar != 1)
        isSlow = true;
    else if (std::exchange(isSlow, false) && aliveTimer > 0)
        Emit();
}

void MuzzleFlashController::EachFrameLate()
{
    if (worldTargetPos)
        MuzzleFlashControllerBase::SetTargetTransform(*worldTargetPos, true);
    if (aliveTimer > 0 && (aliveTimer -= vfxContainer.GetLastTimeStep()) <= 0)
        SetActiveState(false);
}

#include "world/weapons/looks/MuzzleFlash.described.h"
