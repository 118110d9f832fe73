/*
 * Turns the list of pairs into a map on first use, which the lookups and the warm-up then share.
 */
#include "content/game/AnimResourceHolder.h"

#include "core/StringHelper.h"
#include "engine/SceneObject.h"
#include "engine/animation/Animator.h"

const AnimResourceHolder::Controllers& AnimResourceHolder::AnimControllerMap()
{
    // Changes to animControllerData after this first call have no effect on the map.
    if (!animControllerMap) {
        animControllerMap.emplace();
        for (const AnimKeyValuePair& pair : animControllerData)
            if (pair.controller)
                (*animControllerMap)[StringHelper::ToUpper(pair.key)] = pair.controller;
    }
    return *animControllerMap;
}

AnimatorController* AnimResourceHolder::AnimController(std::string_view key)
{
    // The key is taken as it stands: "Idle" misses an entry stored as "IDLE".
    const auto* found = AnimControllerMap().TryGet(std::string(key));
    return found ? found->Get() : nullptr;
}

void AnimResourceHolder::WarmUpAnimControllers()
{
    // A second call would add another Animator to the object.
    if (std::exchange(warmedUp, true))
        return;
    auto& animator = GetSceneObject().AddComponent<Animator>();
    for (const auto& [key, controller] : AnimControllerMap()) {
        animator.SetController(controller);
        animator.GetLayerCount(); // It takes a controller up when it is first asked something.
    }
    animator.SetEnabled(false);
}

#include "content/game/AnimResourceHolder.described.h"
