/*
 * Moves the drag target by changing its offset from the place that layout gave it. A press stores
 * the grip and raises the z-index, each drag adds the finger's way and may make a surrounding
 * scroll viewer scroll, and letting go starts a timer by which EachFrame eases the offset back to
 * zero. Offsets are stored in layout units, while sizes, places and touch positions are scaled, so
 * the definition scalar stands between them.
 */
#include "ui/framework/controls/UIDragControl.h"

#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

/// The element's upper left corner in its tree, as it will be after the next layout pass.
Vector2 FindPlace(const UIElement* element)
{
    Vector2 place;
    for (; element; element = element->GetParent())
        place += element->GetRenderOffset() + element->GetOffset() * UIManager::GetDefinitionScalar();
    return place;
}

/// How far it can be moved within the other one.
Vector2 ComputeRoom(const UIElement& element, const UIElement& range)
{
    return {std::max(range.GetRenderSize().width - element.GetRenderSize().width, 0.f),
            std::max(range.GetRenderSize().height - element.GetRenderSize().height, 0.f)};
}

UIScrollViewer* FindScrollViewer(UIElement* element)
{
    while (element && !CastTo<UIScrollViewer>(element))
        element = element->GetParent();
    return CastTo<UIScrollViewer>(element);
}

} // namespace

void UIDragControl::OnClick(Vector2 position)
{
    UIControl::OnClick(position);
    UIElement& target = GetDragTarget();
    grip = position;
    // During the return the z-index still includes dragZOffset. Stored again, it would rise with
    // each quick press.
    if (releaseTimer <= 0) // Else it's still raised.
        oldZIndex = target.GetZIndex();
    releaseTimer = 0;
    target.SetZIndex(oldZIndex + dragZOffset);
}

void UIDragControl::OnDrag(Vector2 position)
{
    if (GetState() != StateType::Pressed) // The touch went down while clicks were blocked.
        return;
    UIElement& target = GetDragTarget();
    // The grip stays that of the press while the current offset is added each time, which is right
    // as long as positions are relative to the moving control.
    Vector2 offset = Constrain(target.GetOffset() * UIManager::GetDefinitionScalar() + position - grip);
    if (UIScrollViewer* viewer = FindScrollViewer(&target))
        offset = Constrain(offset - PushContent(*viewer, offset)); // It stays under the finger.
    MoveTo(offset / UIManager::GetDefinitionScalar());
}

Vector2 UIDragControl::Constrain(Vector2 offset)
{
    if (dragAxis == DragAxisType::X)
        offset.y = 0;
    else if (dragAxis == DragAxisType::Y)
        offset.x = 0;
    const UIElement& target = GetDragTarget();
    const UIElement* parent = constrainToDragParent ? target.GetParent() : nullptr;
    if (!parent)
        return offset;
    // A target 100 wide, placed at 20 in a parent 300 wide, gets offsets from -20 to 180.
    const Size size = target.GetRenderSize();
    const Vector2 place = target.GetRenderOffset();
    // The far edge counts for what is larger than its parent.
    return {std::min(std::max(offset.x, -place.x), parent->GetRenderSize().width - size.width - place.x),
            std::min(std::max(offset.y, -place.y), parent->GetRenderSize().height - size.height - place.y)};
}

Vector2 UIDragControl::PushContent(UIScrollViewer& viewer, Vector2 offset)
{
    const float scalar = UIManager::GetDefinitionScalar();
    const float zone = viewer.GetDragPushDistance() * scalar;
    // Takes the gaps at both edges; the far one wins if both are within the zone. The speed grows
    // with the square of the depth: a gap of 20 in a zone of 50 is a depth of 0.6, which gives
    // 0.36 of it. Beyond the edge the depth stays 1.
    const auto push = [&](float before, float after) {
        const float distance = after < zone ? after : before;
        if (distance >= zone)
            return 0.f;
        const float depth = std::min((zone - distance) / zone, 1.f);
        const float step = viewer.GetDragPushSpeed() * scalar * depth * depth * UIManager::GetDeltaTime();
        return after < zone ? -step : step;
    };
    const UIElement& target = GetDragTarget();
    const Size size = target.GetRenderSize();
    const Size window = viewer.GetRenderSize();
    // FindPlace counts the offset that the target has now, so that is taken out and the wanted one
    // put in.
    const Vector2 corner = FindPlace(&target) - FindPlace(&viewer) + offset - target.GetOffset() * scalar;
    const Vector2 step{push(corner.x, window.width - size.width - corner.x), push(corner.y, window.height - size.height - corner.y)};
    if (zone <= 0 || step == Vector2::zero)
        return {};
    const Vector2 before = viewer.GetScrollPosition();
    viewer.SetTargetPosition(before + Vector2{-step.x, step.y}, true);
    const Vector2 after = viewer.GetScrollPosition();
    // Measured by the position really reached, as limits may have stopped the viewer. The content
    // moves against x and along y of the scroll position.
    return {before.x - after.x, after.y - before.y};
}

void UIDragControl::OnRelease(Vector2 position)
{
    UIControl::OnRelease(position);
    BeginReturn();
}

void UIDragControl::OnLeave(Vector2 position)
{
    UIControl::OnLeave(position);
    BeginReturn();
}

void UIDragControl::BeginReturn()
{
    if (!releaseReset)
        return;
    // Even a duration of zero needs a running timer, or EachFrame would return early and neither
    // move the target back nor restore its z-index.
    releaseTimer = std::max(releaseDuration, 1e-6f);
    releaseOffset = GetDragTarget().GetOffset();
}

void UIDragControl::EachFrame()
{
    if (GetState() == StateType::Pressed && !UIRoot::HoldsTouch(*this)) // Nobody need have told it, as when clicks were blocked.
        OnLeave({});
    if (releaseTimer <= 0)
        return;
    releaseTimer = std::max(releaseTimer - UIManager::GetDeltaTime(), 0.f);
    if (releaseTimer == 0)
        GetDragTarget().SetZIndex(oldZIndex);
    // From an offset of 80, a quarter of the way leaves 60. The clamp keeps an easing that
    // overshoots from passing the place.
    const float way = EaseValue{releaseEaseType}.Calculate(releaseDuration - releaseTimer, releaseDuration);
    MoveTo(releaseOffset * (1 - std::clamp(way, 0.f, 1.f)));
}

const UIElement* UIDragControl::GetRange() const
{
    if (!constrainToDragParent)
        return GetRoot();
    return dragRootElement ? dragRootElement->GetParent() : nullptr;
}

Vector2 UIDragControl::GetNormalisedPosition() const
{
    const UIElement* range = GetRange();
    if (!range)
        return {};
    const Vector2 place = FindPlace(this) - FindPlace(range);
    const Vector2 room = ComputeRoom(*this, *range);
    // A control 100 wide in a range of 300 has room for 200, so 50 from the left is 0.25. The test
    // avoids a division by zero.
    return {room.x > 0 ? place.x / room.x : 0, room.y > 0 ? place.y / room.y : 0};
}

void UIDragControl::SetNormalisedPosition(Vector2 value)
{
    const UIElement* range = GetRange();
    if (!range)
        return;
    // Only the difference is added to the offset, so the place that layout gave needn't be known.
    // Constrain isn't applied here.
    const Vector2 way = value - GetNormalisedPosition();
    const Vector2 room = ComputeRoom(*this, *range);
    UIElement& target = GetDragTarget();
    target.SetOffset(target.GetOffset() + Vector2{way.x * room.x, way.y * room.y} / UIManager::GetDefinitionScalar());
}

void UIDragControl::MoveTo(Vector2 offset)
{
    UIElement& target = GetDragTarget();
    target.SetOffset(offset);
    target.InvalidateRecursive(InvalidateFlags::Render);
}

#include "ui/framework/controls/UIDragControl.described.h"
