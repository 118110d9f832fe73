// UIForceRenderqueue.h: draws the object beside it sooner or later than its material says.
#pragma once

#include "engine/Component.h"

/// Sets the queue once, late in its first frame.
class UIForceRenderqueue final : public Component
{
    REFLECTED_OBJECT(UIForceRenderqueue)

public:
    int queueIndex = 3000;
    int materialIndex = 0;
    bool makeUnique = false; ///< otherwise it counts for all that show the material

    void EachFrameLate() override;

private:
    bool initialized = false;
};
