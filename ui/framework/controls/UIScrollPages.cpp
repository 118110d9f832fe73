// How a scroll viewer comes to rest at the children of its stack panel.

#include "engine/Time.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"

using SnapLocation = UIScrollViewer::SnapLocationType;

namespace
{

// Relies on the order of the enumeration, with the vertical locations first.
bool IsVertical(SnapLocation location)
{
    return location <= SnapLocation::VerticalBottom;
}

const UIElement* FindFirstChild(const UIElement& panel)
{
    const auto children = panel.GetChildren();
    const auto found = std::ranges::find_if(children, [](const Ref<UIElement>& child) { return bool(child); });
    return found != children.end() ? found->Get() : nullptr;
}

} // namespace

UIStackPanel* UIScrollViewer::FindStack() const
{
    return GetSceneObject().GetComponentInChildren<UIStackPanel>();
}

// The point of the window or of a child that has to meet the other's, from its corner. Locations
// go in threes, so the remainder picks 0, 0.5 or 1 of the size: with a remainder of 1, a width of
// 300 gives 150.
Vector2 UIScrollViewer::ComputeAnchor(Size size) const
{
    const auto part = float(static_cast<int>(snapLocation) % 3) / 2;
    return IsVertical(snapLocation) ? Vector2{0, size.height * part} : Vector2{size.width * part, 0};
}

UIElement* UIScrollViewer::FindNearestChild(Vector2 position) const
{
    const UIStackPanel* panel = FindStack();
    if (!panel)
        return nullptr;
    // Scroll positions have y negative downwards, layout offsets have it positive.
    const Vector2 anchor = Vector2{position.x, -position.y} + ComputeAnchor(GetRenderSize());
    UIElement* found = nullptr;
    float nearest = INFINITY;
    panel->VisitChildren([&](UIElement& each) {
        if (!each.GetSceneObject().IsActiveSelf() || each.GetVisibility() == VisibilityType::Collapsed)
            return;
        const float distance = Distance(anchor, each.GetRenderOffset() + ComputeAnchor(each.GetRenderSize()));
        // Of two that are equally near, the earlier wins. A centred window 300 wide at 250 has its
        // anchor at 400; children centred on 300 and 500 tie, and the first is taken.
        if (distance < nearest) {
            nearest = distance;
            found = &each;
        }
    });
    return found;
}

// The nearest child is renewed even under the finger, as OnWheel and GetNearestChildDistance read
// it. The glide waits until the roll is slower than snapVelocity.
void UIScrollViewer::SnapToNearestChild()
{
    nearestChildElement = FindNearestChild(scrollPosition);
    const float speed = Length(velocity);
    if (hasFocus || speed >= snapVelocity * UIManager::GetDefinitionScalar())
        return;
    if (speed > 1)
        GlideToChild(nearestChildElement);
    else if (const UIStackPanel* panel = FindStack(); panel && !panel->ReadFlag(CoreFlags::MeasureDirty)) // Else there are no places yet.
        GlideToChild(FindNearestChild(targetPos)); // Whoever sent it there may have meant another child than the nearest one now.
}

float UIScrollViewer::GetNearestChildDistance() const
{
    // Written so that a width of NaN is caught like zero.
    if (!nearestChildElement || !(nearestChildElement->GetWidth() > 0))
        return 0;
    return (scrollPosition.x - nearestChildElement->GetRenderOffset().x) /
           (nearestChildElement->GetWidth() * UIManager::GetDefinitionScalar());
}

// A swipe counts if it took less than half a second and went at least 25 layout units. Where it's
// paged, it starts from startingScrollPos, so what the drag has scrolled already isn't counted
// twice. A finger moving left or up leads to later children.
void UIScrollViewer::TurnPages(Vector2 swipe)
{
    const UIStackPanel* panel = FindStack();
    const auto duration = float(Time::unscaledTime - startInputTime);
    const bool isVertical = IsVertical(snapLocation);
    const float way = isVertical ? swipe.y : swipe.x;
    if (!panel || duration >= 0.5f || std::abs(way) < 25 * UIManager::GetDefinitionScalar())
        return;
    const float direction = way < 0 ? 1 : -1;
    const UIElement* first = FindFirstChild(*panel);
    if (isVertical) {
        if (snapLocation != SnapLocation::VerticalTop || !first)
            return;
        const float height = first->GetFinalRect().height;
        // 400 in 0.2 seconds is 2000 a second; a quarter of that, 500, is two children of 250. A
        // swipe of no duration gives infinity, which GlideTo drops.
        const float pages = std::nearbyint(std::abs(way) / duration / 4 / height);
        GlideTo({scrollPosition.x, -height * (std::nearbyint(-startingScrollPos.y / height) + direction * pages)});
    } else if (panel->GetPaginate()) {
        const float width = viewportSize.width;
        // With pages 300 wide, a swipe to the left that began at 310 goes to page 1 + 1, at 600.
        GlideTo({width * (std::nearbyint(startingScrollPos.x / width) + direction), scrollPosition.y});
        velocity = {}; // Sideways it's one at a time, however quick it was.
    } else if (snapLocation == SnapLocation::HorizontalCenter && first) {
        const float width = first->GetFinalRect().width;
        const bool isQuick = std::abs(way) / duration > width / 2; // Otherwise it stays where it was.
        GlideToChild(FindNearestChild(startingScrollPos + Vector2{isQuick ? direction * width : 0, 0}));
        velocity = {};
    }
}

void UIScrollViewer::GlideToChild(const UIElement* child)
{
    if (!child)
        return;
    // Lays the child's anchor on the window's: centred, a child 200 wide at 400 in a window of 300
    // needs 400 + 100 - 150 = 350.
    const Vector2 place = child->GetRenderOffset() + ComputeAnchor(child->GetRenderSize()) - ComputeAnchor(GetRenderSize());
    GlideTo({place.x, -place.y});
}

void UIScrollViewer::GlideTo(Vector2 position)
{
    // Pages without a size lead nowhere.
    if (std::isfinite(position.x) && std::isfinite(position.y))
        SetTargetPosition(position, false);
}
