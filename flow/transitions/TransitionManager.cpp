/*
 * Runs one transition at a time and switches its object on and off. Start picks it by type,
 * EachFrame moves it on, and Stop clears it away once it is complete, unless it is held.
 */
#include "flow/transitions/TransitionManager.h"

#include "flow/transitions/TransitionFade.h"

void TransitionManager::OnCreate()
{
    SceneObject& object = SceneObject::Create("Transition Fade", &GetTransform());
    // Type is the index into this list, so the order here has to follow it.
    transitionControllers.emplace_back(&object.AddComponent<TransitionFade>());
    object.SetActive(false);
}

void TransitionManager::Start(Type id, bool isOut, bool hold)
{
    TransitionManager* manager = Instance();
    // While one is current, held ones included, further requests are dropped and not queued.
    if (!manager || manager->currentTransition)
        return;
    TransitionController& transition = *manager->transitionControllers.at(static_cast<std::size_t>(id));
    manager->currentTransition = &transition;
    transition.GetSceneObject().SetActive(true);
    if (isOut)
        transition.StartTransitionOut(hold);
    else
        transition.StartTransitionIn(hold);
}

void TransitionManager::EachFrame()
{
    if (!currentTransition)
        return;
    currentTransition->UpdateTransition();
    // A held one keeps covering the screen until ForceStopTransition.
    if (currentTransition->TransitionComplete() && !currentTransition->TransitionHolding())
        Stop();
}

void TransitionManager::ForceStopTransition()
{
    if (TransitionManager* manager = Instance())
        manager->Stop();
}

void TransitionManager::Stop()
{
    if (!currentTransition)
        return;
    currentTransition->StopTransition();
    currentTransition->GetSceneObject().SetActive(false);
    currentTransition = nullptr;
}

bool TransitionManager::TransitionComplete()
{
    const TransitionManager* manager = Instance();
    // With nothing running there is nothing to wait for. A held one counts as complete while it
    // still covers.
    return !manager || !manager->currentTransition || manager->currentTransition->TransitionComplete();
}

#include "flow/transitions/TransitionManager.described.h"
