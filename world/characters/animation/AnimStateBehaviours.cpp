/*
 * Behaviours of animator states that turn entering, running and leaving a state into animator
 * flags and numbers, or into calls to the brain, the IK manager, sound or the log. Those that need
 * the brain get it through the AnimEventProxy beside the animator and do nothing without one.
 * Enums and indexes travel as floats. Time within a state is normalizedTime, which counts runs of
 * the clip: 2.5 is the middle of the third. The extended idles compare it with a due time drawn on
 * entering.
 */
#include "world/characters/animation/AnimStateBehaviours.h"

#include "ai/brain/AIBrain.h"
#include "ai/combat/AIAction_SniperFire.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/animation/AnimatorController.h"
#include "engine/sound/Sound.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "world/characters/animation/AnimEventProxy.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/ik/IKManager.h"

namespace
{

namespace Names = AnimationConstants;

AIBrain* FindBrain(const Animator& animator)
{
    const auto* proxy = animator.GetSceneObject().GetComponent<AnimEventProxy>();
    return proxy ? proxy->brain.Get() : nullptr;
}

void SendExtendedIdle(Animator& animator, int& currentIdle, int variations)
{
    // With 3 variations the number goes 0, 1, 2 and back to 0. The lower limit of 1 prevents a
    // division by zero.
    currentIdle = (currentIdle + 1) % std::max(variations, 1);
    animator.SetFlag(Names::animTR_ExtendedIdle);
    animator.SetNumber(Names::animVAR_ExtendedIdleType, static_cast<float>(currentIdle));
}

} // namespace

// ---- What a figure does

void AnimActionSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    animator.SetNumber(Names::animActionType, static_cast<float>(actionTypeOnEnter));
}

void AnimActionSMB::WhenLeft(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    animator.SetNumber(Names::animActionType, static_cast<float>(AnimActionType::NONE));
}

void AnimHitSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    animator.SetFlag(Names::animVAR_inHitAnim);
}

void AnimHitSMB::WhenLeft(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    // Clearing the request too keeps a hit that was flagged during this state from staying pending
    // after it.
    animator.SetFlag(Names::animTR_HitAnim, false);
    animator.SetFlag(Names::animVAR_inHitAnim, false);
}

void AnimMeleeSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    // RandomInt excludes its limit: 3 variations give 0, 1 or 2, and a count of 0 or less gives 0.
    animator.SetNumber(Names::animVAR_AttackDepth, static_cast<float>(Rand::RandomInt(std::max(numberOfAttackVariations, 1))));
}

void CanMoveSMB::EachFrame(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    // Written in each frame, so a change made elsewhere lasts no longer than until this state's
    // next update.
    animator.SetFlag(Names::animVAR_CanMove, canMove);
}

void AnimIdleTimerSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    timer = animator.GetNumber(Names::animVAR_StopDelay);
}

void AnimIdleTimerSMB::EachFrame(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    timer -= Time::delta;
    // The animator keeps its starting delay until the time is up. From 0.5 with frames of 0.2 the
    // timer goes 0.3, 0.1, -0.1, and -0.1 is the first value written. It goes on falling after
    // that.
    if (timer < 0)
        animator.SetNumber(Names::animVAR_StopDelay, timer);
}

void SwitchAnimSMB::EachFrame(Animator& animator, const AnimatorStateInfo& state, int /*layer*/)
{
    constexpr float end = 0.99f; // Of a run.
    // True in each frame past this point, not just once, so the call repeats while the state is
    // still running.
    AIBrain* brain = state.normalizedTime > end && returnToPreviousAnimController ? FindBrain(animator) : nullptr;
    if (brain)
        brain->ReturnToPreviousAnimController();
}

void AnimSynchConnectedSMB::EachFrame(Animator& animator, const AnimatorStateInfo& state, int /*layer*/)
{
    const AIBrain* brain = FindBrain(animator);
    // The linked animator is set to this one's time in each frame, so a drift between the two
    // can't build up.
    if (Animator* linked = brain ? brain->linkedAnimator.Get() : nullptr)
        linked->Play(0, 0, state.normalizedTime);
}

void SMB_SynchTest::EachFrame(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    if (const CutsceneManager* cutscenes = CutsceneManager::Instance())
        animator.SetNumber(Names::anim_CutsceneNormalisedTime, cutscenes->cutsceneProgressNorm);
}

void SMB_SynchTest::WhenRootMoves(Animator& animator, const AnimatorStateInfo& /*state*/, int layer)
{
    // The movement belongs to the animator as a whole. Applied for a second layer too, it would
    // carry the figure twice as far.
    if (layer != 0)
        return;
    Transform& place = animator.GetTransform();
    place.SetRotation(place.GetRotation() * animator.GetDeltaRotation());
    place.SetPosition(place.GetPosition() + animator.GetDeltaPosition());
}

// ---- Its weapon

namespace
{

void DoWeaponAction(Animator& animator, AnimWeaponActionsSMB::AnimWeaponActionType type, bool isInState)
{
    using enum AnimWeaponActionsSMB::AnimWeaponActionType;
    // NONE leaves the flags as they are, so a state can act at one moment and stay silent at the
    // others.
    AIBrain* brain = type == NONE ? nullptr : FindBrain(animator);
    if (!brain)
        return;
    if (type == RELOAD) {
        // The request is taken back as it is served, or it would still be set afterwards.
        animator.SetFlag(Names::animTR_Reload, false);
        brain->ReloadWeapon();
    } else {
        // OKTOFIRE follows the state: true on entering and in each frame, false on leaving.
        // ALLOWFIRE permits at all of these moments, and the remaining types forbid.
        animator.SetFlag(Names::animVAR_OKToFire, type == ALLOWFIRE || (type == OKTOFIRE && isInState));
    }
}

} // namespace

void AnimWeaponActionsSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    animator.SetFlag(Names::animVAR_IsCrouchAnim, isCrouchAnim);
    DoWeaponAction(animator, actionTypeOnEnter, true);
}

void AnimWeaponActionsSMB::EachFrame(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    DoWeaponAction(animator, actionTypeOnUpdate, true);
}

void AnimWeaponActionsSMB::WhenLeft(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    DoWeaponAction(animator, actionTypeOnExit, false);
}

void AnimWeaponActionsSMB::WhenMachineLeft(Animator& animator, int /*layer*/)
{
    // Cleared when the whole machine is left and not with a single state, so the flag doesn't drop
    // between two crouching states of one machine.
    animator.SetFlag(Names::animVAR_IsCrouchAnim, false);
}

void AwakeAndFireSMB::EachFrame(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    const AIBrain* brain = FindBrain(animator);
    // The sniper's action is a kind of AIAction_AimAndFire and comes first; the general one is
    // looked for only if the brain lacks it.
    AIAction_AimAndFire* aim = brain ? brain->FindAction<AIAction_SniperFire>() : nullptr;
    if (!aim && brain)
        aim = brain->FindAction<AIAction_AimAndFire>();
    if (aim)
        aim->DoAwakeAiming();
}

// ---- What it does while it waits

namespace
{

Global<std::vector<int>> bag; ///< of numbers of runs

/// Each of these once before any comes again, whoever draws.
float DrawIdleLength()
{
    if (bag->empty())
        *bag = {1, 2, 3};
    // The bag is never empty here, and the drawn offset is below its size, so the iterator is
    // valid. After 2 and 3 have been drawn, the next length is certainly 1, and the draw after
    // that refills the bag.
    const auto drawn = bag->begin() + Rand::RandomInt(static_cast<int>(bag->size()));
    const int length = *drawn;
    bag->erase(drawn);
    return static_cast<float>(length);
}

} // namespace

void ExtendedIdleSMB::WhenEntered(Animator& /*animator*/, const AnimatorStateInfo& state, int /*layer*/)
{
    isSent = false;
    // Counted from the time at which the state is entered: at 0.25 with a length of 2 it is due at
    // 2.25.
    dueTime = state.normalizedTime + DrawIdleLength();
}

void ExtendedIdleSMB::EachFrame(Animator& animator, const AnimatorStateInfo& state, int /*layer*/)
{
    // Once per entering: isSent holds until WhenEntered clears it.
    if (isSent || state.normalizedTime < dueTime)
        return;
    SendExtendedIdle(animator, currentIdle, extendedIdleVariations);
    isSent = true;
}

float ExtendedIdleInGameSMB::DrawDueTime() const
{
    // One less, since the last run itself is the extended one: with both limits at 3 it is due at
    // 2, when the third run begins. If the upper limit isn't above the lower one, the lower one
    // counts.
    return static_cast<float>((maxLoops > minLoops ? Rand::RandomInt(minLoops, maxLoops) : minLoops) - 1);
}

void ExtendedIdleInGameSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    isSent = false;
    dueTime = DrawDueTime();
    if (!selectRandomAnimOnEnter)
        return;
    // Sets the type without raising the flag, so no extended idle starts yet. The later one goes
    // on from here: after 1 of 3 variations it sends 2.
    currentIdle = Rand::RandomInt(extendedIdleVariations + 1);
    animator.SetNumber(Names::animVAR_ExtendedIdleType, static_cast<float>(currentIdle));
}

void ExtendedIdleInGameSMB::EachFrame(Animator& animator, const AnimatorStateInfo& state, int /*layer*/)
{
    if (isSent || state.normalizedTime < dueTime)
        return;
    SendExtendedIdle(animator, currentIdle, extendedIdleVariations);
    isSent = true;
}

// ---- The player's arms, and figures of the menus

void AnimPlayerActionSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    animator.SetFlag(Names::animVAR_AllowAimMovement, aimTypeOnEnter == AimType::NORMAL);
    animator.SetFlag(Names::animVAR_AnimShowLegs, showLegs);
    animator.SetFlag(Names::animVAR_AnimMainCamera, useMainCamera);
}

void AnimPlayerActionSMB::EachFrame(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    animator.SetFlag(Names::animVAR_PreventUpperBody, !allowUpperBodyAnim);
    // The weight comes from the animator and goes to a single value on the IKManager, so if
    // several states write it, the last one counts.
    if (updateIKWeight)
        IKManager::Instance()->ikBlend = animator.GetNumber(Names::animVAR_AnimIKWeight);
}

void AnimPlayerActionSMB::WhenLeft(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    animator.SetFlag(Names::animVAR_AllowAimMovement, aimTypeOnExit == AimType::NORMAL);
    // Legs and camera are switched off whatever this state had set; a following state with this
    // behaviour sets its own on entering. Aiming has its own setting for the exit.
    animator.SetFlag(Names::animVAR_AnimShowLegs, false);
    animator.SetFlag(Names::animVAR_AnimMainCamera, false);
}

void AnimPlayerFireSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    constexpr std::int32_t supercharge = Animator::HashOf("supercharge");
    constexpr std::int32_t blendSupercharge = Animator::HashOf("blendSupercharge");
    // Copied once on entering, so a change of "supercharge" during the shot doesn't alter its
    // blend.
    animator.SetFlag(blendSupercharge, animator.GetFlag(supercharge));
}

void AnimEnemyUI_IK_SMB::WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer)
{
    // Sets the values on entering as well, so they don't wait for the first update.
    EachFrame(animator, state, layer);
}

void AnimEnemyUI_IK_SMB::EachFrame(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    animator.SetFlag(Names::animVAR_AnimUI_IK, ikActive);
    animator.SetNumber(Names::animVAR_AnimIKWeight, ikWeight);
}

// ---- Others

void AnimPlayAudio_SMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    if (playAudioOnEnter && !audioOnEnter.empty())
        Sound::Play(audioOnEnter, &animator.GetSceneObject());
}

void AnimPlayAudio_SMB::WhenLeft(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    // Stopping comes before playing: if both names are the same, the other order would cut off the
    // sound just begun.
    if (stopAudioOnExit && !audioOnEnter.empty())
        Sound::Stop(audioOnEnter, &animator.GetSceneObject());
    if (playAudioOnExit && !audioOnExit.empty())
        Sound::Play(audioOnExit, &animator.GetSceneObject());
}

void SMB_StopInfo::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    const auto* changed = CastTo<AnimatorOverrideController>(animator.GetController());
    // A controller without overrides has nothing to list.
    if (!changed)
        return;
    for (const AnimatorOverrideController::Override& each : changed->GetOverrides()) {
        const std::string original = each.original ? each.original->GetName() : std::string();
        // A clip run_b in place of run_a is logged in red as "run_b (overrides run_a)". Without a
        // replacement the original's name appears in yellow.
        Log::Info(each.replacement ? fmt::format("<color=red>{} (overrides {})</color>", each.replacement->GetName(), original)
                                   : fmt::format("<color=yellow>{}</color>", original));
    }
}

#include "world/characters/animation/AnimStateBehaviours.described.h"
