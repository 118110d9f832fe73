// DelayedChildEnable.h: restarts what the objects below do, again and again.
#pragma once

#include "engine/SceneObject.h"

/// Hides the children that it has when it starts, shows them after a second, and from then on switches them off and on every five.
class DelayedChildEnable : public Component
{
    REFLECTED_OBJECT(DelayedChildEnable)

public:
    void EnableChildren(bool enable) const;

    void WhenStarted() override;
    void EachFrame() override;

private:
    float deltaTime = 0; ///< since the children were last switched on, in seconds
    std::vector<Ref<SceneObject>> children;
};
