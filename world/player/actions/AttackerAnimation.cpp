/*
 * Finds out which state counts on a layer of an Animator and how long its clip is, and chooses the
 * animations that a weapon's parts play as it idles, fires, reloads or works its bolt. The
 * header's tests take the id that GetStateID draws from GetState. The lists are static, so the
 * spans handed out stay valid after the call.
 */
#include "world/player/actions/AttackerAnimation.h"

#include "engine/animation/AnimatorController.h"

namespace
{

/// -1 if it has none.
int FindFirstClip(const AnimatorMotion& motion)
{
    // A motion without a clip of its own is a blend: the search goes down through the first child
    // each time and doesn't try its siblings.
    return motion.clipIndex >= 0 || motion.motions.empty() ? motion.clipIndex : FindFirstClip(motion.motions.front());
}

} // namespace

namespace AttackerAnimation
{

AnimatorStateInfo GetState(const Animator* animator, int layer)
{
    if (!animator || layer >= animator->GetLayerCount())
        return {};
    const AnimatorStateInfo next = animator->GetNextState(layer);
    // A name of 0 means that no transition is under way, so the current state counts.
    return next.name != 0 ? next : animator->GetCurrentState(layer);
}

std::int32_t GetStateID(const Animator* animator, int layer)
{
    return GetState(animator, layer).name;
}

float GetClipLength(const Animator& animator, int layer, std::int32_t state)
{
    const AnimatorController* controller = animator.GetController();
    if (!controller || !controller->GetStates())
        return 0;
    // The layer is compared too, since states on two layers can share a name and so a hash.
    for (const AnimatorState* each : controller->GetStates()->allStates)
        if (each->layer == layer && each->nameHash == state) {
            const int index = FindFirstClip(*each);
            const AnimationClip* clip = index < 0 ? nullptr : controller->GetTargets()->clips[static_cast<std::size_t>(index)].clip.Get();
            return clip ? clip->GetLength() : 0;
        }
    return 0;
}

WeaponAnims GetIdleAnims(int shotsInClip)
{
    using enum WeaponAnimTypeID;
    static constexpr std::array normal{MagazineIdle, BoltIdle, ChargeIdle, SlideIdle, HammerIdle, BarrelIdle};
    static constexpr std::array empty{MagazineIdle, BoltIdle, ChargeIdle, SlideIdleEmpty, HammerEmpty, BarrelEmpty};
    return shotsInClip < 1 ? empty : normal;
}

WeaponAnims GetFireAnims(int shotsInClip)
{
    using enum WeaponAnimTypeID;
    static constexpr std::array normal{ChargeFire, BeltFire, SlideFire, HammerFire, BarrelFire};
    static constexpr std::array last{ChargeFire, BeltFire, SlideFireEmpty, HammerEmpty, BarrelEmpty};
    // Counted before the shot: with 1 left this shot empties the weapon, so slide, hammer and
    // barrel take their empty forms. With 2 it's still normal.
    return shotsInClip < 2 ? last : normal;
}

WeaponAnims GetReloadAnims(bool isTactical)
{
    using enum WeaponAnimTypeID;
    static constexpr std::array normal{MagazineReload, BoltReload, ChargeReload, SlideReload, HammerReload, BarrelReload};
    // Bolt and charge only idle here, where the normal reload moves them.
    static constexpr std::array tactical{MagazineReloadTac, BoltIdle, ChargeIdle, SlideReload, HammerReload, BarrelReload};
    return isTactical ? tactical : normal;
}

WeaponAnims GetBoltAnims()
{
    using enum WeaponAnimTypeID;
    static constexpr std::array bolt{BoltAction, MagazineIdle, ChargeIdle};
    return bolt;
}

} // namespace AttackerAnimation
