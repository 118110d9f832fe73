#include "ui/framework/controls/UIDragControl.h"

#include "ui/framework/root/UIManager.h"

void UIDragControl::OnClick(Vector2 position)
{
    UIControl::OnClick(position);
    UIElement& target = GetDragTarget();
    grip = position;
    if (releaseTimer <= 0) // Else it's still raised.
        oldZIndex = target.GetZIndex();
    releaseTimer = 0;
    target.SetZIndex(oldZIndex + dragZOffset);
}

void UIDragControl::OnDrag(Vector2 position)
{
    const UIElement& target = GetDragTarget();
    Vector2 offset = target.GetOffset() * UIManager::GetDefinitionScalar() + position - grip;
    if (dragAxis == DragAxisType::X)
        offset.y = 0;
    else if (dragAxis == DragAxisType::Y)
        offset.x = 0;

    if (const UIElement* parent = constrainToDragParent ? target.GetParent() : nullptr) {
        const Size size = target.GetRenderSize();
        const Vector2 place = target.GetRenderOffset();
        // The far edge counts for what is larger than its parent.
        offset.x = std::min(std::max(offset.x, -place.x), parent->GetRenderSize().width - size.width - place.x);
        offset.y = std::min(std::max(offset.y, -place.y), parent->GetRenderSize().height - size.height - place.y);
    }
    MoveTo(offset * (1 / UIManager::GetDefinitionScalar()));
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
    releaseTimer = std::max(releaseDuration, 1e-6f);
    releaseOffset = GetDragTarget().GetOffset();
}

void UIDragControl::EachFrame()
{
    if (releaseTimer <= 0)
        return;
    releaseTimer = std::max(releaseTimer - UIManager::GetDeltaTime(), 0.f);
    if (releaseTimer == 0)
        GetDragTarget().SetZIndex(oldZIndex);
    const float way = EaseValue{releaseEaseType}.Calculate(releaseDuration - releaseTimer, releaseDuration);
    MoveTo(releaseOffset * (1 - std::clamp(way, 0.f, 1.f)));
}

void UIDragControl::MoveTo(Vector2 offset)
{
    UIElement& target = GetDragTarget();
    target.SetOffset(offset);
    target.InvalidateRecursive(InvalidateFlags::Render);
}

#include "ui/framework/controls/UIDragControl.described.h"
