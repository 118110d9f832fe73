/*
 * Forwards animation events to the figure's brain and drops them if there is no brain or the text
 * is empty. Level messages go to the ScenarioManager instead, so they also work for a figure
 * without a brain.
 */
#include "world/characters/animation/AnimEventProxy.h"

#include "ai/brain/AIBrain.h"
#include "missions/scenario/ScenarioManager.h"

void AnimEventProxy::OnAnimEvent_MessageRelay(const std::string& message)
{
    if (brain && !message.empty())
        brain->OnAnimEvent_MessageRelay(message);
}

void AnimEventProxy::OnAnimEvent_AIBrainHandler(const std::string& event)
{
    if (brain && !event.empty())
        brain->OnAnimEvent_AIBrainHandler(event);
}

void AnimEventProxy::OnAnimEvent_LevelMessage(const std::string& message)
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (scenario && !message.empty())
        scenario->SendLevelMessage(message, &GetSceneObject());
}

void AnimEventProxy::AnimEventPlaySound(const std::string& sound)
{
    if (brain && !sound.empty())
        brain->AnimEventPlaySound(sound);
}

void AnimEventProxy::ActivateRagdollFromAnim(float chance)
{
    if (brain)
        brain->ActivateRagdollFromAnim(chance);
}

void AnimEventProxy::WhenPosed(int /*layer*/)
{
    // The layer is ignored, so the correction runs once per call, whichever layer it comes from.
    if (brain)
        brain->CorrectPose();
}

#include "world/characters/animation/AnimEventProxy.described.h"
