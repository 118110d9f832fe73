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
        /// The transform around the element that was asked for last, if everything counts from this container, and the way from there.
        /// Mostly the next element lies there, too.
        const Transform* surroundings;
        Matrix4x4 toContainer;
    };
    std::vector<Entry> entries;
    std::size_t count = 0;
    std::size_t suspended = 0; ///< how many of the first don't count
};
Global<Stack> stack;

struct Box {
    Vector2 minimum{INFINITY, INFINITY};
    Vector2 maximum{-INFINITY, -INFINITY};

    /// Around a parallelogram with that corner.
    Box(Vector2 corner, Vector2 side, Vector2 otherSide)
        : minimum{corner.x + std::min(side.x, 0.f) + std::min(otherSide.x, 0.f),
                  corner.y + std::min(side.y, 0.f) + std::min(otherSide.y, 0.f)},
          maximum{corner.x + std::max(side.x, 0.f) + std::max(otherSide.x, 0.f),
                  corner.y + std::max(side.y, 0.f) + std::max(otherSide.y, 0.f)}
    {
    }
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

/// Step by step: through the world there is no way back from a tree that is just growing from nothing.
Matrix4x4 ComputeWay(const Transform* from, const Transform& above)
{
    Matrix4x4 way;
    for (const Transform* step = from; step && step != &above; step = step->GetParent())
        way = Matrix4x4::FromPose(step->GetLocalPosition(), step->GetLocalRotation(), step->GetLocalScale()) * way;
    return way;
}

/// Leads from the clip space of an element to the coordinates of another one above it. What is tilted is seen straight from the front.
class ClipSpace
{
public:
    ClipSpace(const UIElement& element, const UIElement& above)
    {
        const Size size = above.GetRenderSize();
        const Vector2 pivot = above.GetPivot();
        origin = {pivot.x * size.width, pivot.y * size.height};
        if (&element == &above)
            return;
        const Transform& transform = element.GetTransform();
        const Matrix4x4& way = GetWay(transform.GetParent(), above);
        const Vector3 place = way.TransformPoint(transform.GetLocalPosition());
        const Quaternion rotation = transform.GetLocalRotation();
        Vector3 x{transform.GetLocalScale().x, 0, 0};
        Vector3 y{0, transform.GetLocalScale().y, 0};
        if (rotation != Quaternion::identity) {
            x = rotation * x;
            y = rotation * y;
        }
        x = way.TransformDirection(x);
        y = way.TransformDirection(y);
        origin += {place.x, -place.y};
        right = {x.x, -x.y};
        down = {-y.x, y.y};
    }

    Vector2 Leave(Vector2 point) const { return origin + right * point.x + down * point.y; }
    /// Only if the element isn't seen from the side.
    Vector2 Enter(Vector2 point) const
    {
        const auto [x, y] = point - origin;
        return Vector2{x * down.y - y * down.x, y * right.x - x * right.y} / GetDeterminant();
    }
    /// Around the element's rectangle.
    Box GetBounds(const UIElement& element) const
    {
        const Size size = element.GetRenderSize();
        const Vector2 pivot = element.GetPivot();
        return {Leave({-pivot.x * size.width, -pivot.y * size.height}), right * size.width, down * size.height};
    }
    float GetDeterminant() const { return right.x * down.y - right.y * down.x; }

private:
    /// Valid until the next call.
    static const Matrix4x4& GetWay(const Transform* surroundings, const UIElement& above)
    {
        static Matrix4x4 way;
        if (!UIClipper::NeedsClipping())
            return way = ComputeWay(surroundings, above.GetTransform());
        Stack::Entry& entry = stack->entries[stack->suspended];
        if (std::exchange(entry.surroundings, surroundings) != surroundings)
            entry.toContainer = ComputeWay(surroundings, above.GetTransform());
        return entry.toContainer;
    }

    Vector2 origin;
    Vector2 right{1, 0};
    Vector2 down{0, 1};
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
    entry.surroundings = nullptr;
    entry.toContainer = {};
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
    const UIElement& reference = GetReference(element);
    const bool isSkewed = element.GetSkew() != Vector2::zero;
    const Box inner = isSkewed ? Box(ComputeRect(element, false, reference, true)) : ClipSpace(element, reference).GetBounds(element);
    const Box outer(area);
    if (outer.Misses(inner))
        return ClipStatus::Total;
    if (GetClipMethod() == ClipMethod::Simple)
        return outer.Holds(inner) ? ClipStatus::None : ClipStatus::Partial;
    const Area rect = ComputeRect(element, false, reference, true);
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
