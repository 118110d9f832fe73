// AnimResourceHolder.h: the animator controllers of characters and weapons, by name.
#pragma once

#include "engine/Component.h"
#include "engine/Map.h"

class AnimatorController;

struct AnimKeyValuePair {
    REFLECTED(AnimKeyValuePair)

    std::string key;
    Ref<AnimatorController> controller;
};

/// On the template of an animator pack. See GameAssetManager::LoadAnimators.
class AnimResourceHolder final : public Component
{
    REFLECTED_OBJECT(AnimResourceHolder)

public:
    using Controllers = Map<std::string, Ref<AnimatorController>>;

    std::vector<AnimKeyValuePair> animControllerData;

    /// By keys in upper case. Of equal ones the last one counts.
    const Controllers& AnimControllerMap();
    /// Null if there is none. The key must be in upper case.
    AnimatorController* AnimController(std::string_view key);
    /// Has an animator take up each of them once, so that none does so for the first time in a fight.
    void WarmUpAnimControllers();

private:
    std::optional<Controllers> animControllerMap;
    bool warmedUp = false;
};
