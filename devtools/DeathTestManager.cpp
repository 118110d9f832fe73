/*
 * Gathers the death controllers below its own object when it starts and wakes their ragdolls; on
 * demand it lets all of them die and shows an effect at each a little later. WhenStarted fills the
 * list and the map that the other methods read, so nothing happens before it has run. A death
 * leads through ActivateDeath to the delayed ShowEffectLater, then to ActivateTestVFX and, for
 * effects of the map, to SpawnVFX.
 */
#include "devtools/DeathTestManager.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "core/ObjectPoolManager.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "vfx/ParticleHelpers.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/DeathMatrixManager.h"
#include "world/characters/death/RagdollDeath2.h"

namespace
{

/// So that they can fall, as a brain does it for its figure.
void WakeBodies(const SceneObject& figure)
{
    auto* ragdoll = figure.GetComponentInChildren<RagdollDeath2>(true);
    if (!ragdoll || !ragdoll->ragwalker)
        return;
    // A Ragwalker_Game also needs its puppet activated; one of another kind is just enabled and
    // reset.
    if (auto* bodies = CastTo<Ragwalker_Game>(ragdoll->ragwalker))
        bodies->ActivatePuppet(true);
    ragdoll->ragwalker->SetEnabled(true);
    ragdoll->ResetRagdollDeath();
}

} // namespace

void DeathTestManager::WhenStarted()
{
    for (auto* death : GetSceneObject().GetComponentsInChildren<DeathAnimatorController>(true)) {
        deathAnimControllers.emplace_back(death);
        WakeBodies(death->GetSceneObject());
        // The bodies that fall must not bump into the figure.
        for (const Animator* figure : death->GetSceneObject().GetComponentsInChildren<Animator>(true))
            if (&figure->GetSceneObject() != &death->GetSceneObject())
                Helper::SetLayer(figure->GetSceneObject(), Layers::CharacterCapsuleCollision, true);
    }
    // Empty slots are skipped. try_emplace leaves an entry that is already there as it is, so a
    // second effect of that name changes nothing but the log.
    for (const Ref<SceneObject>& effect : vfxObjects)
        if (effect && !vfxDictionary.try_emplace(effect->GetName(), effect).second)
            Log::Warning(fmt::format("DeathTestManager has two effects named {}", effect->GetName()));
}

void DeathTestManager::ActivateDeath(int index)
{
    for (const Ref<DeathAnimatorController>& death : deathAnimControllers) {
        if (!death)
            continue;
        auto* animator = death->GetSceneObject().GetComponent<Animator>();
        if (animator && !animator->GetController()) // Otherwise a brain brings it.
            animator->SetController(DeathMatrixManager::GetAnimatorOverrideController("default"));
        death->ActivateDeathEffect(nullptr, nullptr, index);
    }
    // The effect waits in a routine of its own, so this method returns before it shows.
    if (!testVFXAttach.empty())
        StartRoutine(ShowEffectLater());
}

Task<> DeathTestManager::ShowEffectLater()
{
    co_await Seconds{testVFXDelay};
    // testVFXAttach is read again here, so a name that was changed during the delay is the one
    // that counts.
    ActivateTestVFX();
}

void DeathTestManager::ActivateTestVFX()
{
    for (const Ref<DeathAnimatorController>& death : deathAnimControllers) {
        // The map goes first. A name that it lacks is handed to the figure's own controller, so a
        // wrong name doesn't reach the error in SpawnVFX from here.
        if (death && vfxDictionary.contains(testVFXAttach))
            SpawnVFX(testVFXAttach, death->GetSceneObject().GetComponentInChildren<SkinnedMeshRenderer>(),
                     death->GetTransform().GetPosition(), {});
        else if (death)
            death->DAC_SpawnVFX(testVFXAttach);
    }
}

void DeathTestManager::ResetRagdoll()
{
    for (const Ref<DeathAnimatorController>& death : deathAnimControllers)
        if (death)
            death->DAC_DoGenericResets();
}

SceneObject* DeathTestManager::SpawnVFX(std::string_view vfxName, SkinnedMeshRenderer* smr, Vector3 pos, Vector3 rot) const
{
    // Null comes back in two cases: the map has no such name, or it has one whose effect no longer
    // exists.
    const Ref<SceneObject>* found = vfxDictionary.TryGet(vfxName);
    const SceneObject* original = found ? found->Get() : nullptr;
    if (!original) {
        Log::Error(fmt::format("{} not found in DeathTestManager", vfxName));
        return nullptr;
    }
    const Quaternion rotation = Quaternion::Euler(rot);
    // An original with a PoolObject has to be taken from the pool, others are plainly copied. The
    // result is tested for null before it is used.
    SceneObject* effect = original->GetComponent<PoolObject>() ? ObjectPoolManager::Instantiate(original, pos, rotation)
                                                               : &World::Instantiate(*original, pos, rotation);
    // Without a skin, or if the effect has no TransitionVFXController, it is returned as it was
    // created.
    auto* surface = effect && smr ? effect->GetComponent<TransitionVFXController>() : nullptr;
    if (surface)
        surface->InitialiseTransitionVFX(smr);
    return effect;
}

#include "devtools/DeathTestManager.described.h"
