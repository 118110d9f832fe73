// UIRenderqueue.h: draws elements after all others, in the order of their z-index.
#pragma once

#include "engine/Component.h"

class UIElement;

/// Counts for the elements that are below it in its first frame.
class UIRenderqueue final : public Component
{
    REFLECTED_OBJECT(UIRenderqueue)

public:
    void EachFrameLate() override;

private:
    std::vector<Ref<UIElement>> childElements;
    bool initialized = false;
};
