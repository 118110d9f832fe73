// UICollisionPlane.h: where an element can be touched.
#pragma once

#include "engine/Component.h"
#include "engine/GlobalState.h"
#include "engine/Math.h"

class UIElement;
class UIRoot;
struct UIRaycastHit;

/// A rectangle in the plane of the element on the same object.
class UICollisionPlane final : public Component
{
    REFLECTED_OBJECT(UICollisionPlane)

public:
    /// Half its width and height, in the element's coordinates.
    Vector2 GetExtents() const { return extents; }
    void SetExtents(Vector2 value) { extents = value; }
    /// From the element's pivot, y upwards. People aim a little higher than what they mean, so the plane lies a little higher than set.
    Vector3 GetCenter() const { return center; }
    void SetCenter(Vector3 value);

    /// Null on an object without one: then nothing can be hit.
    UIElement* GetElement() const { return element; }

    /// From the left edge of the element and from its upper edge downwards or, with invertY, from its lower edge upwards. Zero if the
    /// element can't be seen there.
    Vector2 TouchPositionToPlanePosition(Vector2 touchPosition, bool invertY) const;

    /// Appends what the ray hits from the front in the tree of one root, in no order.
    static void RaycastRoot(const Ray& ray, const UIRoot& root, std::vector<UIRaycastHit>& hits);
    /// Where the ray meets the endless plane of the element.
    static std::optional<Vector3> FindPointOnPlane(const UIElement& element, const Ray& ray);

    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    std::optional<UIRaycastHit> Raycast(const Ray& ray, int layerMask) const;

    Vector2 extents = Vector2::one;
    Vector3 center;
    Ref<UIElement> element;
    std::size_t place = 0; ///< among the enabled ones

    static inline Global<std::vector<UICollisionPlane*>> enabledPlanes;
};
