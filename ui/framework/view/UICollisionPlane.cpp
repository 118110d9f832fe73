/*
 * Finds where rays meet the touchable rectangles of elements. Enabled planes enter a list that
 * they share; RaycastRoot goes through it, picks those of one root and lets each test itself. A
 * plane is stored higher than it was set, and a hit takes the rise off again before it gives the
 * point in the coordinates of the element and of the root.
 */
#include "ui/framework/view/UICollisionPlane.h"

#include "engine/graphics/Camera.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRaycastHit.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

/// How much higher than an element its plane lies, in scaled units.
float GetRise()
{
    return 4 * UIManager::GetDefinitionScalar();
}

} // namespace

void UICollisionPlane::SetCenter(Vector3 value)
{
    // GetCenter returns the raised value, so handing that back to SetCenter raises it once more:
    // at a scalar of 2, a y of 10 becomes 18 and then 26.
    center = value + Vector3::up * GetRise();
}

void UICollisionPlane::WhenEnabled()
{
    element = GetSceneObject().GetComponent<UIElement>();
    place = enabledPlanes->size();
    enabledPlanes->push_back(this);
}

void UICollisionPlane::WhenDisabled()
{
    UICollisionPlane* last = enabledPlanes->back();
    // The last plane moves into the gap, so removal needs no search but changes the order. If this
    // plane is the last, it just overwrites itself.
    last->place = place;
    (*enabledPlanes)[place] = last;
    enabledPlanes->pop_back();
}

void UICollisionPlane::RaycastRoot(const Ray& ray, const UIRoot& root, std::vector<UIRaycastHit>& hits)
{
    const int layers = UIRoot::CalculateRootLayers();
    for (const UICollisionPlane* plane : *enabledPlanes)
        if (plane->element && plane->element->GetRoot() == &root)
            if (const auto hit = plane->Raycast(ray, layers))
                hits.push_back(*hit);
}

std::optional<UIRaycastHit> UICollisionPlane::Raycast(const Ray& ray, int layerMask) const
{
    if (!element || element->GetActiveClipStatus() == UIClipper::ClipStatus::Total ||
        !(layerMask & 1 << element->GetSceneObject().GetLayer()))
        return {};
    const Transform& transform = element->GetTransform();
    const Vector3 scale = transform.GetWorldScale();
    const Vector3 normal = transform.GetForward();
    // The forward axis points away from whoever sees the front, so a ray from there has a positive
    // product.
    if (std::min(std::abs(scale.x), std::abs(scale.y)) < 0.001f || Dot(ray.direction, normal) < 0.01f)
        return {}; // It's too small to be seen, or seen from behind.
    const auto distance = Plane::Through(transform.TransformPoint(center), normal).Intersect(ray);
    if (!distance)
        return {};
    const Vector3 point = ray.GetPoint(*distance);
    const Vector3 local = transform.InverseTransformPoint(point);
    if (std::abs(local.x - center.x) > extents.x || std::abs(local.y - center.y) >= extents.y)
        return {};
    const Vector3 meant = transform.TransformPoint(local - Vector3::up * GetRise());
    const UIElement& root = element->GetRoot() ? *element->GetRoot() : *element;
    // `worldPoint` stays where the ray met the raised plane; the two converted points tell what
    // was meant.
    return UIRaycastHit{.distance = *distance,
                        .sortValue = Dot(point, Normalize(ray.direction)),
                        .element = element,
                        .worldPoint = point,
                        .controlPoint = UIRoot::ConvertWorldPointToControlPoint(*element, meant),
                        .uiPoint = UIRoot::ConvertWorldPointToControlPoint(root, meant)};
}

std::optional<Vector3> UICollisionPlane::FindPointOnPlane(const UIElement& element, const Ray& ray)
{
    const Transform& transform = element.GetTransform();
    const auto distance = Plane::Through(transform.GetPosition(), transform.GetForward()).Intersect(ray);
    return distance ? std::optional(ray.GetPoint(*distance)) : std::nullopt;
}

Vector2 UICollisionPlane::TouchPositionToPlanePosition(Vector2 touchPosition, bool invertY) const
{
    // A missing element, root or camera leads to the zero vector below.
    const Camera* camera = element && element->GetRoot() ? element->GetRoot()->GetActiveCamera() : nullptr;
    const auto point = camera ? FindPointOnPlane(*element, camera->ScreenToRay(touchPosition)) : std::nullopt;
    if (!point)
        return {};
    const Vector2 position = UIRoot::ConvertWorldPointToControlPoint(*element, *point);
    // With a height of 100, a y of 30 becomes 70.
    return {position.x, invertY ? element->GetRenderSize().height - position.y : position.y};
}

#include "ui/framework/view/UICollisionPlane.described.h"
