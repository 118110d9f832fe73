// UIRaycastHit.h: where a touch meets an element.
#pragma once

#include <span>

#include "engine/Math.h"
#include "engine/Ref.h"

class UIElement;

struct UIRaycastHit {
    float distance = 0;  ///< along the ray
    float sortValue = 0; ///< how deep in the picture it lies
    Ref<UIElement> element;
    Vector3 worldPoint;
    Vector2 controlPoint; ///< from the element's upper left corner, y downwards
    Vector2 uiPoint;      ///< from the root's upper left corner, y downwards

    /// What is drawn over the others first: by camera, then by depth, then by place in the hierarchy.
    static void Sort(std::vector<UIRaycastHit>& hits);
    /// The first one in that order, or null. Takes no memory.
    static const UIRaycastHit* FindNearest(std::span<const UIRaycastHit> hits);
};
