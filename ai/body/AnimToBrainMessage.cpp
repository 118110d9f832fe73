/*
 * Turns an animator's entering or leaving of a state into a message with a flag for the brain,
 * which it finds through the AnimEventProxy that AIBrain::OwnerAnim puts on the animator's object.
 */
#include "ai/body/AnimToBrainMessage.h"

#include "ai/brain/AIBrain.h"
#include "engine/SceneObject.h"
#include "engine/animation/Animator.h"
#include "world/characters/animation/AnimEventProxy.h"

void AnimToBrainMessage::WhenEntered(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    Send(animator, messageOnEnter, boolOnEnter);
}

void AnimToBrainMessage::WhenLeft(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/)
{
    Send(animator, messageOnExit, boolOnExit);
}

void AnimToBrainMessage::Send(const Animator& animator, std::string_view message, bool flag)
{
    // Without a proxy, or with one whose brain is null, the message is dropped silently.
    const auto* proxy = animator.GetSceneObject().GetComponent<AnimEventProxy>();
    if (AIBrain* brain = proxy ? proxy->brain.Get() : nullptr)
        brain->SendAnimationStateMessage(message, flag);
}

#include "ai/body/AnimToBrainMessage.described.h"
