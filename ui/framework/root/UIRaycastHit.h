// UIRaycastHit.h: where a touch meets an element.
#pragma once

#include "engine/Math.h"

class UIElement;

struct UIRaycastHit {
    float distance = 0;  ///< along the ray
    float sortValue = 0; ///< the lower, the nearer to the viewer
    Ref<UIElement> element;
    Vector3 worldPoint;
    Vector2 controlPoint; ///< from the element's upper left corner, y downwards
    Vector2 uiPoint;      ///< from the root's upper left corner, y downwards
};
