// The areas that things are clipped to. UIClipperVertices.cpp does the clipping.

#include "ui/framework/view/UIClipper.h"

#include "ui/framework/root/UIRoot.h"
#include "ui/framework/view/Polygons.h"

namespace
{

/// By how much something may stick out and still count as inside, in scaled units: computing costs that much.
constexpr float tolerance = 0.01f;

/// The areas of the containers that are being rendered. Those beyond `count` only keep their memory for the next ones.
struct Stack {
    struct Entry {
        Ref<UIElement> container;
        std::vector<Vector2> area;
        UIClipper::ClipMethod method;
    };
    std::vector<Entry> entries;
    std::size_t count = 0;
    std::size_t suspended = 0; ///< how many of the first don't count
};
Global<Stack> stack;

struct Box {
    Vector2 minimum{INFINITY, INFINITY};
    Vector2 maximum{-INFINITY, -INFINITY};

    explicit Box(UIClipper::Area area)
    {
        for (const Vector2 point : area) {
            minimum = {std::min(minimum.x, point.x), std::min(minimum.y, point.y)};
            maximum = {std::max(maximum.x, point.x), std::max(maximum.y, point.y)};
        }
    }

    bool Misses(const Box& other) const
    {
        return other.maximum.x < minimum.x || other.minimum.x > maximum.x || other.maximum.y < minimum.y || other.minimum.y > maximum.y;
    }
    bool Holds(const Box& other) const
    {
        return other.minimum.x >= minimum.x - tolerance && other.minimum.y >= minimum.y - tolerance &&
               other.maximum.x <= maximum.x + tolerance && other.maximum.y <= maximum.y + tolerance;
    }
};

/// Leads from the clip space of an element to the coordinates of another one above it. What is tilted is seen straight from the front.
class ClipSpace
{
public:
    ClipSpace(const UIElement& element, const UIElement& above)
    {
        // Step by step: through the world there is no way back from a tree that is just growing from nothing.
        Matrix4x4 map;
        for (const Transform* step = &element.GetTransform(); step && step != &above.GetTransform(); step = step->GetParent())
            map = Matrix4x4::FromPose(step->GetLocalPosition(), step->GetLocalRotation(), step->GetLocalScale()) * map;
        const Size size = above.GetRenderSize();
        const Vector2 pivot = above.GetPivot();
        right = {map(0, 0), -map(1, 0)};
        down = {-map(0, 1), map(1, 1)};
        origin = {map(0, 3) + pivot.x * size.width, pivot.y * size.height - map(1, 3)};
    }

    Vector2 Leave(Vector2 point) const { return origin + right * point.x + down * point.y; }
    /// Only if the element isn't seen from the side.
    Vector2 Enter(Vector2 point) const
    {
        const auto [x, y] = point - origin;
        return Vector2{x * down.y - y * down.x, y * right.x - x * right.y} / GetDeterminant();
    }
    float GetDeterminant() const { return right.x * down.y - right.y * down.x; }

private:
    Vector2 right, down, origin;
};

/// In whose coordinates areas are.
const UIElement& GetReference(const UIElement& element)
{
    if (UIClipper::NeedsClipping())
        return *stack->entries[stack->suspended].container;
    return element.GetRoot() ? *element.GetRoot() : element;
}

/// The corners of the element's rectangle or, if asked for, of what it shows there, which may be skewed.
UIClipper::Area ComputeRect(UIElement& element, bool useClipBorder, const UIElement& reference, bool skewed = false)
{
    const Size size = element.GetRenderSize();
    const RectOffset border = useClipBorder ? element.GetClipBorder() : RectOffset{};
    const Vector2 pivot = element.GetPivot();
    const float left = border.left - pivot.x * size.width;
    const float top = border.top - pivot.y * size.height;
    const float right = left + size.width - border.GetHorizontal();
    const float bottom = top + size.height - border.GetVertical();
    std::array<Vector3, 4> corners{{{left, -top, 0}, {right, -top, 0}, {right, -bottom, 0}, {left, -bottom, 0}}};
    if (skewed)
        element.SkewVertices(element.GetSkew(), corners);
    const ClipSpace space(element, reference);
    std::ranges::transform(corners, element.GetClipRect().begin(), [&](Vector3 corner) { return space.Leave({corner.x, -corner.y}); });
    return element.GetClipRect();
}

/// Writes into `common` what lies in both areas.
void Merge(UIClipper::Area existing, UIClipper::Area added, UIClipper::ClipMethod method, std::vector<Vector2>& common)
{
    const Box a(existing), b(added);
    common.clear();
    if (a.Misses(b))
        return;
    if (method == UIClipper::ClipMethod::Complex) {
        common = Polygons::Intersect(existing, added);
        return;
    }
    const Vector2 minimum{std::max(a.minimum.x, b.minimum.x), std::max(a.minimum.y, b.minimum.y)};
    const Vector2 maximum{std::min(a.maximum.x, b.maximum.x), std::min(a.maximum.y, b.maximum.y)};
    if (minimum.x < maximum.x && minimum.y < maximum.y)
        common = {minimum, {maximum.x, minimum.y}, maximum, {minimum.x, maximum.y}};
}

} // namespace

UIClipper::Scope::Scope(UIElement& container, ClipMethod method)
{
    const bool isOutermost = !NeedsClipping();
    const Area rect = ComputeRect(container, true, isOutermost ? container : GetReference(container));
    if (GetClipMethod() == ClipMethod::Complex)
        method = ClipMethod::Complex;
    if (stack->count == stack->entries.size())
        stack->entries.emplace_back();
    Stack::Entry& entry = stack->entries[stack->count];
    entry.container = &container;
    entry.method = method;
    if (isOutermost)
        entry.area.assign(rect.begin(), rect.end());
    else
        Merge(GetClipPolygon(), rect, method, entry.area);
    ++stack->count;
}

UIClipper::Scope::~Scope()
{
    --stack->count;
}

UIClipper::Suspension::Suspension() : previous(std::exchange(stack->suspended, stack->count)) {}

UIClipper::Suspension::~Suspension()
{
    stack->suspended = previous;
}

bool UIClipper::NeedsClipping()
{
    return stack->count > stack->suspended;
}

UIClipper::Area UIClipper::GetClipPolygon()
{
    return stack->entries[stack->count - 1].area;
}

UIClipper::ClipMethod UIClipper::GetClipMethod()
{
    return NeedsClipping() ? stack->entries[stack->count - 1].method : ClipMethod::Simple;
}

UIClipper::ClipStatus UIClipper::CalculateClipStatus(UIElement& element, Area area)
{
    const Area rect = ComputeRect(element, false, GetReference(element), true);
    const Box inner(rect), outer(area);
    if (outer.Misses(inner))
        return ClipStatus::Total;
    if (GetClipMethod() == ClipMethod::Simple)
        return outer.Holds(inner) ? ClipStatus::None : ClipStatus::Partial;
    if (std::ranges::all_of(rect, [&](Vector2 corner) { return PointInPolygon(corner, area); }))
        return ClipStatus::None;
    return Polygons::Intersect(rect, area).empty() ? ClipStatus::Total : ClipStatus::Partial;
}

UIClipper::Area UIClipper::CalculateClipRect(UIElement& element, bool useClipBorder)
{
    return ComputeRect(element, useClipBorder, GetReference(element));
}

bool UIClipper::PointInPolygon(Vector2 point, Area area)
{
    return Polygons::Contains(area, point);
}

UIClipper::Area UIClipper::ConvertClipPolygonToClipSpace(UIElement& element, Area area)
{
    static std::vector<Vector2> converted;
    converted.clear();
    const ClipSpace space(element, GetReference(element));
    if (space.GetDeterminant() != 0)
        for (const Vector2 point : area)
            converted.push_back(space.Enter(point));
    return converted;
}
