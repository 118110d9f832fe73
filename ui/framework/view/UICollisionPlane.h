// UICollisionPlane.h: where an element can be touched.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class UIElement;

/// A rectangle in the plane of the element on the same object.
class UICollisionPlane final : public Component
{
    REFLECTED_OBJECT(UICollisionPlane)

public:
    /// Half its width and height, in the element's coordinates.
    Vector2 GetExtents() const { return extents; }
    void SetExtents(Vector2 value) { extents = value; }
    /// From the element's pivot, y upwards. Fingers hit a little lower than people think, so the plane lies a little higher than set.
    Vector3 GetCenter() const { return center; }
    void SetCenter(Vector3 value);

    UIElement* GetElement() const { return element; }
    void SetElement(UIElement* value) { element = value; }

private:
    Vector2 extents = Vector2::one;
    Vector3 center;
    Ref<UIElement> element;
};
