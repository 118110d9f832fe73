// FitMeshToUIBounds.h: shows a model over an element.
#pragma once

#include "engine/Component.h"

class UIElement;

/// Moves the model to the element's pivot in each frame, as large as fits into its rectangle.
class FitMeshToUIBounds final : public Component
{
    REFLECTED_OBJECT(FitMeshToUIBounds)

public:
    Ref<UIElement> uielement;
    Ref<SceneObject> GO;                ///< the model, which has a MeshFilter
    bool postApplyElementScale = false; ///< whether the model is as stretched as the element

    void EachFrameLate() override;
};
