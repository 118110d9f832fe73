/*
 * Writes a motion type and a turning share into the animator when a state begins and ends. While
 * the state runs, it can hold the motion type, start an extra at random after a run of the clip,
 * and let the brain's path turn the figure.
 */
#include "world/characters/animation/AnimMotionSMB.h"

#include "ai/brain/AIBrain.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Rand.h"
#include "world/characters/animation/AnimEventProxy.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

namespace Names = AnimationConstants;

void SetMotion(Animator& animator, AnimMotionSMB::AnimMotionType type, float turnMultiplier)
{
    animator.SetNumber(Names::animVAR_MotionType, static_cast<float>(type));
    // Zero is a real value and is written; a negative one leaves the earlier share in force.
    if (turnMultiplier >= 0)
        animator.SetNumber(Names::animVAR_TurnMult, turnMultiplier);
}

} // namespace

void AnimMotionSMB::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    SetMotion(animator, motionTypeOnEnter, forceTurnMultOnEnter);
}

void AnimMotionSMB::WhenLeft(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    SetMotion(animator, motionTypeOnExit, forceTurnMultOnExit);
}

void AnimMotionSMB::EachFrame(Animator& animator, const AnimatorStateInfo& state, int /*layer*/)
{
    if (motionTypeOnUpdate > AnimMotionType::NORMAL)
        animator.SetNumber(Names::animVAR_MotionType, static_cast<float>(motionTypeOnUpdate));
    const float phase = state.normalizedTime - std::floor(state.normalizedTime);
    // A smaller phase than before means a new run: from 1.95 to 2.05 it falls from 0.95 to 0.05.
    // The exchange happens in each frame, but the chance is drawn only after such a fall.
    if (phase < std::exchange(previousPhase, phase) && Rand::RandomFloat(0, 1) < randomChanceOfRunExtra) {
        animator.SetFlag(Names::animTR_RunExtra);
        animator.SetNumber(Names::anim_RunExtra, static_cast<float>(Rand::RandomInt(3)));
    }
    const auto* proxy = allowPathTurning ? animator.GetSceneObject().GetComponent<AnimEventProxy>() : nullptr;
    AIBrain* brain = proxy ? proxy->brain.Get() : nullptr;
    if (AIPathBrain* path = brain ? brain->PathBrain() : nullptr)
        path->InPlaceAnimTurning();
}

#include "world/characters/animation/AnimMotionSMB.described.h"
