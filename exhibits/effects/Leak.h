// Leak.h: where one puddle after the other spreads and dries up.
#pragma once

#include "engine/Component.h"

class Leak final : public Component
{
    REFLECTED_OBJECT(Leak)

public:
    Ref<SceneObject> puddle; ///< a template with a PuddleShaderController

    void EachFrame() override;

private:
    Ref<SceneObject> current;
};
