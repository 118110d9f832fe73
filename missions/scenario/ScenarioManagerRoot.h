// ScenarioManagerRoot.h: what a level has only while a scenario is played in it.
#pragma once

#include "core/Singletons.h"

/// Stands in a level.
class ScenarioManagerRoot final : public MonoSingleton<ScenarioManagerRoot>
{
    REFLECTED_OBJECT(ScenarioManagerRoot)

public:
    /// Nothing happens in a level without it.
    static void EnableScenarioEssentials(bool state);

    Ref<SceneObject> essentials; ///< hidden until the player comes

    void WhenStarted() override;
};
