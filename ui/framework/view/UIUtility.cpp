/*
 * Helpers without state of their own that scale values, compute the rectangles of elements, look
 * elements up and draw outlines for developers. Offset and the search at a point both build on
 * CalculateRenderRect, and the touch events on FindParentElement. Heights can be negative: outside
 * UI space, rectangles start at the upper edge with y downwards, but their height is measured
 * upwards.
 */
#include "ui/framework/view/UIUtility.h"

#include "engine/graphics/Lines.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRaycastHit.h"

int UIUtility::AdjustForDefinition(int value)
{
    // Cuts the fraction off, towards zero: 5 at a scalar of 1.5 gives 7. The sides of a RectOffset
    // are rounded instead.
    return int(value * UIManager::GetDefinitionScalar());
}

float UIUtility::AdjustForDefinition(float value)
{
    return value * UIManager::GetDefinitionScalar();
}

Size UIUtility::AdjustForDefinition(Size value)
{
    return value * UIManager::GetDefinitionScalar();
}

Vector4 UIUtility::AdjustForDefinition(Vector4 value)
{
    return value * UIManager::GetDefinitionScalar();
}

RectOffset UIUtility::AdjustForDefinition(const RectOffset& value)
{
    // By default halves go to the even neighbour: at a scalar of 1.5, 5 gives 8, but 3 gives 4.
    const auto scaled = [](int side) { return int(std::nearbyint(side * UIManager::GetDefinitionScalar())); };
    return {scaled(value.left), scaled(value.right), scaled(value.top), scaled(value.bottom)};
}

// ---- Rectangles

Rect UIUtility::CalculateRenderRect(const UIElement& element, bool uiSpace)
{
    const Size size = element.GetRenderSize();
    const Vector2 pivot = element.GetPivot();
    const UIElement& root = element.GetRoot() ? *element.GetRoot() : element;
    const Transform& transform = element.GetTransform();
    if (uiSpace) {
        // Only the pivot is converted. The size is taken as it is, so the element's own rotation
        // and scale don't show in this rectangle.
        const Vector2 place = UIRoot::ConvertWorldPointToControlPoint(root, transform.GetPosition());
        return {place.x - pivot.x * size.width, place.y - pivot.y * size.height, size.width, size.height};
    }
    // Measured in the space around the root, or in the world if the root has no parent.
    const Transform* space = root.GetTransform().GetParent();
    const auto convert = [&](Vector3 local) {
        const Vector3 world = transform.TransformPoint(local);
        return space ? space->InverseTransformPoint(world) : world;
    };
    // The lower left corner, then the upper right one, y upwards. For 40 by 20 with the pivot in
    // the middle at the origin they are (-20, -10) and (20, 10), which makes the rectangle x =
    // -20, y = -10, width 40, height -20.
    const Vector3 first = convert({-pivot.x * size.width, -(1 - pivot.y) * size.height, 1});
    const Vector3 last = convert({(1 - pivot.x) * size.width, pivot.y * size.height, 1});
    return {first.x, -last.y, last.x - first.x, first.y - last.y};
}

Rect UIUtility::CalculateRenderRect2(const UIElement& element, bool uiSpace)
{
    Rect rect = CalculateRenderRect(element, uiSpace);
    // The y is already that of the upper edge, so with a positive height the rectangle covers the
    // element, as the test in GetVisibleUIAtUIPoint needs.
    rect.height = std::abs(rect.height);
    return rect;
}

Rect UIUtility::CalculateRenderRectNoTransform(const UIElement& element)
{
    const Size size = element.GetRenderSize();
    const Vector2 pivot = element.GetPivot();
    return {-pivot.x * size.width, -pivot.y * size.height, size.width, -size.height};
}

Vector2 UIUtility::Offset(const UIElement* from, const UIElement* to)
{
    if (!from || !to)
        return {};
    // The place of `from` as seen from `to`. Dividing takes the definition scalar out again: 30
    // and 10 at a scalar of 2 give 10.
    return (CalculateRenderRect(*from, false).GetMinimum() - CalculateRenderRect(*to, false).GetMinimum()) /
           UIManager::GetDefinitionScalar();
}

// ---- Elements and their touches

UIElement* UIUtility::FindParentElement(const SceneObject* object)
{
    // The search starts at the object itself, so its own element comes before those above.
    for (const Transform* above = object ? &object->GetTransform() : nullptr; above; above = above->GetParent())
        if (auto* element = above->GetSceneObject().GetComponent<UIElement>())
            return element;
    return nullptr;
}

void UIUtility::AddTouchEvent(UIRoot::TouchEvent event, const SceneObject* object, const UIRoot::TouchEventHandler& handler)
{
    UIRoot::AddTouchEvent(event, FindParentElement(object), handler);
}

void UIUtility::RemoveTouchEvent(UIRoot::TouchEvent event, const SceneObject* object, const UIRoot::TouchEventHandler& handler)
{
    // The element is looked up anew, so the object must still have the same nearest element as
    // when the handler was added.
    UIRoot::RemoveTouchEvent(event, FindParentElement(object), handler);
}

UIElement* UIUtility::GetVisibleUIAtScreenPoint(std::optional<int> layer)
{
    std::vector<UIRaycastHit> hits;
    for (const Ref<UIRoot>& root : UIRoot::GetActiveRoots())
        root->CollectRaycastHits(hits);
    // The first match wins, so the order of `hits` decides between several elements.
    const auto hit =
        std::ranges::find_if(hits, [&](const UIRaycastHit& each) { return !layer || each.element->GetSceneObject().GetLayer() == *layer; });
    return hit == hits.end() ? nullptr : hit->element.Get();
}

UIElement* UIUtility::GetVisibleUIAtUIPoint(UIElement* element, Vector2 point)
{
    // This also ends the search below the element: whatever lies in a hidden one isn't found.
    if (!element || !element->IsActiveAndEnabled() || element->GetVisibility() != UIElement::VisibilityType::Visible)
        return nullptr;
    // By name, since these classes belong to the layer that draws.
    constexpr std::array<std::string_view, 3> pictures{"UIBorder", "UIImage", "UITextBlock"};
    // The point has to be in the space around the root, y downwards. A picture is preferred to its
    // own children.
    if (std::ranges::find(pictures, element->GetType().name) != pictures.end() && CalculateRenderRect2(*element, false).Contains(point))
        return element;
    UIElement* found = nullptr;
    // The visit goes on after a find, but `found` then keeps the first one and no further child is
    // searched.
    element->VisitChildren([&](UIElement& child) { found = found ? found : GetVisibleUIAtUIPoint(&child, point); });
    return found;
}

bool UIUtility::GetIsInScrollViewer(UIElement* element)
{
    while (element) {
        if (CastTo<UIScrollViewer>(element))
            return true;
        const auto* root = CastTo<UIRoot>(element);
        const Transform* above = element->GetTransform().GetParent();
        // A root that lets things pass isn't the end: the search goes on at the element on the
        // object right above it. If there is none, the loop ends.
        element = root && root->GetPassthrough() && above ? above->GetSceneObject().GetComponent<UIElement>() : element->GetParent();
    }
    return false;
}

// ---- For developers

namespace
{

void DrawLoop(std::span<const Vector3> points, Color color)
{
    // The remainder leads from the last point back to the first.
    for (std::size_t i = 0; i < points.size(); ++i)
        Lines::Draw(points[i], points[(i + 1) % points.size()], color);
}

} // namespace

void UIUtility::DebugOutlineElement(const UIElement& element, Color color)
{
    const Rect rect = CalculateRenderRectNoTransform(element);
    const Transform& transform = element.GetTransform();
    // Changes to y upwards. The height is negative here, so adding it leads down: for 40 by 20
    // with the pivot in the middle, top is 10 and bottom -10.
    const float left = rect.x, right = rect.GetRight(), top = -rect.y, bottom = top + rect.height;
    DrawLoop(std::array{transform.TransformPoint({left, top, -1}), transform.TransformPoint({right, top, -1}),
                        transform.TransformPoint({right, bottom, -1}), transform.TransformPoint({left, bottom, -1})},
             color);
}

void UIUtility::DebugOutlinePoints(std::span<const Vector2> points, Color color)
{
    std::vector<Vector3> places;
    // No element is involved, so the points are taken as places in the world once y is turned
    // upwards.
    for (const Vector2 point : points)
        places.push_back({point.x, -point.y, -1});
    DrawLoop(places, color);
}
