// UIGridController.h: moves an element to where the scene's data, or an animation of them, say.
#pragma once

#include "ui/framework/element/UIElement.h"

class UIGridController final : public Component
{
    REFLECTED_OBJECT(UIGridController)

public:
    void WhenEnabled() override;
    void EachFrame() override;

    /// The element's offset.
    float OffsetX = 0;
    float OffsetY = 0;
    /// Whose element is moved.
    Ref<SceneObject> go;

private:
    TRANSIENT Ref<UIElement> uiElementThis;
};
